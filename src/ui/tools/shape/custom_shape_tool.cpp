#include "ui/tools/shape/custom_shape_tool.h"

#include "core/select/figure_mask.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/constrain.h"
#include "ui/tools/shape/shape_models.h"

void ToolCustomShape::Press(const CanvasEvent& event) {
    m_start = m_end = event.canvas;
}

void ToolCustomShape::Move(const CanvasEvent& event) {
    if (!m_start) return;
    m_end = event.canvas;
    Repaint();
}

void ToolCustomShape::Release(const CanvasEvent& event) {
    if (!m_start) return;
    Move(event);
    const QRect place = DraggedRect(*m_start, m_end);
    Cancel();
    if (place.isEmpty()) return;
    const auto* models = FrameOf(View()).findChild<CFreeShapeModelDlg*>();
    CMaskBitmap figure = FigureMask(models->LoadSelectedModel());
    if (!figure.IsValid()) return;
    figure.SetOrigin(place.topLeft() - Document().CurrentRect().topLeft());
    const QRect inside = figure.GetRect() & SelectionBounds(Layer().picture.size());
    if (inside.isEmpty()) return;
    Layer().selection.CombineWith(figure.CopyRect(inside), Combine::New);
    Document().TellSelectionChanged();
}

void ToolCustomShape::Cancel() {
    m_start.reset();
    Repaint();
}

void ToolCustomShape::Paint(QPainter& painter, const ViewMap& map) {
    if (m_start) DrawRubberRect(painter, map.ToView(QRectF(DraggedRect(*m_start, m_end))));
}
