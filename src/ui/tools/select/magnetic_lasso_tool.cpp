/*
 * Traces an outline along the edges of the current layer's picture, starting at the first press.
 * Moves extend the trace; a release either closes it, after a drag, or stores a copy as a
 * fastening point. Close combines the outline with the selection, and Cancel clears trace, points
 * and drag flag together.
 */
#include "ui/tools/select/magnetic_lasso_tool.h"

#include <QKeyEvent>

#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/select/select_commands.h"
#include "ui/widgets/busy.h"

ToolMagneticLasso::ToolMagneticLasso(CVEMOView& view) : SelectionTool(view, kToolMagneticLasso) {
    // The trace was made from the old layer's picture and counts in its pixels, so it cannot go on
    // in another.
    connect(&Document(), &CVEMODoc::CurrentLayerChanged, this, &ToolMagneticLasso::Cancel);
}

void ToolMagneticLasso::Begin(const CanvasEvent& event) {
    // While a trace runs, a press elsewhere does nothing here; its release sets the point.
    if (m_trace && IsBackAtStart(event)) return Close();
    if (m_trace || !Layer().Bounds().contains(event.layer)) return;
    const BusyCursor busy;
    m_start = event.canvas;
    m_trace.emplace(Layer().picture, event.layer, Options().m_nMagneticLassoWidth,
                    Options().m_nMagneticLassoContrast);
    Repaint();
}

void ToolMagneticLasso::Follow(const CanvasEvent& event) {
    if (!m_trace) return;
    // Only the first press can become a drag; once a point is fastened, the outline goes from
    // click to click.
    if (m_fastened.empty() && !IsClick(event.view - m_pressed)) m_isDrag = true;
    // The hand that clicks trembles; the outline need not.
    if (m_fastened.empty() && !m_isDrag) return;
    m_trace->MoveTo(event.layer);
    Repaint();
}

void ToolMagneticLasso::End(const CanvasEvent& event) {
    // A press that closed the outline has already cleared the trace, so its release ends here.
    if (!m_trace) return;
    Follow(event);
    if (m_isDrag) return Close();
    // The first click gives way to a new selection, as with every tool.
    if (m_fastened.empty() && Mode() == Combine::New) RemoveSelection(Document());
    m_fastened.push_back(*m_trace);
    Repaint();
}

void ToolMagneticLasso::DoubleClick(const CanvasEvent&) {
    if (m_trace) return Close();
    // The first press may have closed the outline.
    if (Layer().Meets(Selection())) ForgetPlace();
}

bool ToolMagneticLasso::Key(QKeyEvent& event) {
    if (m_fastened.empty()) return false;
    switch (event.key()) {
        case Qt::Key_Return:
        case Qt::Key_Enter:
            Close();
            return true;
        case Qt::Key_Backspace:
            TakeBackPoint();
            return true;
        default:
            return false;
    }
}

void ToolMagneticLasso::Cancel() {
    SelectionTool::Cancel();
    if (!m_trace) return;
    m_trace.reset();
    m_fastened.clear();
    m_isDrag = false;
    Repaint();
}

void ToolMagneticLasso::TakeBackPoint() {
    if (m_fastened.size() < 2) return Cancel();
    m_fastened.pop_back();
    // The line falls back to its state at the previous click and goes on from there with the next
    // move.
    m_trace = m_fastened.back();
    Repaint();
}

// The line itself begins at the nearest edge, and its first pixels are all near the start.
bool ToolMagneticLasso::IsBackAtStart(const CanvasEvent& press) const {
    constexpr int kLeastLine = 50;  // pixels of the window
    // The length is scaled to the window: at zoom 0.5 the outline needs 100 points, at zoom 2 only
    // 25.
    return IsClickOn(m_start, press) && m_trace->Outline().size() * View().GetZoom() >= kLeastLine;
}

void ToolMagneticLasso::Close() {
    // Cancel resets the trace, so the outline is copied first.
    const CMagnaticSelect trace = *m_trace;
    Cancel();
    if (trace.Outline().size() < 3) return;
    KeepReplaced(Mode());
    trace.Select(Selection(), Mode(), Bounds());
    ShowSelection(true);  // in every mode
}

void ToolMagneticLasso::Paint(QPainter& painter, const ViewMap& map) {
    // The outline is in layer pixels; the layer's corner moves it to the canvas.
    if (m_trace) PaintLine(painter, map, m_trace->Outline(), Document().CurrentRect().topLeft());
}
