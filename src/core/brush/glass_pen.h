#pragma once

#include "core/brush/dab_rays.h"

// A dab like a drop of water: the colours that `source` has on its rim are drawn inwards to the centre, by a
// strength of 0 … 255. The source may be the layer itself.
QRect RenderGlassPen(const StrokeTarget& target, const Stencil& stencil, QPoint center, const QImage& source,
                     int strength);
