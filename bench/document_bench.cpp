// What a person waits for on a picture of 24 million pixels with three layers.

#include <benchmark/benchmark.h>

#include <QGuiApplication>

#include "core/base/random.h"
#include "core/brush/brush_stroke.h"
#include "core/brush/brush_tip.h"
#include "core/document/compositor.h"
#include "core/document/document.h"
#include "core/image/picture.h"

namespace {

constexpr int kWidth = 6000, kHeight = 4000;

QImage Photo(uint32_t seed) {
    QImage picture = NewPicture(kWidth, kHeight);
    const Rows rows = WriteRows(picture);
    const Random random(seed);
    ForEachRow(kHeight, [&](int y) {
        Random row = random.ForRow(y / 3);
        for (int x = 0; x < kWidth; ++x)
            rows[y][x] = qRgb((x / 16 + row.Below(8)) & 255, (y / 16 + row.Below(8)) & 255, ((x + y) / 32) & 255);
    });
    return picture;
}

CVEMODoc& Document() {
    static CVEMODoc* document = [] {
        auto* made = new CVEMODoc(Photo(1), QStringLiteral("bench"));
        for (uint32_t i = 2; i < 4; ++i) {
            made->AddLayer(std::make_unique<CLayerImage>(Photo(i), QString::number(i)), QStringLiteral("+"));
            made->CurrentLayer().opacity = 128;
        }
        return made;
    }();
    return *document;
}

void PlainCopy(benchmark::State& state) {
    const QImage from = Photo(1);
    QImage to = NewPicture(kWidth, kHeight);
    for (auto _ : state) {
        const ConstRows a = ReadRows(from);
        const Rows b = WriteRows(to);
        ForEachRow(kHeight, [&](int y) { std::copy_n(a[y], kWidth, b[y]); });
    }
}
BENCHMARK(PlainCopy)->Unit(benchmark::kMillisecond)->UseRealTime();

// A quick move of the mouse: 50 dabs of a brush of 100 pixels, and the part of the window that they change.
void BrushOf100(benchmark::State& state) {
    CVEMODoc& document = Document();
    CLayerImage& layer = document.CurrentLayer();
    BrushSettings settings;
    settings.size = 100;
    TipSources sources;
    Random random;
    const QImage tip = BuildBrushTip(settings, sources, random);
    const QImage before = layer.picture;
    for (auto _ : state) {
        QRect changed;
        for (int i = 0; i < 50; ++i)
            changed |= RenderBrushStroke({layer.picture, layer.selection, before}, tip, settings, {2000 + i, 2000}, 0, 127);
        benchmark::DoNotOptimize(Compose(document, changed, changed.size()));
    }
}
BENCHMARK(BrushOf100)->Unit(benchmark::kMillisecond)->UseRealTime();

void RecordStep(benchmark::State& state) {
    CVEMODoc& document = Document();
    for (auto _ : state) {
        WriteRows(document.CurrentLayer().picture)[0][0] += 1;
        document.AddHistoryStep(QStringLiteral("x"));
    }
}
BENCHMARK(RecordStep)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(30);

void Undo(benchmark::State& state) {
    CVEMODoc& document = Document();
    const int last = document.CurrentLayer().position;
    int step = last;
    for (auto _ : state) {
        step = step > 0 ? step - 1 : last;
        benchmark::DoNotOptimize(document.GoToHistoryStep(document.CurrentIndex(), step).Ok());
    }
}
BENCHMARK(Undo)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(30);

// A window of 1600 x 1000 pixels at the zoom given in percent.
void Window(benchmark::State& state) {
    const CVEMODoc& document = Document();
    const double zoom = state.range(0) / 100.0;
    for (auto _ : state)
        benchmark::DoNotOptimize(
            Compose(document, QRectF(100, 100, 1600 / zoom, 1000 / zoom), QSize(1600, 1000), 0xff808080));
}
BENCHMARK(Window)->Arg(25)->Arg(64)->Arg(100)->Arg(400)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace

int main(int argc, char** argv) {
    QGuiApplication app(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
