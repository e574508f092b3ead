// Two ways: the dark tones are spread as far as the reference's greys reach, or a relief lightens the
// picture.

#include "core/imitate/aspect_pass.h"
#include "core/imitate/aspects.h"

namespace {

constexpr int kReliefBlur = 8;

// Each pixel's grey, moved towards white or black where the greys beside and above it slope.
CMaskBitmap BuildReliefMask(const QImage& picture) {
    const ConstRows rows = ReadRows(picture).FromBottom();
    const int lastX = rows.Width() - 1, lastY = rows.Height() - 1;
    const auto grey = [=](int x, int y) { return GreyLevel(rows[std::min(y, lastY)][std::min(x, lastX)]); };
    return MaskOf(picture.size(), [=](int x, int y) {
        const int own = grey(x, y), dx = grey(x, y + 1) - grey(x + 2, y + 1), dy = grey(x + 2, y + 2) - own;
        const int slope = dx + dy != 0 ? dx + dy : dx;
        return qBlue(MixColorsByWeight(own, slope < 0 ? 0xffffffff : 0, 16 * std::abs(slope)));
    });
}

// The gain is `brightest / commonest` at black, and fades so that the shadows meet the commonest grey in
// their order.
void RaiseShadows(QImage& picture, int commonest, int brightest, Tendency band) {
    if (commonest == 0 || brightest <= commonest) return;
    std::array<float, 256> gains;
    for (int grey = 0; grey < 256; ++grey)
        gains[grey] =
            grey >= commonest ? 1 : brightest / (commonest + float(brightest - commonest) * grey / commonest);
    ChangePixels(picture, [&](QRgb own) {
        const float gain = gains[GreyLevel(own)];
        return MixInBand(band, own, MapChannels(own, [=](int channel) {
                             return static_cast<int>(channel * gain + 0.5f);
                         }));
    });
}

}  // namespace

void ImitateGrey(QImage& picture, const ImitationSources& sources, const AspectOptions& options) {
    using enum ImitateGreyMode;
    const auto mode = options.As<ImitateGreyMode>();
    const Tendency band = options.Tones();
    const ListedLevels& greys = sources.reference.greys;
    if (mode == None || greys.IsEmpty()) return;
    if (mode == Raised) return RaiseShadows(picture, sources.target.greys.mostFrequent, greys.highest, band);

    CMaskBitmap mask = BuildReliefMask(picture);
    mask.BoxBlur(kReliefBlur);
    const RowsOf<const uchar> relief = mask.Levels();
    const ByteTable aim = TableOf([&](int level) { return mode == Reversed ? greys.Floor(level) : level; });
    const auto lift = [&](Hsv& hsv, int x, int y) {
        const int apart = aim[relief[y][x]] - hsv.value;
        hsv.value = std::min(255, hsv.value + apart * apart / 255);
    };
    ShiftHsv(picture, lift, [&](QRgb own, QRgb lifted, Hsv hsv) {
        if (mode == Reversed) return MixInBand(band, own, lifted);
        const int sum = hsv.value + GreyLevel(own), divisor = std::max(1, 2 * greys.highest);
        return MixInBand(band, own,
                         MapChannels(lifted, [=](int channel) { return channel * sum / divisor; }));
    });
}
