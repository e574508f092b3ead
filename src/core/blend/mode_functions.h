/*
 * Binds blend modes to constant function objects, so that a caller names the mode at compile time
 * and passes only pictures or colours. The picture objects forward to BlendImages, which changes a
 * picture in place; the colour objects forward to BlendColor and return the result. Dissolve
 * stands apart as a plain function, because its outcome depends on a random state that the caller
 * has to keep between calls.
 */
#pragma once

#include "core/base/random.h"
#include "core/blend/modes.h"

// Every mode as a function of its own, for code that always wants the same one:
// `BlendMultiply(upper, lower, {.t = 128})` for pictures, `BlendMultiplyPixel(upper, lower, t)` for colours.

struct ImageBlend {
    Blend mode;
    // BlendImages draws on `random` for Dissolve alone, so a fresh one does for the other modes.
    // It also holds placement.t to 0 to 255. At 255 the mixed colour is wholly the lower one, so a
    // blend written to the lower picture ends at once.
    void operator()(QImage& upper, QImage& lower, const BlendPlacement& placement = {}) const {
        Random random;
        BlendImages(mode, upper, lower, placement, random);
    }
};

struct ColorBlend {
    Blend mode;
    QRgb operator()(QRgb upper, QRgb lower, int t = 0) const { return BlendColor(mode, upper, lower, t); }
};

// Needs a placement.scatter of at least 3, or nothing changes. A run that does scatter advances
// `random` once, so the next call with it starts from another state; a copy of the earlier state
// repeats the pattern.
inline void BlendDissolve(QImage& upper, QImage& lower, const BlendPlacement& placement, Random& random) {
    BlendImages(Blend::Dissolve, upper, lower, placement, random);
}

inline constexpr ImageBlend BlendNormal{Blend::Normal};
inline constexpr ImageBlend BlendDarken{Blend::Darken};
inline constexpr ImageBlend BlendMultiply{Blend::Multiply};
inline constexpr ImageBlend BlendColorBurn{Blend::ColorBurn};
inline constexpr ImageBlend BlendLinearBurn{Blend::LinearBurn};
inline constexpr ImageBlend BlendDarkerColor{Blend::DarkerColor};
// Works in two steps: after the blend, BlendImages puts the written picture through ApplyLevels,
// with a black point counted over all pairs that pass in the overlap. The same two colours can
// therefore come out differently in different pictures.
inline constexpr ImageBlend BlendMixBurn{Blend::MixBurn};
inline constexpr ImageBlend BlendLighten{Blend::Lighten};
inline constexpr ImageBlend BlendScreen{Blend::Screen};
// Stands for Blend::LinearDodge, as BlendDodgePixel does for colours.
inline constexpr ImageBlend BlendDodge{Blend::LinearDodge};
inline constexpr ImageBlend BlendLighterColor{Blend::LighterColor};
inline constexpr ImageBlend BlendMixLighten{Blend::MixLighten};
inline constexpr ImageBlend BlendOverlay{Blend::Overlay};
inline constexpr ImageBlend BlendSoftLight{Blend::SoftLight};
inline constexpr ImageBlend BlendHardLight{Blend::HardLight};
inline constexpr ImageBlend BlendVividLight{Blend::VividLight};
inline constexpr ImageBlend BlendLinearLight{Blend::LinearLight};
inline constexpr ImageBlend BlendPinLight{Blend::PinLight};
inline constexpr ImageBlend BlendHardMix{Blend::HardMix};
inline constexpr ImageBlend BlendAdd{Blend::Add};
inline constexpr ImageBlend BlendSubtract{Blend::Subtract};
inline constexpr ImageBlend BlendDifference{Blend::Difference};
inline constexpr ImageBlend BlendExclusion{Blend::Exclusion};
inline constexpr ImageBlend BlendDivide{Blend::Divide};
inline constexpr ImageBlend BlendHue{Blend::Hue};
inline constexpr ImageBlend BlendSaturation{Blend::Saturation};
inline constexpr ImageBlend BlendLuminosity{Blend::Luminosity};

// Normal, MixBurn and MixLighten have no object for single colours here. The levels step of
// MixBurn belongs to BlendImages and needs the counts of a whole overlap.
inline constexpr ColorBlend BlendDarkenPixel{Blend::Darken};
inline constexpr ColorBlend BlendMultiplyPixel{Blend::Multiply};
inline constexpr ColorBlend BlendColorBurnPixel{Blend::ColorBurn};
inline constexpr ColorBlend BlendLinearBurnPixel{Blend::LinearBurn};
inline constexpr ColorBlend BlendDarkerColorPixel{Blend::DarkerColor};
inline constexpr ColorBlend BlendLightenPixel{Blend::Lighten};
inline constexpr ColorBlend BlendScreenPixel{Blend::Screen};
inline constexpr ColorBlend BlendDodgePixel{Blend::LinearDodge};
inline constexpr ColorBlend BlendLighterColorPixel{Blend::LighterColor};
inline constexpr ColorBlend BlendOverlayPixel{Blend::Overlay};
inline constexpr ColorBlend BlendSoftLightPixel{Blend::SoftLight};
inline constexpr ColorBlend BlendHardLightPixel{Blend::HardLight};
inline constexpr ColorBlend BlendVividLightPixel{Blend::VividLight};
inline constexpr ColorBlend BlendLinearLightPixel{Blend::LinearLight};
inline constexpr ColorBlend BlendPinLightPixel{Blend::PinLight};
inline constexpr ColorBlend BlendHardMixPixel{Blend::HardMix};
inline constexpr ColorBlend BlendAddPixel{Blend::Add};
inline constexpr ColorBlend BlendSubtractPixel{Blend::Subtract};
inline constexpr ColorBlend BlendDifferencePixel{Blend::Difference};
inline constexpr ColorBlend BlendExclusionPixel{Blend::Exclusion};
inline constexpr ColorBlend BlendDividePixel{Blend::Divide};
inline constexpr ColorBlend BlendHuePixel{Blend::Hue};
inline constexpr ColorBlend BlendSaturationPixel{Blend::Saturation};
inline constexpr ColorBlend BlendLuminosityPixel{Blend::Luminosity};
