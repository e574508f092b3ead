#include "ui/shell/child_frame.h"

#include <QGridLayout>

#include "ui/shell/view.h"

CChildFrame::CChildFrame(CMainFrame& frame, std::unique_ptr<CVEMODoc> document)
    : m_document(std::move(document)), m_view(new CVEMOView(frame, *m_document, this)) {
    auto* grid = new QGridLayout(this);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->setSpacing(0);
    grid->addWidget(m_view, 1, 1);
}

// The view reads the document until its end.
CChildFrame::~CChildFrame() { delete m_view; }
