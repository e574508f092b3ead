#include "ui/widgets/window_place.h"

#include <algorithm>
#include <tuple>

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
