#include "core/effect/color_adjustment.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <vector>

#include "core/adjust/luminance.h"
#include "core/adjust/shadow_highlight.h"
#include "core/color/color_triple.h"
#include "core/picture/mix_colors.h"
#include "core/picture/pixel_pass.h"

namespace {

using Tint = ColorAdjustment::Tint;
using Color = CColorTriple;
constexpr int kNeutral = 100, kAllLevels = 200;

template <class Change>
Color EachChannel(Color c, const Change& change) {
    return {change(c.r), change(c.g), change(c.b)};
}

// Per cent as a factor over 128.
int Factor(int percent) {
    return percent * 128 / 100;
}
int Scaled(int value, int factor) {
    return std::min(255, value * factor / 128);
}
int Contrasted(int value, int factor) {
    return ClampToByte(((value - 128) * factor + 128 * 128) / 128);
}
int Grey(Color c) {
    return (c.r + c.g + c.b) / 3;
}

Color Tinted(Color color, const Tint& tint) {
    const auto [h, s, value] = color.RgbToHsv();
    const int hue = (h + tint.hue * 360 / 100) % 360, saturation = ClampToByte(s * tint.saturation / 100);
    const Color plain = Color{hue, saturation, value}.HsvToRgb();
    if (tint.contrast == kNeutral) return plain;
    const int changed = ClampToByte(value * tint.contrast / 100);
    const Color target = EachChannel(Color{hue, saturation, changed}.HsvToRgb(),
                                     [factor = Factor(value)](int c) { return Contrasted(c, factor); });
    const int weight = std::abs(tint.contrast - kNeutral) + value - changed;
    return {MixLevelsByPart(plain.r, target.r, weight), MixLevelsByPart(plain.g, target.g, weight),
            MixLevelsByPart(plain.b, target.b, weight)};
}

// The same where `channel` is the largest. There, less contrast is much milder.
Color TintedWhereLargest(Color color, int channel, Tint tint) {
    if (channel < std::max({color.r, color.g, color.b})) return color;
    if (tint.contrast < kNeutral) tint.contrast = tint.contrast * 35 / 100 + 65;
    return Tinted(color, tint);
}

int LevelStep(int levels) {
    return std::max(2, (kAllLevels - levels) * 255 / kAllLevels);
}

// What brightness, lightness and the posterizing of tones make of a channel.
ByteTable ToneTable(const ColorAdjustment& values) {
    return TableOf([&](int c) {
        c = Scaled(c, Factor(values.brightness));
        if (const int middle = Factor(values.lightness); values.lightness != kNeutral)
            c = std::min(255, c <= 128 ? c * middle / 128 : middle + (c - 128) * (255 - middle) / 128);
        return values.toneLevels == kAllLevels ? c : c - c % LevelStep(values.toneLevels);
    });
}

Color Posterized(Color color, const ColorAdjustment& values) {
    // Pale colours keep some saturation, but get no more than they had: greys stay grey.
    constexpr int kLeastSaturation = 20;
    auto [hue, saturation, value] = color.RgbToHsv();
    if (values.saturationLevels != kAllLevels) {
        const int step = LevelStep(values.saturationLevels);
        saturation = std::max(saturation - saturation % step, std::min(saturation, kLeastSaturation));
        value -= value % step;
    }
    if (values.valueLevels != kAllLevels) value -= value % LevelStep(values.valueLevels);
    return Color{hue, saturation, value}.HsvToRgb();
}

Color GreyBrightened(Color color, int percent) {
    const int factor = Scaled(Grey(color), Factor(percent));
    const int weight = std::min(255, std::abs(percent - kNeutral) * 510 / 100);
    return EachChannel(color, [=](int c) { return MixLevelsByPart(c, Scaled(c, factor), weight); });
}

Color GreyContrasted(Color color, int percent) {
    const int factor = Scaled(Grey(color), Factor(percent));
    const int weight = std::min(255, 2 * PercentToByte(std::abs(percent - kNeutral)));
    return EachChannel(color, [=](int c) { return MixLevelsByPart(c, Contrasted(c, factor), weight); });
}

// Contrast below a threshold that rises with the amount, brightness above it. Around the threshold one fades
// into the other, so that no contour is drawn.
Color GreyStretched(Color color, int percent) {
    constexpr int kFade = 16;  // greys, either way
    const int grey = Grey(color), factor = Scaled(grey, Factor(percent)),
              amount = std::abs(percent - kNeutral);
    const int light = ClampToByte((grey - percent * 255 / 200 + kFade) * 255 / (2 * kFade));
    return EachChannel(color, [=](int c) {
        return MixLevelsByPart(MixLevelsByPart(c, Contrasted(c, factor), amount * grey / 100),
                               MixLevelsByPart(c, Scaled(c, factor), amount * factor / 100), light);
    });
}

// The steps that look at each pixel alone and are not neutral, in their order. Each changes a line.
std::vector<std::function<void(QRgb*, int)>> StepsOf(const ColorAdjustment& v) {
    std::vector<std::function<void(QRgb*, int)>> steps;
    const auto step = [&steps](bool wanted, auto change) {
        if (!wanted) return;
        steps.push_back([change](QRgb* colors, int count) {
            for (int i = 0; i < count; ++i) colors[i] = change(Color::Of(colors[i])).ToRgb();
        });
    };
    step(v.red != Tint(), [&v](Color c) { return TintedWhereLargest(c, c.r, v.red); });
    step(v.green != Tint(), [&v](Color c) { return TintedWhereLargest(c, c.g, v.green); });
    step(v.blue != Tint(), [&v](Color c) { return TintedWhereLargest(c, c.b, v.blue); });
    step(v.all != Tint(), [&v](Color c) { return Tinted(c, v.all); });
    step(v.brightness != kNeutral || v.lightness != kNeutral || v.toneLevels != kAllLevels,
         [table = ToneTable(v)](Color c) {
             return Color{table[c.r], table[c.g], table[c.b]};
         });
    step(v.saturationLevels != kAllLevels || v.valueLevels != kAllLevels,
         [&v](Color c) { return Posterized(c, v); });
    step(v.greyBrightness != kNeutral, [&v](Color c) { return GreyBrightened(c, v.greyBrightness); });
    step(v.greyContrast != kNeutral, [&v](Color c) { return GreyContrasted(c, v.greyContrast); });
    step(v.greyStretch != kNeutral, [&v](Color c) { return GreyStretched(c, v.greyStretch); });
    return steps;
}

}  // namespace

void AdjustColors(QImage& picture, const ColorAdjustment& values) {
    if (const auto steps = StepsOf(values); !steps.empty())
        ChangeLines(picture, [&](QRgb* colors, int count) {
            for (const auto& step : steps) step(colors, count);
        });
    AdjustBrightness(picture, values.whiteStretch - kNeutral);
    if (values.shadows == kNeutral && values.highlights == kNeutral && values.contrast == kNeutral) return;
    // Dark tones spread when the light ones are pressed, and the other way round.
    ShadowHighlight(picture, {.shadowAmount = values.highlights - kNeutral,
                              .highlightAmount = values.shadows - kNeutral,
                              .highlightThreshold = (values.shadows - kNeutral) * 40 / 100,
                              .brightness = values.contrast,
                              .contrast = values.contrast});
}
