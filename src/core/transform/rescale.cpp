/*
 * Takes each new pixel as a weighted mean of old ones. KernelOf picks the weight curve, and
 * FindSources turns it into a run of old columns or rows with their weights. Resized works these
 * runs out once, sums old rows into one line and then the columns of that line. Reshaped needs new
 * runs for each covered pixel, since under a turn they depend on both x and y.
 */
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

// Has no cut beyond 3, since FindSources asks only within the reach. At 0 the formula would divide
// 0 by 0.
float LanczosWeight(float distance) {
    if (distance == 0) return 1;
    const double x = distance * std::numbers::pi;
    return static_cast<float>(3 * std::sin(x) * std::sin(x / 3) / (x * x));
}

Kernel KernelOf(Resampling resampling) {
    switch (resampling) {
        case Resampling::Linear:
            return {1, [](float distance) { return std::max(0.0f, 1 - std::abs(distance)); }};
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

// `place` is the middle of the new one among `length` old ones, of which it takes the place of `step`.
void FindSources(Sources& sources, double place, double step, int length, const Kernel& kernel) {
    // A picture that shrinks is seen through a window that grows by as much.
    const double scale = std::max(1.0, step), reach = kernel.reach * scale;
    // Takes pixels whose middles lie above place - reach and up to place + reach. Box from 10 to 4
    // has a step of 2.5: place 1.25 takes pixels 0 to 2, place 3.75 takes 3 and 4, and none counts
    // twice.
    sources.first = std::max(0, static_cast<int>(std::floor(place - reach + 0.5)));
    sources.weights.clear();
    sources.total = 0;
    const int end = std::min(length, static_cast<int>(place + reach + 0.5));
    for (int p = sources.first; p < end; ++p) {
        sources.weights.push_back(kernel.weight(static_cast<float>((p + 0.5 - place) / scale)));
        // At an edge the weights fall short of the full sum. Linear from 2 to 4 begins at place
        // 0.25 and finds only pixel 0, weight 0.75; dividing by that total gives back its full
        // colour.
        sources.total += sources.weights.back();
    }
}

std::vector<Sources> SourcesOf(int from, int to, const Kernel& kernel) {
    const double step = static_cast<double>(from) / to;
    std::vector<Sources> all(to);
    for (int i = 0; i < to; ++i) FindSources(all[i], (i + 0.5) * step, step, from, kernel);
    return all;
}

VEMO_WIDE void AddRow(ColorSum* sums, const QRgb* row, int width, float weight) {
    for (int x = 0; x < width; ++x) sums[x].Add(row[x], weight);
}

// How much of a new pixel lies among the old ones.
double Covered(double place, double step, int length) {
    // With a step of 2, a place on the edge gives 0.5, one at -1 gives 0 and one at 1 gives 1.
    return std::clamp(std::min(place, length - place) / step + 0.5, 0.0, 1.0);
}

// Of what `change` makes of the picture, if there is one.
QImage Resized(const QImage& picture, const QSize& size, Resampling resampling, const RowChange& change) {
    QImage result = NewPicture(size.width(), size.height());
    if (result.isNull()) return result;
    TakeResolution(result, picture);
    const Kernel kernel = KernelOf(resampling);
    const std::vector<Sources> columns = SourcesOf(picture.width(), size.width(), kernel);
    const std::vector<Sources> rows = SourcesOf(picture.height(), size.height(), kernel);
    const ConstRows from = ReadRows(picture);
    const Rows to = WriteRows(result);
    const auto makeRow = [&](int y) {
        std::vector<ColorSum> line(from.Width());
        for (size_t j = 0; j < rows[y].weights.size(); ++j) {
            const int old = rows[y].first + static_cast<int>(j);
            QImage changed;  // while it is in the nearest cache
            // The change must keep the width, because a whole old row is read from its result.
            if (change) change(changed = CopyRect(picture, {0, old, from.Width(), 1}), old);
            AddRow(line.data(), change ? ReadRows(changed)[0] : from[old], from.Width(), rows[y].weights[j]);
        }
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

}  // namespace

QImage Rescale(const QImage& picture, const QSize& size, Resampling resampling) {
    return picture.isNull() || size == picture.size() ? picture : Resized(picture, size, resampling, {});
}

QImage Reshaped(const QImage& picture, const QTransform& way, const QSize& size) {
    QImage result = NewPicture(size.width(), size.height());
    if (picture.isNull() || result.isNull()) return {};
    const QTransform back = way.inverted();
    // How fast the old x and y move for one step in the new picture, whatever the turn: 1 for a
    // quarter turn, 2 when the picture is halved, which doubles the window.
    const double right = std::hypot(back.m11(), back.m21()), down = std::hypot(back.m12(), back.m22());
    const Kernel kernel = KernelOf(Resampling::CatmullRom);
    const ConstRows from = ReadRows(picture);
    const Rows to = WriteRows(result);
    const auto makeRow = [&](int y) {
        Sources columns, rows;
        for (int x = 0; x < to.Width(); ++x) {
            const QPointF place = back.map(QPointF(x + 0.5, y + 0.5));
            const double covered =
                Covered(place.x(), right, from.Width()) * Covered(place.y(), down, from.Height());
            if (covered == 0) continue;
            // Covered lets places half a step outside through. Unclamped, place -0.5 at step 1
            // would see pixels 0 and 1 at distances 1 and 2, where Catmull-Rom weighs 0, and the
            // total would vanish.
            FindSources(columns, std::clamp<double>(place.x(), 0, from.Width()), right, from.Width(), kernel);
            FindSources(rows, std::clamp<double>(place.y(), 0, from.Height()), down, from.Height(), kernel);
            ColorSum sum;
            for (size_t j = 0; j < rows.weights.size(); ++j) {
                if (rows.weights[j] == 0) continue;
                const QRgb* row = from[rows.first + static_cast<int>(j)] + columns.first;
                for (size_t i = 0; i < columns.weights.size(); ++i)
                    sum.Add(row[i], columns.weights[i] * rows.weights[j]);
            }
            // A share of 0.5 doubles the total, so the rim fades out.
            to[y][x] = sum.Mean(columns.total * rows.total / static_cast<float>(covered));
        }
    };
    ForEachRow(size.height(), makeRow, 1);
    return result;
}

QImage Reduced(const QImage& picture, const QSize& room) {
    return Reduced(picture, room, {});
}

QImage Reduced(const QImage& picture, const QSize& room, const RowChange& change) {
    if (picture.width() > room.width() || picture.height() > room.height()) {
        // 1000 x 1 scaled into 100 x 100 gives a height of 0, which is lifted to 1.
        const QSize size = picture.size().scaled(room, Qt::KeepAspectRatio).expandedTo(QSize(1, 1));
        return Resized(picture, size, Resampling::Box, change);
    }
    // A copy, so the caller's picture stays as it was. A null picture also comes this way and
    // reaches the change.
    QImage changed = picture;
    if (change) change(changed, 0);
    return changed;
}
