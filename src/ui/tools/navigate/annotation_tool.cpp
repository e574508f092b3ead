/*
 * Opens notes by a click and paints their markers over the view. A note's position is in pixels of
 * its layer and marks the top left corner of its marker, so painting and hit testing both go
 * through MarkerOf. Painting covers the notes of all visible layers, while a click looks only
 * through the current one.
 */
#include "ui/tools/navigate/annotation_tool.h"

#include <algorithm>

#include "ui/canvas/view.h"
#include "ui/look/style.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/navigate/note_dialog.h"
#include "ui/tools/option_item.h"
#include "ui/tools/tool_table.h"

namespace {

constexpr QSize kMarker(30, 30);  // pixels of the window
// Fixed on the picture, while the marker is fixed in the window: at zoom 2 this box spans 66
// window pixels, at zoom 0.5 only about 17, and there the marker's 30 reach further.
constexpr QSize kHitBox(33, 33);  // pixels of the layer
constexpr int kOverlayOrder = 10;

QRect MarkerOf(const CVEMOView& view, int layer, const Note& note) {
    const QPoint canvas = view.GetDocument()->LayerRect(layer).topLeft() + note.position;
    return {view.Map().ToView(QPointF(canvas)).toPoint(), kMarker};
}

// A sheet of paper with some lines on it.
void DrawMarker(QPainter& painter, const QRect& cell) {
    constexpr int kLineDistance = 6;
    painter.fillRect(cell, Qt::black);
    painter.fillRect(cell.adjusted(1, 1, -1, -1), house::kButton);
    // In a cell 30 high the lines lie at 6, 12, 18 and 24, each 18 wide.
    for (int y = kLineDistance; y < cell.height() - kLineDistance / 2; y += kLineDistance)
        painter.fillRect(cell.left() + kLineDistance, cell.top() + y, cell.width() - 2 * kLineDistance, 1,
                         house::kFaintText);
}

void PaintNotes(QPainter& painter, const CVEMOView& view) {
    const CVEMODoc& document = *view.GetDocument();
    for (int i = 0; i < document.LayerCount(); ++i) {
        if (!document.Layer(i).visible) continue;
        for (const Note& note : document.Layer(i).notes) DrawMarker(painter, MarkerOf(view, i, note));
    }
}

}  // namespace

void ToolAnnotation::Release(const CanvasEvent& event) {
    // On a reduced picture the marker is far larger than the pixels that it stands for.
    const auto hit = std::ranges::find_if(Layer().notes, [&](const Note& note) {
        return QRect(note.position, kHitBox).contains(event.layer) ||
               MarkerOf(View(), Document().CurrentIndex(), note).contains(event.view);
    });
    // A hit passes the note's own position, not the clicked pixel, because the dialog finds a note
    // by its exact place and would otherwise begin a second one.
    CZhushiDlg::Open(View(), hit == Layer().notes.end() ? event.layer : hit->position,
                     View().viewport()->mapToGlobal(event.view));
}

void AddAnnotationTool() {
    AddTool<ToolAnnotation>(kToolAnnotation);
    HandleBarAction(BarAction::ClearNote,
                    [](CMainFrame& frame) { OnNotesClearCurrent(*frame.ActiveView()); });
    HandleBarAction(BarAction::ClearAllNotes,
                    [](CMainFrame& frame) { OnNotesClearAll(*frame.ActiveView()); });
    CVEMOView::AddOverlay(kOverlayOrder, PaintNotes);
}
