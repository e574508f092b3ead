#pragma once

#include "ui/tools/shape/band_tool.h"

// A click opens a text box: on a text that is there, or for a new one. A band selects characters of one
// text, and the next drag moves them when it begins among them.
class ToolText : public BandTool {
  public:
    explicit ToolText(CVEMOView& view);

    void Cancel() override;
    QString Hint() const override;
    QRect KeptFreeOfHint() const override;

    // The page of the layer panel that comes up with a box.
    static constexpr int kPanelPage = 3;

  private:
    void UseBand(const QRect& band, QPoint press) override;
    bool Grab(const CanvasEvent& event) override;
    void Drag(const CanvasEvent& event) override;
    void Drop() override;

    void BeginTextEditAt(QPoint point);
    void DragTo(QPoint point);

    bool m_movesNext = false;
    std::optional<CanvasEvent> m_grabbed;  // while characters are in a hand
    QPoint m_last;
};
