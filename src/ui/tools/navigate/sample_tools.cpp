/*
 * Two tools that read the picture without changing it. The eyedropper composes a small square of
 * the document around the mouse, averages it and hands the result to the shared tool settings as
 * the foreground colour. The measuring tool keeps a line in window pixels, publishes its figures
 * through the same settings and paints the arrow as long as it has a line.
 */
#include "ui/tools/navigate/sample_tools.h"

#include <cstdlib>

#include "core/base/geometry.h"
#include "core/document/compositor.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"

namespace {

// Each pixel counts as much as it is visible; nothing when none is.
std::optional<QRgb> MeanColor(const QImage& block) {
    // An opaque red pixel beside a blue one of alpha 85 gives weight 340, so red is 65025 / 340 =
    // 191 and blue 21675 / 340 = 63.
    int red = 0, green = 0, blue = 0, weight = 0;
    for (int y = 0; y < block.height(); ++y)
        for (int x = 0; x < block.width(); ++x) {
            const QRgb color = block.pixel(x, y);
            red += qRed(color) * qAlpha(color);
            green += qGreen(color) * qAlpha(color);
            blue += qBlue(color) * qAlpha(color);
            weight += qAlpha(color);
        }
    if (weight == 0) return {};
    return qRgb(red / weight, green / weight, blue / weight);
}

}  // namespace

void ToolEyedropper::Press(const CanvasEvent& event) {
    const int reach = Options().m_nEyedropperSample;  // the rows of the list are 1, 3 and 5 pixels wide
    const QRect block = QRect(event.canvas, QSize(1, 1)).adjusted(-reach, -reach, reach, reach);
    if (const auto color = MeanColor(Compose(Document(), block, block.size())))
        Settings().SetForeground(*color);
}

// The arrow lies in the window: when the picture moves under it, it points at nothing any more.
ToolMeasure::ToolMeasure(CVEMOView& view) : CanvasTool(view) {
    connect(&view, &CVEMOView::MapChanged, this, &ToolMeasure::Cancel);
    connect(&Settings(), &ToolSettings::OptionsChanged, this, [this] {
        // Move fills in `measured` before it tells of the change, so its own notice leaves the
        // arrow standing. Cancel changes no option and so can't set off another notice from here.
        if (!Options().measured) Cancel();
    });
}

void ToolMeasure::Move(const CanvasEvent& event) {
    const QPoint end = event.view;
    m_arrow = QLine(m_start, end);
    Settings().options.measured = Measurement{.x = end.x(),
                                              .y = end.y(),
                                              .width = std::abs(m_arrow->dx()),
                                              .height = std::abs(m_arrow->dy()),
                                              .angle = GetAngle(end, m_start),
                                              .length = GetDistance(end, m_start)};
    Settings().TellChanged();
    Repaint();
}

void ToolMeasure::Cancel() {
    m_arrow.reset();
    Repaint();
}

void ToolMeasure::Paint(QPainter& painter, const ViewMap&) {
    if (m_arrow) DrawMeasureArrow(painter, *m_arrow);
}
