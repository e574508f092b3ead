#pragma once

#include <optional>
#include <vector>

#include "core/select/magnetic_select.h"
#include "ui/tools/select/selection_tool.h"

// Draws an outline that clings to colour edges: in one drag, or from click to click with the button up.
// Clicks set fastening points; Backspace goes back to the last one. A click where it began, a double click or
// Enter closes the outline.
class ToolMagneticLasso : public SelectionTool {
    Q_OBJECT

  public:
    explicit ToolMagneticLasso(CVEMOView& view);

    void Hover(const CanvasEvent& event) override { Follow(event); }
    void DoubleClick(const CanvasEvent& event) override;
    bool Key(QKeyEvent& event) override;
    void Cancel() override;
    void TakeBackPoint() override;
    QString UnfinishedLine() const override { return m_fastened.size() > 2 ? HowToEnd() : QString(); }
    QString Hint() const override { return m_fastened.empty() ? QString() : HowToEnd(); }
    void Paint(QPainter& painter, const ViewMap& map) override;
    bool IsBusy() const override { return m_trace.has_value(); }

  protected:
    void Begin(const CanvasEvent& event) override;
    void Follow(const CanvasEvent& event) override;
    void End(const CanvasEvent& event) override;

  private:
    bool IsBackAtStart(const CanvasEvent& press) const;
    void Close();

    std::optional<CMagnaticSelect> m_trace;
    std::vector<CMagnaticSelect> m_fastened;  // the trace as it was at each click
    QPoint m_start;                           // the canvas pixel that was clicked first
    bool m_isDrag = false;                    // the press that began the outline has become a drag
};
