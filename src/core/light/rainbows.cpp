// A rainbow on the outer part of the rays: over an arc of an ellipse, or all around it.

#include "core/base/geometry.h"
#include "core/effect/stop_colors.h"
#include "core/light/light_rays.h"
#include "core/light/renderers.h"

namespace {

constexpr int kQuietPeriod = 19;  // from here on there is no noise

// The bands from red to blue, washed towards grey and then towards the light's own colour.
std::vector<QRgb> RainbowBands(const LightComponentSettings& light) {
    const auto [brightness, size, softness, colorfulness] = light.Numbers<4>();
    const int count = std::max(2, Share(255, softness));
    const int grey = 255 * (kFullSetting - colorfulness) / kFullSetting;
    std::vector<QRgb> bands = BuildStopColourTable(count, count,
                                                   {{0.0, qRgb(255, 0, 0)},
                                                    {0.2, qRgb(255, 255, 0)},
                                                    {0.4, qRgb(0, 255, 0)},
                                                    {0.6, qRgb(0, 255, 255)},
                                                    {0.8, qRgb(0, 0, 255)},
                                                    {1.0, qRgb(0, 0, 255)}});
    for (QRgb& band : bands)
        band = Lit(Lit(band, {qRgb(grey, grey, grey), grey}), {light.Color(), Share(255, brightness)});
    return bands;
}

// The rays to an arc that turns with the centre around the middle of the picture. Their value is their
// strength.
LightRays RainbowRays(LightCanvas& canvas, const LightComponentSettings& light, int start, int end) {
    const auto [brightness, size, softness, colorfulness, density, noise] = light.Numbers<6>();
    int rx = Share(canvas.Width() / 2 * 3, size) / 2, ry = Share(canvas.Height() * 3, size) / 2;
    if (!light.Stretched()) rx = ry = std::min(rx, ry);
    const int turn = static_cast<int>(GetAngle(canvas.centre, canvas.Middle()));
    const auto outline = EllipseOutline(canvas.centre, rx * size / 100, ry * size / 100, turn, start, end);

    const int period = std::max(1, Share(20, kFullSetting - noise));
    int strength = Share(255, density);
    const OutlineEnds ends = end - start == 360 ? OutlineEnds::Closed : OutlineEnds::Open;
    LightRays rays;
    ForEachRay(canvas.centre, outline, ends, WalkEnd::Excluded, [&](const Walk& walk) {
        if (period < kQuietPeriod && (rays.size() + 1) % period == 0) strength = canvas.random.Below(255);
        rays.push_back({walk, 0, walk.Length(), strength});
    });
    return rays;
}

// The strength falls to nothing at the rim: from the centre on, or from where the rainbow begins.
enum class Fade { FromCentre, FromBand };

void PaintRainbow(LightCanvas& canvas, const LightRays& rays, const std::vector<QRgb>& bands, Fade fade) {
    const int count = static_cast<int>(bands.size());
    PaintRays(canvas, rays, [&](const LightRay& ray, int step, QPoint) {
        const int from = fade == Fade::FromBand ? ray.first : 0;
        return Light{bands[(step - ray.first) * count / (ray.end - ray.first)],
                     ray.value - ray.value * (step - from) / (ray.end - from)};
    });
}

}  // namespace

Status RenderRainbowFan(LightCanvas& canvas, const LightComponentSettings& light) {
    const int halfArc = Share(90, light.Numbers<7>().back());
    LightRays rays = RainbowRays(canvas, light, 90 - halfArc, 90 + halfArc);
    for (LightRay& ray : rays) ray.first = ray.Length() / 2;
    PaintRainbow(canvas, rays, RainbowBands(light), Fade::FromCentre);
    return {};
}

Status RenderColourRing(LightCanvas& canvas, const LightComponentSettings& light) {
    const int bandLength = light.Numbers<7>().back();
    LightRays rays = RainbowRays(canvas, light, 0, 360);
    for (LightRay& ray : rays) ray.first = Share(ray.Length(), kFullSetting - bandLength);
    PaintRainbow(canvas, rays, RainbowBands(light), Fade::FromBand);
    return {};
}
