#include "ui/tools/shape/text_tool.h"

#include <utility>

#include "core/vector/text_line_manager.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/vector/text_box.h"

using namespace Qt::Literals::StringLiterals;

constexpr int kLeastBand = 10;  // pixels of the window

// Whoever comes back to the tool or the tab goes on where they left off.
ToolText::ToolText(CVEMOView& view) : BandTool(view) {
    if (CTxtRichEdit* box = CTxtRichEdit::Of(&view))
        box->TakeStyle();
    else if (Document().Texts().Current())
        CTxtRichEdit::Open(view);
}

void ToolText::UseBand(const QRect& band, QPoint press) {
    CTxtRichEdit::Close(View());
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
    if (!std::exchange(m_movesNext, false) || !box ||
        !box->Line().SelectedBounds().contains(View().Map().ToCanvas(event.view)))
        return false;
    m_grabbed = m_last = event.canvas;
    return true;
}

void ToolText::Drag(QPoint point) {
    CTxtRichEdit* box = CTxtRichEdit::Of(&View());
    if (!m_grabbed || !box) return;
    const QPoint by = point - std::exchange(m_last, point);
    box->Line().DragSelected(by);
    box->ShowLine();
}

// A click moves nothing, and is a click like any other.
void ToolText::Drop() {
    if (std::exchange(m_grabbed, {}) == m_last) BeginTextEditAt(m_last);
}

void ToolText::Cancel() {
    if (m_grabbed) Drag(*m_grabbed);
    m_grabbed.reset();
    BandTool::Cancel();
    // The box stays, but must not take the keys from a tool that is lent to the view.
    QTimer::singleShot(0, this, [this] {
        if (View().IsToolLent()) CTxtRichEdit::Close(View());
    });
}

void ToolText::Paint(QPainter& painter, const ViewMap& map) {
    BandTool::Paint(painter, map);
    if (CTxtRichEdit::Of(&View()))
        DrawToolHint(painter, View().viewport()->size(), u"写完后在“字段”页按“转为图像”；Esc 结束输入"_s);
}
