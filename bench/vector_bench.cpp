// Shapes and the crop frame on a picture of 24 million pixels.

#include <QPainter>
#include <memory>

#include "bench.h"
#include "core/base/gradient.h"
#include "core/select/obj_select.h"
#include "core/vector/crop_shape.h"
#include "core/vector/shape_manager.h"
#include "core/vector/shape_renderer.h"

namespace {

// Each shape gets a gradient of its own, with the stops it is constructed with, so that no two
// shapes share one.
CShape Graded(const QRect& rect, int kind) {
    CShape shape;
    shape.look.fill = ShapeLook::GradientFill;
    shape.look.gradientKind = kind;
    shape.look.fillGradient = std::make_shared<CGradient>();
    shape.BuildEllipse(rect);
    return shape;
}

// All twenty lie in the window, one over the other.
void AddRepaint(const std::string& name, int kind, bool drags) {
    // The lambda is passed on twice and copied, so the shapes and the window are held by shared
    // pointers: all copies must move and draw the same ones.
    const auto shapes = std::make_shared<CShapeManager>();
    // The last shape starts at 19 * 25 = 475 and ends at 1475, within the window's width of 1600.
    for (int i = 0; i < 20; ++i) shapes->Add(Graded(QRect(i * 25, 0, 1000, 1000), kind));
    const auto window = std::make_shared<QImage>(1600, 1000, QImage::Format_RGB32);
    window->fill(Qt::white);
    const auto repaint = [=] {
        // The move by one pixel comes before drawing, so no repaint finds all shapes where the
        // last one left them.
        if (drags) shapes->Current()->Move({1, 0});
        QPainter painter(window.get());
        shapes->DrawShapes(painter, 1, {}, window->size());
    };
    // Repainting is also the preparing step, so the row measures a repaint that follows another,
    // not the first.
    Row(name, {.milliseconds = 30}, repaint, repaint);
}

}  // namespace

void AddRows() {
    Group("Repainting twenty gradient shapes of 1000 x 1000 at 100 %");
    AddRepaint("nothing changed", ShapeLook::Square, false);
    // Counted along with the names, which must therefore follow the order of the gradient kinds,
    // starting from 0.
    int kind = 0;
    for (const std::string name : {"square", "cone", "circle", "polygon", "linear"})
        AddRepaint("one is dragged, " + name, kind++, true);

    Group("The whole picture");
    Change("merge a gradient ellipse", {},
           [](QImage& p) { Rasterize(Graded(p.rect(), ShapeLook::Circle), p, {}, CObjSelect()); });
    Change("crop", {}, [](QImage& p) {
        CCropShape crop;
        crop.Begin(p.rect().adjusted(100, 100, -100, -100));
        // The crop is carried out only if something is kept, and its result is just tested.
        Must(!crop.Kept(p.rect()).isEmpty() && !crop.Apply(p, {}).isNull());
    });
}
