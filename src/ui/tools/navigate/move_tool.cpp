#include "ui/tools/navigate/move_tool.h"

#include <vector>

#include "core/tools/tool_options.h"
#include "core/vector/shape_manager.h"
#include "core/vector/text_line_manager.h"
#include "ui/canvas/view.h"
#include "ui/tools/constrain.h"

namespace {
std::vector<ToolMove::Finder>& Finders() {
    static std::vector<ToolMove::Finder> finders;
    return finders;
}

// The layer that is seen at a canvas pixel, else a text around it, for nobody aims at the strokes of letters:
// the current one, or the topmost. A press that misses them all must not carry the bottom layer away, and all
// others with it: the current one stays.
int LayerMeantAt(const CVEMODoc& document, QPoint canvas) {
    if (const int seen = document.LayerSeenAt(canvas); seen > 0) return seen;
    const int current = document.CurrentIndex();
    int text = -1;
    for (int i = 1; i < document.LayerCount(); ++i) {
        const CLayerImage& layer = document.Layer(i);
        const bool isAround = layer.visible && layer.opacity > 0 && document.LayerRect(i).contains(canvas);
        if (layer.kind == LayerKind::Text && isAround && text != current) text = i;
    }
    return text > 0 ? text : current;
}
}  // namespace

void ToolMove::AddMovable(Finder finder) {
    Finders().push_back(std::move(finder));
}

void ToolMove::Press(const CanvasEvent& event) {
    m_start = m_last = event.canvas;
    m_pressedAt = event.view;
    m_mayBeClick = View().GetZoom() < 1;  // where a pixel of the window is several of the picture
    CVEMODoc& document = Document();
    if (CObjSelect& selection = Layer().selection; selection.HitTest(event.layer)) {
        m_move = [&](QPoint by) {
            selection.OffsetOrigin(by);
            document.TellSelectionChanged();
        };
        return;
    }
    for (const Finder& find : Finders())
        if ((m_move = find(View(), event))) return;
    const bool picks = (Options().m_bMoveAutoSelect != 0) != event.modifiers.testFlag(Qt::ControlModifier);
    if (const int meant = LayerMeantAt(document, event.canvas); picks && meant != document.CurrentIndex())
        document.SetCurrentLayer(meant);
    CLayerImage& layer = Layer();
    m_move = [&](QPoint by) {
        const QRect before = document.Extent();
        // An aligned layer that is taken by hand goes on from where it is seen.
        if (document.CurrentIndex() > 0)
            layer.offset = document.CurrentRect().topLeft() - document.Layer(0).offset;
        layer.alignX = layer.alignY = Align::None;
        layer.offset += by;
        if (document.CurrentIndex() == 0) {
            document.Shapes().MoveAll(by);
            document.Texts().MoveAll(by);
            document.TellOverlaysChanged();
        }
        document.TellLayersChanged();
        document.TellPictureChanged(before | document.Extent());
    };
}

void ToolMove::Move(const CanvasEvent& event) {
    if (m_mayBeClick && IsSlip(event.view - m_pressedAt)) return;
    m_mayBeClick = false;
    const QPoint to =
        event.modifiers & Qt::ShiftModifier ? ToStraightLine(m_start, event.canvas) : event.canvas;
    const QPoint by = to - m_last;
    if (!m_move || by.isNull()) return;
    m_move(by);
    m_last = to;
}

void ToolMove::Release(const CanvasEvent& event) {
    Move(event);
    m_move = nullptr;
}

void ToolMove::Cancel() {
    if (m_move && m_last != m_start) m_move(m_start - m_last);
    m_move = nullptr;
}

void AlignLayers(CVEMODoc& document, int alignX, int alignY) {
    for (int i = 1; i < document.LayerCount(); ++i) {
        document.Layer(i).alignX = static_cast<Align>(alignX);
        document.Layer(i).alignY = static_cast<Align>(alignY);
    }
    document.TellLayersChanged();
    document.TellPictureChanged();
}
