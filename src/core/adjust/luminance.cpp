/*
 * Measures the luminance of visible pixels, makes a table from old to new luminance, and adds the
 * difference to all three channels. The stretching functions differ in how they choose the two
 * ends that Stretch pulls apart, while Equalize builds its table from a running sum. SampleColors
 * reduces a picture to the tones and colours that occur in it, for measuring without the whole.
 */
#include "core/adjust/luminance.h"

#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <vector>

#include "core/adjust/level_counts.h"
#include "core/picture/pixel_pass.h"

namespace {

// The weights add up to 1024, so a grey is its own luminance.
VEMO_INLINE int Luminance(QRgb c) {
    return (qBlue(c) * 117 + qGreen(c) * 601 + qRed(c) * 306) >> 10;
}

LevelCounts CountLuminance(const QImage& picture) {
    return {CountPixels<256>(picture, [](auto& counts, QRgb c) { counts[Luminance(c)] += qAlpha(c) != 0; })};
}

VEMO_WIDE void ShiftLine(QRgb* __restrict colors, int count, const int* shifts) {
    for (int i = 0; i < count; ++i) {
        const QRgb c = colors[i];
        const int shift = shifts[Luminance(c)];
        colors[i] =
            qRgb(ClampToByte(qRed(c) + shift), ClampToByte(qGreen(c) + shift), ClampToByte(qBlue(c) + shift));
    }
}

// All channels move as far as the luminance does, which keeps their differences: the colour.
void ApplyToLuminance(QImage& picture, const ByteTable& table) {
    std::array<int, 256> shifts;
    for (int level = 0; level < 256; ++level) shifts[level] = table[level] - level;
    ChangeLines(
        picture, [&](QRgb* colors, int count) { ShiftLine(colors, count, shifts.data()); }, Pixels::Visible);
}

// `percent` of the way to the full range.
bool Stretch(QImage& picture, int low, int high, int percent = 100) {
    // A single tone would divide by zero, and clipped ends may even have changed places.
    if (low >= high) return false;
    // With low 50 and high 200, level 80 goes to 30 * 255 / 150 = 51; at 50 per cent it stops at
    // 66.
    ApplyToLuminance(
        picture, TableOf([=](int i) { return i + ((i - low) * 255 / (high - low) - i) * percent / 100; }));
    return true;
}

}  // namespace

bool AutoContrast(QImage& picture) {
    const LevelCounts levels = CountLuminance(picture);
    const qint64 clip = levels.Total() / 100;
    // When nearly all pixels share one level, the clipped ends meet and the first try fails, so
    // the second uses every tone.
    return Stretch(picture, levels.Lowest(clip), levels.Highest(clip)) ||
           Stretch(picture, levels.Lowest(), levels.Highest());
}

bool StretchLuminance(QImage& picture) {
    const LevelCounts levels = CountLuminance(picture);
    return Stretch(picture, levels.Lowest(), levels.Highest());
}

bool Equalize(QImage& picture) {
    const LevelCounts levels = CountLuminance(picture);
    const qint64 black = levels.counts[0], others = levels.Total() - black;
    if (others == 0) return false;
    // Starting below zero by the black pixels keeps level 0 at 0. The sum grows inside the lambda,
    // so levels must be asked for once each, in rising order. With 10 pixels at 0, 30 at 100 and
    // 10 at 200, level 100 becomes 30 * 255 / 40 = 191 and level 200 becomes 255.
    qint64 passed = -black;
    ApplyToLuminance(picture,
                     TableOf([&](int i) { return int((passed += levels.counts[i]) * 255 / others); }));
    return true;
}

void AdjustBrightness(QImage& picture, int amount, QImage* samples) {
    if (amount == 0) return;
    const double scale = (100 + amount / 2) / 100.0;
    const ChannelTables lighter(TableOf([=](int i) { return i * scale + 0.5; }));
    ApplyTables(picture, lighter);
    if (samples) ApplyTables(*samples, lighter);
    // Measured after the lightening, because the stretch starts from the lightened tones.
    const LevelCounts levels = CountLuminance(samples ? *samples : picture);
    Stretch(picture, levels.Lowest(), levels.Highest(), std::abs(amount));
}

QImage SampleColors(const QImage& picture, const QRect& part) {
    constexpr int kLuminances = 256, kColors = 32 * 32 * 32;
    // A place that holds 0 has found no pixel yet.
    std::vector<QRgb> found(kLuminances + kColors);
    const ConstRows rows = ReadRows(picture);
    std::mutex mutex;
    // Each band collects into its own list and takes the lock just to merge. The maximum does not
    // depend on the order in which bands finish.
    ForEachBand(part.height(), [&](int first, int end) {
        std::vector<QRgb> here(found.size());
        // The alpha is the highest byte, so the largest value is a visible pixel if there is one.
        const auto keep = [&here](int place, QRgb color) { here[place] = std::max(here[place], color); };
        for (int y = part.top() + first; y < part.top() + end; ++y)
            for (int x = part.left(); x <= part.right(); ++x) {
                const QRgb c = rows[y][x];
                keep(Luminance(c), c);
                // The colour (200, 100, 50) falls into steps 25, 12 and 6, which is place 25990
                // behind the luminances.
                keep(kLuminances + (qRed(c) / 8 * 32 + qGreen(c) / 8) * 32 + qBlue(c) / 8, c);
            }
        std::lock_guard lock(mutex);
        std::ranges::transform(found, here, found.begin(), [](QRgb a, QRgb b) { return std::max(a, b); });
    });
    std::erase_if(found, [](QRgb c) { return qAlpha(c) == 0; });
    // At least one pixel wide, even when nothing visible was found.
    QImage samples = NewPicture(std::max(1, static_cast<int>(found.size())), 1);
    std::ranges::copy(found, WriteRows(samples)[0]);
    return samples;
}
