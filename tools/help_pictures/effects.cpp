// Adjustments, lights and imitation, shown on the painting.
#include "album.h"
#include "core/adjust/recolor.h"
#include "core/adjust/shadow_highlight.h"
#include "core/adjust/tone.h"
#include "core/imitate/imitation.h"
#include "core/light/light_kinds.h"
#include "core/light/light_pass.h"
#include "core/picture/mix_colors.h"
#include "core/picture/pixel_pass.h"

using namespace Qt::Literals::StringLiterals;

// Five of the pairs and the darkened picture come from one painting. KeepPair changes only its own
// copy, so neither picture carries a change over to the next pair.
void TakeAdjustments(const Album& album) {
    const QImage plain = Painting(kHalf);
    QImage dark = plain;
    // Brightness and shadow get this darkened picture as their "before", so that there is
    // something for them to lift.
    ApplyToneAdjustments(dark, {.brightness = 75});
    album.KeepPair(
        dark, [](QImage& p) { ApplyToneAdjustments(p, {.brightness = 125, .contrast = 125}); },
        u"brightness"_s);
    album.KeepPair(
        dark, [](QImage& p) { ShadowHighlight(p, {.shadowAmount = 100, .shadowThreshold = 70}); },
        u"shadow"_s);
    album.KeepPair(plain, Desaturate, u"desaturate"_s);
    album.KeepPair(plain, Invert, u"invert"_s);
    album.KeepPair(
        plain, [](QImage& p) { Threshold(p, 128); }, u"threshold"_s);
    album.KeepPair(
        plain, [](QImage& p) { Posterize(p, 4); }, u"posterize"_s);
}

// Each kind with the settings that it begins with.
void TakeLights(const Album& album) {
    // Three times the size of a tile, 303 by 228; KeepTile brings it down to 101 by 76 after the
    // light is drawn.
    QImage night = Painting(kHalf * 3);
    ChangePixels(night, [](QRgb color) { return MixColors(color, qRgb(4, 6, 24), 225); });
    // The index in LightKinds serves as the number of the component and of its settings. A new
    // composition each time keeps the flag set below from reaching other kinds.
    for (int kind = 0; kind < std::ssize(LightKinds()); ++kind) {
        LightComposition lights;
        lights.components = {kind};
        // This one begins so large that most of it lies beside the picture.
        if (LightKinds()[kind].render == RenderChromaFan) lights.settings[kind].flags[0] = false;
        album.KeepTile(
            night, [&](QImage& p) { RenderLightComponents(p, lights); }, u"光源"_s, LightKinds()[kind].name);
    }
}

void TakeImitation(const Album& album) {
    const QImage own = Painting(kHalf);
    QImage other(kHalf, QImage::Format_ARGB32);
    // Fills the reference row by row with one colour each. With 76 rows the weight runs from 0 in
    // the first to 255 * 75 / 76 = 251 in the last, so the second colour is not quite reached.
    for (int y = 0; y < other.height(); ++y)
        std::fill_n(WriteRows(other)[y], other.width(),
                    MixColors(qRgb(120, 40, 130), qRgb(255, 170, 40), 255 * y / other.height()));
    // Takes picture and options apart, so that the reference can itself be shown as a tile.
    // KeepTile calls the change before it returns, so holding the arguments by reference is
    // enough.
    const auto keep = [&](const QImage& picture, const ImitationOptions& options, const QString& caption) {
        album.KeepTile(
            picture, [&](QImage& p) { ImitatePicture(p, ImitationReference(other), options); }, u"仿图"_s,
            caption);
    };
    // The first two tiles have default options and stand for the two pictures that go in; the
    // other two differ only in the mode of the hue.
    keep(own, {}, u"原图"_s);
    keep(other, {}, u"被模仿图"_s);
    keep(own, {.hue = {.on = true}}, u"贴近仿色"_s);
    keep(own, {.hue = {.on = true, .mode = int(ImitateHueMode::Proportional)}}, u"比例仿色"_s);
}
