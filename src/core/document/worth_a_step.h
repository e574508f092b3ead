#pragma once

#include "core/document/layer_image.h"

// Whether the layer would be another one for a change of what it shows, from `before` to `after` inside
// `rect`. Of a colour channel only that counts which is merged into the layer.
bool IsWorthAStep(const CLayerImage& layer, const QImage& before, const QImage& after, const QRect& rect);
