/*
 * The view hands file paths to a model that keeps one thumbnail for each path asked for. When a
 * row's decoration is first wanted, the model stores a transparent tile, queues a load on its
 * workers and returns at once. The loaded picture is posted back to the model's thread, painted
 * into a tile and announced with dataChanged, which makes the view ask again. The worker's lambda
 * reads only its own copies, so the path list and the hash are used on one thread and need no
 * lock.
 */
#include "ui/widgets/picture_list.h"

#include <QAbstractListModel>
#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QPainter>
#include <QPixmap>
#include <QStyledItemDelegate>

#include "core/base/memory.h"
#include "core/base/workers.h"
#include "core/file/load_picture.h"
#include "ui/look/checkerboard.h"
#include "ui/look/style.h"

using namespace Qt::Literals::StringLiterals;

class PictureListModel : public QAbstractListModel {
  public:
    PictureListModel(int side, double ratio, QObject* parent)
        : QAbstractListModel(parent), m_side(side), m_ratio(ratio) {}

    // A load already under way may still deliver after the reset; Take looks its path up in the
    // new list and discards it when it is gone.
    void SetFiles(const QStringList& paths) {
        m_pool.DropWaiting();
        beginResetModel();
        m_paths = paths;
        m_thumbnails.clear();
        endResetModel();
    }
    const QStringList& Files() const { return m_paths; }

    int rowCount(const QModelIndex& parent) const override {
        return parent.isValid() ? 0 : static_cast<int>(m_paths.size());
    }

    QVariant data(const QModelIndex& index, int role) const override {
        const QString path = m_paths.value(index.row());
        if (role == Qt::ToolTipRole) return QFileInfo(path).completeBaseName();
        if (role != Qt::DecorationRole) return {};
        const auto known = m_thumbnails.constFind(path);
        if (known != m_thumbnails.constEnd()) return known->picture;
        // Load puts the empty tile into the hash before it returns, so the lookup below finds an
        // entry, and later paints of the same row don't queue the file again.
        const_cast<PictureListModel*>(this)->Load(path);
        return m_thumbnails[path].picture;
    }

    Qt::ItemFlags flags(const QModelIndex& index) const override {
        // A path without a thumbnail yet yields the default, which has not failed, so a file can
        // be chosen until its load has shown that it is no picture.
        const Thumbnail thumbnail = m_thumbnails.value(m_paths.value(index.row()));
        return thumbnail.failed ? Qt::NoItemFlags : Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    }

  private:
    struct Thumbnail {
        QPixmap picture;
        bool failed = false;
    };

    QPixmap Empty() const {
        // Sized in device pixels: a side of 56 at a ratio of 1.5 gives 84. With the ratio set on
        // the pixmap, painters still work in units from 0 to 56.
        QPixmap pixmap(QSize(m_side, m_side) * m_ratio);
        pixmap.setDevicePixelRatio(m_ratio);
        pixmap.fill(Qt::transparent);
        return pixmap;
    }

    void Load(const QString& path) {
        m_thumbnails.insert(path, {Empty(), false});
        const QSize within = QSize(m_side, m_side) * m_ratio;
        m_pool.Start([this, path, within] {
            QImage picture;
            (void)WhileMemoryLasts([&] {
                // When nothing could be loaded the picture stays null, and Take turns that into
                // the cross.
                if (const auto loaded = LoadReducedPicture(path, within)) picture = loaded->picture;
            });
            // Pixmaps belong to the GUI thread, so the worker hands over a QImage and the tile is
            // painted in Take. Qt drops the queued call if the model is destroyed first.
            QMetaObject::invokeMethod(
                this, [this, path, picture] { Take(path, picture); }, Qt::QueuedConnection);
        });
    }

    void Take(const QString& path, QImage picture) {
        const int row = static_cast<int>(m_paths.indexOf(path));
        if (row < 0) return;
        QPixmap tile = Empty();
        QPainter painter(&tile);
        if (picture.isNull()) {
            painter.setPen(QPen(house::kLine, 1));
            const QRect box(m_side / 4, m_side / 4, m_side / 2, m_side / 2);
            painter.drawRect(box);
            painter.drawLine(box.topLeft(), box.bottomRight());
            painter.drawLine(box.topRight(), box.bottomLeft());
        } else {
            // Back from device pixels to units: 84 x 42 dots at a ratio of 1.5 become 56 x 28,
            // placed at (0, 14) in a tile of 56.
            const QSizeF size = QSizeF(picture.size()) / m_ratio;
            const QRectF place(QPointF((m_side - size.width()) / 2, (m_side - size.height()) / 2), size);
            if (picture.hasAlphaChannel()) painter.fillRect(place, Checkerboard());
            painter.drawImage(place, picture);
        }
        // The painter must let go of the tile before the tile is copied into the hash.
        painter.end();
        m_thumbnails.insert(path, {tile, picture.isNull()});
        emit dataChanged(index(row), index(row));
    }

    int m_side;
    double m_ratio;
    QStringList m_paths;
    QHash<QString, Thumbnail> m_thumbnails;
    Workers m_pool{2};  // last, so that its threads end before the rest goes
};

namespace {

constexpr int kRim = 5;  // around each thumbnail; the chosen one's is coloured

// Leaves the thumbnails as they are, where the toolkit would tint the chosen one.
class ThumbnailPainter : public QStyledItemDelegate {
  public:
    using QStyledItemDelegate::QStyledItemDelegate;
    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override {
        const QRect cell = option.rect.adjusted(1, 1, -1, -1);
        if (option.state & QStyle::State_Selected)
            painter->fillRect(cell, house::kChosenRow);
        else if (option.state & QStyle::State_MouseOver)
            painter->fillRect(cell, house::kWindow);
        painter->drawPixmap(option.rect.topLeft() + QPoint(kRim, kRim),
                            index.data(Qt::DecorationRole).value<QPixmap>());
    }
    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex&) const override {
        // The rim counts on both sides: an icon of 56 makes a cell of 66, and paint offsets the
        // thumbnail by the same rim.
        return option.decorationSize + QSize(2 * kRim, 2 * kRim);
    }
};

}  // namespace

PictureList::PictureList(QWidget* parent, int side)
    : QListView(parent), m_model(new PictureListModel(side, devicePixelRatioF(), this)), m_side(side) {
    setModel(m_model);
    setViewMode(IconMode);
    setMovement(Static);
    setResizeMode(Adjust);
    setUniformItemSizes(true);
    setIconSize(QSize(side, side));
    setItemDelegate(new ThumbnailPainter(this));
    setMouseTracking(true);
    setVerticalScrollMode(ScrollPerPixel);
    setSelectionMode(SingleSelection);
}

void PictureList::SetFolder(const QString& folder) {
    const QDir files(folder);
    QStringList paths;
    for (const QString& name : files.entryList(QDir::Files, QDir::Name)) paths << files.filePath(name);
    SetFiles(paths);
}

void PictureList::SetFiles(const QStringList& paths) {
    m_model->SetFiles(paths);
}

const QStringList& PictureList::Files() const {
    return m_model->Files();
}

QString PictureList::Picture() const {
    return currentIndex().isValid() ? m_model->Files().value(currentIndex().row()) : QString();
}

// A path that isn't in the list gives row -1 and so an invalid index, which leaves nothing chosen.
// setCurrentIndex calls currentChanged before it returns, so the flag is needed only around that
// call.
void PictureList::SetPicture(const QString& path) {
    m_quiet = true;
    setCurrentIndex(m_model->index(static_cast<int>(m_model->Files().indexOf(path))));
    m_quiet = false;
}

QSize PictureList::sizeHint() const {
    // Room for four columns and three rows with something to spare: a side of 56 gives 280 x 202.
    return QSize(4 * (m_side + 2 * kRim) + 16, 3 * (m_side + 2 * kRim) + 4);
}

void PictureList::currentChanged(const QModelIndex& current, const QModelIndex& previous) {
    QListView::currentChanged(current, previous);
    // A current index that became invalid, as when the choice is cleared, is not announced as a
    // picture.
    if (!m_quiet && current.isValid()) emit PictureChosen(m_model->Files().value(current.row()));
}
