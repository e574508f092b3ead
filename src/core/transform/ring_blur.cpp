#include "core/transform/ring_blur.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <optional>
#include <vector>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr int kRings = 8;           // are read together, since they pass through the same memory
constexpr int kMostPlaces = 65000;  // that a sum can hold
constexpr int kShortArc = 16;       // pixels; sums are too coarse for so few

// Red, green and blue, each times its alpha; and the alpha.
using Sum = std::array<quint32, 4>;
using WideSum = std::array<qint64, 4>;

// The pixel nearest to a place; nothing outside the picture.
Sum ColorAt(ConstRows rows, double x, double y) {
    x += 0.5;
    y += 0.5;
    if (!(x >= 0 && y >= 0 && x < rows.Width() && y < rows.Height())) return {};
    const QRgb color = rows[static_cast<int>(y)][static_cast<int>(x)];
    const quint32 alpha = qAlpha(color);
    return {qRed(color) * alpha, qGreen(color) * alpha, qBlue(color) * alpha, alpha};
}

// The arcs near the centre, read pixel by pixel.
class ShortArcs {
  public:
    ShortArcs(ConstRows rows, QPoint centre, double angle) : m_rows(rows), m_centre(centre) {
        for (int i = 0; i < kShortArc; ++i) {
            const double turn = ((i + 0.5) / kShortArc - 0.5) * angle;
            m_cosine[i] = std::cos(turn);
            m_sine[i] = std::sin(turn);
        }
    }

    // The arc in whose middle the pixel at (dx, dy) from the centre lies.
    WideSum Around(double dx, double dy) const {
        WideSum sum{};
        for (int i = 0; i < kShortArc; ++i) {
            const Sum color = ColorAt(m_rows, m_centre.x() + dx * m_cosine[i] - dy * m_sine[i],
                                      m_centre.y() + dx * m_sine[i] + dy * m_cosine[i]);
            for (int k = 0; k < 4; ++k) sum[k] += color[k];
        }
        return sum;
    }

  private:
    const ConstRows m_rows;
    const QPoint m_centre;
    std::array<double, kShortArc> m_cosine, m_sine;
};

// Running sums around the rings from `first` outwards, about one place for each pixel of the way.
class Rings {
  public:
    Rings(ConstRows rows, QPoint centre, int first, double angle)
        : m_places(std::min(kMostPlaces, static_cast<int>(kTurn * (first + kRings)))),
          m_length(static_cast<int>(angle / kTurn * m_places * kParts)),
          m_sums((m_places + 1) * kStored) {
        for (int place = 0; place < m_places; ++place) {
            const double at = kTurn * place / m_places, cosine = std::cos(at), sine = std::sin(at);
            for (int ring = 0; ring < kStored; ++ring) {
                const Sum color =
                    ColorAt(rows, centre.x() + (first + ring) * cosine, centre.y() + (first + ring) * sine);
                const Sum& before = m_sums[place * kStored + ring];
                m_sums[(place + 1) * kStored + ring] = {before[0] + color[0], before[1] + color[1],
                                                        before[2] + color[2], before[3] + color[3]};
            }
        }
    }

    // `ring` counts from the first one, and `middle` is -π … π. The arc lies between two rings and ends
    // within places, or edges would fray. All count by their parts, in whole numbers: one colour stays
    // exactly that.
    WideSum OfArc(double ring, double middle) const {
        const quint32 turn = m_places * kParts;
        const auto within = [turn](quint32 part) { return part < turn ? part : part - turn; };
        const double begin = (middle * std::numbers::inv_pi / 2 + 1) * turn + (kParts - m_length) / 2.0;
        const quint32 first = within(static_cast<quint32>(begin)), end = within(first + m_length);
        const int firstPart = first % kParts, endPart = end % kParts;
        const int inner = static_cast<int>(ring), outerPart = static_cast<int>((ring - inner) * kParts);
        const Sum* from = &m_sums[first / kParts * kStored + inner];
        const Sum* to = &m_sums[end / kParts * kStored + inner];
        const Sum* around = &m_sums[(end < first ? m_places : 0) * kStored + inner];
        WideSum sum;
        for (int i = 0; i < 4; ++i) {
            const auto ofRing = [&](int k) {
                const quint32 whole = to[k][i] - from[k][i] + around[k][i];
                const int parts = static_cast<int>(to[k + kStored][i] - to[k][i]) * endPart -
                                  static_cast<int>(from[k + kStored][i] - from[k][i]) * firstPart;
                return qint64(whole) * kParts + parts;
            };
            sum[i] = ofRing(0) * (kParts - outerPart) + ofRing(1) * outerPart;
        }
        return sum;
    }

  private:
    static constexpr int kStored = kRings + 1;  // the last pixels lie between two groups
    static constexpr int kParts = 256;          // of a place, or of the way to the next ring

    int m_places;
    int m_length;             // of an arc, in parts
    std::vector<Sum> m_sums;  // of all places before each one
};

}  // namespace

void ForEachArcMean(ConstRows rows, QPoint centre, int reach, double angle,
                    const std::function<void(int, int, QRgb)>& take) {
    const ShortArcs shortArcs(rows, centre, angle);
    const auto blurRings = [&](int group) {
        const int first = group * kRings, end = first + kRings;
        std::optional<Rings> rings;
        if (end * angle > kShortArc) rings.emplace(rows, centre, first, angle);
        for (int y = std::max(0, centre.y() - end); y < std::min(rows.Height(), centre.y() + end); ++y) {
            const double dy = y - centre.y();
            // Where the row meets a ring.
            const auto meets = [dy](double radius) {
                return static_cast<int>(std::ceil(std::sqrt(std::max(0.0, radius * radius - dy * dy))));
            };
            const auto blur = [&](int dx, double ring, double middle) {
                if (!rows.Contains(centre.x() + dx, y)) return;
                const WideSum sum = rings ? rings->OfArc(ring, middle) : shortArcs.Around(dx, dy);
                const auto mean = [&](int i) { return static_cast<int>(double(sum[i]) / double(sum[3])); };
                if (sum[3] > 0) take(centre.x() + dx, y, qRgb(mean(0), mean(1), mean(2)));
            };
            for (int dx = meets(first), last = meets(end) - 1; dx <= last; ++dx) {
                const double ring = std::sqrt(double(dx) * dx + dy * dy) - first;
                const double middle = std::atan2(dy, dx);
                blur(dx, ring, middle);
                if (dx > 0) blur(-dx, ring, std::copysign(std::numbers::pi, dy) - middle);
            }
        }
    };
    ForEachRow(reach / kRings + 1, blurRings, 1);
}
