#pragma once

#include <QTabWidget>

class CChildFrame;
class CMainFrame;
class CVEMODoc;

// The pages of the documents. Without any it is an empty workspace that says how to fill it.
class DocumentTabs : public QTabWidget {
    Q_OBJECT

  public:
    explicit DocumentTabs(CMainFrame& frame);

    void Add(CChildFrame* page);  // and turns to it
    // Null where there is none.
    CChildFrame* Page(int index) const;
    CChildFrame* Current() const { return Page(currentIndex()); }
    CChildFrame* PageOf(const CVEMODoc* document) const;

    // After its document got another name. The tip of a tab says where the file is.
    void ShowName(const CChildFrame* page);

  protected:
    void paintEvent(QPaintEvent* event) override;

  private:
    CMainFrame& m_frame;
};
