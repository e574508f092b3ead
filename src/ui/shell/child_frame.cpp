/*
 * Owns a document and lays out its view with a ruler above and one to the left, shown or hidden
 * together whenever the display settings or the view's map change.
 */
#include "ui/shell/child_frame.h"

#include <QGridLayout>

#include "ui/canvas/rulers.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"

CChildFrame::CChildFrame(CMainFrame& frame, std::unique_ptr<CVEMODoc> document)
    : m_document(std::move(document)), m_view(new CVEMOView(frame, *m_document, this)) {
    auto* grid = new QGridLayout(this);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->setSpacing(0);
    grid->addWidget(m_view, 1, 1);
    auto* upper = new CRulerView(Qt::Horizontal, *m_view, this);
    auto* left = new CRulerView(Qt::Vertical, *m_view, this);
    grid->addWidget(upper, 0, 1);
    grid->addWidget(left, 1, 0);

    // Below 100 % the marks would stand too close to be read.
    const auto showRulers = [&frame, upper, left, this] {
        const bool shown = frame.ShowRulers() && m_view->GetZoom() >= 1;
        upper->setVisible(shown);
        left->setVisible(shown);
    };
    connect(&frame, &CMainFrame::DisplayChanged, this, showRulers);
    connect(m_view, &CVEMOView::MapChanged, this, showRulers);
    showRulers();
}

// The view reads the document until its end.
CChildFrame::~CChildFrame() {
    // As a child widget it would otherwise go in the QWidget destructor, after m_document is
    // destroyed.
    delete m_view;
}
