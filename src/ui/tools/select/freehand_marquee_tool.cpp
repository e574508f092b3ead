/*
 * Keeps the drawn outline within the current layer and lets a click remove the selection.
 */
#include "ui/tools/select/freehand_marquee_tool.h"

#include <algorithm>

#include "ui/select/select_commands.h"

QPoint ToolFreehandMarquee::Held(QPoint point) const {
    const QRect layer = Document().CurrentRect();
    // The far border is included: with left 10 and width 5, x may reach 15, so the last column can
    // be enclosed.
    return QPoint(std::clamp(point.x(), layer.left(), layer.left() + layer.width()),
                  std::clamp(point.y(), layer.top(), layer.top() + layer.height()));
}

void ToolFreehandMarquee::Finish(const std::vector<QPoint>& way, bool isClick) {
    if (isClick)
        RemoveSelection(Document());
    else
        Close(way);
}
