#include <benchmark/benchmark.h>

#include "core/base/random.h"
#include "core/blend/channel_curves.h"
#include "core/blend/modes.h"
#include "core/blend/mosaic.h"
#include "core/blend/oil_paint.h"
#include "core/blend/outline.h"
#include "core/blend/relief.h"
#include "core/blend/scatter.h"
#include "core/image/picture.h"

// Blend modes and pixel effects on a camera picture of 24 million pixels, beside a plain copy of the same.

namespace {

constexpr int kWidth = 6000, kHeight = 4000;

// Soft shapes with grain, as a photograph has them.
QImage Photo(uint32_t seed) {
    QImage picture = NewPicture(kWidth, kHeight);
    const Rows rows = WriteRows(picture);
    const Random grain(seed);
    ForEachRow(kHeight, [&](int y) {
        Random random = grain.ForRow(y);
        for (int x = 0; x < kWidth; ++x) {
            const auto channel = [&](int period) {
                const int wave = (x / period * 37 + y / period * 91 + (x + y) % period * 60 / period) % 220;
                return wave + random.Below(12);
            };
            rows[y][x] = qRgb(channel(400), channel(300), channel(700));
        }
    });
    return picture;
}

const QImage& Upper() {
    static const QImage picture = Photo(1);
    return picture;
}

template <class Change>
void Run(benchmark::State& state, const Change& change) {
    QImage picture = Photo(2);
    for (auto _ : state) change(picture);
}

void PlainCopy(benchmark::State& state) {
    QImage from = Upper();
    Run(state, [&](QImage& to) {
        const ConstRows source = ReadRows(from);
        const Rows rows = WriteRows(to);
        ForEachRow(kHeight, [&](int y) { std::copy_n(source[y], kWidth, rows[y]); });
    });
}

void Mode(benchmark::State& state, Blend mode, int t) {
    QImage upper = Upper();
    Random random;
    BlendPlacement placement;
    placement.t = t;
    Run(state, [&](QImage& lower) { BlendImages(mode, upper, lower, placement, random); });
}

template <auto Effect, class... Values>
void Effects(benchmark::State& state, Values... values) {
    Run(state, [&](QImage& picture) { Effect(picture, values...); });
}

template <auto Effect, class... Values>
void Chance(benchmark::State& state, Values... values) {
    Random random;
    Run(state, [&](QImage& picture) { Effect(picture, values..., random); });
}

void RegisterAll() {
    const auto add = [](const char* name, auto&&... call) {
        benchmark::RegisterBenchmark(name, call...)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
    };
    const ByteTable half = TableOf([](int i) { return i / 2; });
    add("plain copy", PlainCopy);
    add("multiply", Mode, Blend::Multiply, 0);
    add("multiply, half", Mode, Blend::Multiply, 128);
    add("soft light", Mode, Blend::SoftLight, 0);
    add("normal, half", Mode, Blend::Normal, 128);
    add("dissolve", Mode, Blend::Dissolve, 0);
    add("darker colour", Mode, Blend::DarkerColor, 0);
    add("hue", Mode, Blend::Hue, 0);
    add("luminosity, half", Mode, Blend::Luminosity, 128);
    add("mixed burn", Mode, Blend::MixBurn, 0);
    add("mixed lighten", Mode, Blend::MixLighten, 0);
    add("ink curve", Effects<ApplyChannelTable, ByteTable, CurveChannel>, half, CurveChannel::Cmyk);
    add("hue curve", Effects<ApplyChannelTable, ByteTable, CurveChannel>, half, CurveChannel::Hue);
    add("emboss", Effects<EmbossImage, int>, 3);
    add("oil paint 20 x 20", Effects<OilPaintImage, int, int>, 20, 20);
    add("mosaic 8 x 8", Effects<MosaicImage, int, int>, 8, 8);
    add("glass blocks 20 x 20", Effects<GlassBlocksImage, int, int, GlassAlpha>, 20, 20, GlassAlpha::Moves);
    add("defringe 3", Effects<DefringeImage, int>, 3);
    add("retouch outline", Effects<RetouchOutline, OutlineRetouch>,
        OutlineRetouch{Blend::Multiply, 255, 20, 10, 0, false});
    add("jitter 20 x 20", Chance<JitterImage, int, int>, 20, 20);
    add("spray 20 x 20", Chance<SprayImage, int, int>, 20, 20);
}

const bool kRegistered = (RegisterAll(), true);

}  // namespace
