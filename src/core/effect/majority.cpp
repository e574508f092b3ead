#include "core/effect/majority.h"

#include <algorithm>
#include <vector>

#include "core/base/wide.h"

namespace {

constexpr int kLevels = 256;

// Moves the window by one column. Returns its highest count.
template <class Count>
VEMO_WIDE Count Slide(Count* window, const Count* enters, const Count* leaves) {
    Count most = 0;
    for (int i = 0; i < kLevels; ++i) {
        window[i] = static_cast<Count>(window[i] + enters[i] - leaves[i]);
        most = std::max(most, window[i]);
    }
    return most;
}

template <class Count>
VEMO_WIDE int LevelsWith(Count count, const Count* window) {
    Count levels = 0;
    for (int i = 0; i < kLevels; ++i) levels += window[i] == count;
    return levels;
}

// A strip of columns that is worked on from row to row. The counts of each column change with the rows; along
// a row, the window takes in one column and lets go of another.
template <class Count>
class Strip {
  public:
    Strip(RowsOf<const uchar> levels, QSize window, int left, int right)
        : m_levels(levels),
          m_size(window),
          m_left(left),
          m_right(right),
          m_columns(std::min(right - 1 + window.width(), levels.Width() - 1) - left),
          m_counts(static_cast<size_t>(m_columns + 2) * kLevels),
          m_start(kLevels),
          m_window(kLevels),
          m_seen(kLevels) {}

    // The places of the strip's columns, for rows `first` … `end` - 1.
    void Find(int first, int end, int* places) {
        const int height = m_levels.Height();
        for (int y = first; y < std::min(first + m_size.height(), height); ++y) Change(y, 1);
        for (int y = first; y < end; ++y, places += m_levels.Width()) {
            if (y > first) {
                Change(y - 1, -1);
                if (y - 1 + m_size.height() < height) Change(y - 1 + m_size.height(), 1);
            }
            m_window = m_start;
            const Count* none = Column(m_columns + 1);
            for (int x = m_left; x < m_right; ++x) {
                const int enters = x - m_left + m_size.width();
                const bool moves = x > m_left;
                const Count most =
                    Slide(m_window.data(), moves && enters <= m_columns ? Column(enters) : none,
                          moves ? Column(x - m_left) : none);
                places[x] = most == 0 ? y * m_levels.Width() + x : LastPlace(x, y, most);
            }
        }
    }

  private:
    // The counts of the column so many places to the right of the strip's first; the last one stays empty.
    Count* Column(int column) { return &m_counts[static_cast<size_t>(column) * kLevels]; }

    void Change(int y, int by) {
        const uchar* row = m_levels[y] + m_left;
        for (int i = 1; i <= m_columns; ++i) Column(i)[row[i]] += static_cast<Count>(by);
        for (int i = 1; i <= std::min(m_size.width(), m_columns); ++i)
            m_start[row[i]] += static_cast<Count>(by);
    }

    // Read backwards, a level's first place is its last one. Of several that are tied, the one that turns up
    // last was complete first.
    int LastPlace(int x, int y, Count most) {
        int left = LevelsWith(most, m_window.data());
        ++m_search;
        const int lastRow = std::min(y + m_size.height(), m_levels.Height()) - 1;
        const int lastColumn = std::min(x + m_size.width(), m_levels.Width() - 1);
        for (int j = lastRow; j >= y; --j) {
            const uchar* row = m_levels[j];
            for (int i = x + 1; i <= lastColumn; ++i) {
                if (m_window[row[i]] != most || m_seen[row[i]] == m_search) continue;
                m_seen[row[i]] = m_search;
                if (--left == 0) return j * m_levels.Width() + i;
            }
        }
        return y * m_levels.Width() + x;
    }

    const RowsOf<const uchar> m_levels;
    const QSize m_size;
    const int m_left;
    const int m_right;
    const int m_columns;
    std::vector<Count> m_counts;
    std::vector<Count> m_start;    // the window at the strip's first column
    std::vector<Count> m_window;   // and at the current one
    std::vector<unsigned> m_seen;  // the last search that met the level
    unsigned m_search = 0;
};

template <class Count>
void FindMajorities(RowsOf<const uchar> levels, QSize window, int first, int end, int* places) {
    constexpr int kColumns = 256;  // their counts stay in the near cache
    for (int left = 0; left < levels.Width(); left += kColumns)
        Strip<Count>(levels, window, left, std::min(left + kColumns, levels.Width()))
            .Find(first, end, places);
}

}  // namespace

void ForEachMajority(RowsOf<const uchar> levels, QSize window,
                     const std::function<void(int y, const int* places)>& row) {
    const int width = levels.Width(), height = levels.Height();
    window = window.expandedTo({1, 1}).boundedTo({width, height});
    const bool fits = static_cast<qint64>(window.width()) * window.height() <= 0xffff;
    // Each band begins by reading a whole window.
    const int least = std::clamp(window.height(), 16, std::max(16, height / 8));
    ForEachBand(
        height,
        [&](int first, int end) {
            const int rows = std::max(64, least);
            std::vector<int> places(static_cast<size_t>(std::min(rows, end - first)) * width);
            for (int top = first; top < end; top += rows) {
                const int bottom = std::min(top + rows, end);
                (fits ? FindMajorities<quint16> : FindMajorities<quint32>)(levels, window, top, bottom,
                                                                           places.data());
                for (int y = top; y < bottom; ++y) row(y, &places[static_cast<size_t>(y - top) * width]);
            }
        },
        least);
}
