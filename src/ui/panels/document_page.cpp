/*
 * Keeps a page in step with the active document without redrawing at every change. Signals of the
 * document only start a short timer, and ShowDocument runs when it ends, provided that the page is
 * visible and no mouse button is held in the view.
 */
#include "ui/panels/document_page.h"

#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"

constexpr int kPause = 100;  // milliseconds

DocumentPage::DocumentPage(CMainFrame& frame) {
    m_pause.setSingleShot(true);
    connect(&m_pause, &QTimer::timeout, this, [this, &frame] {
        // A hand that rests in the middle of a stroke may go on at any moment.
        if (const CVEMOView* view = frame.ActiveView(); view && view->IsPressed()) return ShowSoon();
        // The page may have been hidden during the pause.
        if (isVisible()) ShowDocument(m_document);
    });
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, &DocumentPage::Follow);
    connect(&frame, &CMainFrame::DocumentAboutToClose, this, [this](CVEMODoc* document) {
        if (document == m_document) Follow(nullptr);
    });
    Follow(frame.ActiveDocument());
}

void DocumentPage::Follow(CVEMODoc* document) {
    // Without this, a document left behind would still start the timer.
    if (m_document) m_document->disconnect(this);
    m_document = document;
    if (document) {
        connect(document, &CVEMODoc::PictureChanged, this, &DocumentPage::ShowSoon);
        connect(document, &CVEMODoc::LayersChanged, this, &DocumentPage::ShowSoon);
        connect(document, &CVEMODoc::CurrentLayerChanged, this, &DocumentPage::ShowSoon);
        connect(document, &CVEMODoc::SelectionChanged, this, &DocumentPage::ShowSoon);
        connect(document, &CVEMODoc::ModeChanged, this, &DocumentPage::ShowSoon);
    }
    ShowSoon();
}

void DocumentPage::ShowSoon() {
    // Starting a running timer begins the pause anew, so changes less than 100 ms apart lead to
    // one update.
    if (isVisible()) m_pause.start(kPause);
}

void DocumentPage::showEvent(QShowEvent* event) {
    // Changes were ignored while the page was hidden, so it catches up without the pause.
    m_pause.start(0);
    QWidget::showEvent(event);
}
