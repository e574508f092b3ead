#include "core/base/ray_fan.h"

#include <algorithm>
#include <cmath>

namespace {

// Both a hair too large, so that a full turn closes on itself.
constexpr double kRadiansPerDegree = 0.0174533;
constexpr double kFullTurn = 6.28319;

// Pixels of arc between two points: small ellipses need them closer to stay round.
double ArcStep(int radius) {
    const double share = radius <= 5 ? 0.015 : radius <= 7 ? 0.06 : radius <= 25 ? 0.075 : 0.15;
    return share * 25.4;
}

}  // namespace

std::vector<QPoint> EllipseOutline(QPoint centre, int rx, int ry, double rotation, double start, double end) {
    const int radius = std::max(rx, ry);
    if (radius <= 0) return {centre};

    const double step = ArcStep(radius) / radius;
    const double first = start * kRadiansPerDegree;
    const double last = end * kRadiansPerDegree + (end < start ? kFullTurn : 0);
    int steps = static_cast<int>((last - first) / step + 0.5);
    if (steps == 0) steps = static_cast<int>(kFullTurn / step + 0.5);

    const double cosine = std::cos(rotation * kRadiansPerDegree),
                 sine = std::sin(rotation * kRadiansPerDegree);
    std::vector<QPoint> outline;
    for (int i = 1; i <= steps + 1; ++i) {
        const double angle = first + i * step;
        const double dx = std::cos(angle) * rx, dy = std::sin(angle) * ry;
        outline.emplace_back(static_cast<int>(centre.x() + dx * cosine - dy * sine),
                             static_cast<int>(centre.y() + dx * sine + dy * cosine));
    }
    return outline;
}
