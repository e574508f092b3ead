#pragma once

#include <functional>

#include "ui/canvas/canvas_tool.h"

// Drags, by whole pixels, whatever lies under the mouse: the selection's outline, something that lies over
// the picture (a text, a shape, a slice), or else a layer: the current one, or with automatic selection the
// one that is seen there. Texts and shapes go along with the bottom layer. Ctrl turns that choice round,
// Shift keeps the way straight. In a reduced picture, a click that slips moves nothing.
class ToolMove : public CanvasTool {
    Q_OBJECT

  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override;
    void Move(const CanvasEvent& event) override;
    void Release(const CanvasEvent& event) override;
    void Cancel() override;
    bool IsBusy() const override { return static_cast<bool>(m_move); }

    // Moves a thing by some canvas pixels.
    using Mover = std::function<void(QPoint by)>;
    // Looks for a thing under the mouse, in a view's document; nothing when there is none.
    using Finder = std::function<Mover(const CVEMOView& view, const CanvasEvent& press)>;
    static void AddMovable(Finder finder);

  private:
    QPoint m_start;
    QPoint m_last;
    QPoint m_pressedAt;         // in the view's window
    bool m_mayBeClick = false;  // the pointer has not left that place
    Mover m_move;
};

// Lines the upper layers up with the bottom one by the move bar's two lists; their first rows give
// each layer its own place back.
void AlignLayers(CVEMODoc& document, int alignX, int alignY);
