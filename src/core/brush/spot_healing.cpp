#include "core/brush/spot_healing.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "core/blend/modes.h"
#include "core/color/color_match.h"
#include "core/color/color_triple.h"

namespace {

// The commonest hue, saturation and value in a circle, each counted by itself; nothing on an empty place.
std::optional<CColorTriple> DominantHsv(const QImage& picture, QPoint center, int radius) {
    using Counts = std::array<int, 361>;
    Counts hues{}, saturations{}, values{};
    bool any = false;
    for (int y = -radius; y <= radius; ++y)
        for (int x = -radius; x <= radius; ++x) {
            const auto pixel = VisiblePixel(picture, center + QPoint(x, y));
            if (!pixel || x * x + y * y > radius * radius) continue;
            const CColorTriple hsv = CColorTriple::Of(*pixel).RgbToHsv();
            ++hues[hsv.r];
            ++saturations[hsv.g];
            ++values[hsv.b];
            any = true;
        }
    if (!any) return {};
    const auto commonest = [](const Counts& counts) {
        return static_cast<int>(std::ranges::max_element(counts) - counts.begin());
    };
    return CColorTriple{commonest(hues), commonest(saturations), commonest(values)};
}

// Makes the pixels of other hues transparent.
void KeepHue(QImage& picture, int hue) {
    constexpr int kNear = 25, kAroundTheCircle = 340;
    ChangePixels(picture, [hue](QRgb pixel) {
        const int apart = std::abs(CColorTriple::Of(pixel).RgbToHsv().r - hue);
        return apart < kNear || apart > kAroundTheCircle ? pixel : WithAlphaOf(pixel, 0);
    });
}

VEMO_WIDE int CountAlike(const QRgb* pixels, int count, QRgb color) {
    constexpr int kAlike = 18;
    int alike = 0;
    for (int i = 0; i < count; ++i)
        alike += (qAlpha(pixels[i]) != 0) & (std::abs(qRed(pixels[i]) - qRed(color)) < kAlike) &
                 (std::abs(qGreen(pixels[i]) - qGreen(color)) < kAlike) &
                 (std::abs(qBlue(pixels[i]) - qBlue(color)) < kAlike);
    return alike;
}

// The point of the rim with the most pixels around it that have its colour and the hue; `center` without any.
// The picture reaches two radii beyond the centre.
QPoint BestRimPlace(const QImage& around, const Stencil& stencil, QPoint center, int hue) {
    QImage ofHue = around;
    KeepHue(ofHue, hue);
    const ConstRows rows = ReadRows(ofHue);
    const int radius = RimRadius(stencil);
    QPoint best = center;
    int most = 0;
    for (const QPoint& point : DabRim(stencil, center)) {
        const auto color = VisiblePixel(around, point);
        if (!color || ofHue.isNull()) continue;
        int count = 0;
        for (int y = point.y() - radius; y < point.y() + radius; ++y)
            count += CountAlike(rows[y] + point.x() - radius, 2 * radius, *color);
        if (count <= most) continue;
        most = count;
        best = point;
    }
    return best;
}

// The dominant colour with a little of a pixel's saturation and value.
QRgb Recolored(QRgb pixel, const CColorTriple& dominant) {
    constexpr int kMost = 24;
    const CColorTriple own = CColorTriple::Of(pixel).RgbToHsv();
    const auto near = [](int value, int middle) { return std::clamp(value, middle - kMost, middle + kMost); };
    return CColorTriple{dominant.r, near(own.g, dominant.g), near(own.b, dominant.b)}.HsvToRgb().ToRgb(
        qAlpha(pixel));
}

QRgb Cover(QRgb pixel, QRgb cover, int weight, int mode) {
    if (mode != 0) return BlendPixel(mode, cover, pixel, 255 - weight);
    if (qAlpha(pixel) == qAlpha(cover)) return MixColorsRounded(pixel, cover, weight);
    // The alpha moves, too, and each colour counts as much as it is visible.
    const int kept = qAlpha(pixel) * (255 - weight), taken = qAlpha(cover) * weight, whole = kept + taken;
    if (whole == 0) return weight == 255 ? cover : pixel;
    return WithAlpha(MixColors(pixel, cover, taken * 255 / whole), whole / 255);
}

}  // namespace

QRect RenderSpotHealing(const StrokeTarget& target, const Stencil& stencil, QPoint center, SpotHealing type,
                        int mode) {
    const int radius = RimRadius(stencil);
    // Measured on what earlier dabs have left, the colour would drift along the stroke.
    const auto dominant = DominantHsv(target.before, center, radius);
    if (!dominant) return {};
    if (type == SpotHealing::BaseColor) {
        const QRgb color = dominant->HsvToRgb().ToRgb();
        const auto fill = [=](QRgb pixel, int fade) {
            return Cover(pixel, WithAlphaOf(color, pixel), fade, mode);
        };
        return WalkRays(target, stencil, center, [&](QPoint) { return fill; });
    }

    // The patch overlaps the dab, so it is read from a copy.
    const QPoint middle(2 * radius, 2 * radius);
    const QImage around = CopyRect(target.picture, QRect(center - middle, center + middle));
    const QPoint toPatch = BestRimPlace(around, stencil, middle, dominant->r) - center;
    return WalkDab(target, stencil, center, [&](const DabPlace& place) {
        const auto patch = VisiblePixel(around, place.at + toPatch);
        if (!patch) return place.pixel;
        const QRgb cover = type == SpotHealing::Texture ? Recolored(*patch, *dominant) : *patch;
        return Cover(place.pixel, cover, stencil.Fade(255, place.distance), mode);
    });
}
