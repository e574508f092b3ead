#include "ui/tools/select/selection_tool.h"

#include "ui/canvas/rubber_line.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/select/select_commands.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

SelectionTool::SelectionTool(CVEMOView& view, ToolId tool)
    : CanvasTool(view), m_names(*SelectionOptionsOf(tool)) {}

void SelectionTool::Press(const CanvasEvent& event) {
    if (!IsBusy() && event.modifiers & Qt::ControlModifier && Selection().HitTest(event.layer))
        m_carriedFrom = m_carriedTo = event.canvas;
    else
        Begin(event);
}

void SelectionTool::Move(const CanvasEvent& event) {
    if (m_carriedFrom)
        CarryTo(event.canvas);
    else
        Follow(event);
}

void SelectionTool::Release(const CanvasEvent& event) {
    if (!m_carriedFrom) return End(event);
    CarryTo(event.canvas);
    m_carriedFrom.reset();
}

void SelectionTool::Cancel() {
    if (m_carriedFrom) CarryTo(*m_carriedFrom);
    m_carriedFrom.reset();
}

void SelectionTool::CarryTo(QPoint point) {
    if (point == m_carriedTo) return;
    Selection().OffsetOrigin(point - m_carriedTo);
    m_carriedTo = point;
    Document().TellSelectionChanged();
}

void SelectionTool::RightPress(const CanvasEvent&) {
    if (IsBusy())
        Cancel();
    else
        RemoveSelection(Document());
}

Combine SelectionTool::Mode() const {
    const int row = Options().*m_names.mode;
    return row >= 0 && row <= static_cast<int>(Combine::Exclude) ? static_cast<Combine>(row) : Combine::New;
}

void SelectionTool::KeepReplaced() {
    if (Mode() == Combine::New) Layer().KeepSelection();
}

void SelectionTool::ShowSelection(bool soften) {
    const Status status = soften ? SoftenSelection(Layer(), m_names, Options()) : Status();
    Document().TellSelectionChanged();
    if (!status) FrameOf(View()).Tell(status.Reason());
}

void SelectionTool::PaintLine(QPainter& painter, const ViewMap& map, const std::vector<QPoint>& line,
                              QPoint offset) {
    if (line.empty()) return;
    QPainterPath path(map.ToView(QPointF(line.front() + offset)));
    for (const QPoint& point : line) path.lineTo(map.ToView(QPointF(point + offset)));
    DrawRubberLine(painter, path);
}

// Enlarged, the pixel is wider than a click reaches, and its corner is where the line is seen to begin.
bool SelectionTool::IsClickOn(QPoint start, const CanvasEvent& press) const {
    return press.canvas == start || IsClick((View().Map().ToView(QPointF(start)) - press.view).toPoint());
}

void SelectionTool::PaintHint(QPainter& painter) const {
    DrawToolHint(painter, View().viewport()->size(), u"点回起点或双击结束，Esc 放弃"_s);
}
