// Lights the picture by a relief of its own edges.

#include "core/imitate/aspect_pass.h"
#include "core/imitate/aspects.h"

namespace {

constexpr int kLevel = 128;  // of the relief where the picture is even
constexpr int kSteepness = 10;
constexpr int kWideBlur = 30, kFineBlur = 3;

int Slope(int own, int neighbour) {
    return ClampToByte(kSteepness * (own - neighbour) + kLevel);
}

// The mean of the slopes from the left and from below; the first column and row have none.
CMaskBitmap LightRelief(const QImage& picture) {
    const ConstRows rows = ReadRows(picture).FromBottom();
    return MaskOf(picture.size(), [=](int x, int y) {
        if (x == 0 || y == 0) return kLevel;
        const int own = StrongestChannel(rows[y][x]);
        return (Slope(own, StrongestChannel(rows[y][x - 1])) + Slope(own, StrongestChannel(rows[y - 1][x]))) /
               2;
    });
}

double Contrasted(int level) {
    return std::clamp((level - kLevel) * 200.0 / kLevel + kLevel, 0.0, 255.0);
}

void Glass(QImage& picture, CMaskBitmap mask, int commonestGrey) {
    mask.BoxBlur(kWideBlur);
    const auto relief = mask.Levels();
    const ByteTable byGrey =
        TableOf([=](int grey) { return commonestGrey > 0 ? grey * 20 / commonestGrey : 0; });
    ChangeByPlace(picture, [&](QRgb own, int x, int y) {
        const int height = relief[y][x] - kLevel;
        if (height == 0) return own;
        return MixColors(own, height > 0 ? 0xffffffff : 0,
                         std::min(std::abs(height) + byGrey[MeanGrey(own)], 90));
    });
}

void Texture(QImage& picture, CMaskBitmap mask) {
    mask.BoxBlur(kFineBlur);
    const auto relief = mask.Levels();
    ShiftHsv(picture,
             [&](Hsv& hsv, int x, int y) { hsv.value = ClampToByte(hsv.value + relief[y][x] - kLevel); });
}

// The relief falls into plates, and a crack runs wherever one lies lower than its neighbour.
void CrackedPlaster(QImage& picture, CMaskBitmap mask) {
    mask.SmoothMajority(20, 20, 20);
    const auto relief = mask.Levels();
    const ByteTable contrasted = TableOf(Contrasted);
    const auto plate = [&](int x, int y) -> int { return contrasted[relief[y][x]]; };
    ChangeByPlace(picture, [&](QRgb own, int x, int y) {
        int level = plate(x, y);
        if (x > 0 && y > 0) level = std::min(level, Slope(level, std::max(plate(x - 1, y), plate(x, y - 1))));
        // A little more than half way to the grey of value · level / 128.
        const int aim = StrongestChannel(own) * level;
        return MapChannels(own, [=](int channel) { return (channel * 127 + aim) / 255; });
    });
}

void Intensified(QImage& picture, CMaskBitmap mask) {
    mask.BoxBlur(kWideBlur);
    const auto relief = mask.Levels();
    ShiftHsv(picture, [&](Hsv& hsv, int x, int y) {
        const int level = relief[y][x];
        const double gain = Contrasted(std::max(level, 255 - level)) / kLevel;
        hsv.value = std::clamp(static_cast<int>(hsv.value + hsv.value * gain) / 2, hsv.value, 255);
    });
}

}  // namespace

void ImitateLight(QImage& picture, const ImitationSources& sources, const AspectOptions& options) {
    switch (options.As<ImitateLightMode>()) {
        case ImitateLightMode::None:
            return;
        case ImitateLightMode::Glass:
            return Glass(picture, LightRelief(picture), sources.target.greys.mostFrequent);
        case ImitateLightMode::Texture:
            return Texture(picture, LightRelief(picture));
        case ImitateLightMode::CrackedPlaster:
            return CrackedPlaster(picture, LightRelief(picture));
        case ImitateLightMode::Intensified:
            return Intensified(picture, LightRelief(picture));
    }
}
