#pragma once

#include "core/style/bevel.h"
#include "core/style/glows.h"
#include "core/style/gradient_overlay.h"
#include "core/style/overlays.h"
#include "core/style/satin.h"
#include "core/style/shadows.h"

// The nine effects that a selection can be given, in the order in which they are laid.
struct LayerStyles {
    Shadow innerShadow{.opacity = 150, .distance = 32, .size = 100};
    Shadow dropShadow;
    Glow innerGlow;
    Glow outerGlow{.decay = 10};
    Bevel bevel;
    Satin satin;
    ColorOverlay colorOverlay;
    GradientOverlay gradientOverlay;
    PatternOverlay patternOverlay;

    // The bevel's texture and the overlay's pattern. Without one the overlay repeats the layer itself.
    QImage pattern;
    uint32_t seed = 1;       // of all noise
    bool takesInRim = true;  // the faint pixels just outside the selection, which smooth an edge
};

// Whether any of the styles lies around the selection.
bool ReachesOut(const LayerStyles& styles);
// The box around a selection beyond which its styles change nothing.
QRect StyledBox(const CMaskBitmap& selection, const LayerStyles& styles);

// The part `area` of a layer with the effects that are on, each laid on what the earlier ones left. A part
// that holds all of the styled box that lies on the layer looks as it does in the whole.
QImage ApplyLayerStyles(const QImage& layer, const CObjSelect& selection, const LayerStyles& styles,
                        const QRect& area);
