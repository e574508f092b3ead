#pragma once

#include "core/document/layer_image.h"

// What the styles of a layer go by: its selection, or else, on a text layer, all the ink of its letters,
// since a hairline may nowhere cover half a pixel. What earlier styles have laid around the letters is no
// ink. It can't be told from them any more once both have been bent, cut or painted on together.
CObjSelect ShapeToStyle(const CLayerImage& layer);
