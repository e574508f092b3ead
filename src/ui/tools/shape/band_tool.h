#pragma once

#include <optional>

#include "ui/canvas/canvas_tool.h"

// A tool that drags a rubber band over the canvas, unless the press finds something to take hold of.
class BandTool : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) final;
    void Move(const CanvasEvent& event) final;
    void Release(const CanvasEvent& event) final;
    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;

  protected:
    // The band is in canvas pixels; after a click it is empty.
    virtual void UseBand(const QRect& band, QPoint press) = 0;

    // True takes the press: Drag and Drop follow in place of a band.
    virtual bool Grab(const CanvasEvent&) { return false; }
    virtual void Drag(const CanvasEvent&) {}
    virtual void Drop() {}

  private:
    std::optional<QPoint> m_start;  // while there is a band
    QPoint m_end;
};
