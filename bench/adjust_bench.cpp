// Tones and colours of a whole picture.

#include "bench.h"
#include "core/adjust/auto_color.h"
#include "core/adjust/channel_mixer.h"
#include "core/adjust/exposure.h"
#include "core/adjust/gradient_map.h"
#include "core/adjust/hue_match.h"
#include "core/adjust/levels.h"
#include "core/adjust/luminance.h"
#include "core/adjust/match_color.h"
#include "core/adjust/photo_filter.h"
#include "core/adjust/recolor.h"
#include "core/adjust/replace_color.h"
#include "core/adjust/selective_color.h"
#include "core/adjust/shadow_highlight.h"
#include "core/adjust/tone.h"

namespace {

// Limits in copies of the photo, by processor time: if the copy takes 20 ms, a kTable row may take
// 4 x 20 = 80 ms, a kModel row 400 and a kOther row 1000. The milliseconds stay 0, so no row here
// has a fixed limit.
constexpr Most kTable{.times = 4}, kModel{.times = 20}, kOther{.times = 50};

// Nothing is timed while rows are added: each change is kept and run later, on a canvas that has
// just received the photo again. Options in braces name just the fields that a row sets; the
// others keep the defaults of their types.
void AddPasses() {
    Group("Tables and simple passes");
    Change("levels", kTable, [](QImage& p) { ApplyLevels(p, LevelsOptions({.black = 10, .white = 240})); });
    Change("brightness and contrast", kTable,
           [](QImage& p) { ApplyToneAdjustments(p, {.brightness = 120, .contrast = 110}); });
    Change("invert", kTable, Invert);
    Change("desaturate", kTable, Desaturate);
    Change("threshold", kTable, [](QImage& p) { Threshold(p, 128); });
    Change("posterize", kTable, [](QImage& p) { Posterize(p, 8); });
    Change("duotone", kTable, [](QImage& p) { Colorize(p, 0xff0000); });
    Change("tint", kTable, [](QImage& p) { TintImage(p, 0x204060, 10); });
    Change("exposure", kTable, [](QImage& p) { ApplyExposure(p, {.exposure = 3, .gamma = 0.6}); });
    Change("automatic levels", kTable,
           [](QImage& p) { AutoColorCorrect(p, {.method = AutoColorOptions::kDarkAndLight}); });
}

void AddModels() {
    Group("Passes through a colour model");
    Change("hue", kModel, [](QImage& p) { ApplyToneAdjustments(p, {.hue = 30}); });
    Change("saturation", kModel, [](QImage& p) { ApplyToneAdjustments(p, {.saturation = 120}); });
    Change("hue of one channel", kModel, [](QImage& p) { AdjustChannels(p, {.red = {.hue = 30}}); });
    // Photo(2) is made at its first use, so the first run of the first row that asks for it may
    // include this work. Where further runs follow, the least time leaves it out.
    Change("match hues", kModel, [](QImage& p) { MatchHues(p, Photo(2)); });
    Change("auto contrast", kModel, [](QImage& p) { AutoContrast(p); });
    Change("equalize", kModel, [](QImage& p) { Equalize(p); });
    Change("shadow and highlight", kModel,
           [](QImage& p) { ShadowHighlight(p, {.shadowAmount = 10, .highlightAmount = 10}); });
    Change("photo filter", kModel, [](QImage& p) { ApplyPhotoFilter(p, qRgb(213, 137, 0), 25, true); });
    Change("channel mixer", kModel, [](QImage& p) { MixChannels(p, {10, -20, 30, 0}, {50, 0, 0, 10}, {}); });
    Change("gradient map", kModel, [](QImage& p) { MapImage(p, CGradient(), GradientMapping::Grey, false); });
    Change("gradient across", kModel,
           [](QImage& p) { MapImage(p, CGradient(), GradientMapping::Across, false); });
}

void AddOthers() {
    Group("Ranges, matches and lines");
    Change("adjust colour", kOther, [](QImage& p) { AdjustColor(p, {.cyan = 50, .black = 10}); });
    Change("selective colour", kOther, [](QImage& p) { SelectiveColor(p, {.cyan = 50, .black = -10}); });
    Change("match colour", kOther,
           [](QImage& p) { MatchColor(p, {.luminance = 10, .source = Photo(2), .neutralize = true}); });
    Change("replace colour", kOther, [](QImage& p) {
        ReplaceColor(p, {{0x806040, 40}, {0x204060, 40}}, 0xff0000);
    });
    // The line goes from corner to corner, from (0, 0) to (6000, 4000), and so is neither level
    // nor upright.
    Change("gradient along a line", kOther,
           [](QImage& p) { ApplyAlongLine(p, CGradient(), QLine(0, 0, kWidth, kHeight), 10); });
}

}  // namespace

// main calls this before any row runs. The order of the three calls is the order of the table, and
// each begins with Group, because a row takes the title that is set when it is added.
void AddRows() {
    AddPasses();
    AddModels();
    AddOthers();
}
