/*
 * A list whose rows have three cells: a label or thumbnail, a marker and a name. One function
 * divides a row for both painting and clicks, so the two can't drift apart. The list changes no
 * data itself: mouse and keys only emit CellClicked, and which row is current is read from the
 * model's CurrentRole. When the model reports changes, the list scrolls to the current row if its
 * number is a new one.
 */
#include "ui/widgets/cell_list.h"

#include <QIcon>
#include <QImage>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPixmap>
#include <QStyledItemDelegate>
#include <algorithm>

#include "ui/look/checkerboard.h"
#include "ui/look/style.h"

namespace {

constexpr int kRow = house::kThumbnail + 4;
constexpr int kMarkerWidth = house::kRowHeight + 2;

// Label and marker have fixed widths and the name gets the rest. With a label width of 36 the
// marker begins 36 from the left, the name at 36 + kMarkerWidth.
QRect PartOf(const QRect& row, CellList::Cell cell, int labelWidth) {
    switch (cell) {
        case CellList::Label:
            return QRect(row.x(), row.y(), labelWidth, row.height());
        case CellList::Marker:
            return QRect(row.x() + labelWidth, row.y(), kMarkerWidth, row.height());
        default:
            return row.adjusted(labelWidth + kMarkerWidth, 0, 0, 0);
    }
}

class CellPainter : public QStyledItemDelegate {
  public:
    // Holds a reference to the list's own width, so a new width needs no more than a repaint.
    CellPainter(const int& labelWidth, QObject* parent)
        : QStyledItemDelegate(parent), m_labelWidth(labelWidth) {}

    QSize sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const override {
        return QSize(120, kRow);
    }

    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override {
        // The rows share one painter, so pen and render hint are put back at the end.
        painter->save();
        const bool current = index.data(CellList::CurrentRole).toBool();
        const QRect name = PartOf(option.rect, CellList::Name, m_labelWidth);
        painter->fillRect(option.rect, house::kWindow);
        painter->fillRect(name, current ? house::kChosenRow : house::kField);

        const QRect label = PartOf(option.rect, CellList::Label, m_labelWidth);
        // A valid picture takes the place of the label text.
        if (const QVariant picture = index.data(CellList::ThumbnailRole); picture.isValid())
            DrawThumbnail(painter, label, picture);
        else
            PaintText(painter, label, index.data(CellList::LabelRole).toString(), Qt::AlignCenter,
                      house::kFaintText);

        const QVariant marker = index.data(Qt::DecorationRole);
        // The model may give a pixmap or an icon. With neither, the icon is null and the cell
        // stays empty.
        const QIcon icon =
            marker.userType() == QMetaType::QPixmap ? QIcon(marker.value<QPixmap>()) : marker.value<QIcon>();
        QRect place(0, 0, 16, 16);
        place.moveCenter(PartOf(option.rect, CellList::Marker, m_labelWidth).center());
        icon.paint(painter, place);

        PaintText(painter, name.adjusted(8, 0, -4, 0), index.data().toString(),
                  Qt::AlignLeft | Qt::AlignVCenter, house::kText);
        painter->setPen(house::kWindow.darker(112));
        painter->drawLine(option.rect.bottomLeft(), option.rect.bottomRight());
        painter->restore();
    }

  private:
    static void PaintText(QPainter* painter, const QRect& cell, const QString& text, Qt::Alignment alignment,
                          const QColor& color) {
        painter->setPen(color);
        painter->drawText(cell, alignment | Qt::TextSingleLine,
                          painter->fontMetrics().elidedText(text, Qt::ElideRight, cell.width()));
    }

    static void DrawThumbnail(QPainter* painter, const QRect& cell, const QVariant& picture) {
        // Drawn from whatever size it has: only the dots that are seen are looked up.
        const QImage image = picture.userType() == QMetaType::QPixmap ? picture.value<QPixmap>().toImage()
                                                                      : picture.value<QImage>();
        if (image.isNull()) return;
        const QRect room = cell.adjusted(3, 2, -3, -3);
        // At least one dot each way: an image of 1000 by 10 in a room 40 wide would otherwise be
        // scaled to a height of 0.
        QRect place(QPoint(), image.size().scaled(room.size(), Qt::KeepAspectRatio).expandedTo(QSize(1, 1)));
        place.moveCenter(room.center());
        if (image.hasAlphaChannel()) painter->fillRect(place, Checkerboard(4));
        painter->setRenderHint(QPainter::SmoothPixmapTransform);
        painter->drawImage(place, image);
        painter->setPen(house::kText);
        // The frame lies just outside the picture. For one that covers 0 to 9, the rectangle
        // starts at -1 with a width of 11 and its right edge is drawn at 10.
        painter->drawRect(place.adjusted(-1, -1, 0, 0));
    }

    const int& m_labelWidth;
};

}  // namespace

CellList::CellList(QWidget* parent) : QListView(parent), m_labelWidth(36) {
    setItemDelegate(new CellPainter(m_labelWidth, this));
    // Qt's own selection is switched off, as the current row comes from the model.
    setSelectionMode(NoSelection);
    setUniformItemSizes(true);
    setVerticalScrollMode(ScrollPerPixel);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
}

void CellList::SetLabelWidth(int width) {
    m_labelWidth = width;
    viewport()->update();
}

// Without a model, or for a row that it doesn't have, the rectangle is empty and so contains no
// point.
QRect CellList::CellRect(int row, Cell cell) const {
    const QModelIndex index = model() ? model()->index(row, 0) : QModelIndex();
    return index.isValid() ? PartOf(visualRect(index), cell, m_labelWidth) : QRect();
}

// The base class is not called, so a click moves no current index of Qt's. Other buttons, and
// clicks below the last row, do nothing.
void CellList::mousePressEvent(QMouseEvent* event) {
    const QModelIndex index = indexAt(event->position().toPoint());
    if (event->button() != Qt::LeftButton || !index.isValid()) return;
    for (const Cell cell : {Label, Marker, Name}) {
        if (!CellRect(index.row(), cell).contains(event->position().toPoint())) continue;
        emit CellClicked(index.row(), cell);
        return;
    }
}

// Empty on purpose: the base class would start its own dragging or selecting here.
void CellList::mouseMoveEvent(QMouseEvent*) {}

// Two quick clicks are two clicks: an eye that is clicked twice opens and closes.
void CellList::mouseDoubleClickEvent(QMouseEvent* event) {
    mousePressEvent(event);
}

void CellList::keyPressEvent(QKeyEvent* event) {
    const int rows = model() ? model()->rowCount() : 0;
    const int row = CurrentRow();
    const int step = event->key() == Qt::Key_Up ? -1 : event->key() == Qt::Key_Down ? 1 : 0;
    if (step && row >= 0) {
        // At the ends the clamp gives back the same row and nothing is emitted: in a list of 5,
        // Down on row 4 gives 5, which becomes 4.
        const int next = std::clamp(row + step, 0, rows - 1);
        if (next != row) emit CellClicked(next, Name);
    } else if (event->key() == Qt::Key_Space && row >= 0) {
        emit CellClicked(row, Marker);
    } else {
        // Goes past QListView, whose handling would move its own current index and search by typed
        // letters.
        QAbstractScrollArea::keyPressEvent(event);
    }
}

// Asks row by row and takes the first that says yes; -1 when none does or there is no model.
int CellList::CurrentRow() const {
    for (int row = 0, rows = model() ? model()->rowCount() : 0; row < rows; ++row)
        if (model()->index(row, 0).data(CurrentRole).toBool()) return row;
    return -1;
}

// Follows the current row when it moves, and leaves the list alone when the user has scrolled it.
void CellList::ShowCurrentRow() {
    const int row = CurrentRow();
    if (row == m_shown) return;
    m_shown = row;
    if (row >= 0) scrollTo(model()->index(row, 0));
}

// A panel that gets lower doesn't hide the current row.
void CellList::resizeEvent(QResizeEvent* event) {
    const QModelIndex shown = model() ? model()->index(m_shown, 0) : QModelIndex();
    // Must be worked out before the base class lays the rows out anew. Only a row that was wholly
    // in sight counts, so one that the user has scrolled away stays away.
    const bool wasSeen = shown.isValid() && QRect(QPoint(), event->oldSize()).contains(visualRect(shown));
    QListView::resizeEvent(event);
    if (wasSeen) scrollTo(shown);
}

void CellList::dataChanged(const QModelIndex& topLeft, const QModelIndex& bottomRight,
                           const QList<int>& roles) {
    QListView::dataChanged(topLeft, bottomRight, roles);
    ShowCurrentRow();
}

void CellList::rowsInserted(const QModelIndex& parent, int first, int last) {
    QListView::rowsInserted(parent, first, last);
    // Rows put in above shift the current one: if row 2 becomes row 3, its number differs from
    // m_shown and it is scrolled to.
    ShowCurrentRow();
}

void CellList::reset() {
    QListView::reset();
    // Forgotten, so that the current row is scrolled to even if it has the same number in the new
    // content.
    m_shown = -1;
    ShowCurrentRow();
}
