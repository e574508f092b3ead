#pragma once

#include "ui/tools/select/outline_tool.h"

// Selects what is drawn around, also beyond the layer's border.
class ToolLasso : public DrawnOutlineTool {
    Q_OBJECT

  public:
    explicit ToolLasso(CVEMOView& view) : DrawnOutlineTool(view, kToolLasso) {}

  protected:
    void Finish(const std::vector<QPoint>& way, bool isClick) override;
};

// Selects a polygon: each click sets a corner, Backspace takes the last one back. A click on the first
// corner, a double click or Enter closes it. Shift keeps the next side straight.
class ToolPolygonLasso : public OutlineTool {
    Q_OBJECT

  public:
    explicit ToolPolygonLasso(CVEMOView& view) : OutlineTool(view, kToolPolygonLasso) {}

    void Hover(const CanvasEvent& event) override;
    void DoubleClick(const CanvasEvent& event) override;
    bool Key(QKeyEvent& event) override;
    void TakeBackPoint() override;
    QString UnfinishedLine() const override { return m_line.size() > 3 ? HowToEnd() : QString(); }
    QString Hint() const override { return IsBusy() ? HowToEnd() : QString(); }

  protected:
    void Begin(const CanvasEvent& event) override;
    void Follow(const CanvasEvent& event) override { Hover(event); }

  private:
    // The line ends at the mouse; the corners are all its other points.
    QPoint CornerAt(const CanvasEvent& event) const;
    // Whether the click that closes the outline changes what it holds by more than half.
    bool IsCorner(QPoint closing) const;
    void CloseCorners();

    bool m_pressedBeside = false;
    bool m_hasClosed = false;  // with the last press
    bool m_hadClosed = false;  // with the one before it
};
