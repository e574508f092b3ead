#pragma once

#include <QString>

#include "core/base/gradient.h"

// What the pages of the brush panel hold. A stroke reads it when it begins.
struct BrushSettings {
    // Shape. The tip is the grey picture of a file; without one a plain disc paints.
    QString tipPath;
    int size = 50;        // pixels, 1 … 100
    int angle = 0;        // degrees, counter-clockwise
    int roundness = 100;  // percent
    int hardness = 0;
    int catalysis = 0;  // raises the contrast of what is painted
    int jitter = 0;
    int mapping = 0;  // breaks the tip into glass blocks

    // Texture.
    enum Texture { NoTexture, Outline, Saturation, Brightness, SaturationAndBrightness, FullColor };
    QString texturePath;
    int textureMode = NoTexture;
    int textureBlend = 0;  // row of ModeList::Pixel
    int diffuse = 0;
    int textureMapping = 0;

    // How the tip combines with the layer. Exactly one of the three ways is on.
    bool colorOnly = false;
    bool channelOnly = true;
    bool modeOnly = false;
    enum Source { Foreground, Background, PickedAtPress, PickedAtDab };
    int colorSource = Foreground;
    int compare = 0;      // colour, hue, saturation, brightness
    int colorRange = 32;  // 0 … 255
    int channel = 0;      // RGB, R, G, B
    int blendMode = 0;    // row of ModeList::Pixel
    int maxOpacity = 50;  // percent

    // Many tips: a spray can, or a row of tips.
    bool spray = false;
    int maxRoundness = 100;
    int maxAngle = 0;
    enum Fade { Steady, FadingOut, FadingIn };
    int fade = Steady;
    int jitterFade = Steady;
    int catalysisFade = Steady;
    bool arrange = false;
    int count = 5;
    int gap = 0;
    int arrangeAngle = 0;

    // Colour and change along the stroke.
    enum ColorWay { SingleColor, AnyColor, GradientColor };
    int colorWay = SingleColor;
    CGradient gradient;
    bool fromPicture = false;  // each dab starts from the layer as it was at the press
    bool changeSize = false;
    bool changeRoundness = false;
    bool changeAngle = false;
    int spacing = 1;  // pixels, 1 … 100

    // Whether each dab of the spray can has a tip of its own.
    bool SpraysNewTips() const { return maxRoundness > 0 && maxRoundness < 100; }
    bool IsDynamic() const {
        return changeSize || changeRoundness || changeAngle || colorWay == GradientColor;
    }
};
