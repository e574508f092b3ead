/*
 * Ties a list model to the active document: Show swaps the document inside a reset and lets the
 * subclass connect its signals.
 */
#include "ui/panels/document_model.h"

#include "ui/shell/main_frame.h"

DocumentModel::DocumentModel(CMainFrame& frame, QObject* parent) : QAbstractListModel(parent) {
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, &DocumentModel::Show);
    connect(&frame, &CMainFrame::DocumentAboutToClose, this, [this](CVEMODoc* document) {
        if (document == m_document) Show(nullptr);
    });
}

void DocumentModel::Show(CVEMODoc* document) {
    // Otherwise the old document would go on resetting the list.
    if (m_document) m_document->disconnect(this);
    beginResetModel();
    m_document = document;
    endResetModel();
    if (document) Listen(*document);
}

void DocumentModel::Reread() {
    beginResetModel();
    endResetModel();
}
