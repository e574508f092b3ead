/*
 * Lets the user draw a crop frame, reshape it and then apply or drop it. The frame is kept with
 * the view and not in the tool, so the tool, the painting and the bar's buttons all reach the same
 * one through CropFrameOf. While it is active, presses reshape it in place of drawing a band;
 * Enter and Esc run the same functions as the buttons. A successful crop ends in OnCropCancel,
 * which resets the frame.
 */
#include "ui/tools/shape/crop_tool.h"

#include <QKeyEvent>

#include "core/vector/crop_shape.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/transform/crop_layer.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr double kReach = 18;  // pixels of the window

// A child of the view, which need not know of it.
struct KeptFrame : QObject {
    using QObject::QObject;
    CCropShape frame;
};

}  // namespace

CCropShape& CropFrameOf(const CVEMOView& view) {
    for (QObject* child : view.viewport()->children())
        if (auto* kept = dynamic_cast<KeptFrame*>(child)) return kept->frame;
    // Made on first use, then found again among the children of the viewport, which owns it and
    // deletes it with itself.
    return (new KeptFrame(view.viewport()))->frame;
}

void ToolCrop::UseBand(const QRect& band, QPoint) {
    if (!band.isEmpty()) CropFrameOf(View()).Begin(band);
}

bool ToolCrop::Grab(const CanvasEvent& event) {
    CCropShape& crop = CropFrameOf(View());
    // The reach is given in canvas pixels, so that it stays the same on the screen: at zoom 2, 18
    // window pixels are 9 on the canvas.
    if (crop.IsActive()) crop.OnLButtonDown(event.canvas, kReach / View().GetZoom(), event.modifiers);
    return crop.IsActive();
}

void ToolCrop::Drag(const CanvasEvent& event) {
    CropFrameOf(View()).OnMouseMove(event.canvas);
}

void ToolCrop::Drop() {
    CropFrameOf(View()).OnLButtonUp();
}

// Enter and Esc are the two buttons of the bar.
bool ToolCrop::Key(QKeyEvent& event) {
    // Keys are left alone while the button is down, so a frame cannot be applied or reset in the
    // middle of a drag.
    if (!CropFrameOf(View()).IsActive() || View().IsPressed()) return false;
    if (event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter)
        OnCropCommit(FrameOf(View()));
    else if (event.key() == Qt::Key_Escape)
        OnCropCancel(FrameOf(View()));
    else
        return false;
    return true;
}

bool ToolCrop::WaitsForKeys() const {
    return CropFrameOf(View()).IsActive();
}

void ToolCrop::Cancel() {
    CropFrameOf(View()).CancelDrag();
    BandTool::Cancel();
}

QString ToolCrop::Hint() const {
    if (!CropFrameOf(View()).IsActive()) return {};
    return u"按“确定”或 Enter 裁剪%1，按“取消”或 Esc 重新开始"_s.arg(CurrentAmongSeveral(View()));
}

void DrawCropFrame(QPainter& painter, const CVEMOView& view) {
    QPolygonF nodes;
    for (const QPointF& node : CropFrameOf(view).Frame().Outline()) nodes << view.Map().ToView(node);
    if (nodes.isEmpty()) return;
    QPainterPath lines;
    lines.addPolygon(nodes);
    lines.closeSubpath();
    DrawFrameLines(painter, lines);
    for (const QPointF& node : nodes) DrawHandle(painter, node);
}

void OnCropCommit(CMainFrame& frame) {
    CVEMOView& view = *frame.ActiveView();
    // A copy, so the cut works with the frame as it was at the commit, whatever happens to the
    // view's own.
    const CCropShape crop = CropFrameOf(view);
    if (!crop.IsActive()) return;
    const QRect layer = view.GetDocument()->CurrentRect();
    const QRect kept = crop.Kept(layer);
    // The frame stays active here, and also when CropLayer does not succeed, so the user can move
    // it and try again.
    if (kept.isEmpty()) return frame.Tell(u"裁剪框不在当前图层上，图像没有改变"_s);
    const auto cut = [&](const QImage& picture) { return crop.Apply(picture, layer.topLeft()); };
    if (CropLayer({frame, view.GetDocument(), &view}, u"裁剪工具"_s, kept, cut)) OnCropCancel(frame);
}

void OnCropCancel(CMainFrame& frame) {
    CVEMOView& view = *frame.ActiveView();
    CropFrameOf(view).Reset();
    view.viewport()->update();
    // A click on the bar may have taken the focus; the view needs it back to receive keys.
    view.setFocus();
}
