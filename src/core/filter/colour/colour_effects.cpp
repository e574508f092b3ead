// The main effects of the colour page.

#include <span>

#include "core/adjust/recolor.h"
#include "core/base/spline_curve.h"
#include "core/color/color_triple.h"
#include "core/effect/relief.h"
#include "core/filter/color_mix.h"
#include "core/filter/colour/colour_filter.h"
#include "core/filter/hsv_pass.h"
#include "core/picture/box_mean.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// So far from the grey that the strength names, a pixel is still tinted.
constexpr int kBand = 30;

int StrengthLevel(const ColourFilter& filter) {
    return PercentToByte(filter.EffectStrength);
}
int ReliefGain(const ColourFilter& filter) {
    // Strengths below 5 give 0, so callers that need some relief set their own minimum.
    return filter.EffectStrength / 5;
}
// Falls from 255 at the focus to 0 at kBand: a distance of 15 gives 255 - 127 = 128. Beyond kBand
// it turns negative, which the callers must either cut off or want.
int BandWeight(int distance) {
    return 255 - distance * 255 / kBand;
}

// The hue and saturation of the swatch at every brightness.
class SwatchShades {
  public:
    // Works out all 256 brightnesses once, so that a pixel costs one lookup. The value is the
    // index and must lie within 0 … 255.
    explicit SwatchShades(QRgb swatch) {
        const CColorTriple hsv = CColorTriple::Of(swatch).RgbToHsv();
        for (int value = 0; value < 256; ++value)
            m_shades[value] = CColorTriple{hsv.r, hsv.g, value}.HsvToRgb().ToRgb();
    }
    QRgb operator()(QRgb pixel, int value) const { return WithAlphaOf(m_shades[value], pixel); }

  private:
    std::array<QRgb, 256> m_shades;
};

// Dark pixels are pressed together; the others take their brightness from the curve, by their row.
void ApplyGradientRender(QImage& picture, const ColourFilter& filter) {
    const FilterCurve curve =
        filter.GradientCurve.empty()
            ? CSplineCurve({{kCurveStart, kCurveStart}, {148, 148}, {kCurveEnd, kCurveEnd}}).Generate()
            : filter.GradientCurve;
    const Rows rows = RowsToFilter(picture);
    std::vector<int> ofRow(rows.Height());
    // Spreads the points of the curve over the height and takes their x as brightness. With 256
    // points and 100 rows, row 50 takes point 255 * 50 / 100 = 127.
    for (int y = 0; y < rows.Height(); ++y) ofRow[y] = curve[(curve.size() - 1) * y / rows.Height()].x();
    const auto isDark = [limit = StrengthLevel(filter)](QRgb pixel) { return MeanGrey(pixel) <= limit; };
    // Lifts black to 50 and narrows the range: 120 becomes 100 and 255 becomes 156.
    const auto pressed = [](int value) { return value * 50 / 120 + 50; };

    if (!filter.mono) {
        // Leaves the light rows a floor of 50 as well: the start of the scale gives 50, and
        // kCurveEnd gives 255.
        for (int& x : ofRow) x = ClampToByte(x * 205 / kCurveEnd + 50);
        return ChangeHsv(picture, [rows, isDark, pressed, light = ofRow.data()](HsvInLine hsv, int x, int y) {
            const int level = light[y];
            hsv.value = isDark(rows[y][x]) ? pressed(hsv.value) : level;
        });
    }
    ForEachRow(rows.Height(), [&](int y) {
        for (QRgb& pixel : std::span(rows[y], rows.Width())) {
            const int level = isDark(pixel) ? pressed(StrongestChannel(pixel)) : ofRow[y] * 205 / 255;
            // Ignores the pixel's own channel and goes 120 / 255 of the way from the swatch to the
            // level: a level of 200 and a swatch channel of 100 give 100 + 47 = 147.
            pixel = MapChannels(pixel, filter.SwatchColour,
                                [level](int, int swatch) { return (level - swatch) * 120 / 255 + swatch; });
        }
    });
}

// Every pixel becomes `merge(its colour or its shade of the swatch, its grey)`.
template <class Merge>
void MergeByGrey(QImage& picture, const ColourFilter& filter, const Merge& merge) {
    // Without mono the merge gets the pixel itself; below, it gets the swatch at the pixel's grey,
    // so the original hue is gone before merging.
    if (!filter.mono)
        return ChangePixels(picture, [merge](QRgb pixel) { return merge(pixel, MeanGrey(pixel)); });
    ChangePixels(picture, [merge, shades = SwatchShades(filter.SwatchColour)](QRgb pixel) {
        const int grey = MeanGrey(pixel);
        return merge(shades(pixel, grey), grey);
    });
}

// Pixels lighter than the strength move towards the swatch, darker ones away from it.
void ApplyColourMerge(QImage& picture, const ColourFilter& filter) {
    const int strength = filter.EffectStrength;
    const QRgb swatch = filter.SwatchColour;
    const auto merge = [=](QRgb pixel, int grey) {
        // At a strength of 50, a grey of 150 moves by 10000 / 12750, about 78 per cent, a grey of
        // 50 not at all, and a grey of 20 gets a negative part. A strength of 0 would make the
        // divisor 0, hence the branch below.
        if (strength > 0) return MixColorsByPart(pixel, swatch, (grey - strength) * 100, 255 * strength);
        // Gives channels of just 0 or 255: with a swatch channel of 200, a channel of 100 becomes
        // 255 and one of 220 becomes 0. Black greys stay black.
        return MapChannels(pixel, swatch, [grey](int c, int to) { return grey > 0 && to > c ? 255 : 0; });
    };
    // Each channel goes its own way, so that a table for each grey holds all results.
    std::vector<QRgb> merged(256 * 256);
    // The low 8 bits of the index are the channel value, copied into all three channels, and the
    // rest is the grey. Entry 150 * 256 + 40 thus holds what a red, green or blue of 40 becomes at
    // a grey of 150.
    for (int i = 0; i < 256 * 256; ++i) merged[i] = merge(i % 256 * 0x010101, i / 256);
    MergeByGrey(picture, filter, [tables = merged.data()](QRgb pixel, int grey) {
        const QRgb* table = tables + grey * 256;
        return qRgba(qRed(table[qRed(pixel)]), qGreen(table[qGreen(pixel)]), qBlue(table[qBlue(pixel)]),
                     qAlpha(pixel));
    });
}

void ApplyFocusColourMerge(QImage& picture, const ColourFilter& filter) {
    MergeByGrey(picture, filter,
                [swatch = filter.SwatchColour, focus = StrengthLevel(filter)](QRgb pixel, int grey) {
                    // The weight is negative further than kBand from the focus; cut to 0, it
                    // leaves those pixels untinted.
                    return MixColors(pixel, swatch, std::max(0, BandWeight(std::abs(grey - focus))));
                });
}

// Takes the picture by value, so the caller keeps its own unembossed.
QImage Embossed(QImage picture, const ColourFilter& filter) {
    EmbossImage(picture, std::max(2, ReliefGain(filter)));
    return picture;
}

// Gives the light half of a grey picture its own relief.
void ApplyReliefTint(QImage& greys, const ColourFilter& filter) {
    // The relief is made from the greys before the loop brightens them.
    const QImage embossed = Embossed(greys, filter);
    const ConstRows relief = RowsToRead(embossed);
    const Rows rows = RowsToFilter(greys);
    ForEachRow(rows.Height(), [&, weight = StrengthLevel(filter)](int y) {
        for (int x = 0, width = rows.Width(); x < width; ++x) {
            const int lit = std::min(255, StrongestChannel(relief[y][x]) + 50);
            // Pixels up to 128 get a weight of 0 and stay as they are; the lighter ones move
            // towards the relief, raised by 50, the more the greater the strength.
            rows[y][x] =
                MixColors(rows[y][x], qRgb(lit, lit, lit), StrongestChannel(rows[y][x]) > 128 ? weight : 0);
        }
    });
}

// The colours of the picture over a blurred, embossed brightness.
void ApplyStackedShapes(QImage& picture, const ColourFilter& filter) {
    // The blur comes before the relief, so that only broad shapes leave edges, and it works on a
    // copy because the colours are still needed below.
    QImage greys = picture;
    BoxBlur(greys, filter.EffectStrength / 2, filter.EffectStrength / 2);
    Desaturate(greys);
    ApplyReliefTint(greys, filter);
    // In mono the shapes replace the picture, and each grey then picks its shade of the swatch.
    if (filter.mono) {
        picture = std::move(greys);
        return MergeByGrey(picture, filter, [](QRgb shade, int) { return shade; });
    }
    const ConstRows shapes = RowsToRead(greys);
    // Hue and saturation stay those of the sharp picture.
    ChangeHsv(picture, [&](HsvInLine hsv, int x, int y) { hsv.value = MeanGrey(shapes[y][x]); });
}

// Where a pixel is clearly lighter than its right neighbour, the relief becomes its brightness.
void ApplyMetalTraces(QImage& picture, const ColourFilter& filter) {
    const SwatchShades shades(filter.SwatchColour);
    constexpr int kEven = 128;  // the relief of ground without edges, which never gleams
    // The least distance of 1 keeps even ground below the threshold at a strength of 0 too.
    const int gain = ReliefGain(filter), threshold = kEven + std::max(1, filter.EffectStrength);
    const Rows rows = RowsToFilter(picture);
    // The last row and the last column stay unchanged, in mono as well.
    ForEachRow(rows.Height() - 1, [&](int y) {
        QRgb* row = rows[y];
        // Going from left to right allows work in place: the right neighbour still has its old
        // colour when it is read.
        for (int x = 0; x < rows.Width() - 1; ++x) {
            // At a strength of 50 the gain is 10 and the threshold 178. A pixel whose channel sum
            // is 30 above its neighbour's gets 10 * 10 + 128 = 228 and gleams.
            const int relief =
                ClampToByte(gain * ((ChannelSum(row[x]) - ChannelSum(row[x + 1])) / 3) + kEven);
            if (filter.mono) {
                row[x] = shades(row[x], relief >= threshold ? relief : MeanGrey(row[x]));
            } else if (relief >= threshold) {
                const CColorTriple hsv = CColorTriple::Of(row[x]).RgbToHsv();
                row[x] = CColorTriple{hsv.r, hsv.g, relief}.HsvToRgb().ToRgb(qAlpha(row[x]));
            }
        }
    });
}

// Tints where a smoothed relief has the grey that the strength names, with a faint counter-tint beside it.
void ApplyPlastic(QImage& picture, const ColourFilter& filter) {
    constexpr int kRim = 3;
    const int side = std::max(1, ReliefGain(filter)) + 1, focus = StrengthLevel(filter);
    const QImage smoothed =
        BoxMean(Embossed(picture, filter),
                {.width = side, .height = side, .above = side - 1, .edge = Edge::Inside, .keepAlpha = true});
    const SwatchShades shades(filter.SwatchColour);
    const ConstRows relief = RowsToRead(smoothed);
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&](int y) {
        for (int x = 0; x < rows.Width(); ++x) {
            QRgb& pixel = rows[y][x];
            int grey = MeanGrey(relief[y][x]);
            if (filter.mono) {
                // Mono takes the lighter of relief and picture, and this grey both picks the shade
                // and decides on the tint.
                grey = std::max(grey, MeanGrey(pixel));
                pixel = shades(pixel, grey);
            }
            const int distance = std::abs(grey - focus);
            // Lets distances of 31 and 32 through, where the weight is -8 and -17: this small step
            // away from the swatch is the counter-tint. At 30 the weight is 0.
            if (distance < kBand + kRim)
                pixel = MixColorsByPart(pixel, filter.SwatchColour, BandWeight(distance));
        }
    });
}

void ApplyRaisedRelief(QImage& picture, const ColourFilter& filter) {
    EdgeReliefImage(picture, ReliefGain(filter));
}

void ApplySunkenRelief(QImage& picture, const ColourFilter& filter) {
    EdgeReliefImage(picture, ReliefGain(filter), true);
}

}  // namespace

// The swatch use follows what the functions read: ForMono where the swatch matters in mono alone,
// Always where it tints in both cases, and none for the two reliefs. The first row has a label but
// no function.
const std::vector<ColourEffect>& ColourEffects() {
    using enum SwatchUse;
    static const std::vector<ColourEffect> rows = {
        {u"无"_s},
        {u"渐变渲染"_s, ApplyGradientRender, ForMono, true},
        {u"颜色合并"_s, ApplyColourMerge, Always},
        {u"焦点区域颜色合并"_s, ApplyFocusColourMerge, Always},
        {u"堆砌形状"_s, ApplyStackedShapes, ForMono},
        {u"金属痕迹"_s, ApplyMetalTraces, ForMono},
        {u"塑料"_s, ApplyPlastic, Always},
        {u"正刻"_s, ApplyRaisedRelief},
        {u"反刻"_s, ApplySunkenRelief},
    };
    return rows;
}
