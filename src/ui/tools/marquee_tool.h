#pragma once

#include "ui/shell/canvas_tool.h"

// Drags a rectangle over the picture; the two marquees make a selection of it.
class MarqueeTool : public CanvasTool {
    Q_OBJECT

  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override;
    void Move(const CanvasEvent& event) override;
    void Release(const CanvasEvent& event) override;
    void RightPress(const CanvasEvent& event) override;
    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;
    bool IsBusy() const override { return m_dragging; }

  protected:
    // A rectangle of the current layer's pixels was drawn; adds it to the selection.
    virtual void Select(const QRect& rect) = 0;
    // The rubber line inside the dragged rectangle of the window.
    virtual void PaintShape(QPainter& painter, const QRectF& rect) = 0;

  private:
    QRect Dragged() const;  // canvas pixels

    QPoint m_start, m_end;          // canvas
    QPoint m_viewStart, m_viewEnd;  // window
    bool m_square = false;
    bool m_dragging = false;
};

class ToolRectMarquee : public MarqueeTool {
    Q_OBJECT

  public:
    using MarqueeTool::MarqueeTool;

  protected:
    void Select(const QRect& rect) override;
    void PaintShape(QPainter& painter, const QRectF& rect) override;
};

class ToolEllipseMarquee : public MarqueeTool {
    Q_OBJECT

  public:
    using MarqueeTool::MarqueeTool;

  protected:
    void Select(const QRect& rect) override;
    void PaintShape(QPainter& painter, const QRectF& rect) override;
};
