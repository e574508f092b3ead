// Gives each pixel a saturation, or a value, that the reference holds.

#include "core/imitate/aspect_pass.h"
#include "core/imitate/aspects.h"

namespace {

// A grey has no hue that could be strengthened, and the hue of what is nearly grey is mostly noise.
constexpr int kMostSaturationGain = 4;

// From the measure of the target's commonest level, which is not 0, into that of the reference's.
double Scaled(double level, const ListedLevels& reference, const ListedLevels& target) {
    return reference.mostFrequent * level / target.mostFrequent;
}

double WantedSaturation(int own, ImitateLevelMode mode, const ListedLevels& reference,
                        const ListedLevels& target) {
    const int common = target.mostFrequent;
    if (mode == ImitateLevelMode::Close) return own + reference.mostFrequent - common;
    if (mode == ImitateLevelMode::Balanced) return own + reference.mostFrequent - target.leastFrequent;
    const int weight = std::abs(common - (common - own) * target.highest / 255);
    return Scaled(weight * (2 * common - own) / 255.0, reference, target);
}

double WantedValue(int own, ImitateLevelMode mode, const ListedLevels& reference,
                   const ListedLevels& target) {
    const int common = target.mostFrequent;
    if (mode == ImitateLevelMode::Close)
        return Scaled(own + reference.mostFrequent - common, reference, target);
    const int weight = std::abs(static_cast<int>(common - (common - own) * target.highest / 255.0));
    const double mirrored = weight * (2 * common - own) / 255.0;
    return Scaled(mode == ImitateLevelMode::Reversed ? mirrored : (mirrored + own) / 2, reference, target);
}

// By rank, a level that holds many pixels takes a wide step, which would tear a fog into blotches. So from
// the target's median outwards, each level keeps near the last one that the target holds. Below the median it
// may always go down to the straight line to black, or dark pictures would lose their blacks.
ByteTable Steadied(ByteTable table, const ListedLevels& target) {
    constexpr int kMostApart = 4;  // for each level of their distance
    const int median = target.LevelAt(0.5);
    const auto follow = [&](int way, int end) {
        int last = median;
        for (int own = median + way; own != end; own += way) {
            const int room = kMostApart * std::abs(own - last);
            int least = table[last] - room;
            if (own < median) least = std::min(least, table[median] * own / median);
            table[own] = static_cast<uchar>(std::clamp<int>(table[own], least, table[last] + room));
            if (target.Floor(own) == own) last = own;
        }
    };
    follow(+1, 256);
    follow(-1, -1);
    return table;
}

// The formulas measure by the commonest levels. Where one of those is 0, or half of the picture would fall
// into one level, each level takes the reference's level of the same rank, or of the opposite one.
ByteTable LevelTable(const ListedLevels& reference, const ListedLevels& target, ImitateLevelMode mode,
                     decltype(WantedValue) wanted) {
    const auto byFormula = [&](int own) {
        return reference.Floor(ClampToByte(wanted(own, mode, reference, target)));
    };
    if (target.mostFrequent != 0 && reference.mostFrequent != 0) {
        const int middle = byFormula(target.LevelAt(0.5));
        if (middle > reference.lowest && middle < reference.highest) return TableOf(byFormula);
    }
    const ByteTable byRank = TableOf([&](int own) {
        const double rank = target.RankOf(own);
        return reference.LevelAt(mode == ImitateLevelMode::Reversed ? 1 - rank : rank);
    });
    return Steadied(byRank, target);
}

template <int Hsv::*kLevel>
void ImitateLevel(QImage& picture, const ListedLevels& reference, const ListedLevels& target,
                  const AspectOptions& options, decltype(WantedValue) wanted) {
    if (reference.IsEmpty() || target.IsEmpty()) return;
    ByteTable table = LevelTable(reference, target, options.As<ImitateLevelMode>(), wanted);
    if (kLevel == &Hsv::saturation)
        table = TableOf([&](int own) { return std::min<int>(table[own], own * kMostSaturationGain); });
    const Tendency band = options.Tones();
    ShiftHsv(
        picture, [&](Hsv& hsv, int, int) { hsv.*kLevel = table[hsv.*kLevel]; },
        [=](QRgb own, QRgb shifted, Hsv hsv) {
            // Outside the bands the new level is its own weight.
            return band == Tendency::All ? MixColors(own, shifted, hsv.*kLevel)
                                         : MixInBand(band, own, shifted);
        });
}

}  // namespace

void ImitateSaturation(QImage& picture, const ImitationSources& sources, const AspectOptions& options) {
    ImitateLevel<&Hsv::saturation>(picture, sources.reference.saturations, sources.target.saturations,
                                   options, WantedSaturation);
}

void ImitateValue(QImage& picture, const ImitationSources& sources, const AspectOptions& options) {
    ImitateLevel<&Hsv::value>(picture, sources.reference.values, sources.target.values, options, WantedValue);
}
