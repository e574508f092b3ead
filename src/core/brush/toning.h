#pragma once

#include "core/brush/round_dab.h"

// Dabs that lighten, darken and change the saturation. They work from the layer as it was when the stroke
// began, so that nothing builds up within one stroke.

enum class ToneRange { Shadows, Midtones, Highlights };

// The exposure, 0 … 255, counts for the shadows alone.
QRect RenderDodge(const StrokeTarget& target, const Stencil& stencil, QPoint center, ToneRange range,
                  int exposure);
QRect RenderBurn(const StrokeTarget& target, const Stencil& stencil, QPoint center, ToneRange range,
                 int exposure);

enum class SpongeMode { Saturate, Desaturate };

// At a flow of 100 the saturation doubles or goes.
QRect RenderSponge(const StrokeTarget& target, const Stencil& stencil, QPoint center, SpongeMode mode,
                   int flow);
