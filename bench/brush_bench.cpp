// Painting on a picture of 24 million pixels.

#include "bench.h"
#include "core/base/random.h"
#include "core/brush/brush_stroke.h"
#include "core/brush/brush_tip.h"

// A quick move of the mouse lays about 50 dabs, and a screen shows 60 pictures a second.
void AddRows() {
    Group("A quick move of the mouse: 50 dabs");
    for (const int size : {20, 100, 400}) {
        BrushSettings settings;
        settings.size = size;
        TipSources sources;
        Random random;
        const QImage tip = BuildBrushTip(settings, sources, random);
        std::vector<BrushDab> dabs;
        for (int i = 0; i < 50; ++i) dabs.push_back({{2000 + i, 2000}, 0});
        Change("brush of " + std::to_string(size), {.milliseconds = size > 100 ? 0.0 : 16}, [=](QImage& p) {
            static const CObjSelect everywhere;
            RenderBrushStroke({p, everywhere, Photo()}, tip, settings, dabs, 127);
        });
    }
}
