/*
 * Turns a picture into a grey relief by comparing each pixel with its right and upper neighbours;
 * even areas come out as middle grey.
 */
#include "core/blend/relief.h"

#include <algorithm>

#include "core/image/picture.h"

namespace {

// `relief(pixel, right, above)` for every pixel that has both neighbours.
template <class Relief>
void ApplyRelief(QImage& picture, const Relief& relief) {
    if (picture.isNull()) return;
    // Neighbours are read from this copy, so no pixel sees one already changed. The top row and
    // the right column keep their colours.
    const QImage before = picture;
    const ConstRows from = ReadRows(before);
    const Rows to = WriteRows(picture);
    ForEachRow(picture.height() - 1, [&](int row) {
        const int y = row + 1;
        for (int x = 0; x < from.Width() - 1; ++x) {
            const int gray = relief(from[y][x], from[y][x + 1], from[y - 1][x]);
            to[y][x] = qRgba(gray, gray, gray, qAlpha(from[y][x]));
        }
    });
}

int Sum(QRgb c) {
    return qRed(c) + qGreen(c) + qBlue(c);
}

}  // namespace

void EmbossImage(QImage& picture, int strength) {
    ApplyRelief(picture, [strength](QRgb p, QRgb right, QRgb above) {
        const auto edge = [&](QRgb other) {
            // The difference is divided, not each sum: 301 against 299 gives 0 here, but 1 in
            // EdgeReliefImage.
            return ClampToByte(strength * ((Sum(p) - Sum(other)) / 3) + 128);
        };
        return (edge(right) + edge(above)) / 2;
    });
}

void EdgeReliefImage(QImage& picture, int strength, bool cutIn) {
    ApplyRelief(picture, [=](QRgb p, QRgb right, QRgb above) {
        const auto edge = [&](QRgb other) {
            return ClampToByte(strength * (Sum(p) / 3 - Sum(other) / 3) + 128);
        };
        // Edges of 148 and 108 give 148 when raised and 255 - 108 = 147 when cut in.
        return cutIn ? 255 - std::min(edge(right), edge(above)) : std::max(edge(right), edge(above));
    });
}
