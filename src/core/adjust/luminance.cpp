#include "core/adjust/luminance.h"

#include "core/color/ycc.h"
#include "core/picture/pixel_pass.h"

namespace {

// The luminance by which limits are found; its weights differ slightly from those of Y.
int Light(QRgb c) {
    return (qBlue(c) * 117 + qGreen(c) * 601 + qRed(c) * 306) >> 10;
}

std::array<int, 256> CountLight(const QImage& picture) {
    return CountPixels<256>(picture, [](auto& counts, QRgb c) { ++counts[Light(c)]; });
}

VEMO_WIDE void LineToYcc(QRgb* colors, int count) {
    for (int i = 0; i < count; ++i) colors[i] = RgbToYcc(colors[i]);
}

VEMO_WIDE void LineFromYcc(QRgb* colors, int count) {
    for (int i = 0; i < count; ++i) colors[i] = YccToRgb(colors[i]);
}

void ApplyToLuminance(QImage& picture, const ByteTable& table) {
    ChangeLines(picture, [&](QRgb* colors, int count) {
        LineToYcc(colors, count);
        for (int i = 0; i < count; ++i) colors[i] = (colors[i] & 0xffff) | QRgb(table[qRed(colors[i])]) << 16;
        LineFromYcc(colors, count);
    });
}

}  // namespace

bool AutoContrast(QImage& picture) {
    const auto counts = CountLight(picture);
    int low = 0, high = 0;
    const auto findLimits = [&](int clip) {
        int sum = 0;
        for (low = 0; low < 255; ++low)
            if ((sum += counts[low]) > clip) break;
        sum = 0;
        for (high = 255; high > 0; --high)
            if ((sum += counts[high]) > clip) break;
    };
    findLimits(static_cast<int>(qint64(picture.width()) * picture.height() / 100));
    if (low == high) findLimits(0);
    if (low == high) return false;
    // The stretched range ends at 254; only what lies above it becomes 255.
    ApplyToLuminance(picture, TableOf([=](int i) {
                         return i < low ? 0 : i > high ? 255 : (i - low) * 254 / (high - low);
                     }));
    return true;
}

bool StretchLuminance(QImage& picture) {
    const auto counts = CountLight(picture);
    int low = 0, high = 255;
    while (low < 255 && counts[low] == 0) ++low;
    while (high > 0 && counts[high] == 0) --high;
    if (low >= high) return false;
    ApplyToLuminance(picture, TableOf([=](int i) { return (i - low) * (255.0 / (high - low)); }));
    return true;
}

bool Equalize(QImage& picture) {
    const auto counts = CountLight(picture);
    const double others = static_cast<double>(picture.width()) * picture.height() - counts[0];
    if (others <= 0) return false;
    qint64 passed = -counts[0];
    ApplyToLuminance(picture, TableOf([&](int i) { return (passed += counts[i]) * 255.0 / others; }));
    return true;
}

void AdjustBrightness(QImage& picture, int amount) {
    if (amount == 0) return;
    const double scale = (100 + amount / 2) / 100.0;
    ApplyTables(picture, ChannelTables(TableOf([=](int i) { return i * scale + 0.5; })));
    StretchLuminance(picture);
}
