#pragma once

#include <QImage>
#include <array>

// How many pixels have each of the 256 levels of one channel, and the figures that follow from it. Figures
// are truncated, and 0 when nothing was counted.
struct LevelCounts {
    std::array<int, 256> counts{};

    qint64 Total() const;
    // Without the `leftOut` pixels at that end.
    int Lowest(qint64 leftOut = 0) const { return LevelAt(leftOut); }
    int Highest(qint64 leftOut = 0) const { return LevelAt(Total() - 1 - leftOut); }
    int Mean() const;
    int Median() const;
    int Deviation() const;
    // The count that fills a diagram's height: the second largest, so that one flat ground dwarfs nothing. At
    // least 1.
    int DrawingScale() const;

  private:
    int LevelAt(qint64 rank) const;  // of the pixels sorted by level
    double ExactMean() const;
};

// The visible pixels of a picture. Brightness is the largest of red, green and blue.
struct PictureLevels {
    static PictureLevels Of(const QImage& picture);

    LevelCounts red, green, blue, brightness;
};
