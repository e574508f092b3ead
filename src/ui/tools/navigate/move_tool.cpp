#include "ui/tools/navigate/move_tool.h"

#include <vector>

#include "ui/canvas/view.h"

namespace {
std::vector<ToolMove::Finder>& Finders() {
    static std::vector<ToolMove::Finder> finders;
    return finders;
}
}  // namespace

void ToolMove::AddMovable(Finder finder) {
    Finders().push_back(std::move(finder));
}

void ToolMove::Press(const CanvasEvent& event) {
    m_start = m_last = event.canvas;
    CVEMODoc& document = Document();
    CLayerImage& layer = Layer();
    if (layer.selection.HitTest(event.layer)) {
        m_move = [&](QPoint by) {
            layer.selection.OffsetOrigin(by);
            document.TellSelectionChanged();
        };
        return;
    }
    for (const Finder& find : Finders())
        if ((m_move = find(document, event.canvas))) return;
    m_move = [&](QPoint by) {
        const QRect before = document.Extent();
        // An aligned layer that is taken by hand goes on from where it is seen.
        if (document.CurrentIndex() > 0)
            layer.offset = document.CurrentRect().topLeft() - document.Layer(0).offset;
        layer.alignX = layer.alignY = Align::None;
        layer.offset += by;
        document.TellLayersChanged();
        document.TellPictureChanged(before | document.Extent());
    };
}

void ToolMove::Move(const CanvasEvent& event) {
    // The canvas may scroll under the mouse when the bottom layer moves, so the way is measured anew each
    // time.
    const QPoint by = event.canvas - m_last;
    if (!m_move || by.isNull()) return;
    m_move(by);
    m_last = event.canvas;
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
