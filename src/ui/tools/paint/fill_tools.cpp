/*
 * Both tools do their whole work on the press, through ChangeAtOnce, and have no stroke. The
 * region grows from the clicked point in layer coordinates, while the hint afterwards takes the
 * same point in canvas coordinates.
 */
#include "ui/tools/paint/fill_tools.h"

#include "core/base/random.h"
#include "core/brush/brush_texture.h"
#include "core/brush/region_fill.h"
#include "ui/canvas/layer_hints.h"
#include "ui/tools/change_at_once.h"
#include "ui/tools/tip_tool.h"

using namespace Qt::Literals::StringLiterals;

void ToolPaintBucket::Press(const CanvasEvent& event) {
    enum Source { Foreground, Pattern };
    const ToolOptions& options = Options();
    BucketFill fill;
    fill.color = options.foreground;
    fill.mode = options.m_nBucketMode;
    fill.opacity = PercentToByte(options.m_nBucketOpacity);
    if (options.m_nBucketSource == Pattern) {
        Random random;
        fill.pattern = BuildBrushTexture(options.brush, random);
        fill.textureMode = options.brush.textureMode;
        // Leaves before ChangeAtOnce, so without a texture the picture stays untouched.
        if (fill.pattern.isNull()) return;
    }
    // The function holds fill and options by reference, so it has to run before Press returns.
    ChangeAtOnce(View(), u"油漆桶"_s, event.layer, [&](QImage& picture, const CObjSelect& selection) {
        return FillRegion(picture, selection, event.layer, options.m_nBucketTolerance, fill);
    });
    HintBesideLayer(View(), {event.canvas});
}

void ToolMagicEraser::Press(const CanvasEvent& event) {
    ChangeAtOnce(View(), u"魔术橡皮擦"_s, event.layer, [&](QImage& picture, const CObjSelect& selection) {
        return EraseRegion(picture, selection, event.layer, Options().m_nMagicEraserTolerance,
                           PercentToByte(Options().m_nMagicEraserOpacity));
    });
    HintBesideLayer(View(), {event.canvas});
}
