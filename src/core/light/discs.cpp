// Ellipses whose strength rises, stays and falls along every ray.

#include "core/base/geometry.h"
#include "core/light/light_rays.h"
#include "core/light/renderers.h"

namespace {

// The semi-axes of an ellipse, and how much of the first one its inner and its middle zone take.
struct Zones {
    // In what ZonesOf returns, this is the sum of three zones; the outer one has no field, being
    // what the other two leave of the radius.
    int rx = 0;
    int ry = 0;
    int inner = 0;
    int middle = 0;

    // The same zones in steps of a ray.
    int Inner(const LightRay& ray) const { return Steps(inner, ray); }
    int Middle(const LightRay& ray) const { return Steps(middle, ray); }
    // Widths are measured along the first semi-axis and scaled to the ray: with rx 200, a width of
    // 50 takes 30 steps of a ray of 120. An ellipse without width has no zones, which also avoids
    // a division by zero.
    int Steps(int width, const LightRay& ray) const {
        return rx > 0 ? static_cast<int>(qint64(width) * ray.Length() / rx) : 0;
    }
};

// The zones of a disc or an ellipse; none of them is wider than the picture's half divided by `divisor`.
Zones ZonesOf(const LightCanvas& canvas, const LightComponentSettings& light, int divisor) {
    // Numbers are taken by position, so the unused names are needed to reach the three zone widths
    // at the end.
    const auto [brightness, size, softness, angle, offset, width, inner, middle, outer] = light.Numbers<9>();
    int halfWidth = canvas.Width() / 2, halfHeight = canvas.Height() / 2;
    if (!light.Stretched()) halfWidth = halfHeight = std::min(halfWidth, halfHeight);
    const auto zone = [&](int half, int setting) { return Share(Share(half / divisor, setting), size); };
    const auto radius = [&](int half) { return zone(half, inner) + zone(half, middle) + zone(half, outer); };
    return {radius(halfWidth), radius(halfHeight), zone(halfWidth, inner), zone(halfWidth, middle)};
}

// Rises from 0 to `peak` until step `risen`, stays so until step `falls`, and is 0 again at `length`.
int Plateau(int step, int risen, int falls, int length, int peak) {
    // With risen 10, falls 30, length 50 and peak 200, step 5 gives 100, step 20 gives 200 and
    // step 40 gives 100. While step stays within length, neither division can meet a zero.
    if (step > falls) return peak * (length - step) / (length - falls);
    return step < risen ? step * peak / risen : peak;
}

int ZoneStrength(const Zones& zones, const LightRay& ray, int step, int peak) {
    const int inner = zones.Inner(ray);
    // The centre belongs to every ray and stays dark; with an inner zone of 0 it would otherwise
    // get the full peak.
    return step == 0 ? 0 : Plateau(step, inner, inner + zones.Middle(ray), ray.Length(), peak);
}

LightRays DiscRays(QPoint centre, int rx, int ry, int angle) {
    return RaysTo(centre, EllipseOutline(centre, rx, ry, Share(360, angle)));
}

// The reflections in the lens, beyond the middle of the picture as seen from the light.
void PaintGhosts(LightCanvas& canvas, const Zones& zones, int angle, QRgb color) {
    constexpr QRgb kLime = qRgb(180, 200, 40), kBrown = qRgb(118, 100, 30);
    // With the light exactly in the middle the distance is 0, and all three ghosts are centred
    // there too.
    const int away = static_cast<int>(GetAngle(canvas.centre, canvas.Middle())) + 180;
    const int distance = GetDistance(canvas.centre, canvas.Middle());
    // For a distance of 400 the ghosts lie 300, 433 and 800 pixels beyond the middle, the second
    // with a quarter of the axes.
    const auto ghost = [&](double beyond, int divisor) {
        return DiscRays(PolarToPoint(canvas.Middle(), away, beyond), zones.rx / divisor, zones.ry / divisor,
                        angle);
    };
    PaintRays(canvas, ghost(distance * 0.75, 1), [&](const LightRay& ray, int step, QPoint) {
        const int inner = zones.Inner(ray);
        // Lime fades from 180 at the ghost's centre to 0 at the end of the inner zone; the rest is
        // a faint, even tint of the light's own colour.
        return step <= inner ? Light{kLime, (inner - step) * 180 / std::max(1, inner)} : Light{color, 18};
    });
    PaintRays(canvas, ghost(distance * 0.75 + distance / 3.0, 4), [&](const LightRay&, int, QPoint) {
        return Light{kBrown, 128 / 3};
    });
    PaintRays(canvas, ghost(2 * distance, 1), [&](const LightRay& ray, int step, QPoint) {
        return Light{kBrown, step <= zones.Middle(ray) ? 48 : 24};
    });
}

// Lights near the border of the picture are drawn up to 10 % smaller.
int Shrunk(int radius, int centre, int middle) {
    if (middle == 0) return radius;
    // A radius of 100 with the light 50 away from a middle of 100 becomes 95. Radii below 10 do
    // not shrink, as radius / 10 is then 0.
    return static_cast<int>(radius - double(std::abs(centre - middle)) * (radius / 10) / middle);
}

}  // namespace

Status RenderDiscDefocus(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, size, softness, angle, hole] = light.Numbers<5>();
    int rx = Share(canvas.Width() / 2, size), ry = Share(canvas.Height() / 2, size);
    if (!light.Stretched()) rx = ry = std::max(rx, ry);
    // The hole is added to the radius, so a larger one pushes the ring outwards instead of eating
    // into it.
    const Zones zones{rx + Share(rx, hole), ry + Share(ry, hole), Share(rx, hole)};
    const int peak = Share(255, brightness);

    LightRays rays = DiscRays(canvas.centre, zones.rx, zones.ry, angle);
    // Rays start just past the hole, which stays unpainted. The painter gets the size of the hole
    // back from `first`, so the two must change together.
    for (LightRay& ray : rays) ray.first = zones.Inner(ray) + 1;
    PaintRays(canvas, rays, [&](const LightRay& ray, int step, QPoint) {
        const int holeSteps = ray.first - 1, ring = ray.Length() - holeSteps,
                  bright = Share(ring * 3 / 4, size);
        // Steps count from the edge of the hole: the light rises over a part of the first half of
        // `bright`, holds until `bright` and is gone at the end of the ring.
        return Light{light.Color(),
                     Plateau(step - holeSteps, Share(bright / 2, softness), bright, ring, peak)};
    });
    return {};
}

Status RenderDisc(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, size, unread, angle] = light.Numbers<4>();
    // A divisor of 3 keeps the three zones together within half the picture; RenderEllipse passes
    // 1 and so can grow larger.
    const Zones zones = ZonesOf(canvas, light, 3);
    const int peak = Share(255, brightness);
    PaintRays(canvas, DiscRays(canvas.centre, zones.rx, zones.ry, angle),
              [&](const LightRay& ray, int step, QPoint) {
                  return Light{light.Color(), ZoneStrength(zones, ray, step, peak)};
              });
    PaintGhosts(canvas, zones, angle, light.Color());
    return {};
}

Status RenderEllipse(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, size, unread, angle] = light.Numbers<4>();
    const QPoint middle = canvas.Middle();
    Zones zones = ZonesOf(canvas, light, 1);
    // Only the axes shrink. The zone widths stay, so the inner and middle zones take a slightly
    // larger part of each ray and the outer one gives way.
    zones.rx = Shrunk(zones.rx, canvas.centre.x(), middle.x());
    zones.ry = Shrunk(zones.ry, canvas.centre.y(), middle.y());
    // The distance from the middle to the corner at 0, 0. Strength falls with the distance from
    // the middle and reaches 0 that far out, while the colour is brightened by the strength before
    // this fading.
    const int peak = Share(255, brightness), fade = std::max(1, GetDistance(middle, {}));
    PaintRays(canvas, DiscRays(canvas.centre, zones.rx, zones.ry, angle),
              [&](const LightRay& ray, int step, QPoint pixel) {
                  const int strength = ZoneStrength(zones, ray, step, peak);
                  return Light{Brightened(light.Color(), strength),
                               strength * (fade - GetDistance(middle, pixel)) / fade};
              });
    return {};
}
