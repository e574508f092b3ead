#pragma once

#include <optional>

#include "core/select/selection_transform.h"
#include "ui/canvas/canvas_tool.h"

// Turns, scales or distorts the selection by a frame of handles. Every release shows its result; Enter, a
// double click or the right button end it, Esc takes everything back.
class TransformTool : public CanvasTool {
    Q_OBJECT

  public:
    // Lends the tool to a view.
    static void Start(CVEMOView& view, SelectionTransform::Kind kind);

    TransformTool(CVEMOView& view, SelectionTransform::Kind kind);

    void Press(const CanvasEvent& event) override;
    void Move(const CanvasEvent& event) override;
    void Hover(const CanvasEvent& event) override;
    void Release(const CanvasEvent& event) override;
    void DoubleClick(const CanvasEvent& event) override;
    void RightPress(const CanvasEvent& event) override;
    bool Key(QKeyEvent& event) override;
    void Cancel() override;
    void Paint(QPainter& painter, const ViewMap& map) override;
    QString Hint() const override;
    bool WaitsForKeys() const override { return true; }

  signals:
    void TakenBack();  // by Esc; the selection is as it was at the start

  private:
    double Reach() const;
    void Show(const CObjSelect& selection);

    SelectionTransform m_frame;
    std::optional<SelectionTransform> m_before;  // the frame as it was at the press, while it is dragged
    bool m_moved = false;
    int m_hot = -1;  // the handle under the mouse
    bool m_showing = false;
};
