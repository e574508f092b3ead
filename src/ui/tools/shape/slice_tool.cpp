/*
 * Makes slices from dragged bands, opens their menu, draws them and lets the move tool shift them.
 * Slice rectangles are stored relative to the top left corner of their layer, so points and bands
 * from the canvas lose that corner on the way in and DrawSlices adds it again. The menu hands its
 * work to the slice commands.
 */
#include "ui/tools/shape/slice_tool.h"

#include <QMenu>

#include "core/document/slice_set.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/shape/slice_commands.h"

using namespace Qt::Literals::StringLiterals;

void ToolSlice::UseBand(const QRect& band, QPoint) {
    if (band.isEmpty()) return;
    // The size shown for the screen is in window pixels: a band of 50 by 30 at zoom 2 gives 100 by
    // 60.
    Settings().options.sliceOnScreen = band.size() * View().GetZoom();
    const int index = LayerToSlice(Document());
    const QRect layer = Document().LayerRect(index);
    // Cut to the layer, then made relative to it. For a large layer at (100, 50), a band at (90,
    // 60) of 40 by 20 becomes a slice at (0, 10) of 30 by 20.
    const QRect slice = (band & layer).translated(-layer.topLeft());
    if (std::min(slice.width(), slice.height()) >= CSliceSet::kLeastSide) {
        Settings().options.sliceInPicture = slice.size();
        Document().Slices().AddSlice(Document().Layer(index).id, slice);
        Document().TellOverlaysChanged();
    }
    Settings().TellChanged();
    // Speaks up when the band misses the layer but touches the picture. A slice that is merely too
    // small is dropped silently.
    if (slice.isEmpty() && band.intersects(Document().Extent()))
        View().Host().Tell(u"切片只能画在当前图层上。请先换一个图层。"_s);
}

void ToolSlice::RightPress(const CanvasEvent& event) {
    CMainFrame& frame = FrameOf(View());
    // The menu items keep this point, not an index, and look the slice up again when they run.
    const QPoint point = event.canvas - Document().SlicedRect().topLeft();
    const bool onSlice = Document().Slices().IndexAt(point) >= 0;
    // A menu stays until the next one: one that deletes itself would go inside the long work of its own item.
    delete View().findChild<QMenu*>(QString(), Qt::FindDirectChildrenOnly);
    auto* menu = new QMenu(u"切片"_s, &View());
    const auto add = [&](const QString& text, bool possible, std::function<void()> run) {
        menu->addAction(text, &View(), std::move(run))->setEnabled(possible);
    };
    add(u"平均创建切片"_s, true, [&frame] { OnSliceSplitEvenly(frame); });
    add(u"删除全部切片"_s, !Document().Slices().slices.empty(), [&frame] { OnSliceDeleteAll(frame); });
    add(u"删除当前切片"_s, onSlice, [&frame, point] { OnSliceDeleteCurrent(frame, point); });
    add(u"编辑当前切片内容"_s, onSlice, [&frame, point] { OnSliceEditContent(frame, point); });
    add(u"保存为HTML"_s, true, [&frame] { OnSliceSaveHtml(frame); });
    menu->popup(View().viewport()->mapToGlobal(event.view));
}

void DrawSlices(QPainter& painter, const CVEMOView& view) {
    const CVEMODoc& document = *view.GetDocument();
    const QPoint layer = document.SlicedRect().topLeft();
    painter.save();
    // A width of 0 gives a line of one pixel at any scale.
    painter.setPen(QPen(Qt::red, 0));
    painter.setBrush(Qt::NoBrush);
    for (const CSliceRecord& slice : document.Slices().slices)
        painter.drawRect(
            view.Map().ToView(QRectF(slice.rect.translated(layer))).toRect().adjusted(0, 0, -1, -1));
    painter.restore();
}

ToolMove::Mover FindSlice(const CVEMOView& view, const CanvasEvent& press) {
    CVEMODoc& document = *view.GetDocument();
    std::vector<CSliceRecord>& slices = document.Slices().slices;
    // Runs backwards, since later records are drawn over earlier ones. The test comes before the
    // decrement, so the unsigned index ends cleanly after 0.
    for (size_t i = slices.size(); i-- > 0;)
        if (slices[i].rect.contains(press.canvas - document.SlicedRect().topLeft()))
            return [&document, &slices, i](QPoint by) {
                // An index survives a reallocation of the vector where a pointer would not, and
                // the test covers slices deleted in the meantime.
                if (i < slices.size()) slices[i].rect.translate(by);
                document.TellOverlaysChanged();
            };
    return {};
}
