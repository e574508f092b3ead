#include "ui/tools/shape/custom_shape_tool.h"

#include "core/select/figure_mask.h"
#include "core/vector/shape_manager.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/shape/shape_models.h"
#include "ui/tools/shape/shape_tool.h"

using namespace Qt::Literals::StringLiterals;

void ToolCustomShape::UseBand(const QRect& band, QPoint) {
    if (band.isEmpty()) return;
    const auto* models = FrameOf(View()).findChild<CFreeShapeModelDlg*>();
    CMaskBitmap figure = FigureMask(models->LoadSelectedModel());
    if (!figure.IsValid()) return;
    figure.SetOrigin(band.topLeft() - Document().CurrentRect().topLeft());
    const QRect inside = figure.GetRect() & SelectionBounds(Layer().picture.size());
    if (inside.isEmpty()) {
        const int seen = Document().LayerSeenAt(QRect(band.topLeft(), figure.GetRect().size()).center());
        QString text = u"这里离当前图层太远，无法选取。"_s;
        if (seen >= 0) text += u"请先在图层面板中选择“%1”。"_s.arg(Document().Layer(seen).name);
        return View().Host().Tell(text);
    }
    Layer().KeepSelection();
    Layer().selection.CombineWith(figure.CopyRect(inside), Combine::New);
    Document().TellSelectionChanged();
}

bool ToolCustomShape::Grab(const CanvasEvent& event) {
    return GrabShape(View(), event);
}

void ToolCustomShape::Drag(QPoint point) {
    Document().Shapes().OnMouseDrag(point);
}

void ToolCustomShape::Drop() {
    Document().Shapes().OnMouseUp();
}

void ToolCustomShape::Cancel() {
    Document().Shapes().CancelDrag();
    BandTool::Cancel();
}
