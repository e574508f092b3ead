#include "core/transform/rescale.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "core/picture/color_sum.h"

namespace {

struct Kernel {
    double reach;  // to either side, in pixels
    float (*weight)(float distance);
};

float LanczosWeight(float distance) {
    if (distance == 0) return 1;
    const double x = distance * std::numbers::pi;
    return static_cast<float>(3 * std::sin(x) * std::sin(x / 3) / (x * x));
}

Kernel KernelOf(Resampling resampling) {
    switch (resampling) {
        case Resampling::CatmullRom:
            return {2, [](float distance) { return CatmullRomWeight(distance); }};
        case Resampling::Lanczos:
            return {3, LanczosWeight};
        default:
            return {0.5, [](float) { return 1.0f; }};
    }
}

// The old columns, or rows, that a new one is made of.
struct Sources {
    int first = 0;
    std::vector<float> weights;
    float total = 0;
};

std::vector<Sources> SourcesOf(int from, int to, const Kernel& kernel) {
    // A picture that shrinks is seen through a window that grows by as much.
    const double step = static_cast<double>(from) / to, scale = std::max(1.0, step);
    const double reach = kernel.reach * scale;
    std::vector<Sources> all(to);
    for (int i = 0; i < to; ++i) {
        const double place = (i + 0.5) * step;
        Sources& sources = all[i];
        sources.first = std::max(0, static_cast<int>(std::floor(place - reach + 0.5)));
        const int end = std::min(from, static_cast<int>(place + reach + 0.5));
        for (int p = sources.first; p < end; ++p) {
            sources.weights.push_back(kernel.weight(static_cast<float>((p + 0.5 - place) / scale)));
            sources.total += sources.weights.back();
        }
    }
    return all;
}

VEMO_WIDE void AddRow(ColorSum* sums, const QRgb* row, int width, float weight) {
    for (int x = 0; x < width; ++x) sums[x].Add(row[x], weight);
}

}  // namespace

QImage Rescale(const QImage& picture, const QSize& size, Resampling resampling) {
    if (picture.isNull() || size == picture.size()) return picture;
    QImage result = NewPicture(size.width(), size.height());
    if (result.isNull()) return result;
    result.setDotsPerMeterX(picture.dotsPerMeterX());
    result.setDotsPerMeterY(picture.dotsPerMeterY());
    const Kernel kernel = KernelOf(resampling);
    const std::vector<Sources> columns = SourcesOf(picture.width(), size.width(), kernel);
    const std::vector<Sources> rows = SourcesOf(picture.height(), size.height(), kernel);
    const ConstRows from = ReadRows(picture);
    const Rows to = WriteRows(result);
    const auto makeRow = [&](int y) {
        std::vector<ColorSum> line(from.Width());
        for (size_t j = 0; j < rows[y].weights.size(); ++j)
            AddRow(line.data(), from[rows[y].first + static_cast<int>(j)], from.Width(), rows[y].weights[j]);
        for (int x = 0; x < to.Width(); ++x) {
            const Sources& sources = columns[x];
            ColorSum sum;
            for (size_t i = 0; i < sources.weights.size(); ++i)
                sum.Add(line[sources.first + i], sources.weights[i]);
            to[y][x] = sum.Mean(sources.total * rows[y].total);
        }
    };
    ForEachRow(size.height(), makeRow, 1);
    return result;
}

QImage Reduced(const QImage& picture, const QSize& room) {
    const QSize size = picture.size().scaled(room, Qt::KeepAspectRatio).expandedTo(QSize(1, 1));
    const bool fits = picture.width() <= room.width() && picture.height() <= room.height();
    return fits ? picture : Rescale(picture, size, Resampling::Box);
}
