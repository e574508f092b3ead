// Selections on a photograph of 24 million pixels, beside a plain copy of it.

#include <benchmark/benchmark.h>

#include <algorithm>

#include "core/base/random.h"
#include "core/image/picture.h"
#include "core/select/by_color.h"
#include "core/select/quick_select.h"
#include "core/select/selection_transform.h"

namespace {

constexpr QRect kWhole(0, 0, 6000, 4000);
const QRect kBounds = SelectionBounds(kWhole.size());

// A sky over a rough ground, both with the noise of a camera.
const QImage& Photo() {
    static const QImage photo = [] {
        QImage picture = NewPicture(kWhole.width(), kWhole.height());
        const Rows rows = WriteRows(picture);
        ForEachRow(picture.height(), [&](int y) {
            Random random = Random(1).ForRow(y);
            const bool sky = y < 2500;
            const int base = sky ? 150 + y / 100 : 60, noise = sky ? 8 : 90;
            for (int x = 0; x < picture.width(); ++x) {
                const int v = base + random.Below(noise);
                rows[y][x] = qRgb(v * 3 / 4, v, std::min(255, v + 30));
            }
        });
        return picture;
    }();
    return photo;
}

CObjSelect Ellipse() {
    CObjSelect selection;
    selection.SelectEllipse(kWhole, Combine::New, kBounds);
    return selection;
}

void PlainCopy(benchmark::State& state) {
    for (auto _ : state) {
        QImage copy = Photo();
        WriteRows(copy);
        benchmark::DoNotOptimize(copy);
    }
}

// The sky, the ground (millions of small runs), and everything.
void MagicWand(benchmark::State& state) {
    const QPoint places[] = {{3000, 1000}, {3000, 3500}, {3000, 1000}};
    const int tolerances[] = {30, 55, 255};
    CObjSelect selection;
    for (auto _ : state)
        selection.MagicWand(places[state.range(0)], tolerances[state.range(0)], Photo(), Combine::New);
    state.SetLabel(QString("%1 pixels wide, %2 edge pixels")
                       .arg(selection.GetWidth())
                       .arg(selection.EdgePixels().size())
                       .toStdString());
}

// One move of the mouse, in a selection that covers most of the layer.
void QuickSelection(benchmark::State& state) {
    CObjSelect selection = Ellipse();
    QPoint from(1000, 1000);
    for (auto _ : state) {
        const QPoint to(1000 + (from.x() + 37) % 3000, 1000);
        SelectBrushStroke(selection, Photo(), from, to, Combine::Add);
        from = to;
    }
}

template <class Change>
void OnSelection(benchmark::State& state, Change change) {
    const CObjSelect ellipse = Ellipse();
    for (auto _ : state) {
        CObjSelect selection = ellipse;
        change(selection);
        benchmark::DoNotOptimize(selection);
    }
}

void Distort(CObjSelect& selection) {
    SelectionTransform frame(selection, SelectionTransform::Kind::Curves, kBounds);
    frame.Press({0, 0});
    frame.Drag({500, 300});
    frame.Release(selection);
}

}  // namespace

#define SELECTION(name, change)                                         \
    BENCHMARK_CAPTURE(OnSelection, name, [](CObjSelect& s) { change; }) \
        ->Unit(benchmark::kMillisecond)                                 \
        ->UseRealTime()

BENCHMARK(PlainCopy)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(MagicWand)->DenseRange(0, 2)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(QuickSelection)->Unit(benchmark::kMillisecond)->UseRealTime();
SELECTION(AddRectangle, s.SelectRect(QRect(0, 0, 3000, 2000), Combine::Add, kBounds));
SELECTION(Invert, s.Invert(kWhole.size()));
SELECTION(Feather100, (void)s.Feather(100));
SELECTION(Expand20, s.Expand(20));
SELECTION(Border20, s.MakeBorder(20));
SELECTION(Rotate30, s.Rotate(30));
SELECTION(Distort, Distort(s));
SELECTION(Grow, SelectGrow(s, Photo()));
SELECTION(Similar, SelectSimilar(s, Photo()));
