// Moves the hues, sixth by sixth of the colour wheel, towards those of the reference.

#include "core/adjust/hue_match.h"
#include "core/imitate/aspect_pass.h"
#include "core/imitate/aspects.h"

namespace {

// The new hue for each hue. `shifted(hue, place in its sector, how far the sector's dominant hues lie
// apart)`.
template <class Shifted>
std::array<int, 360> HueTable(const ImitationSources& sources, const Shifted& shifted) {
    std::array<int, 360> table;
    for (int hue = 0; hue < 360; ++hue) {
        const int sector = hue / kSectorDegrees;
        const int apart = sources.reference.sectorHues[sector] - sources.target.sectorHues[sector];
        table[hue] = (shifted(hue, hue % kSectorDegrees, apart) + 360) % 360;
    }
    return table;
}

}  // namespace

void ImitateHue(QImage& picture, const ImitationSources& sources, const AspectOptions& options) {
    using enum ImitateHueMode;
    const auto mode = options.As<ImitateHueMode>();
    if (mode == Proportional) return MatchHues(picture, sources.referencePicture);
    if (sources.reference.hues.IsEmpty() || sources.target.hues.IsEmpty()) return;

    const auto table = HueTable(sources, [&](int hue, int place, int apart) {
        constexpr int kHalf = kSectorDegrees / 2;
        if (mode == Close) return sources.reference.hues.Floor(hue + apart * std::abs(kHalf - place) / kHalf);
        return (hue * kSectorDegrees + apart * (kSectorDegrees - place)) / kSectorDegrees;
    });
    const auto shift = [&](Hsv& hsv, int, int) { hsv.hue = table[hsv.hue]; };
    if (mode == Close) return ShiftHsv(picture, shift);

    const Tendency band = mode == Highlights ? Tendency::Highlights
                          : mode == Midtones ? Tendency::Midtones
                                             : Tendency::Shadows;
    ShiftHsv(picture, shift, [=](QRgb own, QRgb shifted, Hsv) { return MixInBand(band, own, shifted); });
}
