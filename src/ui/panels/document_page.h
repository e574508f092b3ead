#pragma once

#include <QPointer>
#include <QTimer>
#include <QWidget>

#include "core/document/document.h"

class CMainFrame;

// A page that shows something of the active document that must be worked out: figures, a curve, a small
// picture. It is asked once for all changes that come together, when they pause, and only while it can be
// seen, so that no stroke waits for it. (A list of what the document has is a DocumentModel.)
class DocumentPage : public QWidget {
    Q_OBJECT

  public:
    explicit DocumentPage(CMainFrame& frame);

  protected:
    // Null when no document is open.
    virtual void ShowDocument(CVEMODoc* document) = 0;

    // For changes that no signal of the document tells of: another choice on the page itself.
    void ShowSoon();

    void showEvent(QShowEvent* event) override;

  private:
    void Follow(CVEMODoc* document);

    QPointer<CVEMODoc> m_document;
    QTimer m_pause;
};
