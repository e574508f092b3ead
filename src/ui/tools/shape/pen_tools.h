#pragma once

#include "ui/tools/shape/shape_tool.h"

// Builds a path click by click; a drag after a click bends the way to that node. Backspace takes the last one
// back, a double click ends the path.
class ToolPen : public ShapeTool {
  public:
    using ShapeTool::ShapeTool;

    void DoubleClick(const CanvasEvent& event) override;
    bool Key(QKeyEvent& event) override;
    void TakeBackPoint() override;
    bool EndPath() override;
    QString UnfinishedLine() const override;
    void Paint(QPainter& painter, const ViewMap& map) override;
    QString Hint() const override;
    bool IsBusy() const override { return m_shape.has_value(); }

  private:
    void Begin(QPoint point) override;
    void Follow(QPoint point) override;
    bool IsOnLastNode(QPoint point) const;
};

// Smooths a whole drag into one curve.
class ToolFreePen : public ShapeTool {
  public:
    using ShapeTool::ShapeTool;

  private:
    // A stroke may begin on another.
    HeldByLine Lines() const override { return HeldByLine::None; }
    void Begin(QPoint point) override;
    void Follow(QPoint point) override;
    void End(QPoint point) override;

    CShape m_blank;
    QPolygonF m_way;
};
