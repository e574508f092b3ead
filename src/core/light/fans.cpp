// Two opposite wedges of changing colours, and rays of chance lengths all around.

#include "core/base/geometry.h"
#include "core/color/color_triple.h"
#include "core/light/light_rays.h"
#include "core/light/renderers.h"

namespace {

// The number of table entries, half of them for each of the two transitions.
constexpr int kCycle = 512;

// From red over green to blue.
std::array<QRgb, kCycle> ChromaCycleTable() {
    constexpr QRgb kRed = qRgb(255, 0, 0), kGreen = qRgb(0, 255, 0), kBlue = qRgb(0, 0, 255);
    std::array<QRgb, kCycle> table;
    for (int i = 0; i < kCycle; ++i)
        table[i] = i < 256 ? Lit(kRed, {kGreen, i}) : Lit(kGreen, {kBlue, i - 255});
    return table;
}

// Adds the whole rays to one side of an outline.
void AddRaysToSide(LightRays& rays, QPoint centre, std::span<const QPoint> outline, int side) {
    // The end of a side is left out because the next side starts there, and its ray would be added
    // twice.
    ForEachStep(OutlineSide(outline, side), WalkEnd::Excluded, [&](QPoint rim, int) {
        const Walk walk(centre, rim);
        rays.push_back({walk, 0, walk.Length()});
    });
}

// The rays to the parts of an outline that lie less than `halfWidth` degrees from a direction or its
// opposite.
LightRays WedgeRays(QPoint centre, std::span<const QPoint> outline, int direction, int halfWidth) {
    const QPoint middle = BoxAround(outline).center();
    LightRays rays;
    for (int side = 0; side < std::ssize(outline); ++side) {
        const int off = static_cast<int>(GetAngle(outline[side], middle)) - direction;
        // Directions wrap around, so the difference is also tried after whole and half turns: -345
        // plus 360 is only 15 degrees off, and 170 minus 180 is 10 degrees from the opposite
        // direction.
        const auto isNear = [=](int turn) { return std::abs(off + turn) < halfWidth; };
        if (std::ranges::any_of(std::array{0, 360, 180, -180}, isNear))
            AddRaysToSide(rays, centre, outline, side);
    }
    return rays;
}

// Every tenth ray has all of the noise; between them it swells to a half.
int Ripple(int noise, int ray) {
    const int place = ray % 10;
    // A noise of 100 gives 100, 10, 20, 30, 40, 50, 40, 30, 20, 10 and then 100 again.
    return place == 0 ? noise : noise * std::min(place, 10 - place) / 10;
}

}  // namespace

Status RenderChromaFan(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, size, colorReach, angle, cycling, density, spread, offset, noise] =
        light.Numbers<9>();
    int rx = Share(2 * canvas.Width(), size), ry = Share(2 * canvas.Height(), size);
    // Without stretching, both axes become a quarter of the longer one.
    if (!light.Stretched()) rx = ry = std::max(rx, ry) / 4;
    const int direction = Share(360, angle), cycles = std::max(1, Share(100, cycling));
    const int value = Share(255, brightness), fullPull = Share(255, density);

    LightRays rays = WedgeRays(canvas.centre, EllipseOutline(canvas.centre, rx, ry, direction), direction,
                               Share(90, spread));
    // Counting starts at the number of rays, not at 0, so the ripple's phase depends on it: 23
    // rays begin at place 3.
    int count = static_cast<int>(rays.size());
    for (LightRay& ray : rays) {
        ray.first = Share(ray.Length(), offset) + 1;
        ray.value = Ripple(Share(255, noise), count++);
    }
    const auto table = ChromaCycleTable();
    PaintRays(canvas, rays, [&](const LightRay& ray, int step, QPoint) {
        // Each cycle of colours gets an equal part of the painted steps. With a length of 200,
        // first 1 and 4 cycles the period is 50, and step 75 reads entry 256. The minimum of 1
        // keeps the remainder and division below valid.
        const int length = ray.Length(), period = std::max(1, (length - ray.first + 1) / cycles);
        // Slack grows along the ray, so the light's own colour pulls hardest near the centre and
        // the table shows through further out.
        const int slack = std::min(fullPull, std::max(10, Share(fullPull * step / length, colorReach)));
        const QRgb pulled =
            Lit(table[step % period * kCycle / period], {light.Color(), fullPull - slack + value});
        CColorTriple hsv = CColorTriple::Of(pulled).RgbToHsv();
        // Here `b` holds the value of HSV. Setting it makes all colours equally bright, so the
        // mixing above affects only hue and saturation.
        hsv.b = value;
        // The noise of the ray comes on top of the even strength and dies away towards the rim.
        return Light{hsv.HsvToRgb().ToRgb(), ray.value - ray.value * step / length + value};
    });
    return {};
}

Status RenderRandomFan(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [reach, size, angle, strength, amount] = light.Numbers<5>();
    const int radius = Share(3 * std::max(canvas.Width(), 2 * canvas.Height()), size) / 4;
    const auto outline = EllipseOutline(canvas.centre, radius, radius, Share(360, angle));
    const int last = static_cast<int>(outline.size()) - 1, count = Share(last, amount);

    LightRays rays;
    // With last 40 and count 8 every fifth side gets rays; a count of 0 takes every side. The
    // stride is at least 1 as long as count does not exceed last.
    for (int side = 0; side <= last; side += count > 0 ? last / count : 1)
        AddRaysToSide(rays, canvas.centre, outline, side);
    for (LightRay& ray : rays) {
        const int longest = Share(ray.Length(), reach);
        // The first draw only decides: about half of the rays end at half of `longest`, and the
        // others take a second draw for their length.
        ray.end = canvas.random.Below(longest) < longest / 2 ? longest / 2 : canvas.random.Below(longest);
    }
    const int peak = Share(255, strength);
    PaintRays(canvas, rays, [&](const LightRay& ray, int step, QPoint) {
        return Light{light.Color(), peak * (ray.end - step) / ray.end};
    });
    return {};
}
