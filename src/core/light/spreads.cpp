// Seeds of chance sizes and colours, strewn along a path through the middle of the picture.

#include <numbers>

#include "core/base/geometry.h"
#include "core/color/color_triple.h"
#include "core/light/light_rays.h"
#include "core/light/renderers.h"

namespace {

// From the centre to a point so far beyond the middle of the picture.
Walk SpreadPath(const LightCanvas& canvas, int beyond) {
    const int away = static_cast<int>(GetAngle(canvas.centre, canvas.Middle())) + 180;
    return Walk(canvas.centre, PolarToPoint(canvas.Middle(), away, beyond));
}

// `stamp(place)` along the share `width` of the path around its middle, less than `spacing` steps apart.
template <class Stamp>
void Strew(Random& random, const Walk& path, int width, int spacing, Stamp&& stamp) {
    const int last = std::max(0, path.Length() - 1), span = Share(last, width);
    const int start = std::max(0, last / 2 - span / 2);
    for (int step = start; step <= start + span; step += std::max(1, random.Below(spacing)))
        stamp(path[step]);
}

// The hue of `color`, paler by chance and not too dark.
QRgb SeedColor(Random& random, QRgb color, int saturationCap, int leastValue) {
    const auto [hue, saturation, value] = CColorTriple::Of(color).RgbToHsv();
    const int range = std::max(saturation, 2);
    const int drawn = random.Below(range) > saturationCap ? saturationCap : random.Below(range);
    return CColorTriple{hue, drawn, std::max(leastValue, value)}.HsvToRgb().ToRgb();
}

// The rays of a seed of full size, and how the strength rises along them.
struct SeedTemplate {
    LightRays rays;
    int fullSize = 1;
    int leastStrength = 0;
    int rise = 0;

    void Stamp(LightCanvas& canvas, QPoint shift, int size, QRgb color) const {
        LightRays placed = rays;
        for (LightRay& ray : placed) {
            ray.walk = Walk(ray.walk.From() + shift, ray.walk.To() + shift);
            ray.end = std::min(ray.end, static_cast<int>(qint64(size) * ray.Length() / fullSize));
        }
        PaintRays(canvas, placed, [&](const LightRay& ray, int step, QPoint) {
            return Light{color, leastStrength + step * rise / ray.Length()};
        });
    }
};

// On a circle that runs through `start` and has its centre in the direction `angle` from there. Corners that
// fall on half a pixel go another way than those of RegularPolygon.
std::vector<QPoint> SeedCorners(QPoint start, int radius, int angle, int sides) {
    const QPoint centre = PolarToPoint(start, angle, radius), way = centre - start;
    std::vector<QPoint> corners;
    for (int i = 1; i <= sides; ++i) {
        const double turn = std::atan2(way.y(), way.x()) + 2 * std::numbers::pi * i / sides;
        corners.push_back(centre + (radius * QPointF(std::cos(turn), std::sin(turn))).toPoint());
    }
    return corners;
}

}  // namespace

Status RenderCircleSpread(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, size, width, amount, variation, height, colorfulness] = light.Numbers<7>();
    int wide = std::max(10, Share(canvas.Width() / 4, size)),
        high = std::max(10, Share(canvas.Height() / 4, size));
    if (!light.Stretched()) wide = high = std::min(wide, high);
    const int cap = std::max(4, Share(100, colorfulness));
    const int leastSize = std::max(4, Share(100, height)), baseSize = std::max(4, wide - variation);
    const QPoint origin(wide / 2, high / 2);
    const SeedTemplate seed{RaysTo(origin, EllipseOutline(origin, origin.x(), origin.y())), wide, cap,
                            std::max(4, Share(150, brightness))};

    Random& random = canvas.random;
    const Walk path = SpreadPath(canvas, GetDistance(canvas.Middle(), canvas.centre));
    Strew(random, path, width, (path.Length() - 1) / std::clamp(Share(20, amount), 4, 15), [&](QPoint place) {
        const QRgb color = SeedColor(random, light.Color(), cap, cap);
        const bool tooSmall = baseSize + random.Below(variation) < leastSize;
        seed.Stamp(canvas, place - origin, tooSmall ? leastSize : baseSize + random.Below(variation), color);
    });
    return {};
}

Status RenderPolygonSpread(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [smallest, size, width, angle, amount, sides, unread, brightness, colorfulness] =
        light.Numbers<9>();
    const int radius = Share(std::min(canvas.Width(), canvas.Height()), size) / 4;
    if (radius == 0) return {};
    const int leastSize = std::max(1, Share(radius, smallest));
    const auto polygon = SeedCorners(canvas.Middle(), radius, Share(180, angle), sides);
    const QPoint corner = BoxAround(polygon).topLeft();
    const SeedTemplate seed{RaysTo(canvas.Middle(), polygon), radius, 50, 30};

    Random& random = canvas.random;
    const Walk path = SpreadPath(canvas, Share(std::max(canvas.Width(), canvas.Height()), width) / 2);
    const int spacing = std::max(4, (path.Length() - 1) / std::max(4, Share(50, amount)));
    Strew(random, path, width, spacing, [&](QPoint place) {
        const QRgb color = SeedColor(random, light.Color(), Share(255, colorfulness), Share(255, brightness));
        seed.Stamp(canvas, place - corner, leastSize + random.Below(radius - leastSize), color);
    });
    return {};
}
