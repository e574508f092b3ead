// Softens the picture, and mixes a sharpened copy back in by the greys of the reference.

#include "core/color/color_triple.h"
#include "core/effect/oil_paint.h"
#include "core/imitate/aspect_pass.h"
#include "core/imitate/aspects.h"
#include "core/picture/box_mean.h"

namespace {

// Every pixel becomes `mix(softened pixel, sharpened pixel, the reference's grey for the softened one)`,
// with the alpha that it had before.
template <class Mix>
void MixSharpened(QImage& softened, const QImage& before, const ListedLevels& greys, const Mix& mix) {
    // MixSharpened reads the sharp side from `before`, as `softened` has already lost the detail.
    // The caller must therefore take its copy ahead of the blur.
    const ConstRows rows = ReadRows(before).FromBottom();
    ChangeByPlace(softened, [&](QRgb soft, int x, int y) {
        // Each channel moves away from its right neighbour by twice their difference: 100 beside
        // 90 gives 3 · 100 - 2 · 90 = 120, and even ground stays as it is. The last two columns
        // are their own neighbour, so 3a - 2a leaves them unsharpened.
        const QRgb own = rows[y][x], right = x < rows.Width() - 2 ? rows[y][x + 1] : own;
        const QRgb sharp = MapChannels(own, right, [](int a, int b) { return 3 * a - 2 * b; });
        // The softened grey is first brought down to a level that the reference really holds, and
        // that level steers the mix.
        return WithAlphaOf(mix(soft, sharp, greys.Floor(GreyLevel(soft))), own);
    });
}

// A mix that darkens no channel.
QRgb Lightened(QRgb from, QRgb to, int weight) {
    // The maximum is taken channel by channel: a red of 200 mixed towards 100 stays 200, while a
    // blue of 50 in the same pixel may still rise.
    return MapChannels(from, MixColors(from, to, weight), [](int a, int b) { return std::max(a, b); });
}

}  // namespace

void ImitateSteps(QImage& picture, const ImitationSources& sources, const AspectOptions& options) {
    const ImitationStats& reference = sources.reference;
    const ListedLevels& greys = reference.greys;
    // Floor indexes the list without a check for emptiness, so a reference without listed greys
    // has to end here.
    if (greys.IsEmpty()) return;
    const QImage before = picture;
    const int wide = std::max(picture.width(), picture.height()) / 8;

    switch (options.As<ImitateStepMode>()) {
        case ImitateStepMode::None:
            return;
        case ImitateStepMode::Diffused:
            BoxBlurPadded(picture, wide);
            return MixSharpened(picture, before, greys, [](QRgb soft, QRgb sharp, int grey) {
                // The sharp pixel gains weight where it is brighter than the reference's grey: 150
                // against 120 gives 150 + 42 - 120 = 72. With greys of 0 … 255 the part runs from
                // -213 to 297.
                return MixColorsByPart(soft, sharp, GreyLevel(sharp) + 42 - grey);
            });
        case ImitateStepMode::Strengthened: {
            // The most frequent level of an empty list is 0, and a value of 0 would make the
            // common colour black. Hues may be missing, since a grey reference has none and hue 0
            // does not matter at saturation 0.
            if (reference.saturations.IsEmpty() || reference.values.IsEmpty()) return;
            const CColorTriple commonest{reference.hues.mostFrequent, reference.saturations.mostFrequent,
                                         reference.values.mostFrequent};
            const QRgb color = commonest.HsvToRgb().ToRgb();
            OilPaintSmoothImage(picture, 20, 20, wide);
            return MixSharpened(picture, before, greys, [&](QRgb soft, QRgb sharp, int grey) {
                const int level = GreyLevel(sharp);
                // Two mixes follow each other: the soft pixel is lightened towards the grey of the
                // sharp one, then drawn to the reference's commonest colour. Both weights grow
                // with the reference's grey.
                return MixColors(Lightened(soft, qRgb(level, level, level), greys.Floor(grey + 21)), color,
                                 grey);
            });
        }
        case ImitateStepMode::StrengthenedMean:
            OilPaintSmoothImage(picture, 10, 10, 30);
            return MixSharpened(picture, before, greys,
                                [](QRgb soft, QRgb sharp, int grey) { return Lightened(soft, sharp, grey); });
    }
}
