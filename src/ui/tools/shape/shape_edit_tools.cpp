/*
 * Handles the tools that delete, copy, stretch and turn shapes already in the document. Each asks
 * the shape manager for a target at the mouse, where a negative index means none. Deleting happens
 * on the press and copying on the release, while a stretch or turn is merely begun here and then
 * carried on by the Move and Release of ShapeTool.
 */
#include "ui/tools/shape/shape_edit_tools.h"

#include <utility>

#include "core/vector/shape_manager.h"
#include "ui/canvas/view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr double kCopyOffset = 20;  // pixels of the window

bool HasShapes(CVEMOView& view) {
    if (view.GetDocument()->Shapes().Count() > 0) return true;
    view.CancelTool();  // the message takes the release
    view.Host().Tell(u"已经没有形状了"_s);
    return false;
}

}  // namespace

void ToolDeleteShape::Press(const CanvasEvent& event) {
    if (!HasShapes(View())) return;
    CShapeManager& shapes = Document().Shapes();
    if (const int target = shapes.TargetAt(event.canvas, View().GetZoom()); target >= 0)
        shapes.Remove(target);
    shapes.ChooseTopmost();
    Document().TellOverlaysChanged();
}

void ToolCopyShape::Release(const CanvasEvent& event) {
    CanvasHost& host = View().Host();
    // The exchange disarms the tool on its first release, even when no target is found after that.
    if (!std::exchange(m_armed, false)) return host.Tell(u"重新选择复制形状工具，每次仅执行一次"_s);
    CShapeManager& shapes = Document().Shapes();
    const int target = shapes.TargetAt(event.canvas, View().GetZoom());
    if (target < 0) return host.Tell(u"当前没有形状，所以无法完成形状复制"_s);
    CShape copy = shapes.Shape(target);
    // The offset is the same on the screen at different zooms: 20 / 2 gives 10 canvas pixels at
    // zoom 2, and 20 / 0.5 gives 40 at zoom 0.5.
    copy.Move(QPointF(1, 1) * std::round(kCopyOffset / View().GetZoom()));
    shapes.Add(copy);
    Document().TellOverlaysChanged();
    host.Tell(u"形状复制完成！切换到任意形状工具，可以移动形状。"_s);
}

void ShapeDragTool::Press(const CanvasEvent& event) {
    if (!HasShapes(View())) return;
    CShapeManager& shapes = Document().Shapes();
    // m_shape stays empty here, so ShapeTool passes the moves to the manager's drag alone.
    if (const int target = shapes.TargetAt(event.canvas, View().GetZoom()); target >= 0)
        shapes.BeginDrag(target, ShapeDrag(shapes.Shape(target), m_kind, event.canvas));
}
