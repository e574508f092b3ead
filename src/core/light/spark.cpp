// Short pieces of rays, of chance places, lengths and strengths.

#include "core/light/light_rays.h"
#include "core/light/renderers.h"

// The chance values are all drawn while the sparks are collected, before BlendRays, because its
// bands may run on any thread and would use the generator in no fixed order.
Status RenderSpark(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, size, amount] = light.Numbers<3>();
    int rx = Share(canvas.Width() / 2 * 3, size) / 2, ry = Share(canvas.Height() * 3, size) / 2;
    if (!light.Stretched()) rx = ry = std::min(rx, ry);
    const auto outline = EllipseOutline(canvas.centre, rx, ry);
    const int last = static_cast<int>(outline.size()) - 1;
    // With 800 sides and amount 50, 200 sides are wanted, so every fourth is taken.
    const int stride =
        std::max(1, static_cast<int>(last / std::max(1.0, double(last) * amount / kFullSetting)));

    LightRays sparks;  // their value is the strength in their middle
    for (int side = 0; side < last; side += stride)
        ForEachStep(OutlineSide(outline, side), WalkEnd::Excluded, [&](QPoint rim, int) {
            const Walk walk(canvas.centre, rim);
            const int starts = std::abs(walk.Length() - 10), lengths = walk.Length() / 3;
            // A walk of exactly 10 steps, or of fewer than 3, leaves an empty range to draw from.
            if (starts == 0 || lengths == 0) return;
            const int peak = canvas.random.Below(Share(255, brightness));
            const int start = canvas.random.Below(starts);
            sparks.push_back({walk, start, start + canvas.random.Below(lengths), peak});
        });
    BlendRays(canvas, sparks, [&](const LightRay& spark, int step, QPoint) {
        // Full in the middle, about half at the ends: steps 20 to 29 with value 100 get 100 at
        // step 25 and 50 at step 20. An empty spark has no steps, so `length` is not 0 here.
        const int length = spark.end - spark.first, fromMiddle = std::abs(step - spark.first - length / 2);
        return Light{light.Color(), spark.value - fromMiddle * spark.value / length};
    });
    return {};
}
