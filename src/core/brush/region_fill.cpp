/*
 * Fills or erases the region of like colour around a clicked pixel. FillRegion and EraseRegion
 * only supply the change for one pixel; ChangeRegion finds the region, clips it to the selection
 * and mixes each result in by the selection's mask. The region is measured before anything is
 * written, so fresh paint cannot widen it.
 */
#include "core/brush/region_fill.h"

#include "core/blend/modes.h"
#include "core/brush/brush_settings.h"
#include "core/color/color_triple.h"
#include "core/picture/paint.h"
#include "core/select/flood_mask.h"
#include "core/select/masked.h"

namespace {

// Each pixel of the region becomes `change(pixel, column, row)`, counted from the region's lower left corner.
template <class Change>
bool ChangeRegion(QImage& picture, const CObjSelect& selection, QPoint seed, int tolerance,
                  const Change& change) {
    const CMaskBitmap region = BuildFloodMask(picture, seed, tolerance);
    const QRect box = region.GetRect();
    const QRect area = selection.IsValid() ? box & selection.GetRect() : box;
    if (area.isEmpty()) return false;
    const Rows rows = WriteRows(picture);
    if (picture.isNull()) return false;
    const SelectionGate gate(selection);
    ForEachRow(area.height(), [&](int i) {
        // Column and row count from the box of the whole region, not from the clipped area, so a
        // selection does not shift the pattern.
        const int y = area.top() + i, left = box.left(), row = box.bottom() - y;
        const uchar* inside = region.GetRow(y - box.top());
        QRgb* pixels = rows[y];
        for (int x = area.left(), last = area.right(); x <= last; ++x) {
            const int mask = inside[x - left] ? gate.MaskAt(x, y) : 0;
            // Places that are selected by half or less stay untouched; above that the mask still
            // weakens the change.
            if (mask <= 128) continue;
            pixels[x] = MixPaintByMask(pixels[x], change(pixels[x], x - left, row), mask);
        }
    });
    return true;
}

// A mode needs something to blend with: the emptier a place is, the more the paint shows as it is.
QRgb LayColor(QRgb pixel, const BucketFill& fill) {
    if (fill.mode == 0) return LayPaint(pixel, fill.color, fill.opacity);
    if (qAlpha(pixel) == 255) return BlendPixel(fill.mode, fill.color, pixel, 255 - fill.opacity);
    // Blended at full strength, because the opacity comes in once, with LayPaint below.
    const QRgb blended = BlendPixel(fill.mode, fill.color, pixel, 0);
    return LayPaint(pixel, MixColors(fill.color, blended, qAlpha(pixel)), fill.opacity);
}

QRgb LayTile(QRgb pixel, QRgb tile, const BucketFill& fill, int opacity) {
    const bool both = fill.textureMode == BrushSettings::SaturationAndBrightness;
    const bool saturation = both || fill.textureMode == BrushSettings::Saturation;
    const bool brightness = both || fill.textureMode == BrushSettings::Brightness;
    // Any other texture mode lays the tile as paint, with its own hue.
    if (!saturation && !brightness) return LayPaint(pixel, tile, opacity);
    const CColorTriple goal = CColorTriple::Of(tile).RgbToHsv();
    CColorTriple hsv = CColorTriple::Of(pixel).RgbToHsv();
    // From 40 towards 100 at opacity 128 the saturation gains 60 * 128 / 255 = 30. Hue and alpha
    // remain the pixel's.
    if (saturation) hsv.g += (goal.g - hsv.g) * opacity / 255;
    if (brightness) hsv.b += (goal.b - hsv.b) * opacity / 255;
    return hsv.HsvToRgb().ToRgb(qAlpha(pixel));
}

}  // namespace

bool FillRegion(QImage& picture, const CObjSelect& selection, QPoint seed, int tolerance,
                const BucketFill& fill) {
    if (fill.pattern.isNull())
        return ChangeRegion(picture, selection, seed, tolerance,
                            [&fill](QRgb pixel, int, int) { return LayColor(pixel, fill); });
    // Rows are counted from the bottom here as in ChangeRegion, or the pattern would stand on its
    // head.
    const ConstRows tiles = ReadRows(fill.pattern).FromBottom();
    return ChangeRegion(picture, selection, seed, tolerance, [&](QRgb pixel, int column, int row) {
        // In a tile 16 wide, column 35 takes column 3.
        const QRgb tile = tiles[row % tiles.Height()][column % tiles.Width()];
        const QRgb plain = LayTile(pixel, tile, fill, fill.opacity);
        if (fill.mode == 0) return plain;
        // The tile is laid in full here, since BlendPixel applies the opacity; the pixel's alpha
        // then decides between this blend and the plain tile, which alone shows on an empty place.
        const QRgb upper = LayTile(pixel, tile, fill, 255);
        return MixColors(plain, BlendPixel(fill.mode, upper, pixel, 255 - fill.opacity), qAlpha(pixel));
    });
}

bool EraseRegion(QImage& picture, const CObjSelect& selection, QPoint seed, int tolerance, int opacity) {
    return ChangeRegion(picture, selection, seed, tolerance, [opacity](QRgb pixel, int, int) {
        // An alpha of 200 at opacity 128 drops by 100 to 100; at 255 it drops to 0.
        return WithAlphaOf(pixel, qRgba(0, 0, 0, qAlpha(pixel) - qAlpha(pixel) * opacity / 255));
    });
}
