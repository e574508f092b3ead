#pragma once

#include <QWidget>
#include <memory>

#include "core/document/document.h"

class CMainFrame;
class CVEMOView;

// The page of one document in the main window: its view, and the rulers beside it.
class CChildFrame : public QWidget {
    Q_OBJECT

  public:
    CChildFrame(CMainFrame& frame, std::unique_ptr<CVEMODoc> document);
    ~CChildFrame() override;

    CVEMODoc* Document() const { return m_document.get(); }
    CVEMOView* View() const { return m_view; }

  private:
    std::unique_ptr<CVEMODoc> m_document;
    CVEMOView* m_view;
};
