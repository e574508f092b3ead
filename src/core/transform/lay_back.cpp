/*
 * Runs one loop over the part of the piece that lies inside the picture, and lets a small function
 * choose each new pixel from the old one and the piece's. The picture is changed in place.
 */
#include "core/transform/lay_back.h"

#include "core/picture/picture.h"

namespace {

constexpr int kFaintest = 10;  // an alpha up to this counts as empty

template <class Lay>
void LayBack(QImage& picture, const QImage& piece, QPoint place, const Lay& lay) {
    // The overlap below is then empty, so no pixel is touched.
    if (piece.isNull()) picture = QImage();
    const Rows to = WriteRows(picture);
    const ConstRows from = ReadRows(piece);
    const QRect both = QRect(place, piece.size()) & picture.rect();
    ForEachRow(both.height(), [&](int row) {
        const int y = both.top() + row;
        for (int x = both.left(); x <= both.right(); ++x)
            to[y][x] = lay(to[y][x], from[y - place.y()][x - place.x()]);
    });
}

}  // namespace

void LayBackWhole(QImage& picture, const QImage& piece, QPoint place) {
    LayBack(picture, piece, place, [](QRgb, QRgb color) { return color; });
}

void LayBackVisible(QImage& picture, const QImage& piece, QPoint place) {
    LayBack(picture, piece, place, [](QRgb old, QRgb color) {
        const int alpha = qAlpha(color), before = qAlpha(old);
        // A faint pixel is still taken where the picture is no more opaque than it is.
        if (alpha >= before) return color;
        if (alpha <= kFaintest) return old;
        // The old alpha is above zero here, as it exceeds the new one. Red 40 at alpha 200 under
        // red 100 at alpha 100 gives 40 + 60 * 100 / 200 = 70, still at alpha 200.
        const auto mix = [=](int o, int c) { return o + (c - o) * alpha / before; };
        return qRgba(mix(qRed(old), qRed(color)), mix(qGreen(old), qGreen(color)),
                     mix(qBlue(old), qBlue(color)), before);
    });
}
