#pragma once

#include <QRect>
#include <vector>

class CVEMOView;

// For tools that work on the current layer alone, after a click or drag that came to nothing: when all of it
// lay beside that layer, the view says so, and which layer may have been meant. False, and nothing is said,
// when it came upon the layer.

// On the canvas. For a selection the rectangle around it counts, since one may be drawn around a layer.
bool HintBesideLayer(CVEMOView& view, const QRect& place);
// The mouse went from point to point.
bool HintBesideLayer(CVEMOView& view, const std::vector<QPoint>& way);
