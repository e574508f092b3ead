/*
 * Shades a picture by its own slopes or those of a mask, paints colour blots along contours and
 * blends the result with itself, in one walk over the pixels. ApplyDisplacePass computes each
 * colour in that order and writes it once; ColourBlocks prepares the rays of a blot beforehand and
 * stamps them wherever the walk meets a contour. Without blots the rows are independent and run in
 * parallel, with blots they must follow one another from the bottom.
 */
#include "core/base/ray_fan.h"
#include "core/base/work.h"
#include "core/filter/color_mix.h"
#include "core/filter/displace/displace_effects.h"
#include "core/filter/self_blend.h"

namespace {

QRgb RightOf(ConstRows rows, int x, int y) {
    return rows[y][std::min(x + 1, rows.Width() - 1)];
}
QRgb Above(ConstRows rows, int x, int y) {
    return rows[std::min(y + 1, rows.Height() - 1)][x];
}

// A colour as lit by the slope that some picture has at a place.
QRgb ShadedBySlope(QRgb color, ConstRows relief, int x, int y, int strength) {
    const int lower = std::min(MeanGrey(RightOf(relief, x, y)), MeanGrey(Above(relief, x, y)));
    // 128 leaves a colour as it is. At strength 50 a grey of 100 whose darker neighbour is 60
    // gives 5 * (40 / 4) + 128 = 178, so a channel of 100 becomes 139. Differences below 4 vanish
    // in the division.
    const int factor = ClampToByte(std::max(2, strength / 10) * ((MeanGrey(relief[y][x]) - lower) / 4) + 128);
    return MapChannels(color, [factor](int c) { return c * factor / 128; });
}

// Blots on a grid along the contours, in which the colours of the rim run inwards.
class ColourBlocks {
  public:
    // A block size of 50 gives m_size 25, a grid of 4 and a radius of 8.
    explicit ColourBlocks(int blockSize)
        : m_size(std::max(5, blockSize / 2)), m_grid(std::max(3, m_size / 6)) {
        const int radius = m_size / 3;
        const QPoint middle(m_size, m_size);  // clear of 0, where truncating changes its direction
        const std::vector<QPoint> outline = EllipseOutline(middle, radius, radius);
        for (size_t i = 1; i < outline.size(); ++i) {
            // The outline may repeat a point, which would make a walk without length.
            if (outline[i] == outline[i - 1]) continue;
            ForEachStep(Walk(outline[i - 1], outline[i]), WalkEnd::Included,
                        [&](QPoint rim, int) { AddRay(Walk({}, rim - middle)); });
        }
    }

    int Grid() const { return m_grid; }

    void PaintRadialBlot(Rows rows, int x, int y) const {
        // Shifts the centre off the regular grid: with m_size 25, 12 becomes 12 - 5 + 2 = 9. The
        // lower bound of 5 on m_size keeps the modulus from being 0.
        const auto near = [this](int at) {
            return int(std::max(1.0, at - m_size / 5.0 + at % (m_size / 5)));
        };
        const int cx = near(x), cy = near(y) - (m_size % 3 != 0);
        for (const Ray& ray : m_rays) {
            // Clamped, so that a blot over the border still finds a colour for each ray, while its
            // steps outside are skipped. The colour comes from the picture being painted, earlier
            // blots included.
            const QRgb rim = rows[std::clamp(cy + ray.rim.y(), 0, rows.Height() - 1)]
                                 [std::clamp(cx + ray.rim.x(), 0, rows.Width() - 1)];
            for (const Step& step : ray.steps) {
                if (!rows.Contains(cx + step.x, cy + step.y)) continue;
                QRgb& pixel = rows[cy + step.y][cx + step.x];
                pixel = MixColors(pixel, rim, step.weight);
            }
        }
    }

  private:
    struct Step {
        int x, y, weight;
    };
    // Both the rim and the steps are offsets from the centre of a blot, so one set of rays serves
    // all blots.
    struct Ray {
        QPoint rim;
        std::vector<Step> steps;
    };

    void AddRay(const Walk& walk) {
        // On a ray of length 8, step 4 weighs 4 * 80 / 8 = 40 and step 7 weighs 70.
        constexpr int kRimWeight = 80;
        Ray& ray = m_rays.emplace_back(walk.To());
        // The middle has no weight, and the rim has its colour already.
        for (int step = 1; step < walk.Length(); ++step)
            ray.steps.push_back({walk[step].x(), walk[step].y(), step * kRimWeight / walk.Length()});
    }

    int m_size;
    int m_grid;
    std::vector<Ray> m_rays;
};

}  // namespace

void ApplyDisplacePass(QImage& picture, const QImage& maskImage, const DisplaceFilter& filter) {
    using enum DisplaceFilter::Effect;
    const bool relief = filter.Lists(kRelief), merge = filter.Lists(kMerge), blocks = filter.Lists(kBlocks);
    const SelfBlend selfBlend(filter.mode);
    const bool blends = selfBlend.ChangesColors();
    if (!relief && !merge && !blocks && !blends) return;

    // Keeps the neighbours readable while other threads overwrite the picture.
    const QImage before = picture;
    const Rows rows = RowsToFilter(picture);
    // Blots are painted ahead of the pass, which then reads them.
    const ConstRows from = RowsToRead(blocks ? picture : before), mask = RowsToRead(maskImage);
    const int width = rows.Width(), height = rows.Height();
    std::vector<int> maskColumns(width);
    // Stretches the mask over the picture by the nearest sample: in a picture 100 wide, column 50
    // reads column 150 of a mask 300 wide. The 64-bit product can't overflow.
    for (int x = 0; x < width; ++x) maskColumns[x] = static_cast<int>(qint64(x) * mask.Width() / width);
    const ColourBlocks blots(filter.BlockSize);

    const auto passRow = [&](int y) {
        const int maskRow = static_cast<int>(qint64(y) * mask.Height() / height);
        // A start at `width` is never reached, so such a row gets no blots.
        int nextBlot = blocks && y % blots.Grid() == 0 ? 0 : width;
        for (int x = 0; x < width; ++x) {
            QRgb color = from[y][x];
            if (relief) color = ShadedBySlope(color, from, x, y, filter.ReliefStrength);
            if (merge) color = ShadedBySlope(color, mask, maskColumns[x], maskRow, filter.MergeStrength);
            if (x == nextBlot) {
                nextBlot += blots.Grid();
                const int level = EdgeLevel(color);
                if (EdgeLevel(RightOf(from, x, y)) != level || EdgeLevel(Above(from, x, y)) != level)
                    blots.PaintRadialBlot(rows, x, y);
            }
            // The colour was fixed before the blot was painted, so this pixel keeps it and only
            // those around it show the blot.
            rows[y][x] = blends ? selfBlend(color, 127) : color;
        }
    };
    if (!blocks) return ForEachRow(height, passRow);
    // A blot changes pixels in rows above and below, so the rows run singly and in order. The
    // neighbours to the right and above have then been touched by blots at most, not by the pass.
    WorkPass pass(height);
    for (int y = 0; y < height; ++y, pass.Advance()) passRow(y);
}
