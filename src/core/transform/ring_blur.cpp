#include "core/transform/ring_blur.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr int kRings = 8;           // are read together, since they pass through the same memory
constexpr int kMostPlaces = 65000;  // that a sum can hold

// Red, green and blue, each times its alpha; and the alpha.
using Sum = std::array<quint32, 4>;

// Running sums around the rings from `first` outwards, about one place for each pixel of the way.
class Rings {
  public:
    Rings(ConstRows rows, QPoint centre, int first)
        : m_places(std::min(kMostPlaces, static_cast<int>(kTurn * (first + kRings)))),
          m_sums((m_places + 1) * kRings) {
        for (int place = 0; place < m_places; ++place) {
            const double angle = kTurn * place / m_places, cosine = std::cos(angle), sine = std::sin(angle);
            for (int ring = 0; ring < kRings; ++ring) {
                const double x = centre.x() + (first + ring) * cosine + 0.5;
                const double y = centre.y() + (first + ring) * sine + 0.5;
                const bool inside = x >= 0 && y >= 0 && x < rows.Width() && y < rows.Height();
                const QRgb color = inside ? rows[static_cast<int>(y)][static_cast<int>(x)] : 0;
                const quint32 alpha = qAlpha(color);
                const Sum& before = m_sums[place * kRings + ring];
                m_sums[(place + 1) * kRings + ring] = {before[0] + qRed(color) * alpha,
                                                       before[1] + qGreen(color) * alpha,
                                                       before[2] + qBlue(color) * alpha, before[3] + alpha};
            }
        }
    }

    // `middle` is -π … π, and `angle` less than a turn.
    Sum OfArc(int ring, double middle, double angle) const {
        const int count = std::clamp(static_cast<int>(angle / kTurn * m_places), 1, m_places);
        const int first = static_cast<int>((middle / kTurn + 1) * m_places - count / 2.0 + 1) % m_places;
        const int end = std::min(m_places, first + count), again = first + count - end;
        Sum sum;
        for (int i = 0; i < 4; ++i)
            sum[i] = m_sums[end * kRings + ring][i] - m_sums[first * kRings + ring][i] +
                     m_sums[again * kRings + ring][i];
        return sum;
    }

  private:
    int m_places;
    std::vector<Sum> m_sums;  // of all places before each one
};

}  // namespace

void ForEachArcMean(ConstRows rows, QPoint centre, int reach, double angle,
                    const std::function<void(int, int, QRgb)>& take) {
    const auto blurRings = [&](int group) {
        const int first = group * kRings, end = first + kRings;
        const Rings rings(rows, centre, first);
        for (int y = std::max(0, centre.y() - end); y < std::min(rows.Height(), centre.y() + end); ++y) {
            const double dy = y - centre.y();
            // Where the row meets a radius; a pixel belongs to the ring that is nearest.
            const auto meets = [dy](int radius) {
                const double edge = std::max(0.0, radius - 0.5);
                return static_cast<int>(std::ceil(std::sqrt(std::max(0.0, edge * edge - dy * dy))));
            };
            const auto blur = [&](int dx, int ring, double middle) {
                if (!rows.Contains(centre.x() + dx, y)) return;
                const Sum sum = rings.OfArc(ring, middle, angle);
                if (sum[3] > 0)
                    take(centre.x() + dx, y, qRgb(sum[0] / sum[3], sum[1] / sum[3], sum[2] / sum[3]));
            };
            for (int dx = meets(first), last = meets(end) - 1; dx <= last; ++dx) {
                const int ring = static_cast<int>(std::sqrt(double(dx) * dx + dy * dy) + 0.5) - first;
                const double middle = std::atan2(dy, dx);
                blur(dx, ring, middle);
                if (dx > 0) blur(-dx, ring, std::copysign(std::numbers::pi, dy) - middle);
            }
        }
    };
    ForEachRow(reach / kRings + 1, blurRings, 1);
}
