#pragma once

#include <QImage>
#include <array>

#include "core/color/channels.h"

// Pictures that are built anew from their channels. Alpha always stays.

enum class MergeModel { Rgb, Hsb, Cmyk, Multichannel };

// A colour channel of the picture by its row in the channel list, or the picture of an added channel.
struct MergeSource {
    int row = 0;
    QImage added;
};

// The three channels take the places of the model's first three: R, G, B or H, S, B or C, M, Y. `mode` is the
// picture's own. Where an added channel does not reach, it counts as black.
void MergeChannels(QImage& picture, ColorMode mode, MergeModel model,
                   const std::array<MergeSource, 3>& sources);

// Only ink can be left out: a picture of lights becomes one of three inks first.
inline ColorMode ModeWithoutChannel(ColorMode mode) {
    return IsInkMode(mode) ? mode : ColorMode::Multichannel;
}

// Takes the ink of a colour channel's row out of the picture.
void RemoveColorChannel(QImage& picture, ColorMode mode, int row);
