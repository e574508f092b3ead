#include "ui/widgets/flow_layout.h"

#include <algorithm>

FlowLayout::FlowLayout(QWidget* parent, int gap) : QLayout(parent), m_gap(gap) {
    setContentsMargins(0, 0, 0, 0);
}

FlowLayout::~FlowLayout() {
    qDeleteAll(m_items);
}

QLayoutItem* FlowLayout::takeAt(int index) {
    return index >= 0 && index < m_items.size() ? m_items.takeAt(index) : nullptr;
}

QSize FlowLayout::sizeHint() const {
    QSize size;
    int shown = 0;
    for (const QLayoutItem* item : m_items) {
        if (item->isEmpty()) continue;
        size = QSize(size.width() + item->sizeHint().width(),
                     std::max(size.height(), item->sizeHint().height()));
        ++shown;
    }
    return size + QSize(std::max(0, shown - 1) * m_gap, 0);
}

QSize FlowLayout::minimumSize() const {
    QSize size;
    for (const QLayoutItem* item : m_items)
        if (!item->isEmpty()) size = size.expandedTo(item->minimumSize());
    return size;
}

void FlowLayout::setGeometry(const QRect& rect) {
    QLayout::setGeometry(rect);
    Arrange(rect, true);
}

int FlowLayout::Arrange(const QRect& rect, bool place) const {
    QList<QLayoutItem*> shown;
    int widest = 0, height = 0;
    for (QLayoutItem* item : m_items) {
        if (item->isEmpty()) continue;
        shown.append(item);
        widest = std::max(widest, item->sizeHint().width());
        height = std::max(height, item->sizeHint().height());
    }
    if (shown.isEmpty()) return 0;

    const int count = static_cast<int>(shown.size());
    const bool oneRow = sizeHint().width() <= rect.width();
    int columns = oneRow ? count : std::clamp((rect.width() + m_gap) / (widest + m_gap), 1, count);
    const int rows = (count + columns - 1) / columns;
    columns = (count + rows - 1) / rows;  // as many in the last row as the number allows
    if (place) {
        int x = rect.x();
        for (int i = 0; i < count; ++i) {
            const int column = i % columns, row = i / columns;
            int width = shown[i]->sizeHint().width();
            if (!oneRow) {
                const int whole = rect.width() + m_gap;
                x = rect.x() + whole * column / columns;
                width = rect.x() + whole * (column + 1) / columns - m_gap - x;
            }
            shown[i]->setGeometry(QRect(x, rect.y() + row * (height + m_gap), width, height));
            x += width + m_gap;
        }
    }
    return rows * height + (rows - 1) * m_gap;
}
