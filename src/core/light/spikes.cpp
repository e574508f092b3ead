// Lights of straight rays that pile up around the centre.

#include "core/base/geometry.h"
#include "core/light/light_rays.h"
#include "core/light/renderers.h"

namespace {

// From the centre to the corner that is furthest from it.
int CornerDistance(const LightCanvas& canvas) {
    // In a picture of 400 x 300 with the centre at (100, 75) the offset is (300, 225), towards the
    // opposite corner.
    const QPoint c = canvas.centre;
    return GetDistance(
        {}, QPoint(std::max(c.x(), canvas.Width() - c.x()), std::max(c.y(), canvas.Height() - c.y())));
}

// Spikes towards `count` places on each border of the picture. Their value is how far they reach.
LightRays BorderSpikes(const LightCanvas& canvas, int count, int reach) {
    LightRays rays;
    const auto add = [&](int x, int y) {
        const Walk walk(canvas.centre, {x, y});
        // The end is one past the last step, so the step at full reach is still drawn; at
        // kFullSetting that is the border pixel.
        const int steps = Share(walk.Length(), reach);
        rays.push_back({walk, 0, steps + 1, steps});
    };
    const int width = canvas.Width(), height = canvas.Height();
    // The whole-number division can give a few more places than `count`: height 300 and count 7
    // make a stride of 42 and 8 rows. `count` must not be 0. The corner (0, 0) gets a ray from
    // both loops.
    for (int y = 0; y < height; y += std::max(1, height / count)) {
        add(0, y);
        add(width - 1, y);
    }
    for (int x = 0; x < width; x += std::max(1, width / count)) {
        add(x, 0);
        add(x, height - 1);
    }
    return rays;
}

// Spikes of chance lengths towards every fourth point of an outline.
LightRays RandomSpikes(LightCanvas& canvas, std::span<const QPoint> outline) {
    constexpr int kShort = 3;
    LightRays rays;
    // Written as i + 1 < size, so that an empty outline does not wrap around below zero; the last
    // point is left out.
    for (size_t i = 0; i + 1 < outline.size(); i += 4) {
        const Walk walk(canvas.centre, outline[i]);
        if (walk.Length() == 0) continue;
        // Walks of up to 3 steps come out short whatever is drawn. For the others a second,
        // separate draw sets the length.
        const bool isShort = canvas.random.Below(walk.Length()) < kShort;
        rays.push_back({walk, 0, isShort ? kShort : canvas.random.Below(walk.Length())});
    }
    return rays;
}

// `visit(ray)` for the rays to one side of an outline, both of its corners included.
template <class Visit>
void ForEachRayToSide(QPoint centre, std::span<const QPoint> outline, int side, Visit&& visit) {
    // Two sides that meet share a corner, so its ray is visited twice and BlendRays lights those
    // pixels twice.
    ForEachStep(OutlineSide(outline, side), WalkEnd::Included,
                [&](QPoint rim, int) { visit(Walk(centre, rim)); });
}

// The colour for each strength up to 255, its whiteness held between two limits.
std::array<QRgb, 256> BrightenedColors(QRgb color, int least, int most) {
    // Mixing with white once for each strength saves doing it for every pixel. With limits 128 and
    // 200, strength 40 takes the colour of 128.
    std::array<QRgb, 256> colors;
    for (int i = 0; i < 256; ++i) colors[i] = Brightened(color, std::clamp(i, least, most));
    return colors;
}

}  // namespace

// Three sets of rays pile up: spikes to the borders, evenly spaced ones to a circle, and chance
// ones to the same circle. The first two fade by distance from the centre, the last by steps along
// the ray.
Status RenderSpikyBall(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [reach, strength, angle, amount] = light.Numbers<4>();
    // At least 10, so that density / 10 below gives BorderSpikes a count of 1 or more.
    const int peak = Share(255, strength), density = std::max(amount, 10);
    const int radius = Share(CornerDistance(canvas), reach);
    const auto outline = EllipseOutline(canvas.centre, radius, radius, Share(360, angle));
    const int last = static_cast<int>(outline.size()) - 1;

    LightRays spikes = BorderSpikes(canvas, density / 10, reach);
    // With 800 sides and density 100 the stride is 32, which makes 25 spikes.
    for (int i = 0; i < last; i += std::max(1, last * 4 / density)) {
        const Walk walk(canvas.centre, outline[i]);
        spikes.push_back({walk, 0, walk.Length() + 1, radius});
    }
    BlendRays(canvas, spikes, [&](const LightRay& ray, int, QPoint pixel) {
        const int length = std::max(1, ray.value);
        return Light{light.Color(), peak * (length - GetDistance(pixel, canvas.centre)) / length};
    });
    BlendRays(canvas, RandomSpikes(canvas, outline), [&](const LightRay& ray, int step, QPoint) {
        // Only steps below `end` get here, so a spike drawn with length 0 never divides by it.
        // With peak 200 and end 50 the last step still has strength 4.
        return Light{light.Color(), peak - step * peak / ray.end};
    });
    return {};
}

Status RenderPolygonSpikyBall(LightCanvas& canvas, const LightComponentSettings& light) {
    constexpr int kTeeth = 12;
    const auto [brightness, unread, angle] = light.Numbers<3>();
    const qint64 radius = Share(CornerDistance(canvas), brightness);
    if (radius == 0) return {};
    const int longer = std::max(canvas.Width(), canvas.Height());
    const auto along = [&](int side) {
        // The longer border gets the full radius: 400 x 300 with radius 100 gives 100 and 75.
        // `radius` is 64 bits wide so that the product can't overflow.
        return static_cast<int>(light.Stretched() ? side * radius / longer : radius);
    };
    const auto outline =
        EllipseOutline(canvas.centre, along(canvas.Width()), along(canvas.Height()), Share(360, angle));
    const int sides = static_cast<int>(outline.size());
    // Rays lose two steps from one side to the next and jump back to full length at each new
    // tooth. With 361 sides a tooth is 30 sides long, so its last ray is 58 steps shorter. Up to
    // 12 sides make a single tooth, and the length is never 0 for the remainder below.
    const int tooth = sides > kTeeth ? (sides - 1) / kTeeth : sides;

    LightRays rays;
    for (int side = 0; side < sides; ++side)
        ForEachRayToSide(canvas.centre, outline, side, [&](const Walk& walk) {
            const int lit = std::max(3, walk.Length() - 2 * (side % tooth));
            rays.push_back({walk, 0, std::min(lit, walk.Length() + 1), lit});
        });
    const int peak = Share(255, brightness);
    const auto colors = BrightenedColors(light.Color(), 128, 200);
    BlendRays(canvas, rays, [&](const LightRay& ray, int step, QPoint) {
        // `step` stays below `ray.value`, so the strength lies between 0 and `peak`, which is at
        // most 255 and so a valid index into the table.
        const int strength = peak - step * peak / ray.value;
        return Light{colors[strength], strength};
    });
    return {};
}

Status RenderStarFilter(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, size, unread, angle, amount, width] = light.Numbers<6>();
    const int radius = Share(CornerDistance(canvas), size);
    const auto outline = EllipseOutline(canvas.centre, radius, radius, Share(360, angle));
    const int last = static_cast<int>(outline.size()) - 1, arms = Share(last, amount);
    // Also keeps the division below from a zero. With `last` 360 and amount 10 there are 18 arms,
    // one every 20 sides.
    if (arms == 0) return {};
    // The arm width grows with the radius: radius 400 and width 100 give 50, and a period of 20
    // then gives 5, so sides 0 to 5 of each period are drawn.
    const int period = last / arms, armWidth = Share(period, Share(radius, width) / 4);

    LightRays rays;
    for (int side = 0; side <= last; ++side)
        if (side % period <= armWidth)
            ForEachRayToSide(canvas.centre, outline, side, [&](const Walk& walk) {
                rays.push_back({walk, 0, walk.Length() + 1});
            });
    // The inner share can exceed kFullSetting: brightness 200 gives 255, and the peak becomes 325.
    // Near the centre the light so goes beyond its colour, and only the index into the table is
    // held to 255.
    const int peak = Share(255, Share(255, brightness));
    const auto colors = BrightenedColors(light.Color(), 158, 255);
    BlendRays(canvas, rays, [&](const LightRay& ray, int step, QPoint) {
        // The length that the fall is measured by shrinks within each period and then springs
        // back, which makes the arm flicker along its way. With peak 200, length 100 and period
        // 20, step 59 has strength 55 and step 60 has 80. The lower limits prevent a division by
        // zero and a negative index.
        const int strength = std::max(0, peak - step * peak / std::max(3, ray.Length() - step % period));
        return Light{colors[std::min(strength, 255)], strength};
    });
    return {};
}
