/*
 * Turns mouse events on a layer into selections: the wand selects once at the press, while the
 * quick selection grows along the drag and can be taken back until the release.
 */
#include "ui/tools/wand_tools.h"

#include "core/select/quick_select.h"

void ToolMagicWand::Press(const CanvasEvent& event) {
    if (!Layer().Bounds().contains(event.layer)) return;
    Selection().MagicWand(event.layer, Options().m_nMagicWandTolerance, Layer().picture, Mode());
    ShowSelection(Mode() == Combine::New);
}

void ToolQuickSelect::Press(const CanvasEvent& event) {
    m_active = true;
    m_last = event.layer;
    // Kept before the clear below, so that Cancel can also bring back what Combine::New throws
    // away.
    m_before = Selection();
    if (Mode() == Combine::New) Selection().Clear();
    SelectBrushDab(Selection(), Layer().picture, event.layer, 10, Mode());
    ShowSelection(false);
}

void ToolQuickSelect::Move(const CanvasEvent& event) {
    // Each stroke starts where the last one ended, so a move within one pixel adds nothing.
    if (!m_active || event.layer == m_last) return;
    SelectBrushStroke(Selection(), Layer().picture, m_last, event.layer, Mode());
    m_last = event.layer;
    ShowSelection(false);
}

void ToolQuickSelect::Release(const CanvasEvent& event) {
    Move(event);
    m_active = false;
    m_before.Clear();
}

void ToolQuickSelect::DoubleClick(const CanvasEvent&) {
    m_active = false;
    RemoveSelection();
}

void ToolQuickSelect::Cancel() {
    if (!m_active) return;
    m_active = false;
    Selection() = m_before;
    m_before.Clear();
    Document().TellSelectionChanged();
}
