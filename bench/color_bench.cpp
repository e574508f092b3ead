// Colour conversions of a whole picture of 24 million pixels, beside a plain copy of it. The ink tables and
// the print profile are those of the build: VEMO_DATA=<build>/share.

#include <benchmark/benchmark.h>

#include "core/base/random.h"
#include "core/image/channels.h"
#include "core/image/icc_transform.h"
#include "core/image/picture.h"
#include "core/image/profiles.h"
#include "core/image/pun_color.h"

namespace {

// Soft changes with some noise, as a photo has them.
const QImage& Photo() {
    static const QImage photo = [] {
        QImage picture = NewPicture(6000, 4000);
        const Rows rows = WriteRows(picture);
        ForEachRow(4000, [&](int y) {
            Random random = Random(1).ForRow(y);
            for (int x = 0; x < 6000; ++x) {
                const auto value = [&](int base) { return ClampToByte(base + random.Below(12)); };
                rows[y][x] = qRgb(value(x * 240 / 6000), value(y * 240 / 4000), value((x + y) * 240 / 10000));
            }
        });
        return picture;
    }();
    return photo;
}

void Copy(benchmark::State& state) {
    for (auto _ : state) {
        QImage picture = Photo();
        Detach(picture);
    }
}

void PunColor(benchmark::State& state) {
    if (!PunColorTables::OfThisProgram().GetStatus()) state.SkipWithError("no ink tables in VEMO_DATA");
    for (auto _ : state) {
        QImage picture = Photo();
        ApplyPunColorToImage(picture);
    }
}

void Channel(benchmark::State& state, ColorMode mode, int row) {
    for (auto _ : state) benchmark::DoNotOptimize(ChannelPicture(Photo(), mode, row));
}

void Merge(benchmark::State& state, ColorMode mode, int row) {
    const QImage edited = NewPicture(6000, 4000, qRgb(90, 90, 90));
    for (auto _ : state) {
        QImage picture = Photo();
        MergeChannel(picture, mode, row, edited);
    }
}

void Separate(benchmark::State& state) {
    const IccProfile print = IccProfile::FromFile(DefaultColorSettings().m_strCmykProfile);
    if (!print.IsValid()) state.SkipWithError("no print profile in VEMO_DATA");
    for (auto _ : state) benchmark::DoNotOptimize(ConvertToCmykImage(Photo(), IccProfile::Srgb(), print, 0));
}

void ToWorkingRgb(benchmark::State& state) {
    const IccProfile wide = IccProfile::Rgb({0.3127, 0.329}, {0.64, 0.33}, {0.21, 0.71}, {0.15, 0.06}, 2.2);
    for (auto _ : state) {
        QImage picture = Photo();
        if (!ApplyProfile(picture, wide, 0)) state.SkipWithError("no transform");
    }
}

}  // namespace

BENCHMARK(Copy)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(PunColor)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(Channel, red, ColorMode::Rgb, 1)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(Channel, cyan, ColorMode::Cmyk, 1)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(Merge, red, ColorMode::Rgb, 1)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(Merge, black, ColorMode::Cmyk, 4)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Separate)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(ToWorkingRgb)->Unit(benchmark::kMillisecond)->UseRealTime();
