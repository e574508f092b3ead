/*
 * Runs the modes that the two directions choose, then the tone pass, on one picture. ApplyClarity
 * looks the modes up in the table of ClarityModes, whose rows are thin adapters: each turns
 * degrees, spans and ranges into the sides, angles, centres or sample counts that the shared
 * effects take. Blur, weathering and ripple do their own work on rows here. Whatever a mode leaves
 * in the picture is the input of the next one and of the tone pass.
 */
#include "core/filter/clarity/clarity_filter.h"

#include <cmath>
#include <set>

#include "core/base/ray_fan.h"
#include "core/effect/mosaic.h"
#include "core/effect/oil_paint.h"
#include "core/effect/scatter.h"
#include "core/filter/clarity/clarity_tone.h"
#include "core/filter/hidden_colors.h"
#include "core/picture/box_mean.h"
#include "core/picture/pixel_pass.h"
#include "core/transform/radial_warp.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A side of the tiles or windows of a mode: one pixel for so many per cent away from 100.
int Side(const ClarityGroup& group, int percentEach, int least) {
    // The sign of the distance is dropped: with 5 per cent each, the degrees 60 and 140 both give
    // 40 / 5 = 8. `least` holds near 100, where the quotient falls to 0.
    return std::max(least, std::abs(group.Away()) / percentEach);
}

void ApplyBoxBlur(QImage& picture, const ClarityFilter& filter) {
    const auto side = [](const ClarityGroup& group) {
        // A direction that chose another mode gets a side of 1, so the blur stays out of it.
        return group.mode == kClarityBlur ? Side(group, 10, 1) : 1;
    };
    // Around the pixel; where a side is even, the box leans to the right or upwards.
    const int width = side(filter.horizontal), height = side(filter.vertical);
    picture = BoxMean(
        picture,
        {.width = width, .height = height, .left = (width - 1) / 2, .above = height / 2, .keepAlpha = true});
}

// Channel by channel; 201 samples at most, so that 16 bits hold their sum.
VEMO_WIDE void AddChannels(uint16_t* __restrict sums, const QRgb* pixels, int count) {
    // The bound holds because 201 * 255 = 51255 is below 65536.
    const auto* channels = reinterpret_cast<const uchar*>(pixels);
    for (int i = 0; i < 4 * count; ++i) sums[i] += channels[i];
}

// Adds the pixels `left` … `left + count - 1` of a row, whose ends go on beyond it.
void AddRun(uint16_t* sums, const QRgb* row, int width, int left, int count) {
    // Splits the run into samples before the row, inside it and after it; the outer ones repeat
    // the end pixels. With a width of 100, left = 95 and count = 10, `before` is 0 and `inside` is
    // 5, so the last five take pixel 99. For a run wholly outside, `inside` equals `before` and
    // the middle part is skipped.
    const int before = std::clamp(-left, 0, count), inside = std::clamp(width - left, before, count);
    for (int i = 0; i < before; ++i) AddChannels(sums + 4 * i, row, 1);
    if (inside > before) AddChannels(sums + 4 * before, row + left + before, inside - before);
    for (int i = inside; i < count; ++i) AddChannels(sums + 4 * i, row + width - 1, 1);
}

// Each pixel becomes the mean of a line from itself to the offset that the degrees give.
void ApplyWeathering(QImage& picture, const ClarityFilter& filter) {
    constexpr int kRun = 1024;
    std::vector<QPoint> offsets;
    ForEachStep(Walk({filter.horizontal.Away(), filter.vertical.Away()}, {}), WalkEnd::Included,
                [&](QPoint offset, int) { offsets.push_back(offset); });
    const float share = 1.0f / offsets.size();
    // Lines reach into other rows and pixels, so the means must come from the unchanged picture
    // and not from results already written.
    const QImage before = picture;
    const ConstRows from = RowsToRead(before);
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&](int y) {
        for (int left = 0; left < rows.Width(); left += kRun) {
            const int count = std::min(kRun, rows.Width() - left);
            uint16_t sums[4 * kRun] = {};
            // Adds one offset for the whole run at a time, so that the inner loop goes through
            // neighbouring bytes.
            for (const QPoint offset : offsets)
                AddRun(sums, from[std::clamp(y + offset.y(), 0, rows.Height() - 1)], rows.Width(),
                       left + offset.x(), count);
            // The half keeps an exact quotient from falling just below itself.
            const auto mean = [&](int i) { return static_cast<int>((sums[i] + 0.5f) * share); };
            QRgb* pixels = rows[y] + left;
            for (int i = 0; i < count; ++i)
                pixels[i] = qRgba(mean(4 * i + 2), mean(4 * i + 1), mean(4 * i), qAlpha(pixels[i]));
        }
    });
}

// Shifts along a cosine between 0 and twice `half`. The whole count covers span * pi / 10 radians,
// so a span of 100 gives five waves; a degree of 200 gives a half of 10 and shifts up to 20.
std::vector<int> RippleShifts(const ClarityGroup& group, int count) {
    const int half = Side(group, 5, 4) / 2;
    const double step = group.span * std::numbers::pi / count / 10;
    std::vector<int> shifts(count);
    for (int i = 0; i < count; ++i) shifts[i] = static_cast<int>((1 - std::cos(128 + i * step)) * half);
    return shifts;
}

void ApplyRipple(QImage& picture, const ClarityFilter& filter) {
    // Needed because the least side of 4 would still shift by up to 4 pixels at a degree of 100.
    // When just one direction is away from 100, the other ripples with that least side.
    if (filter.horizontal.Away() == 0 && filter.vertical.Away() == 0) return;
    const Rows rows = RowsToFilter(picture);
    ShiftColumns(rows, RippleShifts(filter.horizontal, rows.Width()), rows.Height());
    ShiftRows(rows, RippleShifts(filter.vertical, rows.Height()), rows.Width());
}

// The spans place the centre, from the bottom left corner; the ranges narrow the ellipse.
WarpArea AreaOf(const QImage& picture, const ClarityFilter& filter) {
    // A span of 100 puts the centre in the middle. In 400 x 300 pixels, spans of 100 and 50 give x
    // = 200 and up = 75, so the centre is at (200, 224) and the size is 200.
    const int x = picture.width() * filter.horizontal.span / 200,
              up = picture.height() * filter.vertical.span / 200;
    return {{x, picture.height() - 1 - up},
            double(std::max(x, up)),
            filter.horizontal.range / 100.0,
            filter.vertical.range / 100.0};
}

// Each direction adds up to 90 degrees, and opposite signs cancel: distances of 50 and -50 give 45
// - 45 = 0.
int AngleOf(const ClarityFilter& filter) {
    return filter.horizontal.Away() * 180 / 200 + filter.vertical.Away() * 180 / 200;
}

void ApplyCone(QImage& picture, const ClarityFilter& filter) {
    FisheyeWarp(picture, AreaOf(picture, filter), filter.horizontal.Away(), filter.vertical.Away());
}

void ApplySwirl(QImage& picture, const ClarityFilter& filter) {
    SwirlWarp(picture, AreaOf(picture, filter), AngleOf(filter));
}

void ApplyRadialZoom(QImage& picture, const ClarityFilter& filter) {
    RadialZoomBlur(picture, AreaOf(picture, filter).centre,
                   ZoomSamples(picture.width(), std::abs(filter.horizontal.Away())),
                   ZoomSamples(picture.height(), std::abs(filter.vertical.Away())));
}

void ApplyRadialBlur(QImage& picture, const ClarityFilter& filter) {
    RadialRotateBlur(picture, AreaOf(picture, filter).centre, std::abs(AngleOf(filter)));
}

void ApplyOilPaint(QImage& picture, const ClarityFilter& filter) {
    OilPaintImage(picture, Side(filter.horizontal, 5, 1), Side(filter.vertical, 5, 1));
}

void ApplyMosaic(QImage& picture, const ClarityFilter& filter) {
    MosaicImage(picture, Side(filter.horizontal, 2, 4), Side(filter.vertical, 2, 4));
}

void ApplyGlassBlocks(QImage& picture, const ClarityFilter& filter) {
    GlassBlocksImage(picture, Side(filter.horizontal, 1, 4), Side(filter.vertical, 1, 4));
}

void ApplyJitter(QImage& picture, const ClarityFilter& filter) {
    // Drawing from a copy leaves the filter as it was, so the same filter starts from the same
    // state each time.
    Random random = filter.random;
    JitterImage(picture, Side(filter.horizontal, 1, 2), Side(filter.vertical, 1, 2), random);
}

void ApplySpray(QImage& picture, const ClarityFilter& filter) {
    Random random = filter.random;
    SprayImage(picture, Side(filter.horizontal, 5, 3), Side(filter.vertical, 5, 3), random);
}

// Wraps a mode in a function of the same signature, so that the table can hold it like a plain
// one.
template <void (*kMode)(QImage&, const ClarityFilter&)>
void FromWhatIsSeen(QImage& picture, const ClarityFilter& filter) {
    WithoutHiddenColors(
        picture, [&] { kMode(picture, filter); }, kFaintestInMeans);
}

}  // namespace

// A mode's number is its row here, so the order must agree with the constants in the header, and
// it also decides which of two modes runs first.
const std::vector<ClarityMode>& ClarityModes() {
    using enum ClarityMode::Values;
    static const std::vector<ClarityMode> rows = {
        {u"无"_s},
        {u"锐化"_s, kDegree, ApplySharpen},
        {u"模糊"_s, kDegree, FromWhatIsSeen<ApplyBoxBlur>},
        {u"风化"_s, kDegree, FromWhatIsSeen<ApplyWeathering>},
        {u"波纹"_s, kSpan, ApplyRipple},
        {u"锥形"_s, kRange, ApplyCone},
        {u"漩涡"_s, kRange, ApplySwirl},
        {u"径向缩放"_s, kSpan, ApplyRadialZoom},
        {u"径向模糊"_s, kSpan, ApplyRadialBlur},
        {u"油画"_s, kDegree, ApplyOilPaint},
        {u"马赛克"_s, kDegree, FromWhatIsSeen<ApplyMosaic>},
        {u"玻璃片"_s, kDegree, ApplyGlassBlocks},
        {u"模糊玻璃"_s, kDegree, ApplyJitter},
        {u"碎片模糊"_s, kDegree, FromWhatIsSeen<ApplySpray>},
    };
    return rows;
}

void ApplyClarity(QImage& picture, const ClarityFilter& filter) {
    WithoutHiddenColors(picture, [&] {
        // The set sorts the modes and drops a repeated one: 3 and 1 run as 1, then 3, and 2 and 2
        // run once. Row 0 has no function and is passed over.
        for (const int mode : std::set{filter.horizontal.mode, filter.vertical.mode})
            if (const auto run = ClarityModes().at(mode).run) run(picture, filter);
        ApplyContourAndSurface(picture, filter);
    });
}
