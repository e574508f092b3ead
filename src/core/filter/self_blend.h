#pragma once

#include <QRgb>
#include <vector>

// A colour blended with itself in one of the modes for pixels, which darkens, lightens or hardens it.
class SelfBlend {
  public:
    explicit SelfBlend(int modeRow);

    // Many modes make of a colour what it is: 正常, 变暗, the exchanges.
    bool ChangesColors() const { return m_changes; }

    // The weight (0 … 255) is the share of the blend. The alpha stays.
    QRgb operator()(QRgb color, int weight) const {
        const uchar* table = &m_tables[weight * 256];
        return qRgba(table[qRed(color)], table[qGreen(color)], table[qBlue(color)], qAlpha(color));
    }

  private:
    std::vector<uchar> m_tables;  // one for each weight
    bool m_changes = false;
};
