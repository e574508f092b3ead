/*
 * Mixes each pixel by itself: every new channel is worked out from the old red, green and blue, so
 * the order of the three does not matter. Alpha passes through.
 */
#include "core/adjust/channel_mixer.h"

#include "core/picture/pixel_pass.h"

void MixChannels(QImage& picture, const ChannelMix& red, const ChannelMix& green, const ChannelMix& blue) {
    ChangePixels(picture, [=](QRgb c) {
        const int r = qRed(c), g = qGreen(c), b = qBlue(c);
        // Quicker than dividing whole numbers; a hair more than a hundredth keeps whole results whole.
        const auto share = [](int value, int percent) {
            return static_cast<int>(static_cast<float>(value * percent) * 0.010000001f);
        };
        // With red 200 and green 100, a mix of red 10 and green 50 gives 200 + 20 - 50 / 2 = 195.
        // Sums are clamped only at the end.
        return qRgba(ClampToByte(r + share(r, red.red) - share(g, red.green) / 2 - share(b, red.blue) +
                                 share(255, red.constant)),
                     ClampToByte(g - share(r, green.red) / 2 + share(g, green.green) +
                                 share(b, green.blue) / 2 + share(255, green.constant)),
                     ClampToByte(b - share(r, blue.red) + share(g, blue.green) / 2 + share(b, blue.blue) +
                                 share(255, blue.constant)),
                     qAlpha(c));
    });
}
