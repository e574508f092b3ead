/*
 * Draws a ruler along the view, with marks, numbers and a line that follows the mouse. It works in
 * pixels of the viewport: Start and End say where the page begins and the document's extent ends
 * there, Ticks works out the marks between, and paintEvent draws them. A change of the map or the
 * layers repaints the whole ruler, while a move of the mouse goes through MoveMark and repaints
 * two narrow strips.
 */
#include "ui/canvas/rulers.h"

#include <QPaintEvent>
#include <QPainter>
#include <algorithm>
#include <cmath>

#include "ui/canvas/view.h"
#include "ui/look/style.h"

namespace {

constexpr int kStep = 25;       // picture pixels between two marks
constexpr int kPerNumber = 5;   // picture pixels for each 1 of the numbers
constexpr int kShortTick = 4;   // of marks without a number
constexpr int kDigitSize = 10;  // a ruler is narrower than any text line

}  // namespace

CRulerView::CRulerView(Qt::Orientation orientation, CVEMOView& view, QWidget* parent)
    : QWidget(parent), m_across(orientation == Qt::Horizontal), m_view(view) {
    // Qt then clears nothing beforehand, so paintEvent has to fill the whole part it is given,
    // which its first fillRect does.
    setAttribute(Qt::WA_OpaquePaintEvent);
    if (m_across)
        setFixedHeight(kThickness);
    else
        setFixedWidth(kThickness);
    QFont digits = font();
    digits.setPixelSize(kDigitSize);
    setFont(digits);
    connect(&view, &CVEMOView::MapChanged, this, qOverload<>(&QWidget::update));
    connect(view.GetDocument(), &CVEMODoc::LayersChanged, this, qOverload<>(&QWidget::update));
    connect(&view, &CVEMOView::PointerMoved, this,
            [this](const CanvasEvent& event) { MoveMark(m_across ? event.view.x() : event.view.y()); });
    connect(&view, &CVEMOView::PointerLeft, this, [this] { MoveMark(-1); });
}

// Zero of the ruler is the page's corner, not that of the canvas. The result is negative when the
// page begins before the window.
int CRulerView::Start() const {
    const QPointF origin = m_view.Map().ToView(QPointF(m_view.GetDocument()->Page().topLeft()));
    return static_cast<int>(std::lround(m_across ? origin.x() : origin.y()));
}

// The first position behind the extent, hence the + 1 on QRect's last pixel: 100 pixels from the
// page's corner on, at zoom 2, end at Start() + 200.
int CRulerView::End() const {
    const CVEMODoc& document = *m_view.GetDocument();
    const QRect extent = document.Extent().translated(-document.Page().topLeft());
    return Start() +
           static_cast<int>((m_across ? extent.right() + 1 : extent.bottom() + 1) * m_view.GetZoom());
}

// The view's scroll bar has no marks.
int CRulerView::Length() const {
    return m_across ? m_view.viewport()->width() : m_view.viewport()->height();
}

QRect CRulerView::Across(int from, int length) const {
    return m_across ? QRect(from, 0, length, kThickness) : QRect(0, from, kThickness, length);
}

std::vector<CRulerView::Tick> CRulerView::Ticks(int from, int end) const {
    const double apart = kStep * m_view.GetZoom();
    const int start = Start();
    end = std::min(end, End() + 1);  // the last mark may stand right behind the last pixel
    const QFontMetrics metrics = fontMetrics();
    std::vector<Tick> ticks;
    // Zero gets no mark. The division rounds down, so the first mark may lie before the part: with
    // start 10, 50 between marks and from 130, i is 2 and the mark stands at 110.
    for (int i = std::max(1, static_cast<int>((from - start) / apart));; ++i) {
        const int at = start + static_cast<int>(std::lround(i * apart));
        if (at >= end) break;
        const QString label = QString::number(i * kStep / kPerNumber);
        // Doubled until a number fits between its neighbours. With marks 12.5 apart and 30 needed
        // it goes 1, 2, 4, so every fourth mark has a number, the first of them 20. Numbers that
        // fall away on zooming out thus leave others that were there before.
        int every = 1;
        while (every * apart < metrics.horizontalAdvance(label) + 4) every *= 2;
        ticks.push_back({at, i % every == 0 ? label : QString()});
    }
    return ticks;
}

void CRulerView::MoveMark(int at) {
    // Outside the extent there is no line, and -1 stands for that. Its strip lies outside the
    // widget, so both updates below can do without a test for it.
    if (at < Start() || at >= End()) at = -1;
    if (at == m_mark) return;
    update(Across(m_mark, 1));
    m_mark = at;
    update(Across(m_mark, 1));
}

void CRulerView::paintEvent(QPaintEvent* event) {
    QPainter painter(this);
    painter.fillRect(event->rect(), house::kWindow);
    const int length = Length();
    const int first = std::max(0, Start());
    painter.setClipRect(Across(0, length));
    painter.fillRect(Across(first, std::min(length, End()) - first), house::kField);

    // A number stands before its mark, so the first mark behind the part may reach into it.
    const QRect part = event->rect();
    const int from = m_across ? part.left() : part.top();
    const int end = from + (m_across ? part.width() : part.height());
    // Two steps further are worked out, 101 pixels at zoom 2, so that a number whose mark lies
    // behind the part is still drawn within it.
    const int reach = static_cast<int>(2 * kStep * m_view.GetZoom()) + 1;
    for (const Tick& tick : Ticks(from, end + reach)) {
        const int thick = tick.label.isEmpty() ? kShortTick : kThickness;
        painter.fillRect(m_across ? QRect(tick.at, kThickness - thick, 1, thick)
                                  : QRect(kThickness - thick, tick.at, thick, 1),
                         house::kFaintText);
        painter.setPen(house::kText);
        if (m_across) {
            painter.drawText(QRect(tick.at - 100, 0, 98, kThickness - 3), Qt::AlignRight | Qt::AlignVCenter,
                             tick.label);
        } else {
            painter.save();
            painter.translate(0, tick.at);
            // Turned by a quarter, x runs upwards from the mark, so the number stands above it as
            // it stands to the left on the horizontal ruler.
            painter.rotate(-90);
            painter.drawText(QRect(2, 0, 98, kThickness - 3), Qt::AlignLeft | Qt::AlignVCenter, tick.label);
            painter.restore();
        }
    }
    painter.fillRect(m_across ? QRect(0, kThickness - 1, length, 1) : QRect(kThickness - 1, 0, 1, length),
                     house::kLine);
    // Comes last, so that no mark or number covers it.
    if (m_mark >= 0) painter.fillRect(Across(m_mark, 1), house::kAccent);
}
