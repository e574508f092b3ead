/*
 * Selects by colour over a whole layer, in three ways. MarkColorRange compares every pixel with
 * one given colour and writes straight into a mask. SelectGrow sends the magic wand out from
 * points along the selection's edge. SelectSimilar first averages the largest colour group inside
 * the selection, then marks whatever resembles it in the layer and adds those marks at the end.
 * Pixel work is shared out by rows or bands, so each thread writes its own rows or sums under a
 * lock.
 */
#include "core/select/by_color.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <mutex>
#include <optional>

#include "core/color/color_match.h"
#include "core/color/hsv_line.h"
#include "core/picture/picture.h"

bool MarkColorRange(CMaskBitmap& marks, const QImage& picture, QRgb color, int tolerance, Sample how) {
    const QRect whole = picture.rect();
    // A mask of another size counts as a new one, so Remove then starts from blank marks and
    // leaves them blank.
    if (how == Sample::New || marks.GetRect() != whole) {
        CMaskBitmap blank;
        if (!blank.CreateBlank(whole)) return false;
        marks = blank;
    }
    // Only matching pixels receive this value; the others keep their mark, which is how Add and
    // Remove build on earlier picks.
    const uchar value = how == Sample::Remove ? 0 : 255;
    const ConstRows from = ReadRows(picture);
    marks.Detach();
    ForEachRow(whole.height(), [&](int y) {
        const QRgb* colors = from[y];
        uchar* to = marks.GetRow(y);
        for (int x = 0, width = from.Width(), most = tolerance; x < width; ++x)
            to[x] = IsPixelSimilar(colors[x], color, most) ? value : to[x];
    });
    return true;
}

void SelectGrow(CObjSelect& selection, const QImage& layer) {
    constexpr int kTolerance = 30;
    // About ten places along the edge, which itself grows with each of them.
    for (size_t i = 0; i < selection.EdgePixels().size();) {
        // The edge is read afresh for each step because the wand changes it; its points are
        // relative to the selection's origin.
        selection.MagicWand(selection.EdgePixels()[i] + selection.GetOrigin(), kTolerance, layer,
                            Combine::Add);
        // With 200 edge pixels the step is 20; below 10 the division gives 0, and without the
        // minimum of 1 the loop would stand still.
        i += std::max<size_t>(1, selection.EdgePixels().size() / 10);
    }
}

namespace {

constexpr int kGrey = 12;  // channels that lie no further apart make a grey, whose hue is noise

// Saturation weighted by brightness: a fully saturated but dark pixel (255 and 12) gives 12 and
// still counts as grey.
int ChromaOf(const HsvLine& hsv, int i) {
    return hsv.saturation[i] * hsv.value[i] / 255;
}

// Colours are counted in groups of like hue, saturation and value. Each counted by itself, the commonest
// three might make a colour that no pixel has.
constexpr int kHueGroups = 12, kLevelGroups = 8, kGroups = (kHueGroups + 1) * kLevelGroups * kLevelGroups;

int GroupOf(const HsvLine& hsv, int i) {
    const auto level = [](int byte) { return byte * kLevelGroups / 256; };
    const bool grey = ChromaOf(hsv, i) <= kGrey;
    // Hue groups are 30 degrees wide and centred on 0, 30, 60 and so on: 350 gives 4380 / 360 =
    // 12, which wraps to 0, the same group as 10. Greys take the extra group 12.
    const int hue = grey ? kHueGroups : (hsv.hue[i] * kHueGroups + 180) / 360 % kHueGroups;
    return (hue * kLevelGroups + (grey ? 0 : level(hsv.saturation[i]))) * kLevelGroups + level(hsv.value[i]);
}

// The sums need 64 bits: at 255 a pixel, 32 bits would overflow after some 8 million pixels.
struct GroupSum {
    qint64 count = 0, red = 0, green = 0, blue = 0;

    void Add(const GroupSum& other) {
        count += other.count;
        red += other.red;
        green += other.green;
        blue += other.blue;
    }
};

// The mean of the largest group among the selected pixels in `box`; nothing where none of them is visible.
std::optional<QRgb> CommonestColor(const CObjSelect& selection, const ConstRows& layer, const QRect& box) {
    std::array<GroupSum, kGroups> total;
    std::mutex mutex;
    ForEachBand(box.height(), [&](int first, int end) {
        // Each band counts for itself and takes the lock once, when it is done.
        std::array<GroupSum, kGroups> sums;
        for (int y = box.top() + first; y < box.top() + end; ++y)
            for (int left = box.left(); left <= box.right(); left += kLine) {
                const int count = std::min(kLine, box.right() + 1 - left);
                const QRgb* colors = layer[y] + left;
                // The layer and the mask have different origins; `box` must lie inside both, as
                // nothing is checked here.
                const QPoint inMask = QPoint(left, y) - selection.GetOrigin();
                const uchar* mask = selection.GetRow(inMask.y()) + inMask.x();
                const HsvLine hsv(colors, count);
                for (int i = 0; i < count; ++i)
                    if (mask[i] > 128 && qAlpha(colors[i]) != 0)
                        sums[GroupOf(hsv, i)].Add({1, qRed(colors[i]), qGreen(colors[i]), qBlue(colors[i])});
            }
        std::lock_guard lock(mutex);
        for (int i = 0; i < kGroups; ++i) total[i].Add(sums[i]);
    });
    const GroupSum most = std::ranges::max(total, {}, &GroupSum::count);
    // Also keeps the means below from dividing by 0.
    if (most.count == 0) return {};
    const auto mean = [&](qint64 sum) { return static_cast<int>(sum / most.count); };
    return qRgb(mean(most.red), mean(most.green), mean(most.blue));
}

// Marks the visible colours that are like the first of `wanted`.
VEMO_WIDE void MarkAlike(uchar* marks, const QRgb* colors, int count, const HsvLine& wanted) {
    constexpr int kNearHue = 30, kNearSaturation = 64, kNearValue = 25;
    const HsvLine hsv(colors, count);
    const int hue = wanted.hue[0], saturation = wanted.saturation[0], value = wanted.value[0];
    const bool grey = ChromaOf(wanted, 0) <= kGrey;
    for (int i = 0; i < count; ++i) {
        // Hue is a circle: 350 and 10 are 340 apart by subtraction, but 20 the short way round.
        const int apart = std::abs(hsv.hue[i] - hue), chroma = ChromaOf(hsv, i);
        const bool sameColor = (std::min(apart, 360 - apart) < kNearHue) & (chroma > kGrey / 2) &
                               (std::abs(hsv.saturation[i] - saturation) < kNearSaturation);
        // A grey matches by low chroma alone, up to 24, since its hue says nothing. A colour needs
        // a chroma above 6 and a near hue and saturation. Single `&` and `|` keep the loop free of
        // branches.
        const bool alike = (grey & (chroma <= 2 * kGrey)) | (!grey & sameColor);
        marks[i] = alike & (std::abs(hsv.value[i] - value) < kNearValue) & (qAlpha(colors[i]) != 0) ? 255 : 0;
    }
}

}  // namespace

void SelectSimilar(CObjSelect& selection, const QImage& layer) {
    const QRect box = selection.GetRect() & layer.rect();
    if (!selection.IsValid() || box.isEmpty()) return;
    CMaskBitmap alike(layer.rect());
    if (!alike.IsValid()) return;

    const ConstRows from = ReadRows(layer);
    // Empty when no pixel in the box is both visible and selected above 128; the rows below then
    // mark the transparent pixels instead.
    const std::optional<QRgb> color = CommonestColor(selection, from, box);
    const QRgb shown = color.value_or(0);
    const HsvLine wanted(&shown, 1);
    ForEachRow(layer.height(), [&, width = layer.width()](int y) {
        uchar* to = alike.GetRow(y);
        if (color) {
            for (int x = 0; x < width; x += kLine)
                MarkAlike(to + x, from[y] + x, std::min(kLine, width - x), wanted);
        } else {
            std::transform(from[y], from[y] + width, to, [](QRgb c) { return qAlpha(c) == 0 ? 255 : 0; });
        }
    });
    selection.AddMask(alike);
}
