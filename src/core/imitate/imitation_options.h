#pragma once

// Each list is in the order in which its dialog offers it.
enum class ImitateHueMode { Close, Proportional, Highlights, Midtones, Shadows };
enum class ImitateLevelMode { Close, Reversed, Balanced };  // of saturation and brightness
enum class ImitateGreyMode { None, Raised, Reversed, Lowered };
enum class ImitateStepMode { None, Diffused, Strengthened, StrengthenedMean };
enum class ImitateLightMode { None, Glass, Texture, CrackedPlaster, Intensified };

// The tones that a change is confined to.
enum class Tendency { All, Highlights, Midtones, Shadows };

// Whether one aspect of the reference is imitated, and how: rows of the lists above.
struct AspectOptions {
    bool on = false;
    int mode = 0;
    int tendency = 0;

    template <class Mode>
    Mode As() const {
        return static_cast<Mode>(mode);
    }
    Tendency Tones() const { return static_cast<Tendency>(tendency); }
    bool operator==(const AspectOptions&) const = default;
};

struct ImitationOptions {
    AspectOptions hue, saturation, value, grey, step, light;

    bool operator==(const ImitationOptions&) const = default;
};
