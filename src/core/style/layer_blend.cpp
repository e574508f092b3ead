/*
 * Merges another layer into the current one over the rectangle where both lie. For each pixel the
 * mode blends two colours, Routed puts the chosen channels into the current colour, and first the
 * mask, then the transparency, pull the result back towards the old pixel. Coordinates are those
 * of the current layer; the added layer and the mask are read through their own offsets.
 */
#include "core/style/layer_blend.h"

#include "core/style/style_paint.h"
#include "core/transform/rescale.h"

namespace {

// The bits of a colour that a channel has.
constexpr QRgb kChannelBits[] = {0xffffff, 0xff0000, 0x00ff00, 0x0000ff};

// One channel of a colour, or the mean of all three.
int LevelOf(QRgb color, int channel) {
    if (channel == LayerBlend::Rgb) return MeanGrey(color);
    return channel == LayerBlend::Red     ? qRed(color)
           : channel == LayerBlend::Green ? qGreen(color)
                                          : qBlue(color);
}

// The current colour with the chosen channels taken from the blended one.
QRgb Routed(QRgb current, QRgb blended, const LayerBlend& blend) {
    // On Rgb the added channel goes into the same channel. Otherwise its level is repeated in all
    // three bytes, so that the bits can pick any: green 0x40 into red gives 0x404040, of which
    // 0xff0000 is kept. No entry holds alpha bits, so the current alpha stays.
    const bool all = blend.currentChannel == LayerBlend::Rgb;
    const QRgb bits = kChannelBits[all ? blend.addedChannel : blend.currentChannel];
    const QRgb source = all ? blended : LevelOf(blended, blend.addedChannel) * 0x010101u;
    return (current & ~bits) | (source & bits);
}

}  // namespace

void RenderLayerBlend(QImage& picture, const CMaskBitmap& selection, const LayerBlend& blend) {
    const QRect overlap = picture.rect() & blend.added.rect().translated(blend.addedAt);
    if (overlap.isEmpty()) return;
    const bool masked = !blend.mask.isNull();
    const QImage stretched = !masked || blend.mask.size() == overlap.size()
                                 ? blend.mask
                                 : Needed(Rescale(blend.mask, overlap.size(), Resampling::CatmullRom));
    const ConstRows added = ReadRows(blend.added), mask = ReadRows(stretched);
    const SelectedPixels inCurrent(selection), inAdded(blend.addedSelection);
    const bool currentGated = selection.IsValid(), addedGated = blend.addedSelection.IsValid();
    const Blend mode = ModeAt(ModeList::Pixel, blend.mode);

    ForEachPixelIn(picture, overlap, Random(), [&](QRgb& pixel, int x, int y, Random&) {
        const int u = x - blend.addedAt.x(), v = y - blend.addedAt.y();
        // A selection that is not valid closes nothing: the whole overlap is then open.
        if ((currentGated && !inCurrent(x, y)) || (addedGated && !inAdded(u, v))) return;
        const QRgb other = added[v][u];
        if (qAlpha(pixel) == 0 || qAlpha(other) == 0) return;
        const QRgb blended =
            mode == Blend::Normal ? other : BlendColor(mode, pixel, other, 255 - blend.ratio);
        QRgb wanted = Routed(pixel, blended, blend);
        if (masked)
            wanted = MixColors(wanted, pixel,
                               LevelOf(mask[y - overlap.top()][x - overlap.left()], blend.maskChannel));
        // With transparency 55 and an added alpha of 128 the weight is 200 * 128 / 255 = 100.
        pixel = MixColors(pixel, wanted, (255 - blend.transparency) * qAlpha(other) / 255);
    });
}
