#pragma once

#include <QRect>
#include <functional>
#include <span>
#include <vector>

#include "core/base/ray_fan.h"
#include "core/light/light_model.h"

// Lights are drawn as rays. The picture is cut into bands of rows, and each band follows all rays in their
// order, but only as far as they lie inside it: the result is that of drawing one ray after the other, the
// time that of the visible part, and the scratch memory that of a band.

// The steps `first` … `end` - 1 of a walk.
struct LightRay {
    Walk walk;
    int first = 0;
    int end = 0;
    int value = 0;  // whatever the renderer must remember of this ray

    int Length() const { return walk.Length(); }
};
using LightRays = std::vector<LightRay>;

// Whole rays from `centre` to every pixel of a closed outline, the outline itself left out.
LightRays RaysTo(QPoint centre, std::span<const QPoint> outline);

// The first step of a walk that is no further from `target` than `distance`; the walk ends near the target.
int FirstStepNear(const Walk& walk, QPoint target, int distance);

// The smallest rectangle that holds all points.
QRect BoxAround(std::span<const QPoint> points);

// `band(area)`, on any thread, for the bands of the part of the picture that the rays can reach.
void ForEachRayBand(const LightCanvas& canvas, const LightRays& rays,
                    const std::function<void(const QRect&)>& band);

// The steps of a ray that lie in an area, as first and end.
std::pair<int, int> StepsInside(const LightRay& ray, const QRect& area);

// `visit(x, y, step)` for those steps: the pixels of the walk, found without a division.
template <class Visit>
void TraceRay(const LightRay& ray, const QRect& area, Visit&& visit) {
    const auto [first, end] = StepsInside(ray, area);
    if (first >= end) return;
    const QPoint way = ray.walk.To() - ray.walk.From(), start = ray.walk[first];
    const int length = std::max(1, ray.Length()), wide = std::abs(way.x()), high = std::abs(way.y());
    const int right = way.x() < 0 ? -1 : 1, up = way.y() < 0 ? -1 : 1;
    int x = start.x(), restX = static_cast<int>(qint64(first) * wide % length);
    int y = start.y(), restY = static_cast<int>(qint64(first) * high % length);
    for (int step = first; step < end; ++step) {
        visit(x, y, step);
        restX += wide;
        restY += high;
        const int movesX = -(restX >= length), movesY = -(restY >= length);  // all bits, or none
        restX -= length & movesX;
        restY -= length & movesY;
        x += right & movesX;
        y += up & movesY;
    }
}

// Rays that pile up: a pixel gets `shade(ray, step, pixel)`, a Light, from every step that falls on it.
template <class Shade>
void BlendRays(const LightCanvas& canvas, const LightRays& rays, const Shade& shade) {
    ForEachRayBand(canvas, rays, [&](const QRect& area) {
        const Rows rows = canvas.rows;
        for (const LightRay ray : rays)
            TraceRay(ray, area, [&](int x, int y, int step) {
                rows[y][x] = Lit(rows[y][x], shade(ray, step, QPoint(x, y)));
            });
    });
}

// Which step of which ray fell on a pixel last.
struct RayMark {
    int ray = -1;
    int step = 0;
};

// The marks of an area, row by row.
std::vector<RayMark> MarkRays(const LightRays& rays, const QRect& area);

// Rays that cover each other: a pixel gets its light once, from the last step that falls on it.
template <class Shade>
void PaintRays(const LightCanvas& canvas, const LightRays& rays, const Shade& shade) {
    ForEachRayBand(canvas, rays, [&](const QRect& area) {
        const std::vector<RayMark> marks = MarkRays(rays, area);
        const RayMark* mark = marks.data();
        for (int y = area.top(); y <= area.bottom(); ++y) {
            QRgb* row = canvas.rows[y];
            for (int x = area.left(); x <= area.right(); ++x, ++mark)
                if (mark->ray >= 0) row[x] = Lit(row[x], shade(rays[mark->ray], mark->step, QPoint(x, y)));
        }
    });
}
