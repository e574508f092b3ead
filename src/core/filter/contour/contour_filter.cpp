/*
 * Distorts a picture, draws effects along the contours of the result, then changes the whole of it
 * again. The settings pick rows from lists of effects, and a row's `draw` is called at contour
 * pixels while its `whole` takes the picture at once. Contours are marked in a map before the
 * first stroke, and the drawing then walks that map row by row. The flags of the chosen rows
 * decide whether bands of the picture can be drawn independently.
 */
#include "core/filter/contour/contour_filter.h"

#include <numeric>

#include "core/base/geometry.h"
#include "core/base/work.h"
#include "core/color/pun_color.h"
#include "core/filter/contour/contour_effects.h"
#include "core/filter/hidden_colors.h"
#include "core/transform/radial_warp.h"

using namespace Qt::Literals::StringLiterals;
using enum ContourEffect::Reads;

ContourCanvas::Discs::Discs() {
    for (int y = 0; y < kMostReach; ++y) {
        for (int x = 0; x < kMostReach; ++x) {
            // The farthest corner, 39 by 39, is 55 away, so a byte is enough.
            distances[y][x] = static_cast<uchar>(GetDistance(QPointF(x, y), {}));
            // As x grows, later writes replace smaller ones, and the widest x nearer than the
            // radius remains. In row 3, x = 4 and x = 5 both have distance 5, so radius 6 ends
            // with half width 5.
            for (int radius = distances[y][x] + 1; radius <= kMostReach; ++radius)
                halfWidths[radius][y] = static_cast<uchar>(x);
        }
    }
}
const ContourCanvas::Discs ContourCanvas::kDiscs;

namespace {

// `all` includes the amount itself, so a count of 1 means that it is strictly the greatest. With a
// tie, as in 200, 200, 10, none prevails, and so a grey has no prevailing colour.
bool Prevails(int amount, std::initializer_list<int> all) {
    return std::ranges::count_if(all, [amount](int other) { return other >= amount; }) == 1;
}
template <int (*Channel)(QRgb)>
bool ColorPrevails(QRgb color) {
    return Prevails(Channel(color), {qRed(color), qGreen(color), qBlue(color)});
}
template <uint8_t InkAmounts::*Ink>
bool InkPrevails(QRgb color) {
    const InkAmounts inks = LookupPunColor(color);
    return Prevails(inks.*Ink, {inks.c, inks.m, inks.y, inks.k});
}

void Fisheye(QImage& picture, const ContourFilter& filter) {
    // Strength 0 … 200 becomes -100 … 100, so 150 gives 50.
    const int amount = filter.DistortStrength - 100;
    FisheyeWarp(picture, WarpArea::Inscribed(picture.size()), amount, amount, filter.HighLevel());
}
int DistortAngle(const ContourFilter& filter) {
    return filter.DistortStrength * 360 / 200;
}
void Swirl(QImage& picture, const ContourFilter& filter) {
    SwirlWarp(picture, WarpArea::Inscribed(picture.size()), DistortAngle(filter), filter.HighLevel());
}
void RadialZoom(QImage& picture, const ContourFilter& filter) {
    const int samples = ZoomSamples(picture.height(), filter.DistortStrength / 2);
    RadialZoomBlur(picture, WarpArea::Inscribed(picture.size()).centre, samples, samples, filter.HighLevel());
}
void RadialRotate(QImage& picture, const ContourFilter& filter) {
    constexpr int kWidest = 359;  // a full turn would count as none
    // Only strength 200 meets the limit: 199 gives 358 degrees, 200 would give 360.
    RadialRotateBlur(picture, WarpArea::Inscribed(picture.size()).centre,
                     std::min(DistortAngle(filter), kWidest), filter.HighLevel());
}

// The contours of a picture, found once, so that nothing that is drawn counts as one.
struct ContourMap {
    // The other two bits are set only together with kContour, so a mark of 0 is enough to tell
    // that a pixel is on no contour.
    enum Mark : uchar { kContour = 1, kOfChannel = 2, kFalls = 4 };

    ContourMap(const QImage& picture, const ContourFilter& filter);

    CMaskBitmap marks;
    std::vector<int> before;  // for each row: the pixels of the channel in the rows below it
};

ContourMap::ContourMap(const QImage& picture, const ContourFilter& filter)
    : marks(FindContours(picture)), before(picture.height()) {
    // The blank row of the list has no test; with it, no pixel is of the channel.
    const auto prevails = ContourChannels().at(filter.channel).run;
    // What lies outside the ellipse of these two stays untouched.
    const auto distort = ContourDistortions().at(filter.distort).whole;
    const bool inEllipse = distort == Fisheye || distort == Swirl;
    const WarpArea ellipse = WarpArea::Inscribed(picture.size());
    const ConstRows rows = RowsToRead(picture);
    // A row writes only its own marks and its own count, so the rows depend on no order among
    // themselves. That is why the counts are summed up only afterwards.
    ForEachRow(rows.Height(), [&](int y) {
        uchar* mark = marks.GetRow(y);
        for (int x = 0; x < rows.Width(); ++x) {
            if (mark[x] == 0) continue;
            // Cleared first, so that a pixel skipped below is left off the contours.
            mark[x] = 0;
            if (qAlpha(rows[y][x]) == 0) continue;
            // The ellipse is asked with rows counted from the bottom: row 0 of 100 is passed as
            // 99.
            if (inEllipse && !ellipse.Contains(x, rows.Height() - 1 - y)) continue;
            const bool ofChannel = prevails && prevails(rows[y][x]);
            const bool falls = x > 0 && EdgeLevel(rows[y][x - 1]) > EdgeLevel(rows[y][x]);
            mark[x] = kContour | (ofChannel ? kOfChannel : 0) | (falls ? kFalls : 0);
            before[y] += ofChannel;
        }
    });
    // Counts of 3, 0, 5 become 0, 3, 3: what a row starts numbering from.
    std::exclusive_scan(before.begin(), before.end(), before.begin(), 0);
}

using Effects = std::vector<const ContourEffect*>;

void DrawAlongRow(ContourCanvas& canvas, const ContourMap& map, const Effects& effects, int y) {
    const uchar* marks = map.marks.GetRow(y);
    // Starting from the map's sum lets a row be drawn without the rows before it, and a pixel gets
    // the same number in whichever band it is drawn.
    int number = map.before[y];
    for (int x = 0, width = canvas.target.Width(); x < width; ++x) {
        if (marks[x] == 0) continue;
        const bool ofChannel = marks[x] & ContourMap::kOfChannel;
        const ContourPixel pixel{x, y, (marks[x] & ContourMap::kFalls) != 0, number};
        // All effects are drawn at one pixel before the next is visited. Those without kChannel
        // ignore the channel and draw at every contour pixel.
        for (const ContourEffect* effect : effects)
            if (ofChannel || !(effect->reads & kChannel)) effect->draw(canvas, pixel);
        number += ofChannel;
    }
}

void DrawAlongContours(QImage& picture, const ContourFilter& filter) {
    const SelfBlend selfBlend(filter.mode);
    // With a mode that changes no colours, the chosen line gives way to row 0.
    Effects effects = {&ContourLines().at(selfBlend.ChangesColors() ? filter.line : 0),
                       &ContourEnhancements().at(filter.enhance), &ContourCombinations().at(filter.combine)};
    // Rows with only a `whole` drop out here; RenderContourEffects runs them.
    std::erase_if(effects, [](const ContourEffect* effect) { return !effect->draw; });
    if (effects.empty()) return;
    // Effects bound to the channel go first at each pixel; within both groups the order stays
    // line, enhancement, combination. Seam lacks kChannel, so ContourShadow is drawn before it
    // although it comes later in the list.
    std::ranges::stable_partition(effects,
                                  [](const ContourEffect* effect) { return effect->reads & kChannel; });

    const ContourMap map(picture, filter);
    // The canvas reads this copy and refers to `selfBlend`, so both must outlive it and its band
    // copies.
    const QImage reference = picture;
    ContourCanvas whole{RowsToFilter(picture), RowsToRead(reference), picture.rect(), filter.Amplitude,
                        filter.HighLevel(),    filter.LowLevel(),     selfBlend,      filter.random};
    const int height = picture.height();
    // These effects read what was drawn before them, so the rows must follow one another from top
    // to bottom.
    if (IsRead(filter, kNeighbours)) {
        WorkPass pass(height);
        for (int y = 0; y < height; ++y, pass.Advance()) DrawAlongRow(whole, map, effects, y);
        return;
    }
    // Each band draws its own part of all that reaches into it, in the same order.
    ForEachBand(height, [&](int first, int end) {
        // A copy gives the band its own `open` and its own `rayMoves`, which is filled while
        // drawing and must not be shared between bands.
        ContourCanvas band = whole;
        band.open = QRect(0, first, picture.width(), end - first);
        // Contours outside the band can reach into it. With amplitude 10, a band of rows 100 to
        // 199 walks rows 80 to 219, while `open` confines the writing to its own rows.
        const int reach = 2 * filter.Amplitude;
        for (int y = std::max(0, first - reach); y < std::min(height, end + reach); ++y) {
            StopIfGivenUp();
            DrawAlongRow(band, map, effects, y);
        }
    });
}

}  // namespace

// The filter stores a row's index, and the blank row counts too: C is 5, not 4. Moving a row
// changes what a stored index selects.
const FilterList<bool(QRgb)>& ContourChannels() {
    static const FilterList<bool(QRgb)> rows = {
        {u"RGB"_s, [](QRgb) { return true; }},
        {u"R"_s, ColorPrevails<qRed>},
        {u"G"_s, ColorPrevails<qGreen>},
        {u"B"_s, ColorPrevails<qBlue>},
        {},
        {u"C"_s, InkPrevails<&InkAmounts::c>},
        {u"M"_s, InkPrevails<&InkAmounts::m>},
        {u"Y"_s, InkPrevails<&InkAmounts::y>},
        {u"K"_s, InkPrevails<&InkAmounts::k>},
    };
    return rows;
}

const std::vector<ContourEffect>& ContourEnhancements() {
    // An effect that reads pixels already drawn needs kNeighbours; without it, bands would be
    // drawn apart and show at their borders.
    constexpr int kPatch = kChannel | kAmplitude | kNeighbours;
    static const std::vector<ContourEffect> rows = {
        {u"无"_s},
        {u"小水珠"_s, kPatch, WaterDrop},
        {u"水中光影"_s, 0, nullptr, ApplyWaterLight},
        {u"水中变形"_s, kAmplitude, nullptr, ApplyWaterDistortion},
        {u"粗糙木刻"_s, kChannel | kAmplitude, RoughWoodcut},
        {u"轮廓反光球面"_s, kPatch, ReflectiveSphere},
        {u"曲面反衬"_s, kPatch | kHigh | kLow, CurvedContrast},
        {u"方形反衬"_s, kPatch, SquareContrast},
        {},
        {u"揪起"_s, kPatch, PinchPatch},
        {u"卷起"_s, kPatch, RollPatch},
        {u"外凸"_s, kPatch, BulgePatch},
        {u"凹陷"_s, kPatch, DentPatch},
        {u"褶皱"_s, kPatch, WrinklePatch},
        {u"菱纹"_s, kPatch, DiamondPatch},
        {u"平色"_s, kPatch, FlatColourPatch},
        {u"缝纹"_s, kAmplitude | kHigh | kNeighbours, Seam},
    };
    return rows;
}

const std::vector<ContourEffect>& ContourCombinations() {
    static const std::vector<ContourEffect> rows = {
        {u"无"_s},
        {u"轮廓阴影"_s, kChannel | kAmplitude | kHigh | kLow, ContourShadow},
        {u"轮廓波浪纹"_s, 0, nullptr, ApplyContourWaves},
        {u"交汇为直纹"_s, kAmplitude, nullptr, ApplyStraightCrossingWaves},
        {u"交汇为卷曲纹"_s, kAmplitude, nullptr, ApplyCurlCrossingWaves},
    };
    return rows;
}

// ContourMap compares these rows with Fisheye and Swirl by address, so another distortion confined
// to the ellipse has to be added there as well.
const std::vector<ContourEffect>& ContourDistortions() {
    static const std::vector<ContourEffect> rows = {
        {u"无"_s},
        {u"鱼眼变形"_s, kHigh, nullptr, Fisheye},
        {u"漩涡变形"_s, kHigh, nullptr, Swirl},
        {u"径向缩放"_s, kHigh, nullptr, RadialZoom},
        {u"径向旋转"_s, kHigh, nullptr, RadialRotate},
    };
    return rows;
}

// Joins the flags of all four rows. ContourShadow (15) with Fisheye (4) and no other effect gives
// 15, which lacks kNeighbours (16), so bands are used.
bool IsRead(const ContourFilter& filter, ContourEffect::Reads what) {
    return (ContourLines().at(filter.line).reads | ContourEnhancements().at(filter.enhance).reads |
            ContourCombinations().at(filter.combine).reads | ContourDistortions().at(filter.distort).reads) &
           what;
}

void RenderContourEffects(QImage& picture, const ContourFilter& filter) {
    WithoutHiddenColors(picture, [&] {
        const auto change = [&](const ContourEffect& effect) {
            if (effect.whole) effect.whole(picture, filter);
        };
        // Must come before the drawing, since contours are sought in the distorted picture.
        change(ContourDistortions().at(filter.distort));
        DrawAlongContours(picture, filter);
        // Runs after the drawing, so these changes take in the drawn effects too, the combination
        // last.
        change(ContourEnhancements().at(filter.enhance));
        change(ContourCombinations().at(filter.combine));
    });
}
