/*
 * Runs the text tool on top of the band tool. A click starts or reopens a line of text, while a
 * larger band selects letters in the text box and allows the next press to drag them. Such a drag
 * goes through Grab, Drag and Drop, with m_last holding the point reached so far. The text box
 * belongs to the view and is looked up on each use, as it may be closed in between.
 */
#include "ui/tools/shape/text_tool.h"

#include <utility>

#include "core/vector/text_line_manager.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/vector/text_box.h"

using namespace Qt::Literals::StringLiterals;

constexpr int kLeastBand = 10;  // pixels of the window

ToolText::ToolText(CVEMOView& view) : BandTool(view) {
    CTxtRichEdit::ComeBack(view);
    connect(&view, &CVEMOView::ToolGivenBack, this, [this] {
        // Behind another document it would take the keys from that one.
        if (Settings().Current() == kToolText && FrameOf(View()).ActiveView() == &View())
            CTxtRichEdit::ComeBack(View());
    });
}

void ToolText::UseBand(const QRect& band, QPoint press) {
    CTxtRichEdit::Close(View());
    // The shorter side decides, in window pixels: a band of 8 by 40 is a click at zoom 1, but at
    // zoom 2 its 16 pixels make it a selection.
    const bool isClick = std::min(band.width(), band.height()) * View().GetZoom() < kLeastBand;
    if (isClick || !Document().Texts().HasText()) return BeginTextEditAt(press);
    Document().Texts().ChooseLineIn(band);
    CTxtRichEdit::Open(View()).SelectIn(band);
    m_movesNext = true;
}

void ToolText::BeginTextEditAt(QPoint point) {
    CTxtRichEdit::Close(View());
    CTextLineManager& texts = Document().Texts();
    if (!texts.ChooseLineAt(point)) texts.BeginLine(point, 1 / View().GetZoom());
    FrameOf(View()).ShowPanel(u"LayerPanel"_s, kPanelPage);
    CTxtRichEdit::Open(View()).PlaceCaret(point);
}

bool ToolText::Grab(const CanvasEvent& event) {
    const CTxtRichEdit* box = CTxtRichEdit::Of(&View());
    // The exchange stands first so that the permission is used up by this press, whether or not it
    // hits the selection.
    if (!std::exchange(m_movesNext, false) || !box ||
        !box->Line().SelectedBounds().contains(View().Map().ToCanvas(event.view)))
        return false;
    m_grabbed = event;
    m_last = event.canvas;
    return true;
}

void ToolText::Drag(const CanvasEvent& event) {
    // Small slips are ignored just until the letters have moved; away from the start, each step
    // counts.
    if (!m_grabbed || (m_last == m_grabbed->canvas && IsSlip(event.view - m_grabbed->view))) return;
    DragTo(event.canvas);
}

void ToolText::DragTo(QPoint point) {
    CTxtRichEdit* box = CTxtRichEdit::Of(&View());
    if (!box) return;
    // The exchange stores the new point and yields the former one, so by is the step since the
    // last call.
    const QPoint by = point - std::exchange(m_last, point);
    box->Line().DragSelected(by);
    box->ShowLine();
}

// A click moves nothing, and is a click like any other.
void ToolText::Drop() {
    if (const auto grabbed = std::exchange(m_grabbed, {}); grabbed && grabbed->canvas == m_last)
        BeginTextEditAt(m_last);
}

void ToolText::Cancel() {
    // Dragging back to the start undoes the move: from (10, 10) to (25, 14), the step back is
    // (-15, -4).
    if (m_grabbed) DragTo(m_grabbed->canvas);
    m_grabbed.reset();
    BandTool::Cancel();
    // The box stays, but must not take the keys from a tool that is lent to the view.
    QTimer::singleShot(0, this, [this] {
        // The zero timer runs this once control is back in the event loop, and not at all if the
        // tool is gone by then.
        if (View().IsToolLent()) CTxtRichEdit::Leave(View());
    });
}

QString ToolText::Hint() const {
    return CTxtRichEdit::Of(&View()) ? u"写完后在“字段”页按“转为图像”，之后文字不能再改；Esc 结束输入"_s
                                     : QString();
}

QRect ToolText::KeptFreeOfHint() const {
    const CTxtRichEdit* box = CTxtRichEdit::Of(&View());
    return box ? box->geometry() : QRect();
}
