// 水中光影: the picture as seen in a pool, with patches of light, five glares and sparkles.

#include <span>

#include "core/base/geometry.h"
#include "core/base/ray_fan.h"
#include "core/base/spline_curve.h"
#include "core/base/work.h"
#include "core/filter/contour/contour_effects.h"

namespace {

constexpr QRgb kLightWater = qRgb(141, 237, 251), kDarkWater = qRgb(20, 61, 112);

// A level up to 255, taken as a colour, sits in the blue channel, so the colour mix serves single
// levels too.
int MixLevelsByWeight(int a, int b, int weight) {
    return qBlue(MixColorsByWeight(a, b, weight));
}

// Weight 0 keeps a level and 255 replaces it. Level 255 over 100 at weight 51 gives 100 + 155 * 51
// / 255 = 131.
VEMO_WIDE void LayRipple(uchar* levels, const uchar* weights, int level, int count) {
    for (int i = 0; i < count; ++i)
        levels[i] = static_cast<uchar>(levels[i] + (level - levels[i]) * weights[i] / 255);
}

// Soft discs, about twenty across the picture, each as light as the grey beneath it says.
CMaskBitmap Ripples(ConstRows rows, Random& random) {
    // With a grid of at least 1, reach is at least 2, so the division by reach - 1 below also
    // holds for narrow pictures.
    const int w = rows.Width(), h = rows.Height(), grid = std::max(w / 20, 1), reach = 2 * grid;
    struct Disc {
        int x, y, level;
    };
    std::vector<Disc> discs;
    for (int y = 0; y < h; y += grid) {
        for (int x = 0; x < w; x += grid) {
            // Greys run through bands of 60, lightest in the middle: 90 gives 255, 80 gives 170,
            // 61 gives 9. Multiples of 60 and greys from 240 up get 128.
            const int grey = MeanGrey(rows[y][x]), away = std::abs(grey % 60 - 30);
            const int level = grey < 240 && away < 30 ? 255 - away * 255 / 30 : 128;
            discs.push_back(
                {std::min(w - 1, x + random.Below(reach)), std::min(h - 1, y + random.Below(reach)), level});
        }
    }
    // A row stands for the vertical distance, so one half serves both sides of the middle. That
    // distance stays below both reach and h.
    CMaskBitmap half = NewLevels({2 * reach + 1, std::min(reach, h)});  // the weights of a disc
    ForEachRow(half.GetHeight(), [&](int y) {
        for (int x = 0; x <= 2 * reach; ++x)
            half.GetRow(y)[x] = ClampToByte(255 - GetDistance(QPointF(x - reach, y), {}) * 255 / (reach - 1));
    });
    CMaskBitmap ripples = NewLevels({w, h});
    // Overlapping discs depend on their order, so each band goes through the whole list and clips
    // it to its own rows.
    ForEachBand(h, [&](int first, int end) {
        for (const Disc& disc : discs) {
            // A disc cut off at the left starts further into its weights: x = 3 with reach 10
            // begins at column 0 - 3 + 10 = 7.
            const int left = std::max(0, disc.x - reach), right = std::min(w, disc.x + reach);
            for (int y = std::max(first, disc.y - reach + 1); y < std::min(end, disc.y + reach); ++y)
                LayRipple(ripples.GetRow(y) + left, half.GetRow(std::abs(y - disc.y)) + left - disc.x + reach,
                          disc.level, right - left);
        }
    });
    return ripples;
}

constexpr int kGlares = 5;

// The brightness (y) of a glare from its middle outwards.
std::vector<QPoint> GlareProfile(int size, int type) {
    // Each radius grows from the one before: size 100 gives 13, 17, 25 and 43, and the last point
    // lies at 90.
    const int r1 = int(GetDistance(QPointF(size, size), {}) / 4 * 0.38), r2 = int(r1 * 1.31);
    const int r3 = int(r2 * 1.48), r4 = int(r3 * 1.73);
    const std::vector<QPoint> all = {
        {0, 128},  {r1, 200},           {(r1 + r2) / 2, 0}, {r2, 200},         {(r2 + r3) / 2, 128},
        {r3, 180}, {int(r3 * 1.61), 0}, {r4, 136},          {int(r4 * 2.1), 0}};
    const std::vector<QPoint> types[kGlares] = {{all[2], all[5], all[8]},
                                                {all.begin(), all.begin() + 7},
                                                {all.begin() + 2, all.end()},
                                                {all.begin() + 3, all.end()},
                                                all};
    return CSplineCurve(types[type]).Generate();
}

// The pixels of a circle about (0, 0), but for the four on the axes.
std::vector<QPoint> CirclePixels(int radius) {
    std::vector<QPoint> pixels;
    // The error term decides when y drops. Stepping x first leaves out the axes, and the second
    // test below keeps the diagonal from being listed twice. Radius 3 gives the mirrored forms of
    // (1, 3), (3, 1) and (2, 2), twelve pixels; radius 0 or 1 gives none.
    for (int x = 0, y = radius, error = (5 - 4 * radius) >> 2; x < y;) {
        ++x;
        if (error >= 0) --y;
        error += 2 * (error < 0 ? x : x - y) + 1;
        if (x <= y) pixels.insert(pixels.end(), {{x, y}, {-x, y}, {x, -y}, {-x, -y}});
        if (x < y) pixels.insert(pixels.end(), {{y, x}, {-y, x}, {y, -x}, {-y, -x}});
    }
    return pixels;
}

// Lightens the slopes of one side and darkens those of the other.
void EmbossGlare(CMaskBitmap& glare) {
    const int size = glare.GetWidth();
    const auto inner = [size](int at) { return at > 0 && at < size - 1; };
    const auto lit = [](int level, int slope) {
        return MixLevelsByWeight(level, slope < 0 ? 255 : 0, std::abs(slope) * 16);
    };
    const RowsOf<const uchar> levels = glare.Levels();
    const auto at = [&](int x, int y) { return levels.Contains(x, y) ? levels[y][x] : 0; };
    for (int y = 0; y < size; ++y) {
        StopIfGivenUp();
        uchar* row = glare.GetRow(y);
        for (int x = 0; x < size; ++x) {
            // These neighbours all come later in the scan, so they still hold their old levels
            // although the result is written in place. Scanning in another direction would mix in
            // embossed ones.
            const int gx = at(x + 2, y + 1) - at(x, y + 1), gy = at(x, y + 2) - at(x + 2, y);
            const int level = inner(x + gx) && inner(y + gy) ? lit(row[x], gx) : row[x];
            row[x] = static_cast<uchar>(lit(level, gx + gy));
        }
    }
}

CMaskBitmap BuildGlareMask(int size, int type) {
    CMaskBitmap glare = NewLevels({size, size});
    const std::vector<QPoint> profile = GlareProfile(size, type);
    const QPoint middle(size / 2, size / 2);
    for (const QPoint rim : CirclePixels(size / 2)) {
        const Walk ray(middle, middle + rim);
        // For an even size the rim can lie one past the last row or column, 50 + 50 = 100 for size
        // 100, so the end of the ray is left out.
        ForEachStep(ray, WalkEnd::Excluded, [&](QPoint p, int step) {
            // The whole profile is stretched over the ray, whatever its own length. The clamp
            // catches a spline that overshoots its points.
            glare.GetRow(p.y())[p.x()] = ClampToByte(profile[step * profile.size() / ray.Length()].y());
        });
    }
    EmbossGlare(glare);
    return glare;
}

// Each half as large again as the one before, all near one place.
void AddGlares(CMaskBitmap& ripples, Random& random) {
    const int w = ripples.GetWidth(), h = ripples.GetHeight();
    const int top = h / 6 + random.Below(h / 3), left = w / 6 + random.Below(w / 3);
    // A longer side of 1000 gives the sizes 50, 75, 112, 168 and 252. Below 20 the size is 0 and
    // the loop adds no glare.
    int size = std::max(w, h) / 20, spread = size / 4;
    for (int type = 0; type < kGlares && size > 0; ++type, size += size / 2, spread += spread / 2) {
        const QPoint corner{left + random.Below(spread), top + random.Below(spread)};
        const int shown = static_cast<int>(size * 1.1);
        const CMaskBitmap glare = BuildGlareMask(size, type);
        ForEachRow(std::min(shown, h - corner.y()), [&](int y) {
            uchar* row = ripples.GetRow(corner.y() + y);
            // The mask is enlarged by a tenth by repeating rows and columns: at size 50, row 54 of
            // 55 reads row 49. Its zero levels leave the ripples alone.
            const uchar* levels = glare.GetRow(size * y / shown);
            for (int x = 0; x < std::min(shown, w - corner.x()); ++x)
                if (const int level = levels[size * x / shown])
                    row[corner.x() + x] =
                        static_cast<uchar>(MixLevelsByWeight(row[corner.x() + x], level, 60));
        });
    }
}

// The ripples lie upside down, as a reflection does.
void Tint(Rows rows, const CMaskBitmap& ripples) {
    std::array<QRgb, 256> water;
    // The weight is 0 at level 95 and grows both ways, to 95 at level 0 and 160 at level 255.
    for (int level = 0; level < 256; ++level)
        water[level] = BlendColorAlpha(kDarkWater, kLightWater, std::abs(95 - level));
    ForEachRow(rows.Height(), [&](int y) {
        const uchar* level = ripples.GetRow(rows.Height() - 1 - y);
        for (QRgb& pixel : std::span(rows[y], rows.Width())) {
            // The weight is the mean of the pixel's grey and the inverted ripple, so it stays
            // within 0 to 255: grey 200 over level 55 gives 200.
            pixel = BlendColorAlpha(pixel, water[*level], (MeanGrey(pixel) + 255 - *level) / 2);
            ++level;
        }
    });
}

constexpr int kSparkle = 14;

// A small disc below and to the left of a place takes the light pixels that lie opposite in it.
void AddSparkle(Rows rows, QPoint near, Random& random) {
    const auto begin = [&](int at) { return std::max(0, at - 2 * kSparkle + random.Below(kSparkle)); };
    const int left = begin(near.x()), top = begin(near.y());
    const int right = std::min(rows.Width() - 1, left + kSparkle + random.Below(kSparkle));
    const int bottom = std::min(rows.Height() - 1, top + kSparkle + random.Below(kSparkle));
    const int radius = (bottom - top) / 3, cx = (left + right) / 2, cy = (top + bottom) / 2;
    for (int y = cy - radius; y <= cy + radius; ++y) {
        // The radius comes from the height alone, so a box that is narrower, as at the picture's
        // edge, has to limit the columns. This also keeps the opposite pixel inside the box.
        for (int x = std::max(left, cx - radius); x <= std::min(right, cx + radius); ++x) {
            if ((x - cx) * (x - cx) + (y - cy) * (y - cy) >= radius * radius) continue;
            // Pixels are copied in place, not swapped: when a dark pixel faces a light one within
            // the disc, both end up light.
            const QRgb opposite = rows[top + bottom - y][left + right - x];
            if (ChannelSum(opposite) > 300) rows[y][x] = opposite;
        }
    }
}

void AddSparkles(QImage& picture, Random& random) {
    // The contours are found before the first sparkle is drawn, so sparkles do not breed further
    // ones.
    const CMaskBitmap contours = FindContours(picture, 2);
    const Rows rows = RowsToFilter(picture);
    WorkPass pass(rows.Height());
    for (int y = 0; y < rows.Height(); ++y, pass.Advance()) {
        if (y % kSparkle > 1) continue;
        for (int x = 0; x < rows.Width(); ++x)
            if (x % kSparkle <= 1 && contours.GetRow(y)[x] != 0) AddSparkle(rows, {x, y}, random);
    }
}

}  // namespace

void ApplyWaterLight(QImage& picture, const ContourFilter& filter) {
    if (picture.width() <= 2 || picture.height() <= 2) return;
    // One copy of the generator runs through all the steps, so changing their order or number of
    // draws changes everything after. Ripples must also read the greys before Tint recolours them.
    Random random = filter.random;
    CMaskBitmap ripples = Ripples(RowsToRead(picture), random);
    AddGlares(ripples, random);
    Tint(RowsToFilter(picture), ripples);
    AddSparkles(picture, random);
}
