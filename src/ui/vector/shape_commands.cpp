/*
 * Merges the current shape into the current layer, turns it into that layer's selection, or
 * deletes it. All three commands go through UseUpCurrentShape, which settles an unfinished path,
 * finds the shape and hands a copy to the command's own function; the shape leaves the document
 * only when that function returns true. A merge has to pass FitsLayer and then LiesOnNone before
 * the layer is touched. What the user may overrule is put as a question, anything else ends the
 * command with a message.
 */
#include "ui/vector/shape_commands.h"

#include <QMessageBox>
#include <algorithm>
#include <utility>
#include <vector>

#include "core/picture/picture.h"
#include "core/vector/crop_shape.h"
#include "core/vector/shape_manager.h"
#include "core/vector/shape_renderer.h"
#include "ui/canvas/view.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/long_work.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// `use` says whether it has done its work. After a click beside all shapes, the topmost one is meant.
void UseUpCurrentShape(CMainFrame& frame, const std::function<bool(CVEMODoc&, const CShape&)>& use) {
    CVEMODoc* document = frame.ActiveDocument();
    // A path that is still being drawn is what the user means.
    if (document && !frame.ActiveView()->Tool()->EndPath()) return;
    if (!document || document->Shapes().Count() == 0)
        return frame.Tell(u"当前工作区没有形状，不能完成设置"_s);
    frame.ActiveView()->CancelTool();
    CShapeManager& shapes = document->Shapes();
    if (!shapes.Current()) shapes.ChooseTopmost();
    const int index = shapes.CurrentIndex();
    // A copy, so that the work does not hang on the manager's own entry while questions are asked
    // and long work runs.
    const CShape shape = shapes.Shape(index);
    if (shape.Outline().size() < 2) return frame.Tell(u"很遗憾，当前形状数据丢失"_s);
    if (use(*document, shape)) shapes.Remove(index);
    // Told even when the shape stays, because ChooseTopmost may have changed which one is current.
    document->TellOverlaysChanged();
    frame.ActiveView()->setFocus();
}

// Only layers above the current one that are visible and have full opacity count as covers; one
// with opacity 254 hides nothing here. The list holds pointers to the layers' pictures, so it must
// not outlive this call.
bool WouldBeSeen(const CVEMODoc& document, const CShape& shape) {
    const CLayerImage& current = document.CurrentLayer();
    if (!current.visible || current.opacity <= 0) return false;
    std::vector<std::pair<QPoint, const QImage*>> covers;
    for (int i = document.CurrentIndex() + 1; i < document.LayerCount(); ++i)
        if (const CLayerImage& above = document.Layer(i); above.visible && above.opacity >= 255)
            covers.emplace_back(document.LayerRect(i).topLeft(), &above.picture);
    const auto isFree = [&](QPoint canvas) {
        return std::ranges::none_of(covers, [&](const auto& cover) {
            // From canvas to picture coordinates: with a cover at (100, 50), the canvas point
            // (120, 60) is its pixel (20, 10). Points outside the picture, and pixels that are not
            // fully opaque, leave the shape visible.
            const QPoint at = canvas - cover.first;
            return cover.second->valid(at) && qAlpha(cover.second->pixel(at)) == 255;
        });
    };
    return MeetsLayer(shape, document.CurrentRect(), current.selection, isFree);
}

// A merged shape can't be had back, and the current layer may be hidden, or a small one such as a text.
bool FitsLayer(CMainFrame& frame, const CVEMODoc& document, const CShape& shape) {
    const QRect layer = document.CurrentRect();
    if (!MeetsLayer(shape, layer, document.CurrentLayer().selection)) {
        frame.Tell(u"形状在当前图层或它的选区之外，无法合并。请先换一个图层，或取消选区。"_s);
        return false;
    }
    if (!WouldBeSeen(document, shape)) {
        frame.Tell(
            u"当前图层没有显示，或者在这里被上面的图层盖住了，形状合并后就看不见了，所以没有合并。请先显示这个图层，或换一个图层。"_s);
        return false;
    }
    // Only the part of the shape within SavedRect is compared with the layer, so what lies beyond
    // that rectangle raises no question by itself.
    return layer.contains(ShapeRenderer(shape).Bounds() & document.SavedRect()) ||
           QMessageBox::question(&frame, u"Vemo"_s,
                                 u"形状有一部分在当前图层之外，合并后这一部分会丢失。仍要合并吗？"_s,
                                 QMessageBox::Ok | QMessageBox::Cancel) == QMessageBox::Ok;
}

// Shapes are merged one by one, and only from the bottom up do they end as they lie.
bool LiesOnNone(CMainFrame& frame, const CVEMODoc& document, CShape shape) {
    const std::span<const CShape> lower = document.Shapes().Below(document.Shapes().CurrentIndex());
    const QPoint corner = document.CurrentRect().topLeft();
    const QRect place = ShapeRenderer(shape).Bounds() & document.CurrentRect();
    const auto meets = [place](const CShape& other) {
        return ShapeRenderer(other).Bounds().intersects(place);
    };
    // Comparing bounds is cheap and settles the usual case; the shape is painted only when a lower
    // one might really touch it.
    if (std::ranges::none_of(lower, meets)) return true;
    shape.look.mode = 0;  // as the window shows it
    CObjSelect selection = document.CurrentLayer().selection;
    // The selection counts from the layer's corner, the trial picture from the corner of `place`.
    // With the layer at (10, 10) and `place` at (30, 25) the shift is (-20, -15), so the
    // selection's point (20, 15) falls on pixel (0, 0).
    selection.OffsetOrigin(corner - place.topLeft());
    return AgreesToBeHidden(frame, u"当前形状"_s, u"合并当前形状"_s, [&] {
        QImage painted = NewPicture(place.width(), place.height());
        Rasterize(shape, painted, place.topLeft(), selection);
        return WouldBeHidden(painted, place.topLeft(), lower);
    });
}

}  // namespace

bool AgreesToBeHidden(CMainFrame& frame, const QString& name, const QString& doing,
                      const std::function<bool()>& wouldBeHidden) {
    bool isHidden = false;
    // Work that did not succeed counts as a refusal, since `isHidden` says nothing then.
    if (!frame.Succeeded(RunLong(&frame, [&] { isHidden = wouldBeHidden(); }))) return false;
    if (!isHidden) return true;
    const QString question =
        u"%1压在还没合并的形状上。没合并的形状总在所有图层上面，现在%2，它就会被盖住。\n\n请按“取消”，用形状工具点中下面的形状（点不中时用移动工具），在“形状属性”面板中先把它合并到图像。\n\n仍要%2吗？"_s
            .arg(name, doing);
    return QMessageBox::question(&frame, u"Vemo"_s, question, QMessageBox::Ok | QMessageBox::Cancel,
                                 QMessageBox::Cancel) == QMessageBox::Ok;
}

void MergeCurrentShape(CMainFrame& frame) {
    UseUpCurrentShape(frame, [&](CVEMODoc& document, const CShape& shape) {
        // The order matters: FitsLayer turns away shapes that miss the layer, before LiesOnNone
        // sizes a picture by what the two have in common.
        if (!FitsLayer(frame, document, shape) || !LiesOnNone(frame, document, shape)) return false;
        // Shape, corner and selection are captured by value, so the function carries all it needs
        // and reads nothing from the document when it runs.
        const auto merge = [shape, place = document.CurrentRect().topLeft(),
                            selection = document.CurrentLayer().selection](QImage& picture) {
            Rasterize(shape, picture, place, selection);
        };
        // The result decides whether the shape is removed: if the layer was not changed, the shape
        // stays.
        return ChangeLayer({frame, &document, frame.ActiveView()}, u"形状并入图像"_s, merge,
                           Scope::Unconfined);
    });
}

void CurrentShapeToSelection(CMainFrame& frame) {
    UseUpCurrentShape(frame, [&](CVEMODoc& document, const CShape& shape) {
        const QRect layer = document.CurrentRect();
        const std::vector<QPoint> outline = OutlineInLayer(shape, layer.topLeft());
        const QRect bounds = SelectionBounds(layer.size());
        CObjSelect selection;
        const Status made = selection.SelectPolygon(outline, Combine::New, bounds);
        // What it encloses may lie beyond the bounds.
        const bool isInside = std::ranges::all_of(outline, [&](QPoint p) { return bounds.contains(p); });
        // An empty selection means that nothing is enclosed only if the whole outline is inside
        // the bounds. Otherwise the area may just lie elsewhere, and the test below gives the
        // fitting message.
        if (!made || (isInside && !selection.IsValid())) {
            frame.Tell(u"这个形状没有围出区域，无法成为选区"_s);
            return false;
        }
        if (!document.CurrentLayer().Meets(selection)) {
            frame.Tell(u"形状在当前图层之外，无法成为选区。请先换一个图层。"_s);
            return false;
        }
        // Has to come before the assignment, while the layer still has its old selection.
        document.CurrentLayer().KeepSelection();
        document.CurrentLayer().selection = selection;
        document.TellSelectionChanged();
        return true;
    });
}

void DeleteCurrentShape(CMainFrame& frame) {
    UseUpCurrentShape(frame, [](CVEMODoc&, const CShape&) { return true; });
}
