/*
 * Both overlays turn their opacity into a byte once, then walk the masked pixels and tint each
 * with a weight made from mask and opacity. They differ in where the colour comes from and in how
 * the opacity limits the weight.
 */
#include "core/style/overlays.h"

#include "core/effect/pattern_tiles.h"
#include "core/select/masked.h"

void RenderColorOverlay(QImage& picture, const CObjSelect& selection, const ColorOverlay& overlay) {
    const Blend mode = ModeAt(ModeList::Pixel, overlay.mode);
    const int opacity = PercentToByte(overlay.opacity);
    ForEachMasked(picture, selection, Random(), [&](QRgb& pixel, int, int, int mask, Random&) {
        // Adding 254 rounds up, so that a weight of 1 at opacity 128 still gives 1 instead of 0,
        // while 255 by 255 stays 255.
        pixel = Tint(mode, pixel, overlay.color, (MaskWeight(mask) * opacity + 254) / 255);
    });
}

void RenderPatternOverlay(QImage& picture, const CObjSelect& selection, const PatternOverlay& overlay,
                          const QImage& pattern) {
    const PatternTiles tiles(pattern, selection.GetRect().size(), overlay.scale,
                             {overlay.offsetX, overlay.offsetY});
    const Blend mode = ModeAt(ModeList::Pixel, overlay.mode);
    // A ceiling, not a factor: at 128 a mask weight of 60 stays 60 and one of 200 becomes 128.
    const int most = PercentToByteBelowFull(overlay.opacity);
    ForEachMasked(picture, selection, Random(), [&](QRgb& pixel, int x, int y, int mask, Random&) {
        const QRgb color = tiles.At(x, y);
        // What is transparent in the pattern has no colour to give.
        pixel = Tint(mode, pixel, color, std::min(OverlayWeight(mask), most) * qAlpha(color) / 255);
    });
}
