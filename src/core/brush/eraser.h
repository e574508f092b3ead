#pragma once

#include <optional>

#include "core/brush/round_dab.h"

// Dabs of the two erasers. Erasing lowers the alpha and leaves the colour.

// Erases, or paints the colour if there is one: by the opacity (0 … 255) at the centre, less towards the rim.
QRect RenderEraser(const StrokeTarget& target, const Stencil& stencil, QPoint center, int opacity,
                   std::optional<QRgb> color);

// The rows of the background eraser's two lists.
enum class EraserSampling { Continuous, Once, BackgroundColor };
enum class EraserLimit { Everything, LikeSample, LikeCenter };

constexpr StencilRule kBackgroundEraserStencil{.reach = StencilRule::WithRim};

// Erases wholly what differs by less than the tolerance from the sample, or from what was under the centre
// when the stroke began.
QRect RenderBackgroundEraser(const StrokeTarget& target, const Stencil& stencil, QPoint center, QRgb sample,
                             int tolerance, EraserLimit limit);

// The sample of a stroke that takes a new one for each dab, after `last`.
QRgb NextEraserSample(const QImage& before, const Stencil& stencil, QPoint center, QRgb last, int tolerance);
