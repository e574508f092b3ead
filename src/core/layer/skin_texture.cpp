/*
 * Turns a texture into a gain for each pixel. The mean grey of the texture is found first; then
 * every row of the picture is scaled by how far the tiled texture departs from that mean.
 */
#include "core/layer/skin_texture.h"

#include <algorithm>
#include <vector>

#include "core/layer/pattern.h"
#include "core/picture/pixel_pass.h"

namespace {

constexpr int kOne = 256;  // the gain that changes nothing

int AverageLevelOf(const QImage& texture) {
    // Transparent pixels do not count towards the mean.
    const auto counts =
        CountPixels<256>(texture, [](auto& of, QRgb c) { of[GreyLevel(c)] += qAlpha(c) != 0; });
    qint64 sum = 0, count = 0;
    for (int level = 0; level < 256; ++level) {
        sum += qint64(level) * counts[level];
        count += counts[level];
    }
    // A wholly transparent texture gives 0 here.
    return static_cast<int>(sum / std::max<qint64>(1, count));
}

// No channel is cut off by itself, which would shift the hue.
QRgb GainedInItsHue(QRgb c, int gain) {
    // A channel of 200 with a gain of 384 would pass 255, so the gain drops to 326 and the channel
    // ends at 254. Black never reaches the division.
    const int largest = StrongestChannel(c);
    if (largest * gain > 255 * kOne) gain = 255 * kOne / largest;
    return qRgba(qRed(c) * gain / kOne, qGreen(c) * gain / kOne, qBlue(c) * gain / kOne, qAlpha(c));
}

}  // namespace

void ApplySkinTexture(QImage& picture, const QImage& texture, int scale, int strength) {
    if (texture.isNull()) return;
    const int mean = AverageLevelOf(texture);
    const RowSource source = PatternRows(texture, {.tile = TileSize(texture.size(), scale)}, picture.size());
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        std::vector<QRgb> shades(rows.Width());
        source(0, y, rows.Width(), shades.data());
        QRgb* pixel = rows[y];
        for (const QRgb shade : shades) {
            // An opaque shade 50 above the mean at full strength gives 50, a gain of 356.
            const int relief = (GreyLevel(shade) - mean) * qAlpha(shade) * strength / (255 * 100);
            *pixel = GainedInItsHue(*pixel, std::max(0, kOne + 2 * relief));
            ++pixel;
        }
    });
}
