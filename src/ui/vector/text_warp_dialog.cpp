/*
 * Shows a character under a grid that the user bends by its handles. Handles and warp live in a
 * unit square; one transform takes them to a centred frame in the widget, and its inverse brings
 * the mouse back. A drag writes straight into the dialog's own warp, which the caller reads once
 * the dialog is accepted.
 */
#include "ui/vector/text_warp_dialog.h"

#include <QLabel>
#include <QMouseEvent>
#include <QVBoxLayout>
#include <algorithm>

#include "core/base/geometry.h"
#include "ui/canvas/rubber_line.h"
#include "ui/look/style.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kSide = 400, kFrame = 240, kReach = 14, kEdge = 6;

class WarpArea : public QWidget {
  public:
    WarpArea(const QPainterPath& outline, TextWarp& warp) : m_outline(outline), m_warp(warp) {
        setObjectName(u"WarpArea"_s);
        setFixedSize(kSide, kSide);
        setMouseTracking(true);
        // A thin character still leaves room between its handles.
        const QSizeF size = outline.boundingRect()
                                .size()
                                .scaled(kFrame, kFrame, Qt::KeepAspectRatio)
                                .expandedTo({4 * kReach, 4 * kReach});
        // The later call applies first: a point is scaled, then moved. An outline of 50 by 100
        // gets a frame of 120 by 240, moved by (140, 80), so (0.5, 1) lands on (200, 320). One of
        // 10 by 100 would be 24 wide and is widened to 56.
        m_toArea.translate((kSide - size.width()) / 2, (kSide - size.height()) / 2);
        m_toArea.scale(size.width(), size.height());
    }

  protected:
    void mousePressEvent(QMouseEvent* event) override { m_hot = HandleAt(event->position()); }

    void mouseMoveEvent(QMouseEvent* event) override {
        // Keeps a dragged handle between 6 and 394, where it can be grasped again.
        const auto held = [](double at) { return std::clamp<double>(at, kEdge, kSide - kEdge); };
        const QPointF at = event->position();
        // Without the button the handle under the mouse lights up. During a drag m_hot stays as
        // the press set it, and -1 moves nothing.
        if (!(event->buttons() & Qt::LeftButton))
            m_hot = HandleAt(at);
        else if (m_hot >= 0)
            m_warp.handles[m_hot] = m_toArea.inverted().map(QPointF(held(at.x()), held(at.y())));
        update();
    }

    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.setPen(house::kLine);
        painter.setBrush(house::kField);
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
        painter.setRenderHint(QPainter::Antialiasing);
        painter.fillPath(m_toArea.map(m_warp.Bend(m_outline)), Qt::black);
        painter.setPen(house::kAccent);
        // Each line is drawn in 32 pieces, so that it follows the bend as a curve.
        for (const double line : {0.0, 0.5, 1.0}) {
            QPolygonF across, down;
            for (int i = 0; i <= 32; ++i) {
                across << m_warp.Map({i / 32.0, line});
                down << m_warp.Map({line, i / 32.0});
            }
            painter.drawPolyline(m_toArea.map(across));
            painter.drawPolyline(m_toArea.map(down));
        }
        for (int i = 0; i < std::ssize(m_warp.handles); ++i)
            DrawHandle(painter, m_toArea.map(m_warp.handles[i]), i == m_hot);
    }

  private:
    int HandleAt(QPointF point) const {
        // Where several handles are in reach, the one with the lowest index wins.
        for (int i = 0; i < std::ssize(m_warp.handles); ++i)
            if (PointDistanceExact(m_toArea.map(m_warp.handles[i]), point) < kReach) return i;
        return -1;
    }

    QPainterPath m_outline;
    TextWarp& m_warp;
    QTransform m_toArea;
    int m_hot = -1;
};

}  // namespace

CTxtShapeDlg::CTxtShapeDlg(const QPainterPath& outline, const TextWarp& warp, QWidget* parent)
    : QDialog(parent), m_warp(warp) {
    setWindowTitle(u"文字变形"_s);
    auto* column = new QVBoxLayout(this);
    // The area gets the member, not the parameter, so the caller's warp is never written to.
    column->addWidget(new WarpArea(outline, m_warp));
    column->addWidget(new QLabel(u"拖动圆点使文字弯曲。变形后的文字保持原来的宽和高。"_s));
    column->addWidget(OkCancel(this));
    column->setSizeConstraint(QLayout::SetFixedSize);
}
