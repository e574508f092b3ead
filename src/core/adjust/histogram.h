#pragma once

#include <QImage>
#include <algorithm>
#include <array>

// How many pixels of a picture have each value of red, green, blue and grey. Transparent pixels count as
// well.
class CImageHistogram {
  public:
    enum Channel { Gray, Red, Green, Blue };

    explicit CImageHistogram(const QImage& picture);

    // Values outside 0 … 255 read the end of the row.
    int GetCount(int value, Channel channel) const {
        return m_counts[channel * 256 + std::clamp(value, 0, 255)];
    }
    // The number of pixels.
    int GetTotal() const { return m_total; }

  private:
    std::array<int, 4 * 256> m_counts;
    int m_total;
};
