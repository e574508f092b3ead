/*
 * Lends the view a tool that drags a frame of nine handles around the selection. Press keeps a
 * copy of the frame, Move changes the frame alone, and Release works out the new selection and
 * writes it to the layer, or puts the copy back if that fails. The tool ends itself when the
 * selection or the current layer is changed from elsewhere.
 */
#include "ui/select/transform_tool.h"

#include <QKeyEvent>

#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/look/icons.h"
#include "ui/widgets/busy.h"

using namespace Qt::Literals::StringLiterals;
using Kind = SelectionTransform::Kind;

namespace {

constexpr double kReach = 20;  // of a handle, on the screen

QCursor CursorOf(Kind kind, int handle) {
    if (kind == Kind::Rotate) return ToolCursor(kToolRotateShape);
    if (handle < 0) return Qt::ArrowCursor;
    if (kind != Kind::Scale) return Qt::SizeAllCursor;
    // Indexed by handle, three to a column: 1 sizes sideways, 3 up and down, and 4 in the middle
    // keeps the arrow.
    static constexpr Qt::CursorShape kSides[] = {Qt::SizeFDiagCursor, Qt::SizeHorCursor, Qt::SizeBDiagCursor,
                                                 Qt::SizeVerCursor,   Qt::ArrowCursor,   Qt::SizeVerCursor,
                                                 Qt::SizeBDiagCursor, Qt::SizeHorCursor, Qt::SizeFDiagCursor};
    return kSides[handle];
}

}  // namespace

void TransformTool::Start(CVEMOView& view, Kind kind) {
    // The frame stands around the selection as the last tool leaves it.
    view.GiveToolBack();
    // No handle is hot yet, hence -1: a plain arrow, except for Rotate, which has one cursor
    // everywhere.
    view.LendTool(std::make_unique<TransformTool>(view, kind), CursorOf(kind, -1));
}

TransformTool::TransformTool(CVEMOView& view, Kind kind)
    : CanvasTool(view), m_frame(Layer().selection, kind, SelectionBounds(Layer().picture.size())) {
    // When something else takes the selection or the layer, the frame no longer fits.
    connect(&Document(), &CVEMODoc::SelectionChanged, this, [this] {
        // Show announces its own changes through the same signal; without the flag the first
        // release would end the tool.
        if (!m_showing) View().GiveToolBack();
    });
    connect(&Document(), &CVEMODoc::CurrentLayerChanged, this, [this] { View().GiveToolBack(); });
    Repaint();
}

double TransformTool::Reach() const {
    // From screen to layer pixels, so handles are as easy to catch at any zoom: 10 pixels at zoom
    // 2, 40 at 0.5.
    return kReach / View().GetZoom();
}

void TransformTool::Show(const CObjSelect& selection) {
    m_showing = true;
    Layer().selection = selection;
    Document().TellSelectionChanged();
    m_showing = false;
}

void TransformTool::Press(const CanvasEvent& event) {
    // Also the sign that a drag is on: Move and Release do nothing without it.
    m_before = m_frame;
    m_moved = false;
    m_frame.Press(event.layer, Reach());
}

void TransformTool::Move(const CanvasEvent& event) {
    if (!m_before) return;
    m_moved = true;
    m_frame.Drag(event.layer);
    Repaint();
}

void TransformTool::Release(const CanvasEvent&) {
    if (!m_before) return;
    // A click without a move must not work the selection out again.
    if (m_moved) {
        const BusyCursor busy;
        // Release works on a copy, so the layer keeps its selection when it fails.
        CObjSelect selection = Layer().selection;
        if (m_frame.Release(selection))
            Show(selection);
        else
            m_frame = *m_before;
        Repaint();
    }
    m_before.reset();
}

void TransformTool::Hover(const CanvasEvent& event) {
    const int hot = m_frame.HitTest(event.layer, Reach());
    if (hot == m_hot) return;
    m_hot = hot;
    View().viewport()->setCursor(CursorOf(m_frame.GetKind(), hot));
    Repaint();
}

void TransformTool::DoubleClick(const CanvasEvent&) {
    View().GiveToolBack();
}

void TransformTool::RightPress(const CanvasEvent&) {
    View().GiveToolBack();
}

bool TransformTool::Key(QKeyEvent& event) {
    const bool enter = event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
    if (!enter && event.key() != Qt::Key_Escape) return false;
    // Goes through Show, so that the signal it sends doesn't give the tool back too early.
    if (!enter) Show(m_frame.Original());
    View().GiveToolBack();
    if (!enter) emit TakenBack();
    return true;
}

void TransformTool::Cancel() {
    // The layer's selection is written only at the release, so resetting the frame is enough to
    // drop a drag.
    if (m_before) m_frame = *m_before;
    m_before.reset();
}

void TransformTool::Paint(QPainter& painter, const ViewMap&) {
    // The frame is counted in pixels of the layer, so the map that is passed in goes unused.
    const ViewMap map = View().LayerMap();
    QPainterPath lines;
    for (const std::vector<QPointF>& line : m_frame.FrameLines()) {
        // Each line needs at least one point, or front() has nothing to read.
        lines.moveTo(map.ToView(line.front()));
        for (const QPointF& point : line) lines.lineTo(map.ToView(point));
    }
    DrawFrameLines(painter, lines);
    const Kind kind = m_frame.GetKind();
    // In these kinds handle 4 is drawn as large as the others; elsewhere it is a smaller mark, 2.5
    // instead of 4.5.
    const bool middleMoves = kind == Kind::Lines || kind == Kind::Curves;
    for (int i = 0; i < 9; ++i)
        DrawHandle(painter, map.ToView(m_frame.Handles()[i]), i == m_hot && kind != Kind::Rotate,
                   i == 4 && !middleMoves ? 2.5 : 4.5);
}

QString TransformTool::Hint() const {
    return u"按 Enter 键或双击完成，按 Esc 键取消"_s;
}
