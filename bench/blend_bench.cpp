// Blend modes and pixel effects.

#include "bench.h"
#include "core/base/random.h"
#include "core/blend/modes.h"
#include "core/effect/channel_curves.h"
#include "core/effect/mosaic.h"
#include "core/effect/oil_paint.h"
#include "core/effect/outline.h"
#include "core/effect/relief.h"
#include "core/effect/scatter.h"

namespace {

constexpr Most kChannels{.times = 4}, kModel{.times = 20};

// Registers one mode. `t` goes into the placement as it is and adds ", half" to the name when it
// is not 0, so that the rows with 0 and 128 can be told apart.
void AddMode(Blend mode, const Most& most, int t = 0) {
    const std::string name = BlendLabel(mode).toStdString();
    Change(t == 0 ? name : name + ", half", most, [=](QImage& lower) {
        // All modes share this one image, as the lambda has a single type; Photo(2) is fetched in
        // the first run.
        static QImage upper = Photo(2);
        Random random;
        BlendPlacement placement;
        placement.t = t;
        BlendImages(mode, upper, lower, placement, random);
    });
}

void AddModes() {
    using enum Blend;
    Group("Modes that blend channel by channel");
    for (const Blend mode :
         {Normal,     Darken,      Multiply, ColorBurn, LinearBurn, Lighten,    Screen,
          ColorDodge, LinearDodge, Overlay,  SoftLight, HardLight,  VividLight, LinearLight,
          PinLight,   HardMix,     Add,      Subtract,  Difference, Exclusion,  Divide})
        AddMode(mode, kChannels);
    AddMode(Normal, kChannels, 128);
    AddMode(SoftLight, kChannels, 128);
    Group("Modes that go by the whole colour");
    for (const Blend mode : {DarkerColor, LighterColor, MixBurn, MixLighten, Hue, Saturation, Luminosity})
        AddMode(mode, kModel);
    AddMode(Luminosity, kModel, 128);
    // Without limits: both stay 0, so Table leaves the limit empty and never calls the row slow.
    AddMode(Dissolve, {});
}

void AddEffects() {
    // Halves each value, so 255 becomes 127. Both rows keep their own copy, because they run after
    // this function has returned.
    const ByteTable half = TableOf([](int i) { return i / 2; });
    Group("Curves of inks and hues");
    Change("ink curve", kModel, [=](QImage& p) { ApplyChannelTable(p, half, CurveChannel::Cmyk); });
    Change("hue curve", kModel, [=](QImage& p) { ApplyChannelTable(p, half, CurveChannel::Hue); });
    // Only the oil paint has a limit in this group; the other rows just show their times.
    Group("Effects");
    Change("oil paint 20 x 20", {.milliseconds = 3000}, [](QImage& p) { OilPaintImage(p, 20, 20); });
    Change("emboss", {}, [](QImage& p) { EmbossImage(p, 3); });
    Change("mosaic 8 x 8", {}, [](QImage& p) { MosaicImage(p, 8, 8); });
    Change("glass blocks 20 x 20", {}, [](QImage& p) { GlassBlocksImage(p, 20, 20, GlassAlpha::Moves); });
    Change("defringe 3", {}, [](QImage& p) { DefringeImage(p, 3); });
    Change("retouch outline", {}, [](QImage& p) {
        RetouchOutline(p, OutlineRetouch{Blend::Multiply, 255, 20, 10, 0, false});
    });
    Change("jitter 20 x 20", {}, [](QImage& p) {
        // A new generator for each run, so that no run goes on from where the last one stopped.
        Random random;
        JitterImage(p, 20, 20, random);
    });
    Change("spray 20 x 20", {}, [](QImage& p) {
        Random random;
        SprayImage(p, 20, 20, random);
    });
}

}  // namespace

void AddRows() {
    AddModes();
    AddEffects();
}
