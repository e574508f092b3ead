#pragma once

#include <QImage>
#include <QPointer>

#include "ui/canvas/view.h"
#include "ui/panels/document_page.h"

class ValueRow;

// The whole picture, small, with a red frame around what the view shows. The mouse scrolls the view to where
// it clicks or drags.
class CShowWnd : public QWidget {
  public:
    CShowWnd();

    void SetView(CVEMOView* view);
    // The small picture is kept until this is called, or its size changes.
    void Renew();

    // In the widget; empty without a view.
    QRect PictureRect() const;
    QRect VisibleRect() const;

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;

  private:
    QTransform CanvasToWidget() const;

    QPointer<CVEMOView> m_view;
    QImage m_small;
    bool m_held = false;
};

// The small picture, and the zoom of the view.
class CPropertyInfoPicInvastDlg : public DocumentPage {
  public:
    explicit CPropertyInfoPicInvastDlg(CMainFrame& frame);

  protected:
    void ShowDocument(CVEMODoc* document) override;

  private:
    void FollowView();
    void ShowMap();

    CMainFrame& m_frame;
    CShowWnd* m_preview;
    ValueRow* m_zoom;
    QMetaObject::Connection m_following;
};
