/*
 * Mends a place of the layer with pixels from another by dragging a selection. A press outside the
 * selection starts an outline, which the release turns into a selection; a press inside picks the
 * selection up, and the release drops it and applies the patch. m_line is filled only while
 * outlining and m_carriedFrom only while carrying, so Move and Release tell the two apart by them.
 */
#include "ui/tools/retouch/patch_tool.h"

#include <QVariant>
#include <algorithm>
#include <utility>

#include "core/brush/patch.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/select/select_commands.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/change_at_once.h"
#include "ui/tools/tip_tool.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A property of the view, so that it outlives the tool. It holds for as long as that mask lies at the drop.
constexpr char kLastPatch[] = "lastPatch";
// Tells whether the next drag goes on from the last drop. The cache key changes with the mask's
// pixels, so a new outline doesn't match.
struct LastPatch {
    qint64 mask = 0;  // cache key
    QPoint outlined;
    QPoint dropped;
};

// Takes the brush by value, so the texture mode set here doesn't reach the options.
QImage PatternOf(BrushSettings brush) {
    brush.textureMode = BrushSettings::FullColor;
    return BuildOneTip(brush);
}

}  // namespace

void ToolPatch::Press(const CanvasEvent& event) {
    constexpr int kLeastSide = 5;
    const CObjSelect& selection = Selection();
    if (!selection.HitTest(event.layer)) {
        m_line = {event.layer};
    } else if (std::min(selection.GetWidth(), selection.GetHeight()) < kLeastSide) {
        RemoveSelection(Document());
    } else {
        m_carriedFrom = selection.GetOrigin();
        // Where in the selection it was gripped. With the origin at (10, 10) and a press at (14,
        // 13) this is (4, 3), and moving to (24, 13) places the origin at (20, 10).
        m_grip = event.layer - selection.GetOrigin();
    }
}

void ToolPatch::Move(const CanvasEvent& event) {
    if (m_carriedFrom) PlaceSelection(event.layer - m_grip);
    if (!m_line.empty()) m_line.push_back(event.layer);
    Repaint();
}

void ToolPatch::Release(const CanvasEvent& event) {
    // The point of release belongs to the outline or the drag as well.
    Move(event);
    if (!m_line.empty()) CloseOutline();
    // Emptied before the drop, so the drag is over whatever follows. A selection let go where it
    // was picked up changes nothing.
    if (const auto from = std::exchange(m_carriedFrom, {}); from && from != Selection().GetOrigin())
        Drop(*from);
}

void ToolPatch::RightPress(const CanvasEvent&) {
    RemoveSelection(Document());
}

void ToolPatch::Cancel() {
    if (const auto from = std::exchange(m_carriedFrom, {})) PlaceSelection(*from);
    m_line.clear();
    Repaint();
}

void ToolPatch::Paint(QPainter& painter, const ViewMap&) {
    // The outline is kept in layer coordinates, so the map that is passed in doesn't fit.
    const ViewMap map = View().LayerMap();
    QPolygonF line;
    for (const QPoint& point : m_line) line << map.ToView(QPointF(point));
    QPainterPath path;
    path.addPolygon(line);
    DrawRubberLine(painter, path);
}

void ToolPatch::PlaceSelection(QPoint origin) {
    Selection().SetOrigin(origin);
    Document().TellSelectionChanged();
}

void ToolPatch::CloseOutline() {
    std::vector<QPoint> corners = std::exchange(m_line, {});
    const QRect layer = Layer().Bounds();
    const QRect place = QPolygon(QList<QPoint>(corners.begin(), corners.end())).boundingRect();
    if (HintBesideLayer(View(), place.translated(Document().CurrentRect().topLeft()))) return;
    // One that holds nothing of the layer, or is only a trembling click, counts as an outline without
    // corners.
    CObjSelect outlined;
    // Tried on a selection of its own with Combine::New, since combined with the present one an
    // empty outline wouldn't show.
    if (!outlined.SelectPolygon(corners, Combine::New, layer) || !outlined.IsValid()) corners.clear();
    const Status status = Selection().SelectPolygon(corners, Combine{Options().m_nPatchMode}, layer);
    Document().TellSelectionChanged();
    FrameOf(View()).Succeeded(status);
}

void ToolPatch::Drop(QPoint from) {
    const CObjSelect& selection = Selection();
    // Not std::clamp, which needs its limits in order: a selection 120 wide on a layer of 100 has
    // a room of -20 and ends up there. One 30 wide has a room of 70, so 85 becomes 70.
    const auto inside = [](int place, int room) { return std::min(std::max(place, 0), room); };
    PlaceSelection({inside(selection.GetOrigin().x(), Layer().GetWidth() - selection.GetWidth()),
                    inside(selection.GetOrigin().y(), Layer().GetHeight() - selection.GetHeight())});
    const qint64 mask = selection.Image().cacheKey();
    const auto last = View().property(kLastPatch).value<LastPatch>();
    Patch patch;
    patch.shape = selection;
    // Outlined at A, dropped at B and dragged on to C, the patch still counts A as its outline.
    // Any other mask or starting place begins anew. The key is compared with the drop after it was
    // moved inside the layer, so PlaceSelection must come first.
    patch.outlined = last.mask == mask && last.dropped == from ? last.outlined : from;
    View().setProperty(kLastPatch,
                       QVariant::fromValue(LastPatch{mask, patch.outlined, selection.GetOrigin()}));
    patch.mendsOutline = Options().m_bPatchSource;
    if (Options().m_bPatchTransparent) patch.strength = PercentToByte(Options().brush.maxOpacity);
    if (Options().m_bPatchUsePattern) patch.pattern = PatternOf(Options().brush);

    // Too small a patch gets a hard edge, which the user hears of when it is there.
    Status feathered;
    const QPoint middle = selection.GetRect().center();
    ChangeAtOnce(View(), u"修补工具"_s, middle, [&](QImage& picture, const CObjSelect&) {
        // Softens a copy, so the user's selection keeps its edge and its cache key.
        CObjSelect soft = selection;
        if (!patch.mendsOutline || !patch.pattern.isNull()) {
            soft.Finish();  // from the mask as it is now, softened or not
            // A third of the shorter side: 6 for a selection of 30 by 18.
            feathered = soft.Feather(std::min(soft.GetWidth(), soft.GetHeight()) / 3);
        }
        patch.soft = soft;
        ApplyPatch(picture, patch);
        return true;
    });
    FrameOf(View()).Succeeded(feathered);
}
