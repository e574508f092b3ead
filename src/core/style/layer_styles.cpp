#include "core/style/layer_styles.h"

QRect StyledBox(const CMaskBitmap& selection, const LayerStyles& styles) {
    const Shadow& shadow = styles.dropShadow;
    // Two more for the bevel's smoothing, and for what the shadow adds to its numbers.
    const int reach = 2 + std::max({shadow.on ? shadow.distance + shadow.size : 0,
                                    styles.outerGlow.on ? styles.outerGlow.size : 0,
                                    styles.bevel.on ? (styles.bevel.size + 1) / 2 : 0});
    return selection.GetRect() + (QMargins() + reach);
}

QImage ApplyLayerStyles(const QImage& layer, const CObjSelect& selection, const LayerStyles& styles,
                        const QRect& area) {
    QImage picture = Needed(CopyRect(layer, area));
    if (!selection.IsValid()) return picture;
    CObjSelect shape = selection;
    shape.OffsetOrigin(-area.topLeft());
    // Each effect has its own noise, which stays when others are switched on.
    const auto noise = [&](int effect) { return Random(styles.seed).ForRow(effect); };

    if (styles.innerShadow.on) RenderInnerShadow(picture, shape, styles.innerShadow, noise(0));
    if (styles.dropShadow.on) RenderDropShadow(picture, shape, styles.dropShadow, noise(1));
    if (styles.innerGlow.on) RenderInnerGlow(picture, shape, styles.innerGlow, noise(2));
    if (styles.outerGlow.on) RenderOuterGlow(picture, shape, styles.outerGlow, noise(3));
    if (styles.bevel.on) RenderBevelEmboss(picture, shape, styles.bevel, styles.pattern);
    if (styles.satin.on) RenderSatin(picture, shape, styles.satin);
    if (styles.colorOverlay.on) RenderColorOverlay(picture, shape, styles.colorOverlay);
    if (styles.gradientOverlay.on) RenderGradientOverlay(picture, shape, styles.gradientOverlay, noise(4));
    if (styles.patternOverlay.on)
        RenderPatternOverlay(picture, shape, styles.patternOverlay,
                             styles.pattern.isNull() ? layer : styles.pattern);
    return picture;
}
