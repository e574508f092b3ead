/*
 * Counts visible pixels by level in one pass and draws every figure from those counts, without
 * going back to the picture. Sums are 64 bits wide, since levels times counts can outgrow an int.
 */
#include "core/adjust/level_counts.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>

#include "core/picture/pixel_pass.h"

qint64 LevelCounts::Total() const {
    return std::accumulate(counts.begin(), counts.end(), qint64(0));
}

// Takes the counts off the rank until it falls below zero. With 3 pixels at level 10 and 2 at
// level 20, rank 2 gives 10 and rank 3 gives 20. A rank past the last pixel gives 0, and so does a
// negative one.
int LevelCounts::LevelAt(qint64 rank) const {
    for (int level = 0; level < 256; ++level)
        if ((rank -= counts[level]) < 0) return level;
    return 0;
}

double LevelCounts::ExactMean() const {
    qint64 sum = 0;
    for (int level = 0; level < 256; ++level) sum += qint64(level) * counts[level];
    return static_cast<double>(sum) / std::max<qint64>(1, Total());
}

int LevelCounts::Mean() const {
    return static_cast<int>(ExactMean());
}

int LevelCounts::Median() const {
    // With an even total the two middle ranks differ and their levels are averaged; with an odd
    // one both are the same.
    return (LevelAt((Total() - 1) / 2) + LevelAt(Total() / 2)) / 2;
}

int LevelCounts::Deviation() const {
    const double mean = ExactMean();
    double squares = 0;
    for (int level = 0; level < 256; ++level) squares += (level - mean) * (level - mean) * counts[level];
    return static_cast<int>(std::sqrt(squares / std::max<qint64>(1, Total())));
}

int LevelCounts::DrawingScale() const {
    std::array<int, 256> sorted = counts;
    std::ranges::sort(sorted, std::greater());
    return std::max(1, sorted[1]);
}

PictureLevels PictureLevels::Of(const QImage& picture) {
    const auto all = CountPixels<4 * 256>(picture, [](auto& counts, QRgb c) {
        if (qAlpha(c) == 0) return;
        ++counts[qRed(c)];
        ++counts[256 + qGreen(c)];
        ++counts[2 * 256 + qBlue(c)];
        ++counts[3 * 256 + StrongestChannel(c)];
    });
    PictureLevels levels;
    const int* next = all.data();
    // The order must match the offsets used while counting.
    for (LevelCounts* channel : {&levels.red, &levels.green, &levels.blue, &levels.brightness}) {
        std::copy_n(next, 256, channel->counts.begin());
        next += 256;
    }
    return levels;
}
