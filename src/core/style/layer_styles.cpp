/*
 * Lays the styles that are on over a copy of one part of a layer. The selection is first moved
 * into the coordinates of that part and may take in its faint rim, since all later steps measure
 * from it. Surroundings is built from the picture before the first effect changes it, goes through
 * the effects that may reach outside, and is merged in after the last one.
 */
#include "core/style/layer_styles.h"

namespace {

// The faint pixels that smooth the edge of letters and cut-outs lie just outside their selection. Left out,
// they would be a fringe of the old colour.
void TakeInFaintRim(CObjSelect& selection, const QImage& picture) {
    const ConstRows rows = ReadRows(picture);
    const SelectedPixels selected(selection);
    // Gathered first and written later, because the loop still reads the selection and its edge. A
    // pixel beside several edge pixels is listed several times, and the last level wins.
    std::vector<std::pair<QPoint, int>> rim;
    for (const QPoint& edge : selection.EdgePixels()) {
        const QPoint at = edge + selection.GetOrigin();
        if (!rows.Contains(at.x(), at.y()) || !selected(at.x(), at.y())) continue;
        // Only pixels fainter than their edge pixel count, and never those of alpha 128 or more:
        // beside an edge of alpha 90 a pixel of 60 is taken in, beside one of 255 a pixel of 127
        // is, but not one of 128.
        const int faint = std::min(qAlpha(rows[at.y()][at.x()]), 128);
        for (int y = at.y() - 1; y <= at.y() + 1; ++y)
            for (int x = at.x() - 1; x <= at.x() + 1; ++x)
                if (rows.Contains(x, y) && !selected(x, y) && qAlpha(rows[y][x]) > 0 &&
                    qAlpha(rows[y][x]) < faint)
                    rim.emplace_back(QPoint(x, y), selected.Level(at.x(), at.y()));
    }
    if (rim.empty()) return;
    QRect box = selection.GetRect();
    for (const auto& [pixel, level] : rim) box |= QRect(pixel, pixel);
    // The box must grow before the levels are set, as they are addressed from its new top left
    // corner.
    if (!selection.GrowTo(box)) throw std::bad_alloc();
    for (const auto& [pixel, level] : rim)
        selection.SetPixel(pixel.x() - box.left(), pixel.y() - box.top(), level);
    selection.Finish();
}

}  // namespace

bool ReachesOut(const LayerStyles& styles) {
    return styles.dropShadow.on || styles.outerGlow.on ||
           (styles.bevel.on && styles.bevel.style != Bevel::Inner);
}

QRect StyledBox(const CMaskBitmap& selection, const LayerStyles& styles) {
    const Shadow& shadow = styles.dropShadow;
    // One more for a faint rim, and two for what the shadow adds to its numbers.
    const int reach = 3 + std::max({shadow.on ? shadow.distance + shadow.size : 0,
                                    styles.outerGlow.on ? styles.outerGlow.size : 0,
                                    styles.bevel.on ? (styles.bevel.size + 1) / 2 : 0});
    return selection.GetRect() + (QMargins() + reach);
}

QImage ApplyLayerStyles(const QImage& layer, const CObjSelect& selection, const LayerStyles& styles,
                        const QRect& area) {
    QImage picture = Needed(CopyRect(layer, area));
    if (!selection.IsValid()) return picture;
    CObjSelect shape = selection;
    // A selection that starts at 120 in the layer starts at 20 in a part whose left side is at
    // 100.
    shape.OffsetOrigin(-area.topLeft());
    if (styles.takesInRim) TakeInFaintRim(shape, picture);
    const Surroundings around(picture, shape,
                              ReachesOut(styles) ? StyledBox(shape, styles) & picture.rect() : QRect());
    // Each effect has its own noise, which stays when others are switched on.
    const auto noise = [&](int effect) { return Random(styles.seed).ForRow(effect); };

    if (styles.innerShadow.on) RenderInnerShadow(picture, shape, styles.innerShadow, noise(0));
    if (styles.dropShadow.on) RenderDropShadow(picture, around, shape, styles.dropShadow, noise(1));
    if (styles.innerGlow.on) RenderInnerGlow(picture, shape, styles.innerGlow, noise(2));
    if (styles.outerGlow.on) RenderOuterGlow(picture, around, shape, styles.outerGlow, noise(3));
    if (styles.bevel.on) RenderBevelEmboss(picture, around, shape, styles.bevel, styles.pattern);
    if (styles.satin.on) RenderSatin(picture, shape, styles.satin);
    if (styles.colorOverlay.on) RenderColorOverlay(picture, shape, styles.colorOverlay);
    if (styles.gradientOverlay.on) RenderGradientOverlay(picture, shape, styles.gradientOverlay, noise(4));
    // The fallback is the whole layer, not the part, so the tiles do not depend on the area asked
    // for.
    if (styles.patternOverlay.on)
        RenderPatternOverlay(picture, shape, styles.patternOverlay,
                             styles.pattern.isNull() ? layer : styles.pattern);
    around.MergeInto(picture);
    return picture;
}
