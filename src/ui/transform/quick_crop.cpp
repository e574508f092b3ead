#include <optional>

#include "core/picture/picture.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/transform/image_commands.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Stands in for the chosen tool for one drag, and cuts the layer down to it.
class QuickCrop : public CanvasTool {
  public:
    using CanvasTool::CanvasTool;

    void Press(const CanvasEvent& event) override { m_from = m_to = event.layer; }
    void Move(const CanvasEvent& event) override {
        m_to = event.layer;
        Repaint();
    }
    void Release(const CanvasEvent& event) override {
        if (!m_from) return;
        m_to = event.layer;
        const QRect kept = *m_from == m_to ? QRect() : Band() & Layer().Bounds();
        const CommandContext context{FrameOf(View()), &Document(), &View()};
        View().GiveToolBack();
        if (kept.isEmpty()) return;
        ReshapeLayer(
            context, u"快速裁剪"_s, [=](const QImage& picture) { return CopyRect(picture, kept); },
            kept.topLeft());
    }
    void Cancel() override {
        m_from.reset();
        Repaint();
        View().GiveToolBack();
    }
    void Paint(QPainter& painter, const ViewMap&) override {
        const QSize window = View().viewport()->size();
        if (!m_from) return DrawToolHint(painter, window, u"拖出要保留的部分，Esc 取消"_s);
        DrawRubberRect(painter, View().LayerMap().ToView(QRectF(Band())));
        if (const QRect kept = Band() & Layer().Bounds(); !kept.isEmpty())
            DrawToolHint(painter, window, u"%1 × %2 像素"_s.arg(kept.width()).arg(kept.height()));
    }

  private:
    QRect Band() const { return QRect::span(*m_from, m_to); }

    std::optional<QPoint> m_from;
    QPoint m_to;
};

}  // namespace

void OnImageQuickCrop(const CommandContext& context) {
    context.view->LendTool(std::make_unique<QuickCrop>(*context.view), Qt::CrossCursor);
    context.view->viewport()->update();
}
