// Waves that move the columns and rows of the whole picture.

#include <cmath>
#include <numbers>

#include "core/base/work.h"
#include "core/filter/contour/contour_effects.h"

namespace {

// So many columns at the right and rows at the top stay.
constexpr int kMargin = 6;

enum class Waves {
    Fine,  // a few pixels high, along one cosine
    Wild   // as high as the amplitude says, each line at a place of the cosine that chance picks
};

void DistortByRandomWaves(QImage& picture, const ContourFilter& filter, int cycles, Waves waves) {
    const int width = picture.width() - kMargin, height = picture.height() - kMargin;
    if (width < 1 || height < 1) return;
    const int highest = waves == Waves::Fine
                            ? kMargin
                            : kMargin * picture.height() / ((kMostAmplitude + 1 - filter.Amplitude) * 10);
    const double step = cycles * std::numbers::pi / picture.width() / 10;
    Random random = filter.random;
    double phase = 74;
    const auto shifts = [&](int count) {
        std::vector<int> all(count);
        for (int& shift : all) {
            const int lag = waves == Waves::Wild ? random.Below(static_cast<int>(phase / 2)) : 0;
            shift = static_cast<int>((1 - std::cos(phase - lag)) * (highest / 2));
            phase += step;
        }
        return all;
    };
    const Rows rows = RowsToFilter(picture);
    ShiftColumns(rows, shifts(width), height);
    ShiftRows(rows, shifts(height), width);
}

// Pixels move along their columns by ripples that get denser towards the top.
void DistortWaterSurface(QImage& picture, int percent, int frequency) {
    const Rows rows = RowsToFilter(picture);
    const int w = rows.Width(), h = rows.Height(), depth = percent * h / 100;
    if (w <= 2 || h <= 2) return;
    const double step = frequency * std::numbers::pi / h / 10;
    // The phase grows from pixel to pixel. Its sums let the columns go side by side.
    const auto alongRow = [=](int x) { return x * (x + 1.0) / 2 * step / w / w; };
    const auto atRow = [=](int y) { return y * (alongRow(w - 2) + step) + y * (y + 1.0) / 2 * step / h; };
    ForEachBand(w - 2, [&](int first, int end) {
        for (int y = 0; y < h - 2; ++y) {
            StopIfGivenUp();
            const double start = atRow(y), crowding = double(y) / (h - y) + 1, stretch = double(y) / h + 1;
            for (int x = first; x < end; ++x) {
                const double phase = start + alongRow(x), aside = double(std::abs(x - w / 2)) / (w + h);
                const int across = static_cast<int>((1 - std::cos((aside + crowding) * phase)) * depth);
                const int along = static_cast<int>((1 - std::cos(stretch * phase)) * depth);
                const int shift = (across + along - 2) * 2 / 3;
                rows[y][x] = rows[std::max(0, (shift - shift * y / h + y) % (h - 1))][x];
            }
        }
    });
}

}  // namespace

void ApplyWaterDistortion(QImage& picture, const ContourFilter& filter) {
    DistortWaterSurface(picture, static_cast<int>(filter.Amplitude * 0.8 + 0.5), filter.Amplitude * 10);
}

void ApplyContourWaves(QImage& picture, const ContourFilter& filter) {
    DistortByRandomWaves(picture, filter, 2 * picture.height(), Waves::Fine);
}

void ApplyStraightCrossingWaves(QImage& picture, const ContourFilter& filter) {
    DistortByRandomWaves(picture, filter, 2 * picture.height(), Waves::Wild);
}

void ApplyCurlCrossingWaves(QImage& picture, const ContourFilter& filter) {
    ApplyStraightCrossingWaves(picture, filter);
    DistortByRandomWaves(picture, filter, picture.height(), Waves::Fine);
}
