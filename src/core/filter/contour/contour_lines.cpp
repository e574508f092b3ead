// The list 描线: pixels near a contour are blended with themselves, so that the mode decides the look.

#include <span>
#include <utility>

#include "core/filter/contour/contour_canvas.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QRect SquareAround(const ContourPixel& p, int reach) {
    return QRect(p.x - reach, p.y - reach, 2 * reach, 2 * reach);
}

// 0 for white, `most` for black.
int Darkness(QRgb color, int most) {
    return (765 - ChannelSum(color)) / 3 * most / 255;
}

// Strongest on the contour.
void Soft(ContourCanvas& canvas, const ContourPixel& p) {
    const int a = canvas.amplitude, high = canvas.HighLevel;
    if (!p.OnGridLine(a / 3)) return;
    const auto weights =
        WeightsByDistance(a, [&](int d) { return int((high - canvas.Held(double(high) * d / a)) / 2); });
    canvas.ForEachInDisc(canvas.open, p.Place(), a,
                         [&](QRgb& pixel, int, int, int d) { pixel = canvas.selfBlend(pixel, weights[d]); });
}

// Whole squares, more where they are dark.
void FlatDots(ContourCanvas& canvas, const ContourPixel& p) {
    if (!p.OnGridLine(canvas.amplitude / 2)) return;
    const int high = canvas.HighLevel, low = canvas.LowLevel;
    const QRect area = SquareAround(p, canvas.amplitude) & canvas.open;
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (QRgb& pixel : std::span(canvas.target[y] + area.left(), area.width()))
            pixel = canvas.selfBlend(pixel, std::max(low, Darkness(pixel, high)) / 3);
}

// Strongest at the rim, more where it is dark.
void Lens(ContourCanvas& canvas, const ContourPixel& p) {
    const int a = canvas.amplitude, high = canvas.HighLevel;
    if (!p.OnGridLine(a / 2)) return;
    canvas.ForEachInDisc(canvas.open, p.Place(), a, [&](QRgb& pixel, int, int, int d) {
        pixel = canvas.selfBlend(pixel, canvas.Held(Darkness(pixel, high) * d / a) / 2);
    });
}

// Scatters along the rows, far to the right.
void Frosted(ContourCanvas& canvas, const ContourPixel& p) {
    const int a = canvas.amplitude, high = canvas.HighLevel;
    if (!p.OnGridLine(a / 2)) return;
    // Each row has a chance of its own, which does not depend on who draws the others.
    const Random ofPixel = canvas.random.ForRow(p.number);
    Random random;
    int row = -1;
    canvas.ForEachInDisc(canvas.open, p.Place(), a, [&](QRgb&, int, int y, int d) {
        if (std::exchange(row, y) != y) random = ofPixel.ForRow(y);
        const int chance = random.Below(high), x = p.x - a + chance;
        if (!canvas.target.Contains(x, y)) return;
        QRgb& pixel = canvas.target[y][x];
        pixel = canvas.selfBlend(pixel, int((high - canvas.Held(double(chance) * d / a)) / 4));
    });
}

// Every fifth pixel draws the diagonals of its box that begin at the left, at the right, or both.
template <bool FromLeft, bool FromRight>
void Stripes(ContourCanvas& canvas, const ContourPixel& p) {
    if (p.number % 5 != 0) return;
    const auto blend = [&](QPoint q) {
        if (canvas.open.contains(q)) canvas[q] = canvas.selfBlend(canvas[q], canvas.HighLevel);
    };
    const QRect box = canvas.BoxAround(p, canvas.amplitude);
    for (int k = 0; k < box.height(); ++k) {
        if (FromLeft) blend({box.left() + k, box.top() + k});
        if (FromRight) blend({box.right() - k, box.top() + k});
    }
}

void Line(ContourCanvas& canvas, const ContourPixel& p) {
    if (canvas.open.contains(p.Place()))
        canvas[p.Place()] = canvas.selfBlend(canvas[p.Place()], canvas.HighLevel);
}

}  // namespace

const std::vector<ContourEffect>& ContourLines() {
    using enum ContourEffect::Reads;
    constexpr int kStripe = kChannel | kAmplitude | kHigh;
    static const std::vector<ContourEffect> rows = {
        {u"无"_s},
        {u"柔软"_s, kStripe | kLow, Soft},
        {u"平点"_s, kStripe | kLow, FlatDots},
        {u"透镜"_s, kStripe | kLow, Lens},
        {u"磨砂"_s, kStripe | kLow, Frosted},
        {u"左单段纹"_s, kStripe, Stripes<true, false>},
        {u"右单段纹"_s, kStripe, Stripes<false, true>},
        {u"双段纹"_s, kStripe, Stripes<true, true>},
        {u"轮廓线"_s, kChannel | kHigh, Line},
    };
    return rows;
}
