/*
 * Places the chosen ready-made figure as a new selection on the current layer, with only the
 * corner of the dragged band counting and not its size. Presses that GrabShape accepts go to the
 * document's vector shapes instead, which then get the drag, the release and the cancel.
 */
#include "ui/tools/shape/custom_shape_tool.h"

#include "core/select/figure_mask.h"
#include "core/vector/shape_manager.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/shape/shape_models.h"
#include "ui/tools/shape/shape_tool.h"

using namespace Qt::Literals::StringLiterals;

void ToolCustomShape::UseBand(const QRect& band, QPoint press) {
    if (band.isEmpty()) {
        HintBesideLayer(View(), QRect(press, QSize(1, 1)));
        return;
    }
    const auto* models = FrameOf(View()).findChild<CFreeShapeModelDlg*>();
    CMaskBitmap figure = FigureMask(models->LoadSelectedModel());
    if (!figure.IsValid()) return;
    const QRect place(band.topLeft(), figure.GetRect().size());
    // The band is in canvas pixels, the selection in those of the layer: a corner at (120, 80)
    // over a layer at (100, 50) becomes (20, 30).
    figure.SetOrigin(place.topLeft() - Document().CurrentRect().topLeft());
    const QRect inside = figure.GetRect() & SelectionBounds(Layer().picture.size());
    // A figure wholly outside the bounds leaves the old selection and the kept one untouched.
    if (!inside.isEmpty()) {
        Layer().KeepSelection();
        Layer().selection.CombineWith(figure.CopyRect(inside), Combine::New);
        Document().TellSelectionChanged();
    }
    HintBesideLayer(View(), place);
}

bool ToolCustomShape::Grab(const CanvasEvent& event) {
    return GrabShape(View(), event);
}

void ToolCustomShape::Drag(const CanvasEvent& event) {
    Document().Shapes().OnMouseDrag(event.canvas);
}

void ToolCustomShape::Drop() {
    Document().Shapes().OnMouseUp();
}

void ToolCustomShape::Cancel() {
    Document().Shapes().CancelDrag();
    BandTool::Cancel();
}
