#include "ui/widgets/window_place.h"

#include <QApplication>
#include <QDialog>
#include <QScreen>
#include <QStyle>
#include <algorithm>
#include <optional>
#include <tuple>
#include <vector>

#include "ui/widgets/picture_view.h"

namespace {

qint64 Area(const QRect& rect) {
    return qint64(rect.width()) * rect.height();
}

std::vector<QRect> DialogsBeside(const QWidget& window) {
    std::vector<QRect> dialogs;
    for (const QWidget* other : QApplication::topLevelWidgets())
        if (qobject_cast<const QDialog*>(other) && other->isVisible() && other != &window)
            dialogs.push_back(other->frameGeometry());
    return dialogs;
}

// The size with its title bar.
QSize FrameSize(QWidget& window) {
    if (!window.testAttribute(Qt::WA_Resized)) window.adjustSize();
    return window.size() + QSize(0, window.style()->pixelMetric(QStyle::PM_TitleBarHeight));
}

// Moves a window to where it hides least of `keepFree` and, before all, of `dialogs`; of such places, to the
// one nearest to `middle`. Some desktops hang a modal dialog into the middle of its parent and darken all
// that lies behind it, but leave a tool window where it is.
void Place(QWidget& window, const std::vector<QRect>& dialogs, const QRect& keepFree, QPoint middle,
           int top) {
    window.setWindowFlag(Qt::Tool);
    const QSize size = FrameSize(window);
    const QScreen* screen = QGuiApplication::screenAt(middle);
    QRect room = (screen ? screen : window.screen())->availableGeometry();
    room.setTop(std::max(room.top(), std::min(top, room.bottom() + 1 - size.height())));

    // The best place is in the middle, or touches an edge of something.
    std::vector<int> xs{middle.x() - size.width() / 2}, ys{middle.y() - size.height() / 2};
    std::vector<QRect> obstacles = dialogs;
    if (!keepFree.isEmpty()) obstacles.push_back(keepFree);
    for (const QRect& obstacle : obstacles) {
        xs.insert(xs.end(), {obstacle.right() + 1, obstacle.left() - size.width()});
        ys.insert(ys.end(), {obstacle.top() - size.height(), obstacle.bottom() + 1});
    }
    if (!dialogs.empty()) xs.insert(xs.end(), {room.right(), room.left()});
    const auto within = [](int at, int first, int end, int length) {
        return std::max(first, std::min(at, end - length));
    };
    QPoint best;
    std::optional<std::tuple<qint64, qint64, int>> least;
    for (const int x : xs)
        for (const int y : ys) {
            const QRect there(QPoint(within(x, room.left(), room.right() + 1, size.width()),
                                     within(y, room.top(), room.bottom() + 1, size.height())),
                              size);
            qint64 covered = 0;
            for (const QRect& dialog : dialogs) covered += Area(there & dialog);
            const std::tuple cost{covered, Area(there & keepFree),
                                  (there.center() - middle).manhattanLength()};
            if (!least || cost < *least) {
                least = cost;
                best = there.topLeft();
            }
        }
    window.move(best);
}

}  // namespace

void MoveBeside(QWidget& window, const QRect& keepFree, int top) {
    Place(window, DialogsBeside(window), keepFree, keepFree.center(), top);
}

void MoveOver(QWidget& window, const QRect& area) {
    const QRect taken(area.topLeft(), area.size().expandedTo(FrameSize(window)));
    Place(window, DialogsBeside(window), {}, taken.center(), area.top());
}

void MoveBesidePreview(QWidget& editor) {
    const auto* owner = qobject_cast<const QDialog*>(editor.parentWidget());
    if (!owner) return;
    QRect previews;
    for (const PictureView* view : owner->findChildren<PictureView*>())
        if (view->isVisible() && view->window() == owner)
            previews |= QRect(view->mapToGlobal(QPoint()), view->size());
    if (!previews.isEmpty()) Place(editor, {}, previews, owner->geometry().center(), 0);
}
