#include <optional>

#include "core/picture/picture.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/transform/crop_layer.h"
#include "ui/transform/image_commands.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Stands in for the chosen tool for one drag, and cuts the layer down to it.
class QuickCrop : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override {
        m_press = event;
        m_to = event.layer;
    }
    void Move(const CanvasEvent& event) override {
        m_to = event.layer;
        Repaint();
    }
    void Release(const CanvasEvent& event) override {
        if (!m_press) return;
        Move(event);
        const QRect band = Band(), kept = band & Layer().Bounds();
        const bool isClick = m_press->layer == m_to || IsSlip(event.view - m_press->view);
        m_press.reset();
        // Where nothing is cut, another place or layer was meant: it waits for the next drag.
        if (isClick || HintBesideLayer(View(), band.translated(Document().CurrentRect().topLeft()))) return;
        const auto cut = [=](const QImage& picture) { return CopyRect(picture, kept); };
        if (CropLayer({FrameOf(View()), &Document(), &View()}, u"快速裁剪"_s, kept, cut))
            View().GiveToolBack();
    }
    // Also when the other layer was chosen in a panel.
    bool WaitsForKeys() const override { return true; }
    void Cancel() override {
        m_press.reset();
        Repaint();
        View().GiveToolBack();
    }
    void Paint(QPainter& painter, const ViewMap&) override {
        if (m_press) DrawRubberRect(painter, View().LayerMap().ToView(QRectF(Band())));
    }
    QString Hint() const override {
        if (!m_press) return u"拖出%1要保留的部分，Esc 取消"_s.arg(CurrentAmongSeveral(View()));
        const QRect kept = Band() & Layer().Bounds();
        return kept.isEmpty() ? QString() : u"%1 × %2 像素"_s.arg(kept.width()).arg(kept.height());
    }

  private:
    QRect Band() const { return QRect::span(m_press->layer, m_to); }

    std::optional<CanvasEvent> m_press;
    QPoint m_to;
};

}  // namespace

void OnImageQuickCrop(const CommandContext& context) {
    context.view->LendTool(std::make_unique<QuickCrop>(*context.view), Qt::CrossCursor);
    context.view->viewport()->update();
}
