#include <algorithm>
#include <array>
#include <mutex>
#include <numeric>

#include "core/base/random.h"
#include "core/blend/formulas.h"
#include "core/blend/modes.h"
#include "core/image/color_triple.h"
#include "core/image/levels.h"
#include "core/image/picture.h"

namespace {

// The part of the upper picture that the lower one covers, in the upper picture's coordinates.
QRect Overlap(const QImage& upper, const QImage& lower, QPoint offset) {
    return upper.rect() & QRect(offset, lower.size());
}

class BlendIf {
  public:
    explicit BlendIf(const BlendPlacement& p)
        : m_placement(p),
          m_all(p.upperLow <= 0 && p.upperHigh >= 255 && p.lowerLow <= 0 && p.lowerHigh >= 255) {}

    bool Passes(QRgb s, QRgb d) const {
        if (qAlpha(s) == 0 || qAlpha(d) == 0) return false;
        if (m_all) return true;
        const int upper = std::max({qRed(s), qGreen(s), qBlue(s)});
        const int lower = std::max({qRed(d), qGreen(d), qBlue(d)});
        return upper >= m_placement.upperLow && upper <= m_placement.upperHigh &&
               lower >= m_placement.lowerLow && lower <= m_placement.lowerHigh;
    }

  private:
    const BlendPlacement& m_placement;
    const bool m_all;
};

// Gives every pair of pixels that lie on one another the colour `blend(s, d)`. The alpha is the written
// pixel's.
template <class Blended>
void BlendOverlap(QImage& upper, QImage& lower, const BlendPlacement& placement, const Blended& blend) {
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
        for (int x = 0; x < overlap.width(); ++x)
            if (blendIf.Passes(s[x], d[x])) o[x] = WithAlphaOf(blend(s[x], d[x]), o[x]);
    });
}

// A per-channel mode with its share of the lower colour is one table of all pairs.
void BlendChannels(const ModeFormula& formula, QImage& upper, QImage& lower,
                   const BlendPlacement& placement) {
    std::vector<uchar> mixed;
    const uchar* table = formula.channel;
    if (placement.t > 0) {
        mixed.resize(65536);
        for (int s = 0; s < 256; ++s)
            for (int d = 0; d < 256; ++d)
                mixed[s << 8 | d] = static_cast<uchar>(formula.MixLower(table[s << 8 | d], d, placement.t));
        table = mixed.data();
    }
    BlendOverlap(upper, lower, placement, [table](QRgb s, QRgb d) {
        return static_cast<QRgb>(table[(s >> 8 & 0xff00) | qRed(d)] << 16 |
                                 table[(s & 0xff00) | qGreen(d)] << 8 | table[(s << 8 & 0xff00) | qBlue(d)]);
    });
}

// Each pixel of the upper picture appears up to one pixel beside its place.
void Dissolve(QImage& upper, QImage& lower, const BlendPlacement& placement, Random& random) {
    const QRect overlap = Overlap(upper, lower, placement.offset);
    if (overlap.isEmpty()) return;
    const QImage oldUpper = upper, oldLower = lower;
    const Rows out = WriteRows(placement.writeToLower ? lower : upper);
    const ConstRows from = ReadRows(oldUpper), under = ReadRows(oldLower);
    const QPoint shift = placement.writeToLower ? placement.offset : QPoint();
    const BlendIf blendIf(placement);
    const ModeFormula& formula = FormulaOf(Blend::Dissolve);
    const Random seed = random;
    random.Next();

    ForEachRow(overlap.height(), [&](int row) {
        Random chance = seed.ForRow(row);
        const int y = overlap.top() + row;
        for (int x = overlap.left(); x <= overlap.right(); ++x) {
            const int sx = std::clamp(x - 1 + chance.Below(3), overlap.left(), overlap.right());
            const int sy = std::clamp(y - 1 + chance.Below(3), overlap.top(), overlap.bottom());
            const QRgb s = from[sy][sx];
            const QRgb d = under[sy - placement.offset.y()][sx - placement.offset.x()];
            QRgb& o = out[y - shift.y()][x - shift.x()];
            if (qAlpha(o) == 0 || !blendIf.Passes(s, d)) continue;
            o = WithAlphaOf(formula.MixLower(s, d, placement.t), o);
        }
    });
}

// The mixed burn darkens the written picture further, by levels: the black point follows from how colourful
// and how light the upper pixels are for the most part.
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
            const QRgb* d = under[y - placement.offset.y()] - placement.offset.x();
            for (int x = overlap.left(); x <= overlap.right(); ++x) {
                if (!blendIf.Passes(from[y][x], d[x])) continue;
                const CColorTriple s = CColorTriple::Of(from[y][x]).RgbToHsv();
                ++counts.saturation[s.g];
                ++counts.value[s.b];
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
    return (255 - peaks(total.saturation) + peaks(total.value)) / 2 & 255;
}

}  // namespace

void BlendImages(Blend mode, QImage& upper, QImage& lower, const BlendPlacement& placement, Random& random) {
    BlendPlacement p = placement;
    p.t = std::clamp(p.t, 0, 255);
    if (p.t == 255) return;
    if (mode == Blend::Dissolve) return Dissolve(upper, lower, p, random);
    const int black = mode == Blend::MixBurn ? BlackPointOfMixBurn(upper, lower, p) : 0;
    const ModeFormula& formula = FormulaOf(mode);
    if (formula.channel)
        BlendChannels(formula, upper, lower, p);
    else
        BlendOverlap(upper, lower, p,
                     [&](QRgb s, QRgb d) { return formula.MixLower(formula.color(s, d), d, p.t); });
    if (black > 0) ApplyLevels(p.writeToLower ? lower : upper, LevelsOptions(ChannelLevels{.black = black}));
}
