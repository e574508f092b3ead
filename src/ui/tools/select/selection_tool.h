#pragma once

#include <optional>
#include <vector>

#include "ui/canvas/canvas_tool.h"
#include "ui/tools/select/selection_options.h"

// What all selection tools share: their options, the right click that removes the selection, the drag with
// Ctrl that carries it to another place, and how a new selection is finished.
class SelectionTool : public CanvasTool {
    Q_OBJECT

  public:
    SelectionTool(CVEMOView& view, ToolId tool);

    void Press(const CanvasEvent& event) override;
    void Move(const CanvasEvent& event) override;
    void Release(const CanvasEvent& event) override;
    void Cancel() override;
    // Gives up what is under way, else removes the selection.
    void RightPress(const CanvasEvent& event) override;

  protected:
    // What the tool itself does with the mouse.
    virtual void Begin(const CanvasEvent& event) = 0;
    virtual void Follow(const CanvasEvent&) {}
    virtual void End(const CanvasEvent&) {}

    CObjSelect& Selection() const { return Layer().selection; }
    Combine Mode() const;
    // No selection reaches beyond it.
    QRect Bounds() const { return SelectionBounds(Layer().picture.size()); }

    // Before a change in this mode: the selection that a new one replaces can be had back.
    void KeepReplaced(Combine mode);
    // After every change of the selection. The softening of the bar is for new selections.
    void ShowSelection(bool soften);

    // Draws a line over the picture; its points are canvas pixels, moved by `offset`.
    static void PaintLine(QPainter& painter, const ViewMap& map, const std::vector<QPoint>& line,
                          QPoint offset = {});

    // Whether a click is not meant to select: it removes the selection, or does nothing.
    virtual bool SelectsByDragOnly() const { return false; }
    // Tells the user when nothing came of the last click, drag or outline, since it lay beside the layer.
    void HintBeside();
    // The second click of a double click was not meant to select: it counts as one on the layer.
    void ForgetPlace() { m_place = Document().CurrentRect(); }

    // Nobody holds the mouse quite still: a press that moved no further, in the window, was a click.
    static constexpr int kClickReach = 4;
    static bool IsClick(QPoint way) {
        return std::abs(way.x()) <= kClickReach && std::abs(way.y()) <= kClickReach;
    }
    // Whether a press is a click on the canvas pixel where an outline began.
    bool IsClickOn(QPoint start, const CanvasEvent& press) const;
    // An outline that waits for its next click.
    static QString HowToEnd();

    // Of the last press, in the window, and whether the mouse has stayed there since.
    QPoint m_pressed;
    bool m_isClick = true;

  private:
    void Track(const CanvasEvent& event);
    void CarryTo(QPoint point);

    const SelectionOptions& m_names;
    std::optional<QPoint> m_carriedFrom;  // canvas; while the selection itself is dragged
    QPoint m_carriedTo;
    QRect m_place;        // on the canvas, around the mouse since the tool began; an outline has many clicks
    CMaskBitmap m_found;  // the selection, then
};
