/*
 * Paints brush strokes in one of three ways. An ordinary brush stamps its tip at every dab; a
 * spraying one leaves the painting to a timer that runs from Begin() to Reset(); a dynamic one
 * records the points, shows them as dots and paints them in Finish(), when the length of the
 * stroke is known. Stamps go into Target(), and the changed rectangle is returned or handed to
 * Change().
 */
#include "ui/tools/brush_tool.h"

#include <QDateTime>

#include "core/brush/multi_tip.h"
#include "ui/shell/view.h"

using namespace Qt::Literals::StringLiterals;

namespace {
constexpr int kSprayTime = 100;  // milliseconds
}

ToolBrush::ToolBrush(CVEMOView& view) : StrokeTool(view), m_random(static_cast<uint32_t>(QDateTime::currentMSecsSinceEpoch())) {
    m_spray.setInterval(kSprayTime);
    connect(&m_spray, &QTimer::timeout, this, &ToolBrush::Spray);
}

QString ToolBrush::StepName() const { return u"画笔类"_s; }

bool ToolBrush::Begin(const CanvasEvent& event) {
    // A copy, so that the stroke keeps its settings to the end.
    m_brush = Options().brush;
    m_tip = BuildBrushTip(m_brush, m_sources, m_random);
    if (m_tip.isNull()) return false;
    // From per cent to 0 to 255, rounded down: 50 gives 127.
    m_opacity = m_brush.maxOpacity * 255 / 100;
    m_color = Options().foreground;
    if (m_brush.colorOnly && m_brush.colorSource == BrushSettings::Background) m_color = Options().background;
    // PixelAt() falls back on m_color outside the picture, so the foreground must have been set
    // before.
    if (m_brush.colorOnly && m_brush.colorSource == BrushSettings::PickedAtPress) m_color = PixelAt(event.layer);
    m_mouse = event.layer;
    m_way.clear();
    if (m_brush.spray && !m_brush.IsDynamic()) m_spray.start();
    return true;
}

QRgb ToolBrush::PixelAt(QPoint point) const {
    // With fromPicture the colour comes from Before(), otherwise from the layer's present picture.
    const QImage& picture = m_brush.fromPicture ? Before() : Layer().picture;
    return picture.valid(point) ? picture.pixel(point) : m_color;
}

// A spraying brush does nothing here, since its timer paints.
void ToolBrush::FirstDab(QPoint point) {
    if (m_brush.IsDynamic())
        m_way.push_back(point);
    else if (!m_brush.spray)
        Change(m_brush.arrange ? StampRow(point) : Stamp(point, m_opacity));
}

QRect ToolBrush::Dab(QPoint point) {
    if (m_brush.IsDynamic()) {
        // Nothing is painted yet, so the returned rectangle is empty; the repaint shows the new
        // dot.
        m_way.push_back(point);
        Repaint();
        return {};
    }
    if (m_brush.colorOnly && m_brush.colorSource == BrushSettings::PickedAtDab) m_color = PixelAt(point);
    if (m_brush.arrange) return StampRow(point);
    return m_brush.spray ? QRect() : Stamp(point, m_opacity);
}

QRect ToolBrush::Stamp(QPoint point, int opacity) {
    if (m_brush.colorWay == BrushSettings::AnyColor) {
        // Drawn one after the other, because the order of calls among the arguments of qRgb()
        // would be unspecified. As this happens per stamp, the tips of a row differ in colour.
        const int r = m_random.Below(255), g = m_random.Below(255), b = m_random.Below(255);
        m_color = qRgb(r, g, b);
    }
    return RenderBrushStroke(Target(), m_tip, m_brush, point, m_color, opacity);
}

QRect ToolBrush::StampRow(QPoint point) {
    QRect changed;
    for (const QPoint& place : TipRow(point, m_brush, m_tip.width())) changed |= Stamp(place, m_opacity);
    return changed;
}

void ToolBrush::Spray() {
    const SprayDab dab = NextSprayDab(m_mouse, m_tip.size(), m_opacity, m_brush, m_random);
    // The dab was placed by the old tip's size; the new tip is used from this stamp on.
    if (dab.newTip) m_tip = BuildBrushTip(m_brush, m_sources, m_random);
    Change(Stamp(dab.place, dab.opacity));
}

bool ToolBrush::Finish() {
    if (!m_brush.IsDynamic()) return true;
    // A recorded stroke needs two points, so a mere click comes to nothing.
    if (m_way.size() < 2) return false;
    PaintRecorded();
    return true;
}

void ToolBrush::PaintRecorded() {
    const int count = static_cast<int>(m_way.size());
    std::vector<QRgb> colors;
    if (m_brush.colorWay == BrushSettings::GradientColor) colors = m_brush.gradient.BuildColourTable(count);
    QRect changed;
    for (int i = 0; i < count; ++i) {
        // Index and count tell how far along the stroke the point lies, which is why painting
        // waits for the end.
        const BrushSettings brush = AlongStroke(m_brush, i, count);
        const QImage tip = BuildBrushTip(brush, m_sources, m_random);
        if (m_brush.colorOnly && m_brush.colorSource == BrushSettings::PickedAtPress) m_color = PixelAt(m_way[i]);
        // Without a gradient the table is empty, and m_color and m_opacity apply. With one, each
        // point takes its colour and opacity from its own entry.
        const bool own = static_cast<int>(colors.size()) == count;
        changed |= RenderBrushStroke(Target(), tip, brush, m_way[i], own ? colors[i] : m_color,
                                     own ? qAlpha(colors[i]) : m_opacity);
    }
    Change(changed);
}

void ToolBrush::Reset() {
    m_spray.stop();
    m_way.clear();
    Repaint();
}

void ToolBrush::Paint(QPainter& painter, const ViewMap& map) {
    if (m_way.empty()) return;
    const QPoint layer = Document().CurrentRect().topLeft();
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::red);
    // Recorded points count from the layer's corner. With the layer at (10,20), point (3,4)
    // becomes (13.5,24.5), the middle of its canvas pixel.
    for (const QPoint& point : m_way) painter.drawEllipse(map.ToView(QPointF(point + layer) + QPointF(0.5, 0.5)), 4, 4);
    painter.restore();
}
