#pragma once

#include <QImage>

// The colour and brightness groups of the unified adjustment. All values are 0 … 200; as made, nothing
// changes.
struct ColorAdjustment {
    struct Tint {
        int hue = 100;  // 150 turns it half round
        int saturation = 100;
        int contrast = 100;

        bool operator==(const Tint&) const = default;
    };
    Tint red = {}, green = {}, blue = {};  // act by how near this channel is to the largest one
    Tint all = {};

    int brightness = 100;
    int lightness = 100;  // moves the middle tones; black and white stay
    int whiteStretch = 100;
    int shadows = 100;
    int highlights = 100;
    int contrast = 100;
    int toneLevels = 200;  // these three posterize, the more the lower they are
    int saturationLevels = 200;
    int valueLevels = 200;
    int greyBrightness = 100;  // these three act by the grey of each pixel
    int greyContrast = 100;
    int greyStretch = 100;

    bool operator==(const ColorAdjustment&) const = default;
};

// Alpha stays. A reduced picture is handed samples of the whole one, as AdjustBrightness needs them: they go
// through the same steps up to the stretch.
void AdjustColors(QImage& picture, const ColorAdjustment& values, QImage* samples = nullptr);
