// Sizes, turns and warps of a whole picture, and the engines of the unified adjustment.

#include "bench.h"
#include "core/adjust/recolor.h"
#include "core/effect/color_adjustment.h"
#include "core/effect/two_colors.h"
#include "core/effect/vignette.h"
#include "core/transform/mesh_warp.h"
#include "core/transform/rescale.h"
#include "core/transform/shape_adjustment.h"
#include "core/transform/turn.h"

namespace {

constexpr Most kWarp{.milliseconds = 500}, kBlur{.milliseconds = 5000};

void AddSizes() {
    Group("Other sizes and turns");
    constexpr Most kScaled{.milliseconds = 200};
    // Rescale hands back a new picture, which is dropped here.
    Change("half as wide and high", kScaled, [](QImage& p) {
        Rescale(p, {kWidth / 2, kHeight / 2}, Resampling::CatmullRom);
    });
    Change("a thumbnail", kScaled, [](QImage& p) { Rescale(p, {300, 200}, Resampling::CatmullRom); });
    // A row without a picture of its own: it only reads the photo, and the threshold is a callback
    // that Reduced applies to the rows it passes in.
    Row("what a threshold makes of it, as a thumbnail", {.milliseconds = 30}, [] {
        Reduced(Photo(), {360, 240}, [](QImage& rows, int) { Threshold(rows, 128); });
    });
    // The mirror and the right-angled turns are limited by a multiple, the turn by 30 degrees by a
    // time.
    Change("mirror", {.times = 4}, FlipHorizontal);
    Change("a quarter turn", {.times = 20}, [](QImage& p) { RotatePicture(p, 90); });
    Change("three quarters", {.times = 20}, [](QImage& p) { RotatePicture(p, 270); });
    Change("a turn by 30 degrees", {.milliseconds = 1000}, [](QImage& p) { RotatePicture(p, 30); });
}

// The points are not in pixels, as the same mesh bends both the whole picture and a thumbnail.
// With the picture reaching from 0 to 1, the middle moves up and to the right, and point 0 ends
// outside it.
Mesh BentMesh() {
    Mesh mesh;
    mesh.edges = Mesh::Edges::Curved;
    mesh.MovePoint(Mesh::kCentre, {0.6, 0.3});
    mesh.MovePoint(0, {-0.1, 1.1});
    return mesh;
}

void AddWarps() {
    Group("Warps");
    // The settings are captured by value because each call below passes a temporary.
    const auto radial = [](const char* name, const Most& most, const ShapeAdjustment& shape) {
        Change(name, most, [=](QImage& p) { ApplyRadialEffects(p, shape, 333); });
    };
    radial("fisheye", kWarp, {.fisheye = 60});
    radial("swirl", kWarp, {.swirl = 180});
    // The blurs go through the same function as the warps but are allowed ten times as long, 5000
    // milliseconds instead of 500.
    radial("zoom blur", kBlur, {.zoom = 100});
    radial("rotation blur", kBlur, {.rotation = 180});
    Change("mesh", kWarp, [](QImage& p) { MeshWarp(p, BentMesh()); });
    Row("mesh on the thumbnail", {.milliseconds = 30}, [] {
        // Scaled by the first run only, so later ones time the warp alone. It is const, so every
        // run bends the same unbent thumbnail.
        static const QImage thumbnail = Rescale(Photo(), {500, 333}, Resampling::Box);
        MeshWarp(thumbnail, BentMesh());
    });
}

void AddColors() {
    Group("Colours");
    Change("vignette", kWarp, [](QImage& p) { DrawVignette(p, {.unwhiten = 20, .white = 190, .gain = 50}); });
    Change("hue and contrast", {},
           [](QImage& p) { AdjustColors(p, {.all = {.hue = 110, .contrast = 120}}); });
    Change("two colours", {}, [](QImage& p) { ComposeTwoColors(p, {.foreground = 0xffff0000}); });
}

}  // namespace

// The order of these calls is the order of the groups.
void AddRows() {
    AddSizes();
    AddWarps();
    AddColors();
}
