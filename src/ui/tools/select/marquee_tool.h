#pragma once

#include "ui/tools/select/selection_tool.h"

// Drags a rectangle over the picture; the two marquees make a selection of it. A click removes the selection.
class MarqueeTool : public SelectionTool {
    Q_OBJECT

  public:
    using SelectionTool::SelectionTool;

    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;
    bool IsBusy() const override { return m_dragging; }

  protected:
    void Begin(const CanvasEvent& event) override;
    void Follow(const CanvasEvent& event) override;
    void End(const CanvasEvent& event) override;
    bool SelectsByDragOnly() const override { return true; }
    // Combines a rectangle of the current layer's pixels with the selection.
    virtual void Select(const QRect& rect) = 0;
    // The rubber line inside the dragged rectangle of the window.
    virtual void PaintShape(QPainter& painter, const QRectF& rect) = 0;

  private:
    QPoint m_start, m_end;  // canvas
    bool m_dragging = false;
};

class ToolRectMarquee : public MarqueeTool {
    Q_OBJECT

  public:
    explicit ToolRectMarquee(CVEMOView& view) : MarqueeTool(view, kToolRectMarquee) {}

  protected:
    void Select(const QRect& rect) override;
    void PaintShape(QPainter& painter, const QRectF& rect) override;
};

class ToolEllipseMarquee : public MarqueeTool {
    Q_OBJECT

  public:
    explicit ToolEllipseMarquee(CVEMOView& view) : MarqueeTool(view, kToolEllipseMarquee) {}

  protected:
    void Select(const QRect& rect) override;
    void PaintShape(QPainter& painter, const QRectF& rect) override;
};
