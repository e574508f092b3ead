// Moves the hues, sixth by sixth of the colour wheel, towards those of the reference.

#include "core/adjust/hue_match.h"
#include "core/imitate/aspect_pass.h"
#include "core/imitate/aspects.h"

namespace {

constexpr int kHalf = kSectorDegrees / 2;

// The new hue for each hue, not yet brought into the circle. It moves by how far the dominant hues of its
// sector lie apart, times `share(place in the sector)` of 60 parts. From the sector's middle on it also makes
// its way to where the next one begins, so that their border draws no edge.
template <class Share>
std::array<int, 360> HueTable(const ImitationSources& sources, const Share& share) {
    const auto apartAt = [&](int hue) {
        const int sector = hue % 360 / kSectorDegrees;
        return sources.reference.sectorHues[sector] - sources.target.sectorHues[sector];
    };
    std::array<int, 360> table;
    for (int hue = 0; hue < 360; ++hue) {
        const int place = hue % kSectorDegrees, apart = apartAt(hue);
        const int gap = apartAt(hue + kSectorDegrees) * share(0) - apart * share(kSectorDegrees);
        table[hue] = hue + (apart * share(place) + gap * std::max(0, place - kHalf) / kHalf) / kSectorDegrees;
    }
    return table;
}

}  // namespace

void ImitateHue(QImage& picture, const ImitationSources& sources, const AspectOptions& options) {
    using enum ImitateHueMode;
    const auto mode = options.As<ImitateHueMode>();
    if (mode == Proportional) return MatchHues(picture, sources.referencePicture);
    if (sources.reference.hues.IsEmpty() || sources.target.hues.IsEmpty()) return;

    auto table = HueTable(sources, [=](int place) {
        return mode == Close ? 2 * std::abs(kHalf - place) : kSectorDegrees - place;
    });
    for (int& hue : table) hue = mode == Close ? sources.reference.hues.Floor(hue) : (hue + 720) % 360;
    const auto shift = [&](Hsv& hsv, int, int) { hsv.hue = table[hsv.hue]; };
    if (mode == Close) return ShiftHsv(picture, shift);

    const Tendency band = mode == Highlights ? Tendency::Highlights
                          : mode == Midtones ? Tendency::Midtones
                                             : Tendency::Shadows;
    ShiftHsv(picture, shift, [=](QRgb own, QRgb shifted, Hsv) { return MixInBand(band, own, shifted); });
}
