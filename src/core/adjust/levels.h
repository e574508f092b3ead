#pragma once

#include "core/adjust/histogram.h"
#include "core/picture/pixel_pass.h"

// Levels of one colour channel: what is `black` or darker becomes 0, what is `white` or lighter 255. The
// output points press softly: the ends move a part of the way towards them. As made, it changes nothing.
struct ChannelLevels {
    int black = 0;
    int white = 255;  // the same as `black`: the channel stays as it is
    int outputBlack = 0;
    int outputWhite = 255;
    double gain = 1.0;
};

struct LevelsOptions {
    LevelsOptions() = default;
    explicit LevelsOptions(const ChannelLevels& all) : red(all), green(all), blue(all) {}

    ChannelLevels red;
    ChannelLevels green;
    ChannelLevels blue;
};

ByteTable LevelsTable(const ChannelLevels& levels);
void ApplyLevels(QImage& picture, const LevelsOptions& options);

// Sets the input points of a channel where about 0.6 % of the pixels lie beyond them.
void ComputeAutoLevels(ChannelLevels& levels, const CImageHistogram& histogram,
                       CImageHistogram::Channel channel);
