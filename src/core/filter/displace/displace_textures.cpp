// Textures that are made from the edges or the tones of the picture, and laid over it.

#include <span>

#include "core/base/geometry.h"
#include "core/blend/modes.h"
#include "core/filter/displace/displace_effects.h"
#include "core/filter/displace/edge_filter.h"
#include "core/filter/self_blend.h"
#include "core/picture/box_mean.h"

namespace {

constexpr QRgb kBlack = 0xff000000;
constexpr int kClearEdge = 120;  // no lighter than this
// Half the width of a tone band, in the nebula as in the flame.
constexpr int kBand = 30;

using Palette = std::array<QRgb, 256>;

// Works a colour out once for each of the 256 levels, so that the pixel loops only look it up.
template <class Color>
Palette PaletteOf(Color&& color) {
    Palette palette;
    for (int level = 0; level < 256; ++level) palette[level] = color(level);
    return palette;
}

// Each pixel moves towards its blend with the colour of its level.
void LayRow(std::span<QRgb> row, const uchar* levels, const Palette& palette, int mode, int percent) {
    const int opacity = PercentToByte(percent);
    for (QRgb& pixel : row) {
        const QRgb color = palette[*levels++];
        // Mode 0 has no blend formula here: the palette colour itself is laid on. In the other
        // modes the blend is done in full first, and the opacity then decides how much of it
        // shows.
        pixel = MixColors(pixel, mode == 0 ? color : BlendPixel(mode, color, pixel, 0), opacity);
    }
}

void MapLevels(CMaskBitmap& levels, const ByteTable& table) {
    // Done once before the threads start, so that they write into rows that belong to this bitmap
    // alone.
    levels.Detach();
    ForEachRow(levels.GetHeight(), [&](int y) {
        for (uchar& level : std::span(levels.GetRow(y), levels.GetWidth())) level = table[level];
    });
}

// Clouds of gas where the picture has many edges.
CMaskBitmap Nebula(const QImage& picture, int gain) {
    const ConstRows rows = RowsToRead(picture);
    // Light pixels run over and begin again at 0, which the blur makes into variety.
    CMaskBitmap nebula = EdgeLevels(picture, gain, [&](int edge, int x, int y) {
        // Even places come out white and stay empty; only darker edges get gas. Its level is taken
        // from the pixel one up and one to the right: a channel sum of 600 gives 300, which wraps
        // to 44.
        if (edge > kClearEdge) return 0;
        return ChannelSum(rows[std::min(y + 1, rows.Height() - 1)][std::min(x + 1, rows.Width() - 1)]) / 2 %
               256;
    });
    nebula.BoxBlur(30);
    // Turns the blurred levels into three ridges: 100 becomes 255, 85 becomes 128. The bands touch
    // without overlapping, so at most one middle fits, and levels such as 70 or 200 pass
    // unchanged.
    MapLevels(nebula, TableOf([](int level) {
                  for (const int middle : {40, 100, 160})
                      if (const int away = std::abs(level - middle); away < kBand)
                          return 255 - away * 255 / kBand;
                  return level;
              }));
    // The ridges end abruptly, 189 becoming 9 while 190 stays 190; this blur softens such jumps.
    nebula.BoxBlur(8);
    return nebula;
}

// Its colour is carried on from pixel to pixel, and takes on that of the sky as it goes.
void DrawStar(Rows rows, ConstRows sky, QPoint corner, Random& random) {
    constexpr int kFull = 250;
    const int size = random.Below(20) + 2;
    const double radius = size / 2.0;
    const QPoint middle = corner + QPoint(size / 2, size / 2);
    // The order of these draws decides which number goes to which channel, so changing it changes
    // the stars of a given seed.
    const int blue = random.Below(110) + 140, green = random.Below(110) + 140, red = random.Below(110) + 140;
    const int brightness = random.Below(50) + 200;
    QRgb color = qRgb(red, green, blue);
    for (int y = corner.y(); y <= corner.y() + size; ++y) {
        for (int x = corner.x(); x <= corner.x() + size; ++x) {
            const int distance = GetDistance(QPointF(x, y), middle);
            // A star over the border is drawn in part. Skipped places leave the carried colour
            // alone.
            if (distance >= radius || !rows.Contains(x, y)) continue;
            // Falls from the full brightness in the middle to 0 at the radius: with radius 10 and
            // brightness 200, a distance of 5 weighs 100.
            const int weight = static_cast<int>((radius - distance) * brightness / radius);
            // First the own colour is drawn towards the brightness, then laid over the sky. With
            // own 150, sky 50, brightness 200 and weight 100, the glow is 170 and the result 98.
            color = MapChannels(sky[y][x], color, [=](int behind, int own) {
                const int glow = (own * kFull + (brightness - own) * weight) / kFull;
                return (glow - behind) * weight / kFull + behind;
            });
            rows[y][x] = color;
        }
    }
}

// Two for each cell of a grid of six.
void DrawStars(QImage& picture, Random random) {
    const int cell = std::max(picture.width(), picture.height()) / 6;
    // A picture with both sides below 6 has no cell, and a step of 0 would keep the loops from
    // ending.
    if (cell == 0) return;
    // Stars are mixed with this untouched sky, so where two overlap the later one replaces the
    // earlier.
    const QImage before = picture;
    const ConstRows sky = RowsToRead(before);
    const Rows rows = RowsToFilter(picture);
    for (int y = 0; y < rows.Height(); y += cell) {
        for (int x = 0; x < rows.Width(); x += cell) {
            for (int star = 0; star < 2; ++star) {
                // Drawn ahead of the column in a statement of its own, which fixes the order of
                // the random numbers.
                const int up = y + random.Below(cell);
                DrawStar(rows, sky, {x + random.Below(cell), up}, random);
            }
        }
    }
}

}  // namespace

void ApplySketch(QImage& picture, const DisplaceFilter& filter) {
    QImage blurred = picture;
    BoxBlur(blurred, 3, 3);
    const SelfBlend selfBlend(filter.mode);
    const ConstRows from = RowsToRead(blurred);
    const Rows rows = RowsToFilter(picture);
    // The edges are read from the blurred copy, so rows of the picture can be overwritten while
    // others are still being worked out.
    ForEachEdgeRow(blurred, filter.SketchGain, [&](int y, const QRgb* edges) {
        // The blur has moved the colours by a pixel; the alpha goes along.
        const QRgb* alphas = from[std::min(y + 1, rows.Height() - 1)];
        for (int x = 0, last = rows.Width() - 1; x <= last; ++x) {
            const int grey = MeanGrey(selfBlend(edges[x], 127));
            rows[y][x] = qRgba(grey, grey, grey, qAlpha(alphas[std::min(x + 1, last)]));
        }
    });
}

void ApplyStarrySky(QImage& picture, const DisplaceFilter& filter) {
    // The opacity also serves as the gain of the edge search, so a higher value both finds more
    // edges and shows the gas more strongly.
    const CMaskBitmap nebula = Nebula(picture, filter.StarOpacity);
    const Palette colors = PaletteOf([](int level) {
        // The level counts twice: in the mix of the two gas colours, and in how that mix is laid
        // on black.
        return BlendColorAlpha(kBlack, BlendColorAlpha(qRgb(255, 5, 53), qRgb(52, 138, 255), level), level);
    });
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&](int y) {
        LayRow({rows[y], size_t(rows.Width())}, nebula.GetRow(y), colors, filter.mode, filter.StarOpacity);
    });
    // Comes last, so that the nebula doesn't cover the stars.
    DrawStars(picture, filter.random);
}

void ApplyBlueSky(QImage& picture, const DisplaceFilter& filter) {
    constexpr QRgb kCloud = qRgb(210, 210, 210);
    CMaskBitmap clouds = EdgeLevels(picture, filter.SkyOpacity,
                                    [](int edge, int, int) { return edge > kClearEdge ? 0 : 255; });
    clouds.BoxBlur(32);
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&, h = rows.Height()](int y) {
        // Row 0 is the bottom and the lightest: (78, 146, 217) there, falling to (48, 102, 180) at
        // the top. The colour depends on the row, so each row needs a palette of its own.
        const QRgb sky = qRgb((h - y) * 30 / h + 48, (h - y) * 44 / h + 102, (h - y) * 37 / h + 180);
        const Palette colors = PaletteOf([sky](int level) {
            // Clouds are full from level 128 on. Mixing twice thins their rims: level 64 has
            // density 128, which leaves about a quarter of the cloud colour.
            const int density = std::min(255, 2 * level);
            return MixColors(sky, MixColors(sky, kCloud, density), density);
        });
        LayRow({rows[y], size_t(rows.Width())}, std::as_const(clouds).GetRow(y), colors, filter.mode,
               filter.SkyOpacity);
    });
    // Runs over the finished picture, so what still shows through the sky is blurred as well.
    BoxBlurPadded(picture, 12);
}

// Four times along the greys: from yellow over red to black, and back.
void ApplyFlame(QImage& picture, const DisplaceFilter& filter) {
    const Palette flames = PaletteOf([](int grey) {
        const int away = std::abs(grey % (2 * kBand) - kBand);
        // Grey 0 has no soot and is yellow; grey 15 has soot 127 and green 2, a half-dark red;
        // grey 30 has soot 255 and is black. From 240 up it stays yellow.
        const int soot = grey >= 240  ? 0
                         : grey > 180 ? 255 - away * 255 / kBand
                                      : 255 * (kBand - away) / kBand;
        return MixColors(qRgb(255, std::min(255, std::abs(soot - 128) * 2), 0), kBlack, soot);
    });
    // The flames follow the blurred tones, which gives them broad tongues and leaves the picture
    // free to be overwritten.
    QImage blurred = picture;
    BoxBlur(blurred, 8, 8);
    const ConstRows tones = RowsToRead(blurred);
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&, opacity = PercentToByte(filter.FlameOpacity)](int y) {
        for (int x = 0; x < rows.Width(); ++x) {
            const QRgb flame = flames[MeanGrey(tones[y][x])];
            QRgb& pixel = rows[y][x];
            // MixColors takes the opacity, BlendPixel its complement.
            pixel = filter.mode == 0 ? MixColors(pixel, flame, opacity)
                                     : BlendPixel(filter.mode, flame, pixel, 255 - opacity);
        }
    });
}
