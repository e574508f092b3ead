#include "core/blend/majority.h"

#include <algorithm>
#include <array>
#include <vector>

namespace {

// Counts of the levels in the window while it slides along a row.
class Window {
  public:
    explicit Window(int area) : m_levelsWith(area + 1) { m_levelsWith[0] = 256; }

    void Add(uchar level) {
        int& count = m_counts[level];
        --m_levelsWith[count];
        ++m_levelsWith[++count];
        m_most = std::max(m_most, count);
    }
    void Remove(uchar level) {
        int& count = m_counts[level];
        // The highest count falls by one only when no other level has it.
        if (--m_levelsWith[count] == 0 && count == m_most) --m_most;
        ++m_levelsWith[--count];
    }

    int HighestCount() const { return m_most; }
    // How many levels have the highest count.
    int Tied() const { return m_levelsWith[m_most]; }
    bool IsCommonest(uchar level) const { return m_counts[level] == m_most; }

  private:
    std::array<int, 256> m_counts{};
    std::vector<int> m_levelsWith;
    int m_most = 0;
};

}  // namespace

void ForEachMajority(RowsOf<const uchar> levels, QSize window,
                     const std::function<void(int y, const int* places)>& row) {
    const int width = levels.Width(), height = levels.Height();
    const int wide = std::clamp(window.width(), 1, width), high = std::clamp(window.height(), 1, height);
    ForEachBand(
        height,
        [&](int first, int end) {
            std::vector<int> places(width);
            std::vector<const uchar*> rows;
            std::array<int, 256> seenAt;
            for (int y = first; y < end; ++y) {
                rows.clear();
                for (int j = y; j < std::min(y + high, height); ++j) rows.push_back(levels[j]);
                Window counts(static_cast<int>(rows.size()) * wide);
                for (int x = 1; x < std::min(wide, width); ++x)
                    for (const uchar* r : rows) counts.Add(r[x]);
                seenAt.fill(-1);

                for (int x = 0; x < width; ++x) {
                    if (x > 0)
                        for (const uchar* r : rows) counts.Remove(r[x]);
                    if (x + wide < width)
                        for (const uchar* r : rows) counts.Add(r[x + wide]);
                    places[x] = y * width + x;
                    if (counts.HighestCount() == 0) continue;
                    // Read backwards, a level's first place is its last one. Of several that are tied, the
                    // one that turns up last was complete first.
                    int left = counts.Tied();
                    const int last = std::min(x + wide, width - 1);
                    for (int j = static_cast<int>(rows.size()) - 1; left > 0 && j >= 0; --j) {
                        for (int i = x + 1; left > 0 && i <= last; ++i) {
                            const uchar level = rows[j][i];
                            if (!counts.IsCommonest(level) || seenAt[level] == x) continue;
                            seenAt[level] = x;
                            places[x] = (y + j) * width + i;
                            --left;
                        }
                    }
                }
                row(y, places.data());
            }
        },
        1);
}
