#pragma once

#include <QAbstractListModel>
#include <QPointer>

#include "core/document/document.h"

class CMainFrame;

// A list that reads the active document. It keeps nothing of its own: when the document changes, it is read
// again.
class DocumentModel : public QAbstractListModel {
    Q_OBJECT

  public:
    DocumentModel(CMainFrame& frame, QObject* parent);

    CVEMODoc* Document() const { return m_document; }

  protected:
    // Connects the signals after which the rows must be read again.
    virtual void Listen(CVEMODoc& document) = 0;
    void Reread();

  private:
    void Show(CVEMODoc* document);

    QPointer<CVEMODoc> m_document;
};
