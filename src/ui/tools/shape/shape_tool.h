#pragma once

#include <optional>

#include "core/vector/shape_manager.h"
#include "ui/canvas/canvas_tool.h"

// Takes hold of the shape under the mouse, if there is one.
bool GrabShape(CVEMOView& view, const CanvasEvent& event, HeldByLine lines = HeldByLine::WithoutNodes);

// What the tools that draw shapes share. A press on a shape that is there takes hold of it instead: of a
// node, of the whole, with Shift to turn it, with Ctrl to stretch it.
class ShapeTool : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override;
    void Move(const CanvasEvent& event) override;
    void Release(const CanvasEvent& event) override;
    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;

  protected:
    // The lines that a press takes hold of.
    virtual HeldByLine Lines() const { return HeldByLine::WithoutNodes; }

    // The tool's own drag; `m_shape` is there from Begin on, without a path.
    virtual void Begin(QPoint) {}
    virtual void Follow(QPoint) {}
    virtual void End(QPoint) {}

    // Puts the shape into the document.
    void AddShape();

    std::optional<CShape> m_shape;  // while it is being drawn
};

// A shape that one drag makes from where it began to where it is.
class SpannedShapeTool : public ShapeTool {
  public:
    using ShapeTool::ShapeTool;

  protected:
    // Builds nothing for a drag that spans nothing.
    virtual void Build(CShape& shape, QPoint from, QPoint to) const = 0;

  private:
    void Begin(QPoint point) override;
    void Follow(QPoint point) override;
    void End(QPoint point) override;

    CShape m_blank;
    QPoint m_from;
};

class ToolRectShape : public SpannedShapeTool {
    using SpannedShapeTool::SpannedShapeTool;
    void Build(CShape& shape, QPoint from, QPoint to) const override;
};

class ToolRoundRectShape : public SpannedShapeTool {
    using SpannedShapeTool::SpannedShapeTool;
    void Build(CShape& shape, QPoint from, QPoint to) const override;
};

class ToolEllipseShape : public SpannedShapeTool {
    using SpannedShapeTool::SpannedShapeTool;
    void Build(CShape& shape, QPoint from, QPoint to) const override;
};

// From the centre to a corner.
class ToolPolygonShape : public SpannedShapeTool {
    using SpannedShapeTool::SpannedShapeTool;
    void Build(CShape& shape, QPoint from, QPoint to) const override;
};

class ToolLineShape : public SpannedShapeTool {
    using SpannedShapeTool::SpannedShapeTool;
    void Build(CShape& shape, QPoint from, QPoint to) const override;
};
