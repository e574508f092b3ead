/*
 * Lets the user scale a picture and drag it about on a model of the sheet. m_area holds the
 * result: the scale row, dragging and Reset change it, and each repaint asks PrintBox again.
 * Printing uses the same function with the real paper, so the preview shows the same layout. A
 * drag begins with Pressed, which notes the mouse and the picture's corner, and each Dragged is
 * measured from there.
 */
#include "ui/devices/print_area_dialog.h"

#include <QHBoxLayout>
#include <QPainter>
#include <QPushButton>
#include <QVBoxLayout>

#include "core/document/compositor.h"
#include "core/document/document.h"
#include "core/picture/picture.h"
#include "ui/look/style.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/picture_view.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {
constexpr int kPreviewSide = 1000;  // dots on the longer side of the paper; the window shows fewer
}

// The model sheet keeps the paper's proportions with 1000 dots on its longer side: 210 by 297
// becomes 707 by 1000.
CFilePrintDlg::CFilePrintDlg(const CVEMODoc& document, const QSizeF& paper, const PrintArea& area,
                             QWidget* parent)
    : QDialog(parent),
      m_area(area),
      m_picture(document.Extent().size()),
      m_page(paper.scaled(kPreviewSide, kPreviewSide, Qt::KeepAspectRatio).toSize()),
      m_preview(new PictureView),
      m_scale(new ValueRow(u"缩放"_s, 10, 100, 100, u"%"_s)),
      m_btnMove(new QPushButton(u"移动"_s)) {
    setWindowTitle(u"打印区图像编辑"_s);

    // The document is composed once, no larger than it appears at full scale on the model sheet.
    // Repaints then only draw this picture, whatever the scale.
    const QSize most = m_picture.scaled(m_page, Qt::KeepAspectRatio).toSize();
    m_flat = Compose(document, document.Extent(),
                     document.Extent().size().boundedTo(most).expandedTo(QSize(1, 1)), qRgb(255, 255, 255));
    m_preview->SetPicture(NewPicture(qRound(m_page.width()), qRound(m_page.height()), qRgb(255, 255, 255)));
    m_preview->SetOverlay([this](QPainter& painter) { DrawPreview(painter); });
    m_preview->setMinimumSize(360, 400);

    // Set before the connection is made, so that filling in the first value doesn't run the
    // handler.
    m_scale->SetValue(m_area.scale);
    connect(m_scale, &ValueRow::Moved, this, [this] {
        m_area.scale = m_scale->Int();
        m_preview->update();
    });

    m_btnMove->setCheckable(true);
    m_btnMove->setToolTip(u"按下后，在纸上拖动图像"_s);
    connect(m_btnMove, &QPushButton::toggled, this, [this](bool on) {
        if (on)
            m_preview->setCursor(Qt::SizeAllCursor);
        else
            m_preview->unsetCursor();
    });
    connect(m_preview, &PictureView::Pressed, this, [this](QPoint at) {
        m_pressed = at;
        // Taken from PrintBox and not from m_area.place, which means nothing until the picture has
        // been placed. It is also where the picture is really seen, after any shift away from the
        // paper's edge.
        m_from = PrintBox(m_area, m_page, m_picture).topLeft();
    });
    connect(m_preview, &PictureView::Dragged, this, [this](QPoint at) { Move(at - m_pressed); });

    auto* reset = new QPushButton(u"复位"_s);
    connect(reset, &QPushButton::clicked, this, &CFilePrintDlg::Reset);

    auto* buttons = OkCancel(this);
    buttons->setContentsMargins({});  // the whole row keeps its distance

    auto* last = new QHBoxLayout;
    last->addWidget(m_btnMove);
    last->addWidget(reset);
    last->addStretch();
    last->addWidget(buttons);
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(m_preview, 1);
    rows->addWidget(m_scale);
    rows->addSpacing(house::kGap);
    rows->addLayout(last);
}

void CFilePrintDlg::DrawPreview(QPainter& painter) const {
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(PrintBox(m_area, m_page, m_picture), m_flat);
}

// Adds the whole way since the press to the corner noted then, so rounding doesn't build up over a
// long drag. On a sheet of 700 by 1000, a square picture at 50 percent is 350 wide; dragged to x =
// 600 it stops at 350, and 0.5 is kept.
void CFilePrintDlg::Move(QPoint by) {
    if (!m_btnMove->isChecked()) return;
    const auto inParts = [this](QPointF at) {
        return QPointF(at.x() / m_page.width(), at.y() / m_page.height());
    };
    // Must be set before PrintBox is asked below, which otherwise ignores the place and gives the
    // starting position.
    m_area.placed = true;
    m_area.place = inParts(m_from + by);
    // At the paper's edge it stops, and so does the place that is kept.
    m_area.place = inParts(PrintBox(m_area, m_page, m_picture).topLeft());
    m_preview->update();
}

// Goes back to full scale and no place of its own, not to the area that the dialog was opened
// with. Releasing the button also restores the cursor, through its toggled signal.
void CFilePrintDlg::Reset() {
    m_area = {};
    m_scale->SetValue(m_area.scale);
    m_btnMove->setChecked(false);
    m_preview->update();
}
