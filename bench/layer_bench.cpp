// New layers, and what fills them.

#include <cmath>

#include "bench.h"
#include "core/layer/fade.h"
#include "core/layer/gradient_layer.h"
#include "core/layer/new_layer.h"
#include "core/layer/pattern.h"
#include "core/layer/skin_texture.h"
#include "core/layer/stroke_edge.h"

namespace {

constexpr QSize kSize(kWidth, kHeight);
constexpr Most kTenCopies{.times = 10};
constexpr QRgb kOrange = 0xffff8020;

// An ellipse that touches all four edges of the picture. It is selected at the first call and
// handed out by reference, so lambdas can use it without a capture or a copy.
const CObjSelect& Oval() {
    static const CObjSelect oval = [] {
        CObjSelect selection;
        selection.SelectEllipse(QRect({}, kSize), Combine::New, SelectionBounds(kSize));
        return selection;
    }();
    return oval;
}

// Cut out anew at each call, so a row that calls it within its lambda also pays for this small
// copy.
QImage Tile() {
    return CopyRect(Photo(2), {0, 0, 256, 256});
}

void AddFills() {
    Group("Fills");
    Change("fill", kTenCopies,
           [](QImage& p) { LayRows(p, p.rect(), Oval(), {.opacity = 200}, ColorRows(kOrange)); });
    Change("solid colour, multiplied", kTenCopies, [](QImage& p) {
        LayRows(p, p.rect(), {}, {Laying::Tint, Blend::Multiply, 127}, ColorRows(kOrange));
    });
    Change("fill with a pattern", kTenCopies, [](QImage& p) {
        LayRows(p, p.rect(), Oval(), {}, PatternRows(Tile(), {.tile = {200, 200}}, kSize));
    });
    // A plain row, since the layer is made from the tile alone and there is no picture to change.
    Row("pattern layer", kTenCopies, [] {
        Must(!TilePattern(Tile(), {.tile = {300, 300}}, kSize).isNull());
    });
    Change("stroke of 100 pixels", {}, [](QImage& p) { StrokeEdge(p, Oval(), {.width = 100}); });
    Change("fade", {}, [](QImage& p) { ApplyFade(p, {}, 45, 100, 0); });
    Change("paste in", {},
           [](QImage& p) { ApplyPasteIn(p, Oval(), Photo(2), {.falloff = PasteIn::FromMiddle}); });
    Change("skin texture", {}, [](QImage& p) { ApplySkinTexture(p, Tile(), 100, 50); });
}

void AddGradients() {
    Group("Gradients");
    // The outline is an ellipse around the origin, half as wide and high as the picture to each
    // side. Its last angle is 1999 * 0.00314 = 6.277, just short of a full turn of 6.283, so the
    // 2000 corners go round once without meeting the first again.
    GradientFill fill{.style = GradientFill::Linear};
    // As drawn by hand: a corner every few pixels.
    for (int i = 0; i < 2000; ++i)
        fill.outline.emplace_back(qRound(kWidth / 2 * std::cos(i * 0.00314)),
                                  qRound(kHeight / 2 * std::sin(i * 0.00314)));
    // The names must stand in the order of the styles, because the style is only counted up from
    // Linear: "rectangle" gets Linear + 1 and "flower" Linear + 5.
    for (const char* name : {"linear", "rectangle", "triangle", "polygon", "circle", "flower"}) {
        // The fill is captured by value, so the row keeps the style of its own turn when the next
        // line moves on.
        Row(name, {.milliseconds = 300}, [fill] { Must(!RenderGradient(kSize, fill).isNull()); });
        ++fill.style;
    }
}

void AddLayers() {
    Group("Layers");
    static auto& document = *new std::unique_ptr<CVEMODoc>;  // never ended: the store of pictures goes first
    // The pointer is null until this has run, and both rows below dereference it. Opening afresh
    // also ends the former document, so layers do not pile up from run to run.
    const auto open = [] { document = std::make_unique<CVEMODoc>(Photo(), QString()); };
    const auto addNew = [] {
        document->AddLayer(LayerLike(*document, 0, NewPicture(kWidth, kHeight, kOrange), {}), {});
    };
    Row("new layer", {.milliseconds = 100}, addNew, open);
    Row(
        "duplicate", {.milliseconds = 100}, [] { document->AddLayer(DuplicateLayer(*document, {}), {}); },
        open);
}

}  // namespace

void AddRows() {
    AddFills();
    AddGradients();
    AddLayers();
}
