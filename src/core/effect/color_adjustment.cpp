#include "core/effect/color_adjustment.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <vector>

#include "core/adjust/luminance.h"
#include "core/adjust/shadow_highlight.h"
#include "core/color/color_triple.h"
#include "core/color/hsv_line.h"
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

// Hue and saturation. What is at rest is left out, so that no conversion costs it a level.
void Recolor(QRgb* colors, int count, const Tint& tint) {
    const int turn = tint.hue * 360 / 100 % 360;
    if (turn == 0 && tint.saturation == kNeutral) return;
    HsvLine hsv(colors, count);
    for (int i = 0; i < count; ++i) {
        hsv.hue[i] = (hsv.hue[i] + turn) % 360;
        hsv.saturation[i] = std::min(255, hsv.saturation[i] * tint.saturation / 100);
    }
    HsvToColors(hsv.hue, hsv.saturation, hsv.value, colors, count);
}

QRgb WithContrast(QRgb color, int percent) {
    return MapChannels(color, [=](int c) { return 128 + (c - 128) * percent / 100; });
}

VEMO_WIDE void TintAll(QRgb* colors, int count, const Tint& tint) {
    Recolor(colors, count, tint);
    for (int i = 0; i < count; ++i) colors[i] = WithContrast(colors[i], tint.contrast);
}

// Red, green and blue share each pixel in place of acting one after the other, so that yellow, cyan and
// magenta answer to both of their channels. Each recolours the pixel's own colour; its share ends where its
// channel is a tenth below the largest one, and fades on the way there. Squared, it begins gently, so that no
// line is drawn across a dusk.
VEMO_WIDE void RecolorByChannel(QRgb* colors, int count, const ColorAdjustment& v) {
    QRgb byRed[kLine], byGreen[kLine], byBlue[kLine];
    const auto recolor = [=](QRgb* changed, const Tint& tint) {
        std::copy_n(colors, count, changed);
        Recolor(changed, count, tint);
    };
    recolor(byRed, v.red);
    recolor(byGreen, v.green);
    recolor(byBlue, v.blue);
    for (int i = 0; i < count; ++i) {
        const int largest = StrongestChannel(colors[i]), whole = std::max(10, largest);
        const auto share = [=](int level) {
            const int part = std::max(0, whole - 10 * (largest - level));
            return part * part;
        };
        const int red = share(qRed(colors[i])), green = share(qGreen(colors[i])),
                  blue = share(qBlue(colors[i])), all = red + green + blue;
        const auto mixed = [=](int ofRed, int ofGreen, int ofBlue) {
            const int sum = ofRed * red + ofGreen * green + ofBlue * blue + all / 2;
            return static_cast<int>(static_cast<float>(sum) / static_cast<float>(all));
        };
        colors[i] = qRgb(mixed(qRed(byRed[i]), qRed(byGreen[i]), qRed(byBlue[i])),
                         mixed(qGreen(byRed[i]), qGreen(byGreen[i]), qGreen(byBlue[i])),
                         mixed(qBlue(byRed[i]), qBlue(byGreen[i]), qBlue(byBlue[i])));
    }
}

// Contrast shows edges sooner: it is milder here, and takes a wider margin. What the largest channel of a
// pixel's own colour has over the next counts for it alone, what the two have over the last for both. Greys
// have neither, and stay.
VEMO_WIDE void ContrastByChannel(QRgb* colors, const QRgb* own, int count, const ColorAdjustment& v) {
    constexpr int kWideMargin = 64, kMostPercent = 35;
    const int red = v.red.contrast - kNeutral, green = v.green.contrast - kNeutral,
              blue = v.blue.contrast - kNeutral;
    for (int i = 0; i < count; ++i) {
        const int r = qRed(own[i]), g = qGreen(own[i]), b = qBlue(own[i]);
        const int largest = StrongestChannel(own[i]), smallest = WeakestChannel(own[i]),
                  middle = r + g + b - largest - smallest;
        const int alone = std::min(kWideMargin, largest - middle),
                  shared = std::min(kWideMargin - alone, middle - smallest);
        const int first = r == largest ? red : g == largest ? green : blue;
        const int last = b == smallest ? blue : g == smallest ? green : red;
        const int amount = 2 * alone * first + shared * (red + green + blue - last);
        colors[i] = MapChannels(colors[i], [=](int c) {
            return c + (c - 128) * amount * kMostPercent / (2 * kWideMargin * 100 * 100);
        });
    }
}

void TintByChannel(QRgb* colors, int count, const ColorAdjustment& v) {
    QRgb own[kLine];
    std::copy_n(colors, count, own);
    RecolorByChannel(colors, count, v);
    ContrastByChannel(colors, own, count, v);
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
    const auto lineStep = [&steps](bool wanted, auto change) {
        if (wanted) steps.push_back(change);
    };
    const auto step = [&lineStep](bool wanted, auto change) {
        lineStep(wanted, [change](QRgb* colors, int count) {
            for (int i = 0; i < count; ++i) colors[i] = change(Color::Of(colors[i])).ToRgb();
        });
    };
    lineStep(v.red != Tint() || v.green != Tint() || v.blue != Tint(),
             [&v](QRgb* colors, int count) { TintByChannel(colors, count, v); });
    lineStep(v.all != Tint(), [&v](QRgb* colors, int count) { TintAll(colors, count, v.all); });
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

void AdjustColors(QImage& picture, const ColorAdjustment& values, QImage* samples) {
    if (const auto steps = StepsOf(values); !steps.empty())
        for (QImage* changed : {&picture, samples})
            if (changed)
                ChangeLines(*changed, [&](QRgb* colors, int count) {
                    for (const auto& step : steps) step(colors, count);
                });
    AdjustBrightness(picture, values.whiteStretch - kNeutral, samples);
    if (values.shadows == kNeutral && values.highlights == kNeutral && values.contrast == kNeutral) return;
    // Dark tones spread when the light ones are pressed, and the other way round.
    ShadowHighlight(picture, {.shadowAmount = values.highlights - kNeutral,
                              .highlightAmount = values.shadows - kNeutral,
                              .highlightThreshold = (values.shadows - kNeutral) * 40 / 100,
                              .brightness = values.contrast,
                              .contrast = values.contrast});
}
