/*
 * Paints with pixels taken from a source point that is kept as a property of the view, so both
 * tools share it. A press with a modifier stores the point; a plain press turns it into an offset,
 * and Prepare binds that offset into the function that renders each dab. The offset stays the same
 * for the whole stroke.
 */
#include "ui/tools/paint/clone_tools.h"

#include <QVariant>

#include "core/brush/clone.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"

using namespace Qt::Literals::StringLiterals;

namespace {
constexpr char kSource[] = "cloneSource";  // property of the view: a pixel of the canvas
}  // namespace

std::optional<QPoint> CopyingTool::WayToSource(const CanvasEvent& press, const QImage& tip,
                                               const QString& missing) {
    // The empty result makes Prepare return an empty function, so picking a source never paints.
    if (press.modifiers & (Qt::AltModifier | Qt::ControlModifier)) {
        View().setProperty(kSource, press.canvas);
        Repaint();
        const QPoint middle(tip.width() / 2, tip.height() / 2);
        HintEmptySource(View(), QRect(press.canvas - middle, tip.size()));
        return {};
    }
    const QVariant source = View().property(kSource);
    if (!source.isValid()) View().Host().Tell(missing);
    if (!source.isValid() || source.toPoint() == press.canvas) return {};
    // With the source at (100, 40) and a press at (130, 50) this is (-30, -10).
    return source.toPoint() - press.canvas;
}

void CopyingTool::Paint(QPainter& painter, const ViewMap& map) {
    const QVariant source = View().property(kSource);
    if (!source.isValid()) return;
    // The half steps aim at the middle of the source pixel. The arms are added after mapping, so
    // the cross keeps its size at every zoom.
    const QPointF at = map.ToView(QPointF(source.toPoint()) + QPointF(0.5, 0.5));
    QPainterPath cross;
    for (const QPointF arm : {QPointF(7, 0), QPointF(0, 7)}) {
        cross.moveTo(at - arm);
        cross.lineTo(at + arm);
    }
    DrawFrameLines(painter, cross);
}

TipTool::DabFunction ToolCloneStamp::Prepare(const CanvasEvent& press, const QImage& tip) {
    const auto way =
        WayToSource(press, tip, u"没有复制点，请先按下ALT键或CTRL键并在需要的复制位置点击鼠标确定复制点"_s);
    if (!way) return {};
    const int opacity = Options().m_nCloneStampOpacity, mode = Options().m_nCloneStampMode;
    return [=, this, stencil = Stencil(tip, kCloneStencil)](QPoint center) {
        return RenderCloneStamp(Target(), stencil, center, *way, opacity, mode);
    };
}

TipTool::DabFunction ToolHealingBrush::Prepare(const CanvasEvent& press, const QImage& tip) {
    const auto way = WayToSource(
        press, tip, u"没有复制点，请先按下ALT键或CTRL键并点击在需要的修复位置鼠标左键确定复制点"_s);
    if (!way) return {};
    const bool likeTip = Options().m_bHealingPattern;
    const int mode = Options().m_nHealingMode;
    return [=, this, stencil = Stencil(tip, kCloneStencil)](QPoint center) {
        return RenderHealingBrush(Target(), stencil, center, *way, likeTip, mode);
    };
}

bool ToolHealingBrush::Finish() {
    // An invalid value removes the property, so the next plain press asks for a source again. A
    // stroke that painted nothing keeps it.
    if (HasPainted()) View().setProperty(kSource, {});
    Repaint();
    return true;
}
