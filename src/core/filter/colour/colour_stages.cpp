// The stage effects of the colour page. Their amount is 0 … 100.

#include "core/adjust/tone.h"
#include "core/effect/oil_paint.h"
#include "core/filter/color_mix.h"
#include "core/filter/colour/colour_filter.h"
#include "core/filter/hidden_colors.h"
#include "core/filter/hsv_pass.h"
#include "core/picture/box_mean.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Brightens or fades the band of brightness around the amount, most in its middle.
void ApplyStepGradation(QImage& picture, int amount, bool fade) {
    constexpr int kBand = 30;
    const int focus = PercentToByte(amount);
    // In parts of kBand; none outside the band.
    const auto weight = [focus](int value) { return focus * std::max(0, kBand - std::abs(value - focus)); };
    const ByteTable values = TableOf([&](int value) {
        return fade ? std::min(value, weight(value) / kBand) : value + weight(value) / kBand / 2;
    });
    ChangeHsv(
        picture, [&](HsvInLine hsv, int, int) { hsv.value = values[hsv.value]; },
        [weight](QRgb pixel, QRgb changed) {
            return MixColorsByPart(pixel, changed, weight(StrongestChannel(pixel)), 255 * kBand);
        });
}

// Each half of the tones is turned round.
void ApplyBrightnessShrink(QImage& picture, int amount) {
    ChangeHsv(
        picture, [](HsvInLine hsv, int, int) { hsv.value ^= 127; },
        [weight = PercentToByte(amount)](QRgb pixel, QRgb changed) {
            return MixColors(pixel, changed, weight);
        });
}

QImage BlockMeans(QImage picture, int amount) {
    const int side = std::max(4, amount / 8);
    WithoutHiddenColors(
        picture, [&] { BoxBlur(picture, side, side); }, kFaintestInMeans);
    return picture;
}

// Dark pixels get as dark as their surroundings, light ones as light.
void ApplySoftEdgeFlatten(QImage& picture, int amount) {
    constexpr int kLight = 130;
    const QImage blurred = BlockMeans(picture, amount);
    const ConstRows means = RowsToRead(blurred);
    ChangeHsv(picture, [&](HsvInLine hsv, int x, int y) {
        const int around = StrongestChannel(means[y][x]);
        hsv.value = hsv.value < kLight ? std::min(hsv.value, around) : std::max(hsv.value, around);
    });
}

// Whether a point of a contour has too few others around it to count.
bool IsStray(RowsOf<const uchar> contours, int x, int y) {
    int sum = 0, count = 0;
    for (int j = y - 1; j <= y + 1; ++j) {
        for (int i = x - 1; i <= x + 1; ++i) {
            if (!contours.Contains(i, j)) continue;
            sum += contours[j][i];
            ++count;
        }
    }
    return sum / count < 50;
}

// Everything takes the mean around it but the contours, which stay and get a soft band to their left.
void ApplyContourSoftEdgeFlatten(QImage& picture, int amount) {
    const CMaskBitmap found = FindContours(picture);
    const RowsOf<const uchar> contours = found.Levels();
    const QImage blurred = BlockMeans(picture, amount);
    const ConstRows means = RowsToRead(blurred);
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&](int y) {
        QRgb* row = rows[y];
        for (int x = 0; x < rows.Width(); ++x) {
            if (contours[y][x] == 0 || IsStray(contours, x, y)) {
                row[x] = means[y][x];
                continue;
            }
            const QRgb between = MapChannels(row[x], means[y][x], [](int c, int m) { return (c + m) / 2; });
            for (const int left : {std::max(0, x - 1), std::max(0, x - 2)})
                row[left] = WithAlphaOf(between, row[left]);
        }
    });
}

void ApplyColourFlatten(QImage& picture, int amount) {
    if (const int side = amount / 10; side > 0) OilPaintImage(picture, side, side);
    ApplyToneAdjustments(picture, {.sharpen = amount / 5, .sharpenMargin = 4});
}

// Six hues are left, turned by 10 to 40 degrees.
void ApplyColourShift(QImage& picture, int amount) {
    ChangeHsv(picture, [turn = 10 + amount * 30 / 100](HsvInLine hsv, int, int) {
        hsv.hue = hsv.hue / 60 * 60 + turn;
    });
}

}  // namespace

const FilterList<void(QImage&, int)>& ColourStages() {
    static const FilterList<void(QImage&, int)> rows = {
        {u"无"_s},
        {u"阶段渐强"_s, [](QImage& picture, int amount) { ApplyStepGradation(picture, amount, false); }},
        {u"阶段渐淡"_s, [](QImage& picture, int amount) { ApplyStepGradation(picture, amount, true); }},
        {u"亮度收缩"_s, ApplyBrightnessShrink},
        {u"色彩柔边平化"_s, ApplySoftEdgeFlatten},
        {u"保留轮廓的柔边平化颜色"_s, ApplyContourSoftEdgeFlatten},
        {u"色彩平化"_s, ApplyColourFlatten},
        {u"色彩位移"_s, ApplyColourShift},
    };
    return rows;
}
