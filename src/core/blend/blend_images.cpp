#include <algorithm>
#include <array>
#include <mutex>
#include <numeric>

#include "core/adjust/levels.h"
#include "core/base/random.h"
#include "core/base/wide.h"
#include "core/blend/formulas.h"
#include "core/blend/modes.h"
#include "core/picture/picture.h"

namespace {

// The part of the upper picture that the lower one covers, in the upper picture's coordinates.
QRect Overlap(const QImage& upper, const QImage& lower, QPoint offset) {
    return upper.rect() & QRect(offset, lower.size());
}

VEMO_WIDE void MaskVisible(const QRgb* s, const QRgb* d, QRgb* mask, int count) {
    for (int i = 0; i < count; ++i) mask[i] = (s[i] >> 24 != 0) & (d[i] >> 24 != 0) ? 0x00ffffff : 0;
}

VEMO_WIDE void WriteMasked(const QRgb* colors, const QRgb* mask, QRgb* out, int count) {
    for (int i = 0; i < count; ++i) out[i] = (out[i] & ~mask[i]) | (colors[i] & mask[i]);
}

// Which pairs of pixels are blended: those that are visible and whose largest channels lie in the ranges.
class BlendIf {
  public:
    explicit BlendIf(const BlendPlacement& p)
        : m_placement(p),
          m_all(p.upperLow <= 0 && p.upperHigh >= 255 && p.lowerLow <= 0 && p.lowerHigh >= 255) {}

    bool Passes(QRgb s, QRgb d) const {
        return qAlpha(s) != 0 && qAlpha(d) != 0 &&
               (m_all || (InRange(s, m_placement.upperLow, m_placement.upperHigh) &&
                          InRange(d, m_placement.lowerLow, m_placement.lowerHigh)));
    }

    // Gives `out` the colours m where the pairs pass; its alpha stays. All are up to kLine pixels long.
    void Write(const QRgb* s, const QRgb* d, const QRgb* m, QRgb* out, int count) const {
        QRgb mask[kLine];
        if (m_all)
            MaskVisible(s, d, mask, count);
        else
            for (int i = 0; i < count; ++i) mask[i] = Passes(s[i], d[i]) ? 0x00ffffff : 0;
        WriteMasked(m, mask, out, count);
    }

  private:
    static bool InRange(QRgb color, int low, int high) {
        const int largest = StrongestChannel(color);
        return largest >= low && largest <= high;
    }

    const BlendPlacement& m_placement;
    const bool m_all;
};

// Gives every pair of pixels that lie on one another its blended colour. The alpha is the written pixel's.
void BlendOverlap(const ModeFormula& formula, QImage& upper, QImage& lower, const BlendPlacement& placement) {
    const QRect overlap = Overlap(upper, lower, placement.offset);
    if (overlap.isEmpty()) return;
    QImage& target = placement.writeToLower ? lower : upper;
    // A picture laid on itself with an offset reads pixels that other rows write.
    const QImage before = &upper == &lower && !placement.offset.isNull() ? target : QImage();
    const Rows out = WriteRows(target);
    const ConstRows from = ReadRows(before.isNull() ? upper : before);
    const ConstRows under = ReadRows(before.isNull() ? lower : before);
    const QPoint shift = placement.writeToLower ? placement.offset : QPoint();
    const BlendIf blendIf(placement);

    ForEachRow(overlap.height(), [&](int row) {
        const int y = overlap.top() + row;
        const QRgb* s = from[y] + overlap.left();
        const QRgb* d = under[y - placement.offset.y()] + overlap.left() - placement.offset.x();
        QRgb* o = out[y - shift.y()] + overlap.left() - shift.x();
        QRgb m[kLine];
        for (int x = 0; x < overlap.width(); x += kLine) {
            const int count = std::min(kLine, overlap.width() - x);
            formula.Blend(s + x, d + x, placement.t, m, count);
            blendIf.Write(s + x, d + x, m, o + x, count);
        }
    });
}

// Each pixel of both pictures appears a little beside its place, as chance has it.
void Dissolve(QImage& upper, QImage& lower, const BlendPlacement& placement, Random& random) {
    const QRect overlap = Overlap(upper, lower, placement.offset);
    const int size = placement.scatter;
    if (overlap.isEmpty() || size < 3) return;
    const QImage oldUpper = upper, oldLower = lower;
    const Rows out = WriteRows(placement.writeToLower ? lower : upper);
    const ConstRows from = ReadRows(oldUpper), under = ReadRows(oldLower);
    const QPoint shift = placement.writeToLower ? placement.offset : QPoint();
    const BlendIf blendIf(placement);
    const Random seed = random;
    random.Next();

    ForEachRow(overlap.height(), [&](int row) {
        Random chance = seed.ForRow(row);
        const int y = overlap.top() + row;
        QRgb* o = out[y - shift.y()] - shift.x();
        QRgb s[kLine], d[kLine];
        for (int left = overlap.left(); left <= overlap.right(); left += kLine) {
            const int count = std::min(kLine, overlap.right() + 1 - left);
            for (int i = 0; i < count; ++i) {
                const int x = left + i - size / 2 + chance.Below(size);
                const int sy = std::clamp(y + size / 2 - chance.Below(size), overlap.top(), overlap.bottom());
                const int sx = std::clamp(x, overlap.left(), overlap.right());
                s[i] = qAlpha(o[left + i]) == 0 ? 0 : from[sy][sx];
                d[i] = under[sy - placement.offset.y()][sx - placement.offset.x()];
            }
            QRgb m[kLine];
            std::copy_n(d, count, m);
            MixLine(m, s, 255 - placement.t, false, count);
            blendIf.Write(s, d, m, o + left, count);
        }
    });
}

// The mixed burn darkens the written picture further, by levels: the black point follows from how colourful
// and how light the upper pixels are for the most part, and goes by the opacity.
int BlackPointOfMixBurn(const QImage& upper, const QImage& lower, const BlendPlacement& placement) {
    const QRect overlap = Overlap(upper, lower, placement.offset);
    const ConstRows from = ReadRows(upper), under = ReadRows(lower);
    const BlendIf blendIf(placement);
    struct Counts {
        std::array<int, 256> saturation{};
        std::array<int, 256> value{};
    } total;
    std::mutex mutex;
    ForEachBand(overlap.height(), [&](int first, int end) {
        Counts counts;
        for (int y = overlap.top() + first; y < overlap.top() + end; ++y) {
            const QRgb *s = from[y], *d = under[y - placement.offset.y()] - placement.offset.x();
            for (int x = overlap.left(); x <= overlap.right(); x += kLine) {
                const int count = std::min(kLine, overlap.right() + 1 - x);
                int saturation[kLine], value[kLine];
                SaturationsAndValues(s + x, saturation, value, count);
                for (int i = 0; i < count; ++i) {
                    if (!blendIf.Passes(s[x + i], d[x + i])) continue;
                    ++counts.saturation[saturation[i]];
                    ++counts.value[value[i]];
                }
            }
        }
        std::lock_guard lock(mutex);
        for (int i = 0; i < 256; ++i) {
            total.saturation[i] += counts.saturation[i];
            total.value[i] += counts.value[i];
        }
    });
    if (std::ranges::all_of(total.value, [](int count) { return count == 0; })) return 0;

    // Levels that hold more pixels than every darker one; the last thirteen found are averaged.
    const auto peaks = [](const std::array<int, 256>& counts) {
        std::array<int, 13> found;
        found.fill(-1);
        size_t next = 0;
        int best = 1;  // a level with a single pixel is none
        for (int i = 0; i < 255; ++i) {
            if (counts[i] <= best) continue;
            best = counts[i];
            if (i == 0) continue;
            found[next] = i;
            next = (next + 1) % found.size();
        }
        return std::accumulate(found.begin(), found.end(), 0) / 12;
    };
    // Above 255 it begins again at 0, or a picture that is light all over would turn black.
    const int full = (255 - peaks(total.saturation) + peaks(total.value)) / 2 & 255;
    return full * (255 - placement.t) / 255;
}

}  // namespace

void BlendImages(Blend mode, QImage& upper, QImage& lower, const BlendPlacement& placement, Random& random) {
    if (mode == Blend::None || mode == Blend::Separator) return;
    BlendPlacement p = placement;
    p.t = std::clamp(p.t, 0, 255);
    if (p.t == 255 && p.writeToLower) return;
    if (mode == Blend::Dissolve) return Dissolve(upper, lower, p, random);
    const double black = mode == Blend::MixBurn ? BlackPointOfMixBurn(upper, lower, p) : 0;
    BlendOverlap(FormulaOf(mode), upper, lower, p);
    if (black > 0) ApplyLevels(p.writeToLower ? lower : upper, LevelsOptions(ChannelLevels{.black = black}));
}
