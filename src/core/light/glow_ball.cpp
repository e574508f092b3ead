// A ball that is white in its core and fades towards its rim, and a soft ring further out.

#include "core/base/geometry.h"
#include "core/light/light_rays.h"
#include "core/light/renderers.h"

namespace {

// The strength still falls to 0 at the rim, but the colour is never whitened by less than this.
constexpr int kLeastWhiteness = 178;
// With fewer outline points the renderer reports failure.
constexpr size_t kLeastOutlinePoints = 6;

// These rays take in the rim.
LightRays RaysOntoRim(QPoint centre, std::span<const QPoint> outline) {
    LightRays rays = RaysTo(centre, outline);
    // The end of a ray is exclusive, so one more step reaches the rim pixel.
    for (LightRay& ray : rays) ++ray.end;
    return rays;
}

// `core` is the share of the way to the rim over which the strength falls to that same share of the whole.
void PaintBall(LightCanvas& canvas, std::span<const QPoint> outline, int core, QRgb color) {
    LightRays rays = RaysOntoRim(canvas.centre, outline);
    // Measured once for each ray and carried in `value`, since the painter needs it at every
    // pixel.
    for (LightRay& ray : rays) ray.value = GetDistance(ray.walk.To(), canvas.centre);
    const int rimStrength = Share(255, core);
    PaintRays(canvas, rays, [&](const LightRay& ray, int, QPoint pixel) {
        // The minimum of 1 keeps the division inside the core valid when `core` is 0.
        const int rimDistance = ray.value, coreRadius = std::max(1, Share(rimDistance, core));
        const int distance = GetDistance(pixel, canvas.centre);
        // With rimDistance 100, coreRadius 50 and rimStrength 127, the centre gets 255, distance
        // 50 gets 127, distance 75 gets 63 and the rim 0. Both slopes meet at the core's edge, so
        // no step shows.
        const int strength = distance > coreRadius
                                 ? (rimDistance - distance) * rimStrength / (rimDistance - coreRadius)
                                 : rimStrength + (coreRadius - distance) * (255 - rimStrength) / coreRadius;
        return Light{Brightened(color, std::max(strength, kLeastWhiteness)), strength};
    });
}

// A band inside the outline, strongest half way across.
void PaintRing(LightCanvas& canvas, std::span<const QPoint> outline, int softness, Light peak) {
    LightRays rays = RaysOntoRim(canvas.centre, outline);
    for (LightRay& ray : rays) {
        ray.value = std::max(1, Share(GetDistance(ray.walk.To(), canvas.centre), softness));
        // Skips the steps further in than the band is thick, where the falling slope would go
        // below 0.
        ray.first = FirstStepNear(ray.walk, ray.walk.To(), ray.value);
    }
    PaintRays(canvas, rays, [&](const LightRay& ray, int, QPoint pixel) {
        const int thickness = ray.value, half = thickness / 2, depth = GetDistance(pixel, ray.walk.To());
        // A thickness of 20 and a peak of 128 give 0 at the rim, 64 at depth 5, 128 at depth 10
        // and 64 again at 15.
        const int strength = depth > half
                                 ? peak.strength - (depth - half) * peak.strength / (thickness - half)
                                 : depth * peak.strength / std::max(1, half);
        return Light{peak.color, strength};
    });
}

}  // namespace

Status RenderGlowBall(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [ringBrightness, size, ringSoftness, ringSize, gamma] = light.Numbers<5>();
    const auto [ringColor, ballColor] = light.colors;
    const bool hasRing = light.flags[1];
    int width = canvas.Width(), height = canvas.Height();
    if (!light.Stretched()) width = height = std::max(width, height);

    const auto ball = EllipseOutline(canvas.centre, Share(width, size) / 2, Share(height, size) / 2);
    // Checked before any painting, so a failure leaves the canvas as it was.
    if (ball.size() < kLeastOutlinePoints) return Status::Failed(QStringLiteral("构建失败"));
    // The setting is turned round: a higher gamma makes the core smaller and the strength at its
    // edge lower.
    PaintBall(canvas, ball, kFullSetting - gamma, ballColor);

    if (hasRing) {
        // These radii are not halved as the ball's are, so at equal settings the ring is twice as
        // wide.
        const auto ring = EllipseOutline(canvas.centre, std::max(1, Share(width, ringSize)),
                                         std::max(1, Share(height, ringSize)));
        PaintRing(canvas, ring, ringSoftness, {ringColor, Share(128, ringBrightness)});
    }
    return {};
}
