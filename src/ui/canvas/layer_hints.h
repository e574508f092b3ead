#pragma once

#include <QRect>
#include <QString>
#include <vector>

class CLayerImage;
class CVEMOView;

// Tools, commands and dialogs work on the current layer alone. When nothing can be seen of that, another
// layer may have been meant: the view then says so, and which one.

// A layer's name in quotation marks, no longer than a hint has room for.
QString QuotedName(const CVEMOView& view, const CLayerImage& layer);

// "图层“标题”" for the current one; nothing where there is no other.
QString CurrentAmongSeveral(const CVEMOView& view);

// After a click or drag that came to nothing: when all of it lay beside the current layer. False, and nothing
// is said, when it came upon the layer.
//
// On the canvas. For a selection the rectangle around it counts, since one may be drawn around a layer.
bool HintBesideLayer(CVEMOView& view, const QRect& place);
// The mouse went from point to point.
bool HintBesideLayer(CVEMOView& view, const std::vector<QPoint>& way);

// What became of the current layer by a stroke, a command or a dialog.
enum class Outcome {
    Changed,
    Unchanged,
    KeptOut,  // by its selection alone
    CutOff    // what was laid around it, by the edge of the page
};
// Says why nothing can be seen; nothing when it can.
void HintOutcome(CVEMOView& view, Outcome outcome);

// When a source for copying is picked where the current layer has nothing.
void HintEmptySource(CVEMOView& view, const QRect& place);

// The selection that is seen belongs to other layers: says whose it is. Empty when there is none.
QString WhoseSelection(const CVEMOView& view);
// For what can't be done without a selection of the current layer.
QString NeedsSelection(const CVEMOView& view);
