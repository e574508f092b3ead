/*
 * Holds the open documents as tabs and paints an empty workspace while there are none. Add inserts
 * a page, ShowName fills in its label and tip, and turning to it raises currentChanged for whoever
 * listens. PageOf leads back from a document to its page by a linear search.
 */
#include "ui/shell/document_tabs.h"

#include <QPainter>

#include "ui/look/style.h"
#include "ui/shell/child_frame.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// In pixels of the font that is passed in, not in characters.
constexpr int kLongestTab = 180;

// Long names lose their middle, so that those of one series can still be told apart. An ampersand is no
// mnemonic.
QString TabText(const QString& title, const QFontMetrics& metrics) {
    // Shortened first and doubled afterwards: the other way round, the cut could split a pair, and
    // the second ampersand, which is not drawn, would count as width.
    return metrics.elidedText(title, Qt::ElideMiddle, kLongestTab).replace(u'&', u"&&"_s);
}

}  // namespace

DocumentTabs::DocumentTabs(CMainFrame& frame) : QTabWidget(&frame), m_frame(frame) {
    setDocumentMode(true);
    setTabsClosable(true);
    setMovable(true);
    // TabText has already shortened the names.
    setElideMode(Qt::ElideNone);
    setUsesScrollButtons(true);
    connect(&frame, &CMainFrame::DisplayChanged, this, qOverload<>(&QWidget::update));
}

void DocumentTabs::Add(CChildFrame* page) {
    // The label stays empty at first, because ShowName finds the tab through indexOf and needs the
    // page inserted.
    addTab(page, {});
    ShowName(page);
    setCurrentWidget(page);
}

CChildFrame* DocumentTabs::Page(int index) const {
    // The cast relies on Add being the way pages get in. An index out of range, such as the -1 of
    // an empty widget, gives null.
    return static_cast<CChildFrame*>(widget(index));
}

CChildFrame* DocumentTabs::PageOf(const CVEMODoc* document) const {
    for (int i = 0; i < count(); ++i)
        if (Page(i)->Document() == document) return Page(i);
    return nullptr;
}

void DocumentTabs::ShowName(const CChildFrame* page) {
    const CVEMODoc& document = *page->Document();
    setTabText(indexOf(page), TabText(document.Title(), fontMetrics()));
    setTabToolTip(indexOf(page), document.Path().isEmpty() ? document.Title() : document.Path());
}

void DocumentTabs::paintEvent(QPaintEvent* event) {
    QTabWidget::paintEvent(event);
    if (count() > 0) return;
    QPainter painter(this);
    painter.fillRect(rect(), QColor::fromRgb(m_frame.WorkspaceColor()));
    const auto keys = [this](int id) {
        return m_frame.Commands().Action(id)->shortcut().toString(QKeySequence::NativeText);
    };
    painter.setPen(house::kFaintText);
    painter.drawText(rect(), Qt::AlignCenter,
                     u"把图像文件拖到这里\n\n打开  %1\n新建  %2"_s.arg(keys(kFileOpen), keys(kFileNew)));
}
