#pragma once

#include <QImage>

// What is added to one channel, in per cent of each source and of the whole range: -100 … 100.
struct ChannelMix {
    int red = 0;
    int green = 0;
    int blue = 0;
    int constant = 0;
};

// A channel adds itself at full weight. The other two enter with a sign and a weight of their own, which
// differ from channel to channel.
void MixChannels(QImage& picture, const ChannelMix& red, const ChannelMix& green, const ChannelMix& blue);
