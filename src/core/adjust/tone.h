#pragma once

#include "core/picture/pixel_pass.h"

// What a brightness or a contrast in per cent makes of each value; 100 changes nothing.
ByteTable BrightnessTable(int percent);
ByteTable ContrastTable(int percent);

// Several changes of tone in one pass over the visible pixels. As made, nothing changes.
struct ToneOptions {
    int brightness = 100;   // per cent
    int contrast = 100;     // per cent
    int hue = 0;            // degrees to turn by, either way
    int saturation = 100;   // per cent
    int sharpen = 0;        // fifths of the difference to the pixel on the right
    int sharpenMargin = 1;  // so many columns at the right edge stay unsharpened
};
void ApplyToneAdjustments(QImage& picture, const ToneOptions& options);

// The same kind of change for one colour channel; the other channels only lend their values to the hue.
struct ChannelTone {
    int brightness = 100;
    int hue = 0;
    int saturation = 100;
};
struct ChannelToneOptions {
    ChannelTone red = {};
    ChannelTone green = {};
    ChannelTone blue = {};
};
void AdjustChannels(QImage& picture, const ChannelToneOptions& options);
