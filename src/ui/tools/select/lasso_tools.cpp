#include "ui/tools/select/lasso_tools.h"

#include <QKeyEvent>
#include <cmath>
#include <utility>

#include "ui/canvas/view.h"
#include "ui/tools/constrain.h"

void ToolLasso::Finish(const std::vector<QPoint>& way, bool isClick) {
    // A flick of the mouse is no outline.
    if (!isClick && way.size() > 5) Close(way);
}

QPoint ToolPolygonLasso::CornerAt(const CanvasEvent& event) const {
    const bool straight = event.modifiers & Qt::ShiftModifier && m_line.size() > 1;
    return straight ? ToStraightLine(m_line.end()[-2], event.canvas) : event.canvas;
}

// On a thin thing, the first corner lies within reach of the last one.
bool ToolPolygonLasso::IsCorner(QPoint closing) const {
    const auto withFirst = [this](QPoint a, QPoint b) {  // twice the triangle, signed
        const QPointF from = a - m_line.front(), to = b - m_line.front();
        return from.x() * to.y() - from.y() * to.x();
    };
    double area = 0;
    for (size_t i = 2; i < m_line.size() - 1; ++i) area += withFirst(m_line[i - 1], m_line[i]);
    return std::abs(withFirst(m_line.end()[-2], closing)) > std::abs(area) / 2;
}

void ToolPolygonLasso::Begin(const CanvasEvent& event) {
    m_hadClosed = std::exchange(m_hasClosed, m_line.size() > 3 && IsClickOn(m_line.front(), event));
    if (m_hasClosed) {
        if (IsCorner(event.canvas)) m_line.insert(m_line.end() - 1, event.canvas);
        return CloseCorners();
    }
    // A first press beside the layer is no corner yet; from the next one on, corners may lie anywhere.
    if (m_line.empty() && !Layer().Bounds().contains(event.layer) && !std::exchange(m_pressedBeside, true))
        return;
    m_pressedBeside = false;
    const QPoint corner = CornerAt(event);
    if (m_line.empty()) m_line.push_back(corner);
    m_line.back() = corner;
    if (m_line.size() < 2 || m_line.end()[-2] != corner) m_line.push_back(corner);
    Repaint();
}

void ToolPolygonLasso::Hover(const CanvasEvent& event) {
    if (m_line.empty()) return;
    m_line.back() = CornerAt(event);
    Repaint();
}

void ToolPolygonLasso::DoubleClick(const CanvasEvent&) {
    // The first press closed the outline; the second one was not meant to begin another.
    if (m_hadClosed) {
        m_pressedBeside = false;
        if (Layer().Meets(Selection())) ForgetPlace();
        return Cancel();
    }
    // The second press set a corner of its own a hair beside the first one's.
    if (m_line.size() > 2) {
        const ViewMap& map = View().Map();
        const QPointF way = map.ToView(QPointF(m_line.end()[-2])) - map.ToView(QPointF(m_line.end()[-3]));
        if (IsClick(way.toPoint())) m_line.pop_back();
    }
    CloseCorners();
}

bool ToolPolygonLasso::Key(QKeyEvent& event) {
    if (m_line.empty()) return false;
    switch (event.key()) {
        case Qt::Key_Return:
        case Qt::Key_Enter:
            CloseCorners();
            if (!IsBusy()) HintBeside();
            return true;
        case Qt::Key_Backspace:
            TakeBackPoint();
            return true;
        default:
            return false;
    }
}

void ToolPolygonLasso::TakeBackPoint() {
    if (m_line.size() < 3) return Cancel();
    m_line.erase(m_line.end() - 2);
    Repaint();
}

void ToolPolygonLasso::CloseCorners() {
    // Two corners hold nothing; there is more to come.
    if (m_line.size() < 4) return;
    const std::vector<QPoint> corners(m_line.begin(), m_line.end() - 1);
    Cancel();
    Close(corners);
}
