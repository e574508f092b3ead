// Tone operations on 24 million pixels, beside a plain copy of the same picture on the same processors.
#include <benchmark/benchmark.h>

#include <cstring>
#include <functional>

#include "core/base/random.h"
#include "core/image/box_mean.h"
#include "core/image/hue_match.h"
#include "core/image/levels.h"
#include "core/image/luminance.h"
#include "core/image/recolor.h"
#include "core/image/shadow_highlight.h"
#include "core/image/tone.h"

namespace {

// Soft slopes with some noise, as in a photo.
const QImage& Photo() {
    // Filled at the first call and never written again. Run and RunOnCopy both take their pictures
    // from it, so it must stay as it is.
    static const QImage photo = [] {
        QImage picture = NewPicture(6000, 4000);
        const Rows rows = WriteRows(picture);
        ForEachRow(rows.Height(), [&](int y) {
            // A generator for each row, from a fixed seed, gives the same noise in every run,
            // however the rows are shared out.
            Random random = Random(1).ForRow(y);
            for (int x = 0; x < rows.Width(); ++x) {
                // One value serves all three channels, so the noise alters lightness rather than
                // colour. The slopes end at 229 and the noise at 23, so the sum of 252 stays
                // within a byte and no channel wraps round.
                const int noise = random.Below(24);
                rows[y][x] =
                    qRgb(x * 230 / 6000 + noise, y * 230 / 4000 + noise, (x + y) * 230 / 10000 + noise);
            }
        });
        return picture;
    }();
    return photo;
}

// The yardstick for the other rows: it moves 24,000 bytes a row, 96 million in all, through the
// same ForEachRow. Making the picture and taking its rows come before the loop, so that only the
// copying is timed.
void Copy(benchmark::State& state) {
    QImage copy = NewPicture(6000, 4000);
    const ConstRows from = ReadRows(Photo());
    const Rows to = WriteRows(copy);
    for (auto _ : state) ForEachRow(4000, [&](int y) { std::memcpy(to[y], from[y], 6000 * sizeof(QRgb)); });
}

void Run(benchmark::State& state, const std::function<void(QImage&)>& change) {
    QImage picture = Photo();
    // A QImage shares its pixels until it is written to. Detaching here keeps that one copy out of
    // the first iteration.
    Detach(picture);
    // The picture is not restored, so each iteration works on the result of the one before. After
    // the first, Threshold for instance meets only pixels it has already set.
    for (auto _ : state) change(picture);
}

// What a preview does: the change begins with a picture that shares its memory.
void RunOnCopy(benchmark::State& state, const std::function<void(QImage&)>& change) {
    const QImage& photo = Photo();
    // The picture is shared anew in every iteration, so the change has to find memory of its own
    // each time. Compared with Run on the same change, the difference is the price of that.
    for (auto _ : state) {
        QImage picture = photo;
        change(picture);
    }
}

// The variable exists for its initializer, which registers all rows before main starts. Nothing
// reads it, hence the attribute.
[[maybe_unused]] const bool registered = [] {
    const auto add = [](const char* name, void (*run)(benchmark::State&, const std::function<void(QImage&)>&),
                        const std::function<void(QImage&)>& change) {
        // The function and the change are captured by value, as the benchmark runs long after this
        // lambda has returned. Real time decides because the work may be spread over threads; the
        // process time counts the processors of all of them, not just of the calling thread.
        benchmark::RegisterBenchmark(name, [=](benchmark::State& state) { run(state, change); })
            ->Unit(benchmark::kMillisecond)
            ->UseRealTime()
            ->MeasureProcessCPUTime();
    };
    benchmark::RegisterBenchmark("Copy", Copy)
        ->Unit(benchmark::kMillisecond)
        ->UseRealTime()
        ->MeasureProcessCPUTime();
    // Shared by two rows, so that these differ only in how the picture is handed over.
    const auto levels = [](QImage& p) { ApplyLevels(p, LevelsOptions({.black = 10, .white = 240})); };
    add("Levels", Run, levels);
    add("Levels/shared picture", RunOnCopy, levels);
    add("Invert", Run, Invert);
    add("Desaturate", Run, Desaturate);
    add("Threshold", Run, [](QImage& p) { Threshold(p, 128); });
    add("Posterize", Run, [](QImage& p) { Posterize(p, 8); });
    add("Colorize", Run, [](QImage& p) { Colorize(p, 0xff0000); });
    add("TintImage", Run, [](QImage& p) { TintImage(p, 0x204060, 10); });
    add("FillImageRect", Run, [](QImage& p) { FillImageRect(p, 0x204060, -1); });
    // The counts are not used, so the compiler might drop the work if they were not marked as
    // needed.
    add("Histogram", Run, [](QImage& p) { benchmark::DoNotOptimize(CImageHistogram(p)); });
    add("Tone/brightness, contrast", Run,
        [](QImage& p) { ApplyToneAdjustments(p, {.brightness = 101, .contrast = 99}); });
    add("Tone/hue", Run, [](QImage& p) { ApplyToneAdjustments(p, {.hue = 30}); });
    add("Tone/hue, saturation", Run,
        [](QImage& p) { ApplyToneAdjustments(p, {.hue = 30, .saturation = 101}); });
    add("AdjustChannels", Run,
        [](QImage& p) { AdjustChannels(p, {.red = {.brightness = 101, .hue = 3, .saturation = 101}}); });
    add("AutoContrast", Run, AutoContrast);
    add("Equalize", Run, Equalize);
    add("MatchHues", Run, [](QImage& p) { MatchHues(p, Photo()); });
    add("ShadowHighlight", Run,
        [](QImage& p) { ShadowHighlight(p, {.shadowAmount = 10, .highlightAmount = 10}); });
    for (const int size : {3, 30, 300, 2000})
        add(("BoxMean/" + std::to_string(size)).c_str(), Run,
            [=](QImage& p) { benchmark::DoNotOptimize(BoxMean(p, BoxWindow::Square(size))); });
    return true;
}();

}  // namespace
