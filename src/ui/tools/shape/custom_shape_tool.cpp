#include "ui/tools/shape/custom_shape_tool.h"

#include "core/select/figure_mask.h"
#include "core/vector/shape_manager.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/shape/shape_models.h"
#include "ui/tools/shape/shape_tool.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The layer that is seen under the most of a place on the canvas; empty when there is none.
QString LayerUnder(const CVEMODoc& document, const QRect& place) {
    qint64 most = 0;
    QString name;
    for (int i = 0; i < document.LayerCount(); ++i) {
        const CLayerImage& layer = document.Layer(i);
        const QRect shared = document.LayerRect(i) & place;
        if (!layer.visible || layer.opacity <= 0 || shared.isEmpty()) continue;
        const qint64 area = qint64(shared.width()) * shared.height();
        // Of two that share as much, the upper one hides the other, unless it is transparent there.
        const QPoint middle = shared.center() - document.LayerRect(i).topLeft();
        if (area > most || (area == most && qAlpha(layer.picture.pixel(middle)) > 0)) {
            most = area;
            name = layer.name;
        }
    }
    return name;
}

}  // namespace

void ToolCustomShape::UseBand(const QRect& band, QPoint) {
    if (band.isEmpty()) return;
    const auto* models = FrameOf(View()).findChild<CFreeShapeModelDlg*>();
    CMaskBitmap figure = FigureMask(models->LoadSelectedModel());
    if (!figure.IsValid()) return;
    figure.SetOrigin(band.topLeft() - Document().CurrentRect().topLeft());
    const QRect inside = figure.GetRect() & SelectionBounds(Layer().picture.size());
    if (inside.isEmpty()) {
        const QString layer = LayerUnder(Document(), QRect(band.topLeft(), figure.GetRect().size()));
        return View().Host().Tell(
            layer.isEmpty() ? u"这里离图像太远，无法选取。"_s
                            : u"这里离当前图层太远，无法选取。请先在图层面板中选择“%1”。"_s.arg(layer));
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
