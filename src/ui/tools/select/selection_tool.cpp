/*
 * Handles the mouse for the selection tools and leaves the actual selecting to Begin, Follow and
 * End of the derived class. A press either starts to carry the selection, which m_carriedFrom
 * marks until the release, or goes to Begin; the moves and the release take the same branch.
 * Meanwhile Track gathers where the mouse has been, and Release compares the outcome with the mask
 * noted at the first press to decide on a hint. Derived tools call KeepReplaced before they change
 * the selection and ShowSelection afterwards.
 */
#include "ui/tools/select/selection_tool.h"

#include <algorithm>

#include "ui/canvas/layer_hints.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/select/select_commands.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

SelectionTool::SelectionTool(CVEMOView& view, ToolId tool)
    : CanvasTool(view), m_names(*SelectionOptionsOf(tool)) {}

void SelectionTool::Press(const CanvasEvent& event) {
    // Asked before Begin can make the tool busy. An outline of many clicks thus keeps the place
    // and the mask from its first press, and Ctrl carries the selection only when no outline is
    // under way.
    const bool isFirst = !IsBusy();
    if (isFirst) {
        m_place = {};
        m_found = Selection();
    }
    m_pressed = event.view;
    m_isClick = true;
    Track(event);
    if (isFirst && event.modifiers & Qt::ControlModifier && Selection().HitTest(event.layer))
        m_carriedFrom = m_carriedTo = event.canvas;
    else
        Begin(event);
}

void SelectionTool::Move(const CanvasEvent& event) {
    Track(event);
    if (m_carriedFrom)
        CarryTo(event.canvas);
    else
        Follow(event);
}

void SelectionTool::Release(const CanvasEvent& event) {
    if (m_carriedFrom) {
        // The button may come up at a point that no move reported.
        CarryTo(event.canvas);
        m_carriedFrom.reset();
        return;
    }
    Track(event);
    End(event);
    if (!IsBusy() && !(m_isClick && SelectsByDragOnly())) HintBeside();
}

void SelectionTool::Track(const CanvasEvent& event) {
    // Once false, it stays so until the next press: a mouse that goes 6 pixels away and comes back
    // has dragged, not clicked.
    m_isClick = m_isClick && IsClick(event.view - m_pressed);
    m_place |= QRect(event.canvas, QSize(1, 1));
}

void SelectionTool::HintBeside() {
    const bool isAsBefore =
        Selection().GetRect() == m_found.GetRect() && Selection().Image() == m_found.Image();
    if (isAsBefore || !Layer().Meets(Selection())) HintBesideLayer(View(), m_place);
}

void SelectionTool::Cancel() {
    // The selection has moved by all the steps so far, so going to the starting point undoes them
    // in one.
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
    // The row is used directly as the Combine value, so both must keep the same order, with
    // Exclude last. A row outside that range counts as New.
    const int row = Options().*m_names.mode;
    return row >= 0 && row <= static_cast<int>(Combine::Exclude) ? static_cast<Combine>(row) : Combine::New;
}

void SelectionTool::KeepReplaced(Combine mode) {
    if (mode == Combine::New) Layer().KeepSelection();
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

// Enlarged, the pixel is wider than a click reaches; reduced, the screen's pixel shows several.
bool SelectionTool::IsClickOn(QPoint start, const CanvasEvent& press) const {
    // At zoom 4 the square is 4 window pixels wide and takes clicks in a field of 12; at zoom 0.25
    // it covers 4 canvas pixels, which are 1 in the window, and the field is 9 wide.
    const double side = std::max(1.0, 1 / View().GetZoom());
    const QRectF pixel = View().Map().ToView(QRectF(start, QSizeF(side, side)));
    constexpr QMarginsF reach(kClickReach, kClickReach, kClickReach, kClickReach);
    return (pixel + reach).contains(press.view + QPointF(0.5, 0.5));
}

QString SelectionTool::HowToEnd() {
    return u"点回起点或双击结束，Esc 放弃"_s;
}
