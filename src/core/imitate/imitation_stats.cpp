/*
 * Counts the hues, saturations, values and greys of a picture and turns the counts into lists that
 * can be searched by level or by rank. ImitationStats::Of fills one row of counts in a single
 * pass, cuts it into four spans and builds a ListedLevels from each. The hue counts are then used
 * once more to find a dominant hue for each sector.
 */
#include "core/imitate/imitation_stats.h"

#include <algorithm>
#include <numeric>

#include "core/color/hsv_line.h"
#include "core/filter/color_mix.h"

namespace {

constexpr int kLeastListed = 3, kLeastDominant = 2;  // pixels

// Where the four histograms lie in one row of counts.
constexpr int kHues = 0, kSaturations = 360, kValues = kSaturations + 256, kGreys = kValues + 256;
constexpr int kCounts = kGreys + 256;

}  // namespace

// Builds `m_floor` as a table from any level to the listed one at or below it. With only 10 and 20
// listed, entries 0 to 19 hold 10 and entry 20 holds 20; Floor clamps what lies above to the last
// entry.
ListedLevels::ListedLevels(std::span<const int> counts) : m_upTo(counts.begin(), counts.end()) {
    std::partial_sum(m_upTo.begin(), m_upTo.end(), m_upTo.begin());
    for (int level = 0; level < std::ssize(counts); ++level) {
        if (counts[level] >= kLeastListed) {
            // The table is still empty here only at the first listed level, which therefore starts
            // all four figures.
            if (IsEmpty()) lowest = mostFrequent = leastFrequent = level;
            if (counts[level] > counts[mostFrequent]) mostFrequent = level;
            if (counts[level] < counts[leastFrequent]) leastFrequent = level;
            highest = level;
        } else if (IsEmpty()) {
            continue;
        }
        // At the first listed level this fills all entries below it too, which makes the lowest
        // level the answer for them. Later each pass adds one entry.
        m_floor.resize(level + 1, highest);
    }
}

double ListedLevels::RankOf(int level) const {
    const qint64 ranked = m_upTo.back() - m_upTo[0];
    // Level 0 has no predecessor in `m_upTo`, and a picture with all its pixels at level 0 would
    // divide by zero.
    if (level == 0 || ranked == 0) return 0;
    // With 5, 4 and 6 pixels at levels 0, 1 and 2 the sums are 5, 9 and 15, so level 1 has the
    // rank (7 - 5) / 10 = 0.2.
    return ((m_upTo[level - 1] + m_upTo[level]) / 2.0 - m_upTo[0]) / ranked;
}

int ListedLevels::LevelAt(double rank) const {
    // The way back: in that example rank 0.2 asks for 5 + 2 = 7 pixels, and the first sum to reach
    // 7 is that of level 1.
    const qint64 pixels = m_upTo[0] + qRound64(rank * (m_upTo.back() - m_upTo[0]));
    return Floor(static_cast<int>(std::ranges::lower_bound(m_upTo, pixels) - m_upTo.begin()));
}

ImitationStats ImitationStats::Of(const QImage& picture) {
    const auto all = CountLines<kCounts>(picture, [](auto& counts, const QRgb* colors, int count) {
        const HsvLine hsv(colors, count);
        for (int i = 0; i < count; ++i) {
            if (qAlpha(colors[i]) == 0) continue;
            counts[kHues + hsv.hue[i]] += hsv.saturation[i] != 0;
            ++counts[kSaturations + hsv.saturation[i]];
            ++counts[kValues + hsv.value[i]];
            ++counts[kGreys + MeanGrey(colors[i])];
        }
    });
    const std::span<const int> counts(all);
    ImitationStats stats{
        ListedLevels(counts.subspan(kHues, 360)), ListedLevels(counts.subspan(kSaturations, 256)),
        ListedLevels(counts.subspan(kValues, 256)), ListedLevels(counts.subspan(kGreys, 256))};
    // Floor, used below, needs a list that is not empty; the sector hues stay 0.
    if (stats.hues.IsEmpty()) return stats;

    for (int sector = 0; sector < std::ssize(stats.sectorHues); ++sector) {
        const int start = sector * kSectorDegrees;
        const auto own = counts.subspan(kHues + start, kSectorDegrees);
        const auto most = std::ranges::max_element(own);
        // Of equal counts the first hue wins. A sector with no hue of two pixels borrows a listed
        // one: that at 120 takes Floor(130), which may come from an earlier sector.
        stats.sectorHues[sector] = *most >= kLeastDominant ? start + static_cast<int>(most - own.begin())
                                                           : stats.hues.Floor(start + 10);
    }
    return stats;
}
