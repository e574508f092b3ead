#pragma once

#include <QImage>
#include <array>
#include <span>
#include <vector>

// The levels of one kind (hue, saturation, value or grey) that a picture holds: those of three pixels or
// more.
struct ListedLevels {
    explicit ListedLevels(std::span<const int> counts);

    bool IsEmpty() const { return m_floor.empty(); }
    // The greatest listed level that is not above `level`, else the lowest. Not for an empty list.
    int Floor(int level) const { return m_floor[std::clamp(level, 0, static_cast<int>(m_floor.size()) - 1)]; }

    // The share of the pixels, 0 … 1, that lie below a level; its own count half. Those at level 0, often a
    // plain ground, are left out. Not for an empty list.
    double RankOf(int level) const;
    // The listed level that has such a rank.
    int LevelAt(double rank) const;

    // All 0 in an empty list. Of levels that are equally frequent the lowest counts.
    int lowest = 0;
    int highest = 0;
    int mostFrequent = 0;
    int leastFrequent = 0;

  private:
    std::vector<int> m_floor;
    std::vector<qint64> m_upTo;  // the pixels at each level and below
};

constexpr int kSectorDegrees = 60;

// All that the imitation knows of a picture. Transparent pixels show nothing, and are not counted;
// greys have no hue.
struct ImitationStats {
    static ImitationStats Of(const QImage& picture);

    ListedLevels hues, saturations, values, greys;  // greys are means of the three channels
    std::array<int, 6> sectorHues{};                // the dominant hue of each sixth of the colour wheel
};
