// A band of red, yellow and blue inside an ellipse, which fades from the middle of the picture.

#include "core/base/geometry.h"
#include "core/light/light_rays.h"
#include "core/light/renderers.h"

namespace {

constexpr int kLeastWhiteness = 168;

// A ray is three pixels wide: it is drawn once from each pixel around its start.
constexpr QPoint kNeighbours[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {0, 0},
                                  {1, 0},   {-1, 1}, {0, 1},  {1, 1}};

QRgb BandColor(int depth, int bandDepth) {
    const int third = bandDepth / 3;
    return depth <= third ? qRgb(255, 0, 0) : depth <= 2 * third ? qRgb(255, 255, 0) : qRgb(0, 0, 255);
}

}  // namespace

Status RenderFadingHalo(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, size] = light.Numbers<2>();
    const QPoint middle = canvas.Middle();
    int rx = Share(middle.x(), size), ry = Share(middle.y(), size);
    if (!light.Stretched()) rx = ry = std::min(rx, ry);
    const int peak = Share(255, brightness), bandDepth = std::max(rx, ry) / 10;
    const int fade = std::max(1, std::min(middle.x(), middle.y()));

    LightRays rays;
    for (const LightRay& ray : RaysTo(canvas.centre, EllipseOutline(canvas.centre, rx, ry)))
        for (int i = 0; i < std::ssize(kNeighbours); ++i) {
            const Walk walk(canvas.centre + kNeighbours[i], ray.walk.To() + kNeighbours[i]);
            rays.push_back({walk, FirstStepNear(walk, ray.walk.To(), bandDepth), walk.Length() + 1, i});
        }
    PaintRays(canvas, rays, [&](const LightRay& ray, int, QPoint pixel) {
        const QRgb color = BandColor(GetDistance(pixel, ray.walk.To() - kNeighbours[ray.value]), bandDepth);
        const int strength = peak - GetDistance(pixel, middle) * peak / fade;
        return Light{Brightened(color, std::clamp(strength, kLeastWhiteness, 255)), strength};
    });
    return {};
}
