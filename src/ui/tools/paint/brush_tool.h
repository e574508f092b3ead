#pragma once

#include <QTimer>
#include <optional>
#include <vector>

#include "core/base/random.h"
#include "core/brush/brush_stroke.h"
#include "core/brush/brush_tip.h"
#include "ui/tools/stroke_tool.h"

// Paints with the brush of the brush panel: brush, pencil, colour replacement and pattern stamp differ only
// in what they set there. A brush that changes along the stroke shows its way first and paints when the
// button is released.
class ToolBrush : public StrokeTool {
    Q_OBJECT

  public:
    explicit ToolBrush(CVEMOView& view);

    void Paint(QPainter& painter, const ViewMap& map) override;

  protected:
    QString StepName() const override;
    bool Begin(const CanvasEvent& event) override;
    void FirstDab(QPoint point) override;
    QRect Dab(QPoint point) override { return Dabs({point}); }
    QRect Dabs(const std::vector<QPoint>& way) override;
    void Moved(QPoint point) override { m_mouse = point; }
    bool Finish() override;
    void Reset() override;
    int Spacing() const override { return m_brush.spacing; }

  private:
    void Spray();
    QRect Stamp(const std::vector<QPoint>& points);
    QRect Render(QImage& picture, const QImage& tip, const BrushSettings& brush,
                 const std::vector<BrushDab>& dabs, int opacity);
    std::optional<int> NextBias();
    QRgb NextColor(QPoint point);
    QRgb PixelAt(const QImage& painted, QPoint point) const;
    QRect PaintRecorded(QImage& picture);

    BrushSettings m_brush;
    TipSources m_sources;
    QImage m_tip;
    QImage m_covered;  // see StrokeTarget
    QRgb m_color = 0;
    bool m_replaces = false;  // that colour is not the paint, but what the foreground colour replaces
    int m_opacity = 0;
    int m_bias = 0;  // of the last dab
    Random m_random;
    QPoint m_mouse;
    QTimer m_spray;
    std::vector<QPoint> m_way;  // of a brush that changes along the stroke
};
