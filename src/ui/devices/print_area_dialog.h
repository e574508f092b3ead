#pragma once

#include <QDialog>
#include <QImage>

#include "ui/devices/print.h"

class PictureView;
class QPushButton;
class ValueRow;

// Shows the picture on the paper and lets the user scale and move it.
class CFilePrintDlg : public QDialog {
    Q_OBJECT

  public:
    // `paper` is the paper's size in any unit.
    CFilePrintDlg(const CVEMODoc& document, const QSizeF& paper, const PrintArea& area, QWidget* parent);

    const PrintArea& Area() const { return m_area; }

  private:
    void DrawPreview(QPainter& painter) const;
    void Move(QPoint by);
    void Reset();

    PrintArea m_area;
    QSizeF m_picture;  // its size on the canvas
    QImage m_flat;     // what will be printed, small
    QSizeF m_page;     // the paper as the preview draws it
    QPointF m_from;    // where the picture and the mouse were when the drag began
    QPoint m_pressed;

    PictureView* m_preview;
    ValueRow* m_scale;
    QPushButton* m_btnMove;
};
