/*
 * Roughens brush tips and lays textures into them, using the same block-breaking and scattering
 * for both, each by its own settings. BuildBrushTip calls ShapeTip first, then TextureTip, and
 * cuts the ellipse only afterwards, so both work on the whole square. The loaded texture stays in
 * TipSources for later calls.
 */
#include "core/brush/brush_texture.h"

#include <algorithm>

#include "core/adjust/recolor.h"
#include "core/blend/modes.h"
#include "core/brush/brush_tip.h"
#include "core/color/color_triple.h"
#include "core/effect/mosaic.h"
#include "core/effect/outline_image.h"
#include "core/effect/scatter.h"
#include "core/file/load_picture.h"
#include "core/picture/mix_colors.h"
#include "core/picture/picture.h"
#include "core/picture/pixel_pass.h"

namespace {

void BreakIntoBlocks(QImage& picture, int mapping) {
    if (mapping <= 0) return;
    // A tenth of the mapping, but at least two pixels: 25 gives blocks of 2, 60 gives 6.
    const int block = std::max(2, mapping * 10 / 100);
    GlassBlocksRowImage(picture, block, block);
}

void Weather(QImage& texture, const BrushSettings& settings, Random& random) {
    if (settings.diffuse > 10) DiffuseImage(texture, settings.diffuse / 25, random);
    BreakIntoBlocks(texture, settings.textureMapping);
}

}  // namespace

void ShapeTip(QImage& tip, const BrushSettings& settings, Random& random) {
    BreakIntoBlocks(tip, settings.mapping);
    if (settings.jitter > 0) DiffuseImage(tip, settings.jitter * 60 / 100, random);
    // From 100 on, the divisor `soft` below would be 0 or less, so a threshold takes its place.
    if (settings.hardness >= 100)
        Threshold(tip, 0);
    else if (settings.hardness > 0)
        ChangePixels(tip, [soft = 100 - settings.hardness](QRgb pixel) {
            // Greys are stretched until the upper ones clip to white: at a hardness of 75, `soft`
            // is 25, so 20 becomes 80 and 64 or more becomes 255.
            const int level = std::min(255, MeanGrey(pixel) * 100 / soft);
            return WithAlphaOf(qRgb(level, level, level), pixel);
        });
}

void TextureTip(QImage& tip, const BrushSettings& settings, TipSources& sources, Random& random) {
    if (settings.textureMode == BrushSettings::NoTexture || settings.texturePath.isEmpty()) return;
    // A texture that failed to load stays null, so the next call tries its file again.
    if (sources.texturePath != settings.texturePath || sources.texture.isNull()) {
        sources.texturePath = settings.texturePath;
        sources.texture = QImage();
        if (auto loaded = LoadPicture(settings.texturePath)) sources.texture = loaded->picture;
    }
    if (sources.texture.isNull()) return;
    QImage texture =
        ToPicture(sources.texture.scaled(tip.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    // Only the scaled copy is weathered; the one in `sources` stays as it was loaded for the next
    // dab.
    Weather(texture, settings, random);
    const bool outline = settings.textureMode == BrushSettings::Outline;
    if (outline) texture = CreateOutlineImage(texture);
    const int kept = PercentToByte(settings.diffuse);
    const ConstRows from = ReadRows(texture);
    const Rows to = WriteRows(tip);
    for (int y = 0; y < tip.height(); ++y) {
        for (int x = 0; x < tip.width(); ++x) {
            QRgb& pixel = to[y][x];
            // Black places of the tip take no texture, which keeps its shape.
            if (qRed(pixel) == 0 || qGreen(pixel) == 0 || qBlue(pixel) == 0) continue;
            const QRgb s = from[y][x];
            if (outline) {
                pixel = WithAlphaOf(MixColorsRoundedBack(s, pixel, kept), pixel);
                continue;
            }
            // Unlike an outline, these modes drop the tip's own level and put the texture's in its
            // place.
            const CColorTriple hsv = CColorTriple::Of(s).RgbToHsv();
            if (settings.textureMode == BrushSettings::Saturation)
                pixel = qRgba(hsv.g, hsv.g, hsv.g, qAlpha(pixel));
            else if (settings.textureMode == BrushSettings::Brightness)
                pixel = qRgba(hsv.b, hsv.b, hsv.b, qAlpha(pixel));
            else
                pixel = s;
            if (settings.textureBlend > 1) pixel = BlendPixel(settings.textureBlend, pixel, s, 128);
        }
    }
}

// The texture keeps its own size and is not cached. The path alone decides whether there is one:
// NoTexture is not checked here.
QImage BuildBrushTexture(const BrushSettings& settings, Random& random) {
    if (settings.texturePath.isEmpty()) return {};
    auto loaded = LoadPicture(settings.texturePath);
    if (!loaded) return {};
    QImage texture = loaded->picture;
    Weather(texture, settings, random);
    return settings.textureMode == BrushSettings::Outline ? CreateOutlineImage(texture) : texture;
}
