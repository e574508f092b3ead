/*
 * Turns a curve through control points into a table of 256 levels, and lets the points be hit,
 * added, moved and removed. Tables are indexed by a point's y and filled with its x. Table, Trace
 * and InsertPoint each generate the spline afresh from m_points, so nothing else has to be updated
 * after a change. Points may lie outside 0 … 255 and are held to that range where levels are read.
 * DrawIntoTable and TakeInLooseEnds work on a finished table instead of the points.
 */
#include "core/base/control_curve.h"

#include <algorithm>
#include <bitset>
#include <cstdlib>
#include <memory>
#include <utility>

#include "core/base/geometry.h"
#include "core/base/spline_curve.h"

namespace {

constexpr double kPointReach = 8.0;
constexpr double kCurveReach = 5.0;

// Calls `visit` for the places on the way, both ends included.
template <class Visit>
void AlongLine(QPoint from, QPoint to, Visit visit) {
    const QPoint way = to - from;
    // The sum of both distances is at least the longer one, so no row or column on the way is
    // skipped, but places can repeat. From (0, 0) to (2, 1) the 3 steps visit (0, 0), (0, 0), (1,
    // 0) and (2, 1).
    const int steps = way.manhattanLength();
    if (steps == 0) visit(from);
    for (int k = 0; k <= steps && steps > 0; ++k)
        visit(from + QPoint(static_cast<int>(static_cast<double>(k) * way.x() / steps),
                            static_cast<int>(static_cast<double>(k) * way.y() / steps)));
}

QPoint HeldToLevels(QPoint place) {
    return {std::clamp(place.x(), 0, 255), std::clamp(place.y(), 0, 255)};
}

// The pixels that the curve touches, row by row and each row from the left.
std::vector<QPoint> CurvePixels(std::vector<QPoint> curve) {
    for (QPoint& point : curve) point = HeldToLevels(point);
    const auto touched = std::make_unique<std::bitset<256 * 256>>();
    const auto touch = [&](QPoint p) { touched->set(p.y() * 256 + p.x()); };
    touch(curve.front());
    for (size_t i = 1; i < curve.size(); ++i) {
        // AlongLine cuts fractions off towards its start, so the direction would matter. Starting
        // at the smaller y makes a segment touch the same pixels whichever way it runs.
        const bool upwards = curve[i].y() < curve[i - 1].y();
        AlongLine(curve[upwards ? i : i - 1], curve[upwards ? i - 1 : i], touch);
    }
    std::vector<QPoint> pixels;
    for (int i = 0; i < 256 * 256; ++i)
        if (touched->test(i)) pixels.emplace_back(i % 256, i / 256);
    return pixels;
}

}  // namespace

ControlCurve::ControlCurve(std::vector<QPoint> points) : m_points(std::move(points)) {
    // Ends reads the point next to each end and so relies on there being two.
    if (m_points.size() < 2) m_points = {{0, 0}, {255, 255}};
}

int ControlCurve::HitTestPoint(QPoint place) const {
    int nearest = -1;
    double reach = kPointReach;
    for (int i = 0; i <= LastPoint(); ++i) {
        const double distance = PointDistanceExact(m_points[i], place);
        // A point exactly 8 away is out of reach, and of two that are equally near the first wins.
        if (distance >= reach) continue;
        nearest = i;
        reach = distance;
    }
    return nearest;
}

int ControlCurve::InsertPoint(QPoint place) {
    const std::vector<QPoint> curve = CSplineCurve(m_points).Generate();
    const auto near = [place](QPoint p) { return PointDistanceExact(p, place) < kCurveReach; };
    if (std::none_of(curve.begin(), curve.end(), near)) return -1;
    // The new point goes before the first one with a higher level: 60 among 0, 127 and 255 gets
    // index 1. If that is the first point, or no point is higher, the place is refused.
    const auto next =
        std::find_if(m_points.begin(), m_points.end(), [place](QPoint p) { return p.y() > place.y(); });
    if (next == m_points.begin() || next == m_points.end()) return -1;
    // Taken before the insertion, which invalidates `next`.
    const auto index = next - m_points.begin();
    m_points.insert(next, place);
    return static_cast<int>(index);
}

void ControlCurve::MovePoint(int index, QPoint place) {
    if (index >= 0 && index <= LastPoint()) m_points[index] = place;
}

bool ControlCurve::RemovePoint(int index) {
    if (!IsInner(index)) return false;
    m_points.erase(m_points.begin() + index);
    return true;
}

std::array<uchar, 256> ControlCurve::Table() const {
    const std::vector<QPoint> pixels = CurvePixels(CSplineCurve(m_points).Generate());
    std::array<int, 256> sums{}, counts{};
    for (const QPoint pixel : pixels) {
        sums[pixel.y()] += pixel.x();
        ++counts[pixel.y()];
    }
    QPoint low = HeldToLevels(m_points.front()), high = HeldToLevels(m_points.back());
    // The curve may have been dragged to run from a high level to a low one.
    if (low.y() > high.y()) std::swap(low, high);
    std::array<uchar, 256> table;
    for (int level = 0; level < 256; ++level) {
        const int count = counts[level];
        const bool onCurve = count > 0 && level > low.y() && level < high.y();
        const QPoint end = level <= low.y() ? low : high;
        // Half the count rounds the mean: values 10 to 13 give (46 + 2) / 4 = 12. A level without
        // pixels takes an end's value, so nothing is divided by 0.
        table[level] = static_cast<uchar>(onCurve ? (sums[level] + count / 2) / count : end.x());
    }
    return table;
}

std::array<ControlCurve::End, 2> ControlCurve::Ends() const {
    const auto end = [this](int index, int next) {
        const int level = HeldToLevels(m_points[index]).y();
        return End{level, std::abs(level - HeldToLevels(m_points[next]).y())};
    };
    std::array<End, 2> ends{end(0, 1), end(LastPoint(), LastPoint() - 1)};
    if (ends[0].level > ends[1].level) std::swap(ends[0], ends[1]);
    return ends;
}

std::vector<QPoint> ControlCurve::Trace() const {
    const std::vector<QPoint> curve = CSplineCurve(m_points).Generate();
    if (curve.size() < 2) return curve;
    std::vector<QPoint> trace;
    for (size_t i = 1; i < curve.size(); ++i)
        AlongLine(curve[i - 1], curve[i], [&](QPoint p) { trace.push_back(p); });
    return trace;
}

void DrawIntoTable(std::array<uchar, 256>& table, QPoint from, QPoint to) {
    AlongLine(from, to, [&](QPoint p) {
        const QPoint held = HeldToLevels(p);
        // Where the line has several values at one level, the last one visited stays.
        table[held.y()] = static_cast<uchar>(held.x());
    });
}

void TakeInLooseEnds(std::array<uchar, 256>& table, const std::array<ControlCurve::End, 2>& ends) {
    // All of it sets in by degrees, so that a drag changes the picture as evenly as the line.
    const auto share = [](double value, double none, double full) {
        // `none` may be the larger bound: share(22, 28, 16) is -6 / -12 = 0.5.
        return std::clamp((value - none) / (full - none), 0.0, 1.0);
    };
    const auto mix = [](int from, double to, double part) {
        return static_cast<uchar>(from + (to - from) * part + 0.5);
    };
    for (const int side : {0, 1}) {
        const auto& [end, gap] = ends[side];
        const auto at = [&, inwards = 1 - 2 * side](int steps) -> uchar& {
            return table[std::clamp(end + steps * inwards, 0, 255)];
        };
        // Read before this end is changed, as `fall` and `standsOut` have to describe the line as
        // drawn.
        const int last = at(0), next = at(1);
        // Of a steep line, the last step alone changes by many levels from one pixel of a drag to the next.
        const int fall = std::abs(last - at(2));
        // With last 0, next 60 and at(8) 70 this is 60 - 16 = 44, a lone step. With at(8) at 240
        // it is 60 - 180 = -120, so the line is only steep and the end stays.
        const int standsOut = std::abs(last - next) - std::max(std::abs(at(8) - next), 16);
        // An end that was moved inwards doesn't stand alone: its value goes on behind it.
        const double taken = end == 255 * side ? share(gap, 28, 16) * share(standsOut, 0, 32) : 0;
        at(0) = mix(last, next, taken);

        // Three quarters of the gap, held to 8 … 64: a gap of 40 gives 30, 200 gives 64, and 4
        // stays 4.
        const int run = std::min(gap, std::clamp(gap * 3 / 4, 8, 64));  // not beyond the point
        const double part = share(fall, 16, 48);
        // at(0) has to be final by now, since the ramp starts from it. at(run) isn't written, so
        // both ends of the ramp hold still.
        for (int i = 1; i < run; ++i) at(i) = mix(at(i), at(0) + 1.0 * (at(run) - at(0)) * i / run, part);
    }
}
