/*
 * Finds which steps of a ray fall inside a band of the picture, so that a band can be drawn
 * without walking whole rays. ForEachRayBand cuts the reached part into bands; for each, TraceRay
 * gets its range from StepsInside, and MarkRays keeps the last ray on a pixel. The step arithmetic
 * must agree with TraceRay, which has moved step * way / length along an axis, rounded towards
 * zero.
 */
#include "core/light/light_rays.h"

#include <ranges>

#include "core/base/geometry.h"
#include "core/base/work.h"

namespace {

constexpr int kBandRows = 32;

// The steps at which a walk that goes `way` along one axis in `length` steps has come `least` … `most` along
// it.
std::pair<qint64, qint64> StepsBetween(int way, int length, int least, int most) {
    if (way < 0) return StepsBetween(-way, length, -most, -least);
    if (most < 0 || (way == 0 && least > 0)) return {0, 0};
    if (way == 0) return {0, std::numeric_limits<int>::max()};
    // The first step that has come as far as `at`, a quotient rounded up. With way 3, length 10
    // and the range 1 … 2 this gives 12 / 3 = 4 and 32 / 3 = 10, so steps 4 to 9.
    const auto arrival = [=](qint64 at) { return (at * length + way - 1) / way; };
    return {least > 0 ? arrival(least) : 0, arrival(most + 1)};
}

}  // namespace

LightRays RaysTo(QPoint centre, std::span<const QPoint> outline) {
    LightRays rays;
    ForEachRay(centre, outline, OutlineEnds::Closed, WalkEnd::Excluded, [&](const Walk& walk) {
        rays.push_back({walk, 0, walk.Length()});
    });
    return rays;
}

int FirstStepNear(const Walk& walk, QPoint target, int distance) {
    // The binary search needs all far steps to come before the near ones. If no step is near, the
    // result is Length() + 1.
    const auto steps = std::views::iota(0, walk.Length() + 1);
    const auto isFar = [&](int step) { return GetDistance(walk[step], target) > distance; };
    return static_cast<int>(std::ranges::partition_point(steps, isFar) - steps.begin());
}

QRect BoxAround(std::span<const QPoint> points) {
    QRect box;
    for (const QPoint point : points) box |= QRect(point, point);
    return box;
}

void ForEachRayBand(const LightCanvas& canvas, const LightRays& rays,
                    const std::function<void(const QRect&)>& band) {
    QRect reach;
    for (const LightRay& ray : rays)
        if (ray.first < ray.end) reach |= QRect::span(ray.walk[ray.first], ray.walk[ray.end - 1]);
    reach &= QRect(0, 0, canvas.Width(), canvas.Height());
    if (reach.isEmpty()) return;
    const auto doBand = [&](int index) {
        StopIfGivenUp();
        // Bands share no rows, so two threads never get the same pixel. A reach of 70 rows gives
        // bands of 32, 32 and 6.
        band(reach & QRect(reach.left(), reach.top() + index * kBandRows, reach.width(), kBandRows));
    };
    ForEachRow((reach.height() + kBandRows - 1) / kBandRows, doBand, 1);
}

std::pair<int, int> StepsInside(const LightRay& ray, const QRect& area) {
    const QPoint from = ray.walk.From(), way = ray.walk.To() - from;
    const QRect near = area.translated(-from);
    const auto [firstY, endY] = StepsBetween(way.y(), ray.Length(), near.top(), near.bottom());
    if (firstY >= ray.end || endY <= ray.first) return {};
    const auto [firstX, endX] = StepsBetween(way.x(), ray.Length(), near.left(), near.right());
    const qint64 first = std::max({firstX, firstY, qint64(ray.first)});
    const qint64 end = std::min({endX, endY, qint64(ray.end)});
    // A ray that passes beside the area can have its end before its first step; that becomes an
    // empty range, not a reversed one.
    return {static_cast<int>(std::min(first, end)), static_cast<int>(end)};
}

std::vector<RayMark> MarkRays(const LightRays& rays, const QRect& area) {
    const int width = area.width(), left = area.left(), top = area.top();
    std::vector<RayMark> marks(static_cast<size_t>(width) * area.height());
    RayMark* const first = marks.data();
    for (int index = 0; index < std::ssize(rays); ++index)
        TraceRay(rays[index], area, [=](int x, int y, int step) {
            // A later ray overwrites an earlier one, which is what lets rays cover each other.
            first[(y - top) * width + x - left] = {index, step};
        });
    return marks;
}
