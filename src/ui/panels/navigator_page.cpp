/*
 * Draws a reduced copy of the document with a red frame around the part its view shows, and turns
 * mouse positions on it into scroll positions. The page below feeds it: a change of the active
 * document moves the MapChanged connection to the new view, and that signal then brings the zoom
 * row and the frame up to date. The composed picture stays in m_small, so scrolling repaints it
 * without composing again, and changed pixels are seen only after Renew. One transform serves both
 * painting and, inverted, the mouse.
 */
#include "ui/panels/navigator_page.h"

#include <QMouseEvent>
#include <QPainter>
#include <QVBoxLayout>
#include <cmath>

#include "core/document/compositor.h"
#include "ui/look/checkerboard.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

constexpr int kLeastHeight = 64;
constexpr QSize kLeastFrame(4, 4);

CShowWnd::CShowWnd() {
    setObjectName(u"NavigatorPreview"_s);
    setMinimumHeight(kLeastHeight);
}

void CShowWnd::SetView(CVEMOView* view) {
    m_view = view;
    Renew();
}

void CShowWnd::Renew() {
    m_small = {};
    update();
}

QRect CShowWnd::PictureRect() const {
    if (!m_view) return {};
    // A very flat canvas would scale to nothing: 4000 x 10 in a widget of 200 x 200 gives 200 x 0,
    // which becomes 200 x 1. A zero side would leave CanvasToWidget without an inverse.
    const QSize fitted =
        m_view->GetDocument()->Extent().size().scaled(size(), Qt::KeepAspectRatio).expandedTo({1, 1});
    return {QPoint((width() - fitted.width()) / 2, (height() - fitted.height()) / 2), fitted};
}

QTransform CShowWnd::CanvasToWidget() const {
    const QRectF canvas = m_view->GetDocument()->Extent(), place = PictureRect();
    // The last call acts first: a point loses the canvas origin, is scaled, then moves to the
    // picture. With a canvas of 1000 x 500 at the origin and a widget of 200 x 200, (500, 250)
    // becomes (100, 50) and then (100, 100). It needs a view, which the callers check.
    return QTransform::fromTranslate(place.x(), place.y())
        .scale(place.width() / canvas.width(), place.height() / canvas.height())
        .translate(-canvas.x(), -canvas.y());
}

QRect CShowWnd::VisibleRect() const {
    if (!m_view) return {};
    const QRect visible = CanvasToWidget().mapRect(m_view->VisibleCanvas()).toRect();
    // Far zoomed in, the frame would shrink to a dot, so it keeps 4 x 4 before it is cut to the
    // picture.
    return QRect(visible.topLeft(), visible.size().expandedTo(kLeastFrame)) & PictureRect();
}

void CShowWnd::paintEvent(QPaintEvent*) {
    if (!m_view) return;
    const CVEMODoc& document = *m_view->GetDocument();
    const QRect place = PictureRect();
    // Sizes are compared in device pixels: at a ratio of 2, a place of 200 x 100 needs an image of
    // 400 x 200. The null image that Renew leaves fails this test too, and is composed here.
    if (const QSize dots = place.size() * devicePixelRatioF(); m_small.size() != dots)
        m_small = Compose(document, document.Extent(), dots);
    QPainter painter(this);
    painter.fillRect(place, Checkerboard());
    painter.drawImage(place, m_small);
    if (VisibleRect().isEmpty()) return;
    painter.setPen(QPen(Qt::red, 2, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
    // The pen is 2 wide and centred on its path, so one pixel inwards keeps the whole line inside
    // the frame.
    painter.drawRect(VisibleRect().adjusted(1, 1, -1, -1));
}

void CShowWnd::mousePressEvent(QMouseEvent* event) {
    // Only a left press on the picture starts a drag, which may then leave the picture and still
    // scroll. Passing the press on makes a plain click scroll as well.
    m_held = event->button() == Qt::LeftButton && PictureRect().contains(event->position().toPoint());
    mouseMoveEvent(event);
}

void CShowWnd::mouseMoveEvent(QMouseEvent* event) {
    if (m_held && m_view) m_view->CenterOn(CanvasToWidget().inverted().map(event->position()));
}

CPropertyInfoPicInvastDlg::CPropertyInfoPicInvastDlg(CMainFrame& frame)
    : DocumentPage(frame),
      m_frame(frame),
      m_preview(new CShowWnd),
      m_zoom(new ValueRow(u"缩放"_s, 100 * CVEMOView::kLeastZoom, 100 * CVEMOView::kMostZoom, 100, u"%"_s)) {
    auto* column = new QVBoxLayout(this);
    column->addWidget(m_preview, 1);
    column->addWidget(m_zoom);
    // The row counts in percent, the view in factors: 150 becomes 1.5.
    connect(m_zoom, &ValueRow::Moved, this, [this](double percent) {
        if (CVEMOView* view = m_frame.ActiveView()) view->SetZoom(percent / 100);
    });
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, &CPropertyInfoPicInvastDlg::FollowView);
    FollowView();
}

void CPropertyInfoPicInvastDlg::FollowView() {
    // Otherwise the page would go on answering the view that was active before.
    disconnect(m_following);
    CVEMOView* view = m_frame.ActiveView();
    if (view) m_following = connect(view, &CVEMOView::MapChanged, this, &CPropertyInfoPicInvastDlg::ShowMap);
    m_preview->SetView(view);
    m_zoom->setEnabled(view);
    ShowMap();
}

void CPropertyInfoPicInvastDlg::ShowMap() {
    if (!isVisible()) return;
    if (const CVEMOView* view = m_frame.ActiveView()) {
        // Rounding outwards keeps both limits within reach: a least zoom of 0.333 gives 33, a most
        // zoom of 12.345 gives 1235. The range comes before the value, which belongs to the limits
        // of this view.
        m_zoom->SetRange(std::floor(100 * view->LeastZoom()), std::ceil(100 * view->MostZoom()));
        m_zoom->SetValue(100 * view->GetZoom());
    }
    m_preview->update();
}

void CPropertyInfoPicInvastDlg::ShowDocument(CVEMODoc*) {
    m_preview->Renew();
    ShowMap();
}
