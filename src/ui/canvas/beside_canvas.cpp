#include "ui/canvas/beside_canvas.h"

#include <QScreen>
#include <QStyle>
#include <algorithm>
#include <tuple>

#include "ui/canvas/view.h"

namespace {

// Where in `room` a window of this size hides least of `keepFree`; of such places, the one nearest to it.
QPoint PlaceBeside(const QRect& keepFree, const QSize& window, const QRect& room) {
    const auto within = [](int at, int first, int end, int length) {
        return std::max(first, std::min(at, end - length));
    };
    QPoint best;
    std::tuple<qint64, int> least{-1, 0};
    // Right and left of it, above and below, or in its middle: one of the nine always hides least.
    for (const int x :
         {keepFree.right() + 1, keepFree.left() - window.width(), keepFree.center().x() - window.width() / 2})
        for (const int y : {keepFree.center().y() - window.height() / 2, keepFree.top() - window.height(),
                            keepFree.bottom() + 1}) {
            const QPoint place(within(x, room.left(), room.right() + 1, window.width()),
                               within(y, room.top(), room.bottom() + 1, window.height()));
            const QRect there(place, window), hidden = there & keepFree;
            const std::tuple cost{qint64(hidden.width()) * hidden.height(),
                                  (there.center() - keepFree.center()).manhattanLength()};
            if (std::get<0>(least) < 0 || cost < least) {
                least = cost;
                best = place;
            }
        }
    return best;
}

}  // namespace

void MoveBeside(QWidget& window, const CVEMOView& view, const QRect& canvas) {
    const QWidget* shown = view.viewport();
    const QPoint corner = shown->mapToGlobal(QPoint());
    const QRect seen = view.Map().ToView(QRectF(canvas)).toAlignedRect() & shown->rect();
    window.adjustSize();
    const QSize frame = window.size() + QSize(0, window.style()->pixelMetric(QStyle::PM_TitleBarHeight));
    // Below the menus, if it is not too high for that.
    QRect room = view.screen()->availableGeometry();
    room.setTop(std::max(room.top(), std::min(corner.y(), room.bottom() + 1 - frame.height())));
    window.move(PlaceBeside(seen.translated(corner), frame, room));
}
