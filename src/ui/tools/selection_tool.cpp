/*
 * Gives the selection tools their right press, their combining mode, the last step after a change
 * and the drawing of an unfinished line. A right press cancels a busy tool and otherwise clears
 * the selection. Every path that changes the selection here ends by telling the document.
 */
#include "ui/tools/selection_tool.h"

#include "ui/shell/main_frame.h"
#include "ui/shell/view.h"
#include "ui/tools/rubber_line.h"

SelectionTool::SelectionTool(CVEMOView& view, ToolId tool)
    : CanvasTool(view), m_names(*SelectionOptionsOf(tool)) {}

void SelectionTool::RightPress(const CanvasEvent&) {
    if (IsBusy())
        Cancel();
    else
        RemoveSelection();
}

Combine SelectionTool::Mode() const {
    const int row = Options().*m_names.mode;
    return row >= 0 && row <= static_cast<int>(Combine::Exclude) ? static_cast<Combine>(row) : Combine::New;
}

void SelectionTool::ShowSelection(bool soften) {
    // Without softening the status is a success, so only a failed softening brings a message. The
    // document is told first in either case, since the selection itself has changed.
    const Status status = soften ? SoftenSelection(Selection(), m_names, Options()) : Status();
    Document().TellSelectionChanged();
    if (!status) View().Frame().Tell(status.Reason());
}

void SelectionTool::RemoveSelection() {
    if (!Selection().IsValid()) return;
    Selection().Clear();
    Document().TellSelectionChanged();
}

void SelectionTool::PaintLine(QPainter& painter, const ViewMap& map, const std::vector<QPoint>& line,
                              QPoint offset) {
    if (line.empty()) return;
    QPainterPath path(map.ToView(QPointF(line.front() + offset)));
    for (const QPoint& point : line) path.lineTo(map.ToView(QPointF(point + offset)));
    DrawRubberLine(painter, path);
}
