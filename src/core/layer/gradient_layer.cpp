/*
 * Renders a gradient for a region and lays it on a picture, either in place or stretched over the
 * whole. PaintGradientIntoLayer turns the gradient, centres it on the region and paints with it,
 * so it can also fill transparent pixels. ChangeToGradient scales it to the picture, blends it
 * beforehand and only tints. Both hand the last step to LayRows, which confines it to the
 * selection.
 */
#include "core/layer/gradient_layer.h"

#include <utility>

#include "core/base/random.h"
#include "core/layer/lay_rows.h"
#include "core/picture/pixel_pass.h"
#include "core/transform/rescale.h"
#include "core/transform/turn.h"

namespace {

// Leaves `share` of every 255 pixels, as chance has it; the others become transparent.
void ThinOut(QImage& picture, int share) {
    const Random random;
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        // Each row draws from a generator of its own, so the rows share no changing state and do
        // not depend on the order in which they are done.
        Random chance = random.ForRow(y);
        for (int x = 0; x < rows.Width(); ++x)
            if (chance.Below(255) >= share) rows[y][x] = 0;
    });
}

}  // namespace

QImage TurnedGradient(const QSize& region, const GradientFill& fill) {
    const QImage gradient = RenderGradient(region, fill);
    // Other styles are rendered without regard to this turn, and an angle of 90 leaves them as
    // they are.
    return fill.style == GradientFill::Linear ? gradient : RotatePicture(gradient, 90 - fill.angle);
}

QPoint GradientPlace(const QRect& region, const QSize& turned) {
    // A turned gradient can be larger than its region: 140 on 100 pixels gives a spare of -40 and
    // a place 20 pixels before the region's corner.
    const QSize spare = region.size() - turned;
    return region.topLeft() + QPoint(spare.width() / 2, spare.height() / 2);
}

void PaintGradientIntoLayer(QImage& picture, const CObjSelect& selection, const QRect& region,
                            const GradientFill& fill, Blend mode, int opacity) {
    QImage gradient = TurnedGradient(region.size(), fill);
    const QPoint place = GradientPlace(region, gradient.size());
    // Alpha becomes all or nothing, so that from here on only the opacity, or chance, decides how
    // strongly a pixel covers.
    ChangePixels(gradient, [](QRgb c) { return qAlpha(c) > 128 ? c | 0xff000000 : 0; });
    if (gradient.isNull()) {
        picture = QImage();
        return;
    }
    Laying laying{.mode = mode, .opacity = PercentToByte(opacity)};
    // The opacity moves into the thinning and is replaced by 255; otherwise it would count twice,
    // once in the number of pixels and once in their strength.
    if (mode == Blend::Dissolve) ThinOut(gradient, std::exchange(laying.opacity, 255));
    LayRows(picture, QRect(place, gradient.size()), selection, laying, PictureRows(gradient, place));
}

void ChangeToGradient(QImage& picture, const CObjSelect& selection, const QSize& region,
                      const GradientFill& fill, Blend mode, int opacity) {
    const bool isSmooth = fill.gradient.GetQuantization() == CGradient::kSmooth;
    // Linear resampling would mix the neighbouring colours of a stepped gradient into tones
    // between them.
    QImage gradient = Rescale(RenderGradient(region, fill), picture.size(),
                              isSmooth ? Resampling::Linear : Resampling::Box);
    if (gradient.isNull()) {
        picture = QImage();
        return;
    }
    Random random;
    // The blend is written into the gradient, and the picture stays as it was, because LayRows
    // still has to mix the two by opacity and selection. LayRows gets no mode for that reason.
    if (mode != Blend::Normal) BlendImages(mode, gradient, picture, {.writeToLower = false}, random);
    LayRows(picture, picture.rect(), selection,
            {.way = Laying::Tint, .opacity = PercentToByteBelowFull(opacity)}, PictureRows(gradient, {}));
}
