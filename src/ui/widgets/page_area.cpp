#include "ui/widgets/page_area.h"

#include <QApplication>
#include <QScrollBar>
#include <QStyle>
#include <algorithm>

#include "ui/look/style.h"

namespace {
constexpr int kDistance = 6;  // of the page from the scroll bar
}  // namespace

PageArea::PageArea(QWidget* page) {
    setFrameShape(NoFrame);
    setWidgetResizable(true);
    setWidget(page);
    page->setAutoFillBackground(false);
    viewport()->setAutoFillBackground(false);
    connect(verticalScrollBar(), &QScrollBar::rangeChanged, this,
            [this](int, int last) { KeepDistance(last > 0); });
}

QSize PageArea::sizeHint() const {
    return widget()->sizeHint().expandedTo(widget()->minimumSizeHint()).expandedTo(widget()->minimumSize());
}

QSize PageArea::minimumSizeHint() const {
    const QSize least = widget()->minimumSizeHint().expandedTo(widget()->minimumSize());
    return QSize(least.width(), std::min(least.height(), 5 * house::kRowHeight));
}

int PageArea::BarWidth() {
    return QApplication::style()->pixelMetric(QStyle::PM_ScrollBarExtent) + kDistance;
}

// In some sizes a page needs the bar only with the distance or only without it; there the first answer holds.
void PageArea::KeepDistance(bool fromBar) {
    if (m_moving) return;
    m_moving = true;
    setViewportMargins(0, 0, fromBar ? kDistance : 0, 0);
    m_moving = false;
}
