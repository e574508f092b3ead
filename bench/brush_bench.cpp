// Painting on a picture of 24 million pixels.

#include "bench.h"
#include "core/base/random.h"
#include "core/brush/brush_stroke.h"
#include "core/brush/brush_tip.h"
#include "core/brush/clone.h"
#include "core/brush/eraser.h"
#include "core/brush/focus.h"
#include "core/brush/glass_pen.h"
#include "core/brush/history_brush.h"
#include "core/brush/region_fill.h"
#include "core/brush/spot_healing.h"
#include "core/brush/toning.h"
#include "core/select/masked.h"

namespace {

const CObjSelect kEverywhere;

using T = const StrokeTarget&;
using S = const Stencil&;

// Adds a row for one tool: the tip of 100 and its stencil are built here, once and untimed, and
// `dab` is called for each point that ForEachDab gives between (2000, 2000) and (2100, 2000). The
// tool gets the canvas as its target together with the unchanged photo.
void Move(const std::string& name, double most, const StencilRule& rule, int spacing,
          const std::function<void(T, S, QPoint)>& dab) {
    BrushSettings settings;
    settings.size = 100;
    TipSources sources;
    Random random;
    const Stencil stencil(BuildBrushTip(settings, sources, random), rule);
    Change(name, {.milliseconds = most}, [=](QImage& p) {
        ForEachDab({2000, 2000}, {2100, 2000}, spacing, [&](QPoint at) { dab({p, Photo()}, stencil, at); });
    });
}

void AddRetouchRows() {
    Group("A quick move of 100 pixels with a tip of 100");
    // Static, because the lambdas below capture nothing and run after this function has returned.
    static const Snapshot earlier{Photo(2), {}};
    // One colour for each of the 100 x 100 pixels of the tip, opaque grey at first. Nothing here
    // resets it between runs.
    static SmudgeColors carried(100 * 100, QRgba64::fromArgb32(0xff808080));
    Move("eraser", 16, {}, 20, [](T t, S s, QPoint p) { RenderEraser(t, s, p, 200, {}); });
    Move("background eraser", 16, kBackgroundEraserStencil, 20,
         [](T t, S s, QPoint p) { RenderBackgroundEraser(t, s, p, 0, 32, EraserLimit::LikeCenter); });
    Move("blur", 16, {}, 20, [](T t, S s, QPoint p) { RenderBlur(t, s, p, 100, 0); });
    Move("sharpen", 16, {}, 20, [](T t, S s, QPoint p) { RenderSharpen(t, s, p, 100, 0); });
    // A spacing of 1 instead of 20: the same move takes many more dabs, within the same 16 ms.
    Move("smudge", 16, {}, 1, [](T t, S s, QPoint p) { RenderSmudge(t, s, p, carried, 50, 0); });
    Move("dodge", 16, {}, 20, [](T t, S s, QPoint p) { RenderDodge(t, s, p, ToneRange::Shadows, 127); });
    Move("sponge", 16, {}, 20, [](T t, S s, QPoint p) { RenderSponge(t, s, p, SpongeMode::Saturate, 50); });
    Move("clone", 16, kCloneStencil, 20, [](T t, S s, QPoint p) {
        RenderCloneStamp(t, s, p, {500, 0}, 100, 0);
    });
    Move("healing", 16, kCloneStencil, 20, [](T t, S s, QPoint p) {
        RenderHealingBrush(t, s, p, {500, 0}, true, 0);
    });
    Move("history", 16, kHistoryStencil, 20,
         [](T t, S s, QPoint p) { RenderHistoryBrush(t, s, p, earlier, 127, 0, 127); });
    Move("glass pen", 16, kRayStencil, 20,
         [](T t, S s, QPoint p) { RenderGlassPen(t, s, p, t.picture, 127); });
    Move("art history", 50, {}, 20,
         [](T t, S s, QPoint p) { RenderArtHistoryBrush(t, s, p, earlier, {.tolerance = 1}); });
    Move("spot healing", 50, kRayStencil, 20,
         [](T t, S s, QPoint p) { RenderSpotHealing(t, s, p, SpotHealing::Texture, 0); });

    Group("One click that takes the whole picture");
    Change("paint bucket", {.milliseconds = 300}, [](QImage& p) {
        // A fill that reports failure ends the program here instead of showing up as a quick row.
        Must(FillRegion(p, kEverywhere, {9, 9}, 255, {.color = 0xff804020, .pattern = {}, .opacity = 127}));
    });
    Change("magic eraser", {.milliseconds = 300}, [](QImage& p) {
        Must(EraseRegion(p, kEverywhere, {9, 9}, 255, 127));
    });
}

// The history holds the layer's memory when a stroke begins.
void AddFirstDabs() {
    Group("The first dab of a stroke");
    constexpr QPoint kAt(2000, 2000);
    // Made once while rows are added, so neither the selecting nor the feathering is timed.
    static CObjSelect selection;
    selection.SelectRect({1000, 1000, 3000, 2000}, Combine::New, Photo().rect());
    (void)selection.Feather(100);
    static const QImage tip = NewPicture(100, 100, 0xffffffff);
    const auto paint = [](QImage& picture) {
        return RenderBrushStroke({picture, Photo()}, tip, {}, {{kAt, 0}}, 127);
    };
    Row("anywhere", {.milliseconds = 16}, [=] {
        // This only shares the photo's memory. The first write to the layer has to copy 6000 x
        // 4000 x 4 bytes, 96 million, and that copy is part of what is timed.
        QImage layer = Photo();
        paint(layer);
    });
    Row("in a selection", {.milliseconds = 16}, [=] {
        QImage layer = Photo(), painted = Photo();
        // `paint(painted)` is an argument, so the stroke is complete before WriteBackPaint begins,
        // and its result goes in last.
        WriteBackPaint(layer, selection, Photo(), painted, paint(painted));
    });
}

}  // namespace

// A quick move of the mouse lays about 50 dabs, and a screen shows 60 pictures a second.
void AddRows() {
    Group("A quick move of the mouse: 50 dabs");
    for (const int size : {20, 100, 400}) {
        BrushSettings settings;
        settings.size = size;
        TipSources sources;
        Random random;
        // The tip and the dabs are made while rows are added and copied into the lambda, so a run
        // times just the stroke.
        const QImage tip = BuildBrushTip(settings, sources, random);
        std::vector<BrushDab> dabs;
        // One pixel apart, from x = 2000 to 2049.
        for (int i = 0; i < 50; ++i) dabs.push_back({{2000 + i, 2000}, 0});
        // Sizes 20 and 100 have to stay within 16 ms; 400 gets 0, which is no limit.
        Change("brush of " + std::to_string(size), {.milliseconds = size > 100 ? 0.0 : 16}, [=](QImage& p) {
            RenderBrushStroke({p, Photo()}, tip, settings, dabs, 127);
        });
    }
    AddRetouchRows();
    AddFirstDabs();
}
