// Gives each pixel a saturation, or a value, that the reference holds.

#include "core/imitate/aspect_pass.h"
#include "core/imitate/aspects.h"

namespace {

// From the measure of the target's commonest level into that of the reference's.
double Scaled(double level, const ListedLevels& reference, const ListedLevels& target) {
    const double product = reference.mostFrequent * level;
    if (target.mostFrequent == 0) return product < 0 ? reference.lowest : reference.highest;
    return product / target.mostFrequent;
}

double WantedSaturation(int own, ImitateLevelMode mode, const ListedLevels& reference,
                        const ListedLevels& target) {
    const int common = target.mostFrequent;
    if (mode == ImitateLevelMode::Close) return own + common - reference.mostFrequent;
    if (mode == ImitateLevelMode::Balanced) return own + reference.mostFrequent - target.leastFrequent;
    const int weight = std::abs(common - (common - own) * target.highest / 255);
    return Scaled(weight * (2 * common - own) / 255.0, reference, target);
}

// Shifting and then scaling overshoots when a dark picture imitates a bright one. Where that would leave half
// of it without any detail, each level takes the reference's level of the same rank.
double CloseValue(int own, const ListedLevels& reference, const ListedLevels& target) {
    const auto scaled = [&](int level) {
        return Scaled(level + reference.mostFrequent - target.mostFrequent, reference, target);
    };
    const bool burnsOut = scaled(target.LevelAt(0.5)) >= reference.highest;
    return burnsOut ? reference.LevelAt(target.RankOf(own)) : scaled(own);
}

double WantedValue(int own, ImitateLevelMode mode, const ListedLevels& reference,
                   const ListedLevels& target) {
    if (mode == ImitateLevelMode::Close) return CloseValue(own, reference, target);
    const int common = target.mostFrequent;
    const int weight = std::abs(static_cast<int>(common - (common - own) * target.highest / 255.0));
    const double mirrored = weight * (2 * common - own) / 255.0;
    return Scaled(mode == ImitateLevelMode::Reversed ? mirrored : (mirrored + own) / 2, reference, target);
}

template <int Hsv::*kLevel>
void ImitateLevel(QImage& picture, const ListedLevels& reference, const ListedLevels& target,
                  const AspectOptions& options, decltype(WantedValue) wanted) {
    if (reference.IsEmpty() || target.IsEmpty()) return;
    const ByteTable table = TableOf([&](int own) {
        return reference.Floor(ClampToByte(wanted(own, options.As<ImitateLevelMode>(), reference, target)));
    });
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
