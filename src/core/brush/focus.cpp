#include "core/brush/focus.h"

#include <algorithm>

#include "core/blend/modes.h"

namespace {

constexpr int kStrongest = 100;  // of 255: how far one dab moves the place under its centre

QRgb MoveTowards(QRgb pixel, QRgb wanted, int weight, int mode) {
    return mode == 0 ? MixColorsRounded(pixel, wanted, weight)
                     : BlendPixel(mode, wanted, pixel, 255 - weight);
}

// Each colour counts as much as it is visible; the pixel in the middle must be.
QRgb MeanAround(const ConstRows& rows, QPoint at, int reach) {
    const int left = std::max(0, at.x() - reach), right = std::min(rows.Width() - 1, at.x() + reach);
    const int top = std::max(0, at.y() - reach), bottom = std::min(rows.Height() - 1, at.y() + reach);
    // Two sums share a word, which halves the work.
    quint64 redAndBlue = 0, greenAndCount = 0;
    for (int y = top; y <= bottom; ++y)
        for (int x = left; x <= right; ++x) {
            const quint64 pixel = rows[y][x], alpha = pixel >> 24;
            redAndBlue += alpha * ((pixel & 0xff0000) << 16 | (pixel & 0xff));
            greenAndCount += alpha * ((pixel & 0xff00) << 24 | 1);
        }
    const auto count = static_cast<quint32>(greenAndCount);
    const auto mean = [count](quint64 sum) { return (static_cast<quint32>(sum) + count / 2) / count; };
    return qRgb(mean(redAndBlue >> 32), mean(greenAndCount >> 32), mean(redAndBlue));
}

}  // namespace

QRect RenderBlur(const StrokeTarget& target, const Stencil& stencil, QPoint center, int strength, int mode) {
    const int reach = std::max(1, strength / 25);
    Detach(target.picture);  // the rows that are read must be those that are written
    const ConstRows rows = ReadRows(target.picture);
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        if (qAlpha(place.pixel) == 0) return place.pixel;
        const int weight = stencil.Fade(kStrongest, place.distance);
        return MoveTowards(place.pixel, MeanAround(rows, place.at, reach), weight, mode);
    });
}

QRect RenderSharpen(const StrokeTarget& target, const Stencil& stencil, QPoint center, int strength,
                    int mode) {
    const auto away = [strength](int v, int right) { return ClampToByte(v + (v - right) * strength / 500); };
    const int end = target.picture.width() - 2;
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const QRgb pixel = place.pixel;
        const auto right = VisiblePixel(target.picture, place.at + QPoint(1, 0));
        if (!right || place.at.x() >= end) return pixel;
        const QRgb sharp = qRgb(away(qRed(pixel), qRed(*right)), away(qGreen(pixel), qGreen(*right)),
                                away(qBlue(pixel), qBlue(*right)));
        return MoveTowards(pixel, sharp, stencil.Fade(kStrongest, place.distance), mode);
    });
}

QImage PickUpSmudge(const QImage& picture, const Stencil& stencil, QPoint center) {
    const QRect dab = DabRect(stencil.Tip(), center);
    QImage carried = NewPicture(dab.width(), dab.height());
    const Rows rows = WriteRows(carried);
    for (int y = 0; y < rows.Height(); ++y)
        for (int x = 0; x < rows.Width(); ++x)
            rows[y][x] = NearestPixel(picture, dab.topLeft() + QPoint(x, y));
    return carried;
}

QRect RenderSmudge(const StrokeTarget& target, const Stencil& stencil, QPoint center, QImage& carried,
                   int strength, int mode) {
    const int weight = PercentToByte(strength);
    const Rows rows = WriteRows(carried);
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        QRgb& color = rows[place.inTip.y()][place.inTip.x()];
        return color = MoveTowards(place.pixel, color, weight * qAlpha(color) / 255, mode);
    });
}
