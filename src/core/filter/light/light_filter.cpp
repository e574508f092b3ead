/*
 * Corrects the light of a picture in place: ApplyLightEffect runs up to five corrections in a
 * fixed order, then an optional spreading of the tones chosen from LightRanges. Gamma blends in a
 * recoloured copy, highlights and shadows share ScaleTones, saturation goes through HSV, and
 * contrast is handed to ApplyToneAdjustments. The steps share nothing but the picture, so each one
 * also inherits the rounding of those before it.
 */
#include "core/filter/light/light_filter.h"

#include "core/adjust/luminance.h"
#include "core/adjust/tone.h"
#include "core/filter/color_mix.h"
#include "core/filter/hsv_pass.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Has to match the defaults in LightFilter, or an untouched filter would change the picture.
constexpr int kAtRest = 100;

// Mixes in up to a quarter of a more colourful picture with evenly spread, curved tones.
void ApplyGamma(QImage& picture, int gamma) {
    // The divisor falls from about 254 at gamma 1 through 127.5 at 100 to 0 at 200, where the
    // lower limit of 1 prevents a division by zero.
    const double divisor = std::max(1.0, 255 - std::max(1, gamma) * 255 / 200.0);
    const int away = std::abs(gamma - kAtRest);
    // Faint colours get the most; a grey has no hue and gets none.
    const ByteTable saturation =
        TableOf([](int s) { return std::max(std::min(20, 3 * s), s + s * s / 128); });
    const ByteTable value =
        TableOf([=](int v) { return std::max(v * v / divisor, away * (255 - v) / 200.0); });

    QImage vivid = picture;
    Equalize(vivid);
    const Rows rows = RowsToFilter(picture), other = RowsToFilter(vivid);
    ForEachRow(rows.Height(), [&](int y) {
        for (int x = 0, width = rows.Width(); x < width; ++x)
            other[y][x] = MapChannels(rows[y][x], other[y][x], [](int p, int e) { return (p + e) / 2; });
    });
    ChangeHsv(vivid, [&](HsvInLine hsv, int, int) {
        hsv.saturation = saturation[hsv.saturation];
        hsv.value = value[hsv.value];
    });
    // The weight grows with the distance from 100 in either direction, up to 100 * 128 / 200 = 64.
    ForEachRow(rows.Height(), [&, weight = away * 128 / 200](int y) {
        for (int x = 0, width = rows.Width(); x < width; ++x)
            rows[y][x] = MixColors(rows[y][x], other[y][x], weight);
    });
}

// Scales the pixels on one side of middle grey (+1 the light one, -1 the dark), the more the farther from it.
void ScaleTones(QImage& picture, int percent, int side) {
    // At 50 per cent the factor is 64, so a light grey of 192 aims at 96 with a weight of 64 * 255
    // / 128 = 127. Greys on the other side give a negative product and so a weight of 0.
    ChangePixels(picture, [factor = percent * 128 / 100, side](QRgb pixel) {
        const int weight = std::max(0, side * (MeanGrey(pixel) - 128)) * 255 / 128;
        return MixColors(pixel, MapChannels(pixel, [factor](int c) { return c * factor / 128; }), weight);
    });
}

void ApplyHighlights(QImage& picture, int percent) {
    ScaleTones(picture, percent, +1);
}

void ApplyShadows(QImage& picture, int percent) {
    ScaleTones(picture, percent, -1);
}

void ApplySaturation(QImage& picture, int percent) {
    const ByteTable scaled = BrightnessTable(percent);
    ChangeHsv(picture, [&](HsvInLine hsv, int, int) { hsv.saturation = scaled[hsv.saturation]; });
}

void ApplyContrast(QImage& picture, int percent) {
    ApplyToneAdjustments(picture, {.contrast = percent});
}

}  // namespace

const FilterList<bool(QImage&)>& LightRanges() {
    // LightFilter::range is an index into these rows, so their order has to stay.
    static const FilterList<bool(QImage&)> rows = {{u"正常"_s},
                                                   {u"正常化"_s, AutoContrast},
                                                   {u"直方图扩展"_s, StretchLuminance},
                                                   {u"直方图均化"_s, Equalize}};
    return rows;
}

void ApplyLightEffect(QImage& picture, const LightFilter& filter) {
    if (filter.GammaValue != kAtRest) ApplyGamma(picture, filter.GammaValue);
    if (filter.HighlightValue != kAtRest) ApplyHighlights(picture, filter.HighlightValue);
    if (filter.ShadowValue != kAtRest) ApplyShadows(picture, filter.ShadowValue);
    if (filter.SaturationValue != kAtRest) ApplySaturation(picture, filter.SaturationValue);
    if (filter.ContrastValue != kAtRest) ApplyContrast(picture, filter.ContrastValue);
    // The first row carries no function, so a range of 0 leaves the picture as it is.
    if (const auto range = LightRanges().at(filter.range).run) range(picture);
}
