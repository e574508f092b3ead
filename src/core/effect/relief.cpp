/*
 * Turns a picture into a grey relief by comparing the channel sum of each pixel with those of its
 * right and upper neighbours. Both public functions hand their formula to ApplyRelief, which reads
 * from a copy so that no difference mixes old and new pixels.
 */
#include "core/effect/relief.h"

#include <algorithm>

#include "core/base/wide.h"
#include "core/picture/picture.h"

namespace {

template <class Relief>
VEMO_WIDE void ReliefOfRow(const QRgb* row, const QRgb* above, QRgb* to, int count, Relief relief) {
    for (int x = 0; x < count; ++x) {
        const int gray = relief(row[x], row[x + 1], above[x]);
        to[x] = qRgba(gray, gray, gray, qAlpha(row[x]));
    }
}

// `relief(pixel, right, above)` for every pixel that has both neighbours.
template <class Relief>
void ApplyRelief(QImage& picture, const Relief& relief) {
    if (picture.isNull()) return;
    const QImage before = picture;
    const ConstRows from = ReadRows(before);
    const Rows to = WriteRows(picture);
    ForEachRow(picture.height() - 1,
               [&](int y) { ReliefOfRow(from[y + 1], from[y], to[y + 1], from.Width() - 1, relief); });
}

}  // namespace

void EmbossImage(QImage& picture, int strength) {
    ApplyRelief(picture, [strength](QRgb p, QRgb right, QRgb above) {
        const auto edge = [&](QRgb other) {
            // With a strength of 2, sums of 330 and 300 give 2 * 10 + 128 = 148.
            return ClampToByte(strength * ((ChannelSum(p) - ChannelSum(other)) / 3) + 128);
        };
        return (edge(right) + edge(above)) / 2;
    });
}

void EdgeReliefImage(QImage& picture, int strength, bool cutIn) {
    ApplyRelief(picture, [=](QRgb p, QRgb right, QRgb above) {
        const auto edge = [&](QRgb other) {
            // Each sum is rounded before the subtraction: 300 and 299 differ by 1 here, but by 0
            // in EmbossImage.
            return ClampToByte(strength * (ChannelSum(p) / 3 - ChannelSum(other) / 3) + 128);
        };
        return cutIn ? 255 - std::min(edge(right), edge(above)) : std::max(edge(right), edge(above));
    });
}
