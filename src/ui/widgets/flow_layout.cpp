/*
 * Lays out the items that are not empty in rows, all as high as the highest item. Arrange does the
 * work for both questions that Qt asks: heightForWidth has it count the rows, setGeometry has it
 * place the items. Fill breaks the items into rows by their own widths; its result either stands
 * or gives way to equal columns.
 */
#include "ui/widgets/flow_layout.h"

#include <algorithm>

FlowLayout::FlowLayout(QWidget* parent, int gap) : QLayout(parent), m_gap(gap) {
    setContentsMargins(0, 0, 0, 0);
}

// The layout owns the items it holds; one given out by takeAt belongs to the caller.
FlowLayout::~FlowLayout() {
    qDeleteAll(m_items);
}

QLayoutItem* FlowLayout::takeAt(int index) {
    return index >= 0 && index < m_items.size() ? m_items.takeAt(index) : nullptr;
}

// The wish is a single row: all widths with the gaps between them, and the greatest height.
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

QList<QLayoutItem*> FlowLayout::Shown() const {
    QList<QLayoutItem*> shown;
    for (QLayoutItem* item : m_items)
        if (!item->isEmpty()) shown.append(item);
    return shown;
}

// As many in each row as their own widths allow.
QList<FlowLayout::Row> FlowLayout::Fill(const QList<QLayoutItem*>& items, int width) const {
    QList<Row> rows;
    for (int i = 0; i < items.size(); ++i) {
        const int own = items[i]->sizeHint().width();
        if (rows.isEmpty() || rows.last().width + m_gap + own > width)
            rows.append({i, i + 1, own});
        else
            rows.last() = {rows.last().first, i + 1, rows.last().width + m_gap + own};
    }
    return rows;
}

int FlowLayout::Arrange(const QRect& rect, bool place) const {
    const QList<QLayoutItem*> items = Shown();
    if (items.isEmpty()) return 0;
    int widest = 0, height = 0;
    for (const QLayoutItem* item : items) {
        widest = std::max(widest, item->sizeHint().width());
        height = std::max(height, item->sizeHint().height());
    }
    const int count = static_cast<int>(items.size());
    const QList<Row> filled = Fill(items, rect.width());
    // With 100 of width, a gap of 2 and a widest item of 32, this is 102 / 34 = 3 columns. The gap
    // is added above because the last column has none after it.
    int columns = std::clamp((rect.width() + m_gap) / (widest + m_gap), 1, count);
    const bool inColumns = filled.size() > 1 && columns > 1;
    const int rows = inColumns ? (count + columns - 1) / columns : static_cast<int>(filled.size());
    // Measuring ends here, after the same count of rows that placing uses, so the height asked for
    // fits what is placed.
    if (!place) return rows * height + (rows - 1) * m_gap;

    // Five items where four columns fit need two rows; they then stand as 3 and 2, not 4 and 1.
    columns = (count + rows - 1) / rows;  // as many in the last row as the number allows
    const int whole = rect.width() + m_gap;
    for (int row = 0; row < rows; ++row) {
        const int y = rect.y() + row * (height + m_gap);
        if (inColumns) {
            for (int column = 0; column < columns && row * columns + column < count; ++column) {
                // Each edge is computed from the whole, so rounding does not add up: a width of
                // 101 with gap 2 gives three columns of 32, 32 and 33, which end exactly at 101.
                const int x = whole * column / columns;
                items[row * columns + column]->setGeometry(
                    QRect(rect.x() + x, y, whole * (column + 1) / columns - m_gap - x, height));
            }
            continue;
        }
        // A single row keeps its widths; of several, each is as wide as the whole.
        const Row& line = filled[row];
        const int spare = rows > 1 ? rect.width() - line.width : 0, parts = line.end - line.first;
        for (int i = line.first, x = rect.x(); i < line.end; ++i) {
            const int part = i - line.first;
            // The spare width is shared without loss: 10 among three items gives 3, 3 and 4. It is
            // negative when one item is wider than the row; then nothing is added, and the next
            // line cuts the item to the row.
            const int more = std::max(0, spare * (part + 1) / parts - spare * part / parts);
            const int width = std::min(items[i]->sizeHint().width() + more, rect.width());
            items[i]->setGeometry(QRect(x, y, width, height));
            x += width + m_gap;
        }
    }
    return 0;
}
