#include "core/brush/focus.h"

#include <algorithm>

#include "core/blend/modes.h"

namespace {

constexpr int kStrongest = 100;  // of 255: how far one dab moves the place under its centre

QRgb MoveTowards(QRgb pixel, QRgb wanted, int weight, int mode) {
    return mode == 0 ? MixColorsRounded(pixel, wanted, weight)
                     : BlendPixel(mode, wanted, pixel, 255 - weight);
}

// To the nearest of 65536 levels: from dab to dab, whole ones would never fade.
QRgba64 MixFineColors(QRgba64 from, QRgba64 to, int weight) {
    const auto mix = [weight](uint a, uint b) {
        return static_cast<quint16>((a * (255 - weight) + b * weight + 127) / 255);
    };
    return qRgba64(mix(from.red(), to.red()), mix(from.green(), to.green()), mix(from.blue(), to.blue()),
                   from.alpha());
}

// The modes know whole levels alone. What a colour has beyond them goes along.
QRgba64 BlendFineColor(int mode, QRgba64 upper, QRgb lower) {
    const QRgb whole = upper.toArgb32(), blended = BlendPixel(mode, whole, lower, 0);
    const auto move = [](int value, int from, int to) {
        return static_cast<quint16>(std::clamp(value + (to - from) * 257, 0, 0xffff));
    };
    return qRgba64(move(upper.red(), qRed(whole), qRed(blended)),
                   move(upper.green(), qGreen(whole), qGreen(blended)),
                   move(upper.blue(), qBlue(whole), qBlue(blended)), upper.alpha());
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

SmudgeColors PickUpSmudge(const QImage& picture, const Stencil& stencil, QPoint center) {
    const QRect dab = DabRect(stencil.Tip(), center);
    SmudgeColors carried;
    carried.reserve(static_cast<size_t>(dab.width()) * dab.height());
    for (int y = dab.top(); y <= dab.bottom(); ++y)
        for (int x = dab.left(); x <= dab.right(); ++x)
            carried.push_back(QRgba64::fromArgb32(NearestPixel(picture, {x, y})));
    return carried;
}

QRect RenderSmudge(const StrokeTarget& target, const Stencil& stencil, QPoint center, SmudgeColors& carried,
                   int strength, int mode) {
    const int weight = PercentToByte(strength), width = stencil.Tip().width();
    // Where hues and saturations are exchanged, less than a level makes specks.
    const bool isExchange = mode >= std::ssize(ModesOf(ModeList::PixelShort));
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        QRgba64& color = carried[place.inTip.y() * width + place.inTip.x()];
        const int part = weight * color.alpha8() / 255;
        const QRgba64 under = QRgba64::fromArgb32(place.pixel);
        if (mode == 0) return (color = MixFineColors(under, color, part)).toArgb32();
        // The modes round in their own way, by which no channel stays behind however little a dab changes.
        const QRgb inMode = BlendPixel(mode, color.toArgb32(), place.pixel, 255 - part);
        color = isExchange ? QRgba64::fromArgb32(inMode)
                           : MixFineColors(under, BlendFineColor(mode, color, place.pixel), part);
        return inMode;
    });
}
