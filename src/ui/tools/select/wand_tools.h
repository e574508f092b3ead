#pragma once

#include "ui/tools/select/selection_tool.h"

// Selects the connected pixels whose colour is like that of the clicked one. Both wands add while Shift is
// held.
class ToolMagicWand : public SelectionTool {
    Q_OBJECT

  public:
    explicit ToolMagicWand(CVEMOView& view) : SelectionTool(view, kToolMagicWand) {}

    void Press(const CanvasEvent& event) override;
    void DoubleClick(const CanvasEvent& event) override;

  protected:
    void Begin(const CanvasEvent& event) override;

  private:
    CObjSelect m_kept;  // for Reselect, before the press
};

// Selects with a brush that reaches for the edges of what it is drawn over. A double click removes the
// selection.
class ToolQuickSelect : public SelectionTool {
    Q_OBJECT

  public:
    explicit ToolQuickSelect(CVEMOView& view) : SelectionTool(view, kToolQuickSelect) {}

    void DoubleClick(const CanvasEvent& event) override;
    void Cancel() override;
    bool IsBusy() const override { return m_active; }

  protected:
    void Begin(const CanvasEvent& event) override;
    void Follow(const CanvasEvent& event) override;
    void End(const CanvasEvent& event) override;

  private:
    bool m_active = false;
    Combine m_mode = Combine::New;
    QPoint m_last;         // layer pixel
    CObjSelect m_before;   // the selection at the press
    CObjSelect m_earlier;  // and at the one before it
    CObjSelect m_kept;     // for Reselect, before the press
};
