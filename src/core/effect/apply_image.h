#pragma once

#include <QImage>
#include <QRect>

#include "core/blend/modes.h"
#include "core/color/channels.h"

// One of the two pictures of a calculation.
struct ApplyOperand {
    QImage picture;
    ColorMode mode = ColorMode::Rgb;
    int channel = 0;  // row of the mode's channels; a row behind them says that `picture` is an added channel
    QRect part = {};  // all of it when this is empty
    bool invert = false;

    // Only the composite and red, green or blue have a place in a picture.
    bool CanBeWritten() const { return channel == 0 || (mode == ColorMode::Rgb && channel <= 3); }
};

// Blends `source` onto `merge` at an opacity in per cent, and puts the result into `target`, each stretched
// to the size of the next. When `merge` is one colour channel, only that colour is replaced; when it can't be
// written, nothing is. Without memory `target` becomes null.
void ApplyImage(QImage& target, const ApplyOperand& source, const ApplyOperand& merge, Blend mode,
                int opacity);
