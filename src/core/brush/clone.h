#pragma once

#include "core/brush/round_dab.h"

// Dabs that copy from another place of the layer as it was when the stroke began: each pixel from the one
// that lies `toSource` away. Where there is none, nothing is copied. The mode is a row of ModeList::Pixel.

constexpr StencilRule kCloneStencil{.reach = StencilRule::WholeTip, .darkest = 0};

// At an opacity of 100 one dab goes a quarter of the way. Rubbed long enough, an opaque copy covers wholly.
QRect RenderCloneStamp(const StrokeTarget& target, const Stencil& stencil, QPoint center, QPoint toSource,
                       int opacity, int mode);

// Wholly at the centre and fading towards the rim. `likeTip` gives what is copied the tip's saturation and a
// little of its brightness.
QRect RenderHealingBrush(const StrokeTarget& target, const Stencil& stencil, QPoint center, QPoint toSource,
                         bool likeTip, int mode);
