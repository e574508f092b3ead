/*
 * Turns presses and strokes into selections by colour: one tool works from a single click, the
 * other grows its selection along the drag. Both note lastSelection before KeepReplaced can change
 * it, so that a double click, or a cancelled stroke of the brush, can put it back. The brush also
 * remembers the selections at its last two presses, which lets a double click undo both.
 */
#include "ui/tools/select/wand_tools.h"

#include <utility>

#include "core/select/quick_select.h"
#include "ui/canvas/tool_settings.h"
#include "ui/select/select_commands.h"

namespace {

// Whatever stands on the bar, Shift adds.
Combine ModeWith(const CanvasEvent& event, Combine onBar) {
    return event.modifiers & Qt::ShiftModifier ? Combine::Add : onBar;
}

}  // namespace

void ToolMagicWand::Press(const CanvasEvent& event) {
    // Must come before the base class, whose Press calls Begin. If a first click replaces A by B,
    // the second press notes A here before B is kept in its place, and DoubleClick puts A back.
    m_kept = Layer().lastSelection;
    SelectionTool::Press(event);
}

void ToolMagicWand::Begin(const CanvasEvent& event) {
    if (!Layer().Bounds().contains(event.layer)) return;
    const Combine mode = ModeWith(event, Mode());
    KeepReplaced(mode);
    Selection().MagicWand(event.layer, Options().m_nMagicWandTolerance, Layer().picture, mode);
    ShowSelection(mode == Combine::New);
}

// The second click replaced only what the first one had selected.
void ToolMagicWand::DoubleClick(const CanvasEvent&) {
    Layer().lastSelection = m_kept;
}

void ToolQuickSelect::Begin(const CanvasEvent& event) {
    constexpr int kFirstRadius = 10;
    m_active = true;
    m_last = event.layer;
    // The selection at the previous press moves on to m_earlier while the present one takes its
    // place. This has to precede Clear and the first dab.
    m_earlier = std::exchange(m_before, Selection());
    m_kept = Layer().lastSelection;
    m_mode = ModeWith(event, Mode());
    KeepReplaced(m_mode);
    if (m_mode == Combine::New) Selection().Clear();
    SelectBrushDab(Selection(), Layer().picture, event.layer, kFirstRadius, m_mode);
    ShowSelection(false);
}

void ToolQuickSelect::Follow(const CanvasEvent& event) {
    if (!m_active || event.layer == m_last) return;
    SelectBrushStroke(Selection(), Layer().picture, m_last, event.layer, m_mode);
    m_last = event.layer;
    ShowSelection(false);
}

void ToolQuickSelect::End(const CanvasEvent& event) {
    // Covers the last stretch up to the release; Follow does nothing if the mouse is still on the
    // same pixel.
    Follow(event);
    m_active = false;
}

void ToolQuickSelect::DoubleClick(const CanvasEvent&) {
    m_before = m_earlier;  // neither of the two clicks was meant to select
    // Restores the selection from before the first click while m_active is still set, so that
    // RemoveSelection works on that one and not on the dabs.
    Cancel();
    if (Selection().IsValid()) ForgetPlace();
    RemoveSelection(Document());
}

void ToolQuickSelect::Cancel() {
    SelectionTool::Cancel();
    if (!m_active) return;
    m_active = false;
    Selection() = m_before;
    Layer().lastSelection = m_kept;
    Document().TellSelectionChanged();
}
