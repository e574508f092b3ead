#include "core/transform/radial_warp.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>
#include <numbers>
#include <vector>

#include "core/base/geometry.h"
#include "core/base/work.h"
#include "core/picture/mix_colors.h"
#include "core/picture/pixel_pass.h"
#include "core/transform/ring_blur.h"

namespace {

// A picture that is written while it is read as it was, both from the bottom.
struct Rewrite {
    Rewrite(QImage& picture, QPoint centreFromTop)
        : before(picture),
          from(ReadRows(before).FromBottom()),
          to(WriteRows(picture).FromBottom()),
          cx(centreFromTop.x()),
          cy(before.height() - 1 - centreFromTop.y()) {}

    const QImage before;
    const ConstRows from;
    const Rows to;
    const int cx, cy;
};

QRgb Mixed(QRgb old, QRgb color, int weight) {
    if (weight >= 255 || qAlpha(color) == 0) return color;
    return WithAlphaOf(MixColors(old, color, weight), color);
}

// Inside the area, the pixel at (dx, dy) from the centre takes the one at `source(dx, dy, part)`; `part` is 0
// at the centre and 1 at the rim.
template <class Source>
void Remap(QImage& picture, const WarpArea& area, int weight, const Source& source) {
    if (area.radius <= 0 || area.scaleX <= 0 || area.scaleY <= 0) return;
    const Rewrite rows(picture, area.centre);
    const double lastX = rows.to.Width() - 1, lastY = rows.to.Height() - 1;
    ForEachRow(rows.to.Height(), [&](int y) {
        for (int x = 0; x < rows.to.Width(); ++x) {
            const double dx = x - rows.cx, dy = y - rows.cy;
            const double distance = PointDistanceExact({dx * area.scaleX, dy * area.scaleY}, {});
            if (distance >= area.radius || distance == 0 || qAlpha(rows.from[y][x]) == 0) continue;
            const QPointF at = source(dx, dy, distance / area.radius);
            const int sx = static_cast<int>(std::clamp(at.x() + rows.cx, 0.0, lastX));
            const int sy = static_cast<int>(std::clamp(at.y() + rows.cy, 0.0, lastY));
            rows.to[y][x] = Mixed(rows.from[y][x], rows.from[sy][sx], weight);
        }
    });
}

// The sums of a run of pixels. Each colour counts as much as it is visible.
struct Sums {
    explicit Sums(int count) : red(count), green(count), blue(count), alpha(count) {}

    QRgb Mean(int i, int ofAlpha) const {
        const auto mean = [&](const std::vector<quint32>& sum) {
            return static_cast<int>(sum[i] / alpha[i]);
        };
        return alpha[i] > 0 ? qRgba(mean(red), mean(green), mean(blue), ofAlpha) : 0;
    }
    void WriteMean(int i, QRgb& pixel, int weight) const {
        if (qAlpha(pixel) > 0 && alpha[i] > 0) pixel = Mixed(pixel, Mean(i, qAlpha(pixel)), weight);
    }

    std::vector<quint32> red, green, blue, alpha;
};
constexpr int kMostSamples = 65000;  // that a sum can hold

// Adds `pixels[places[i]]` to the sums from `first` on.
VEMO_WIDE void AddSamples(Sums& sums, int first, const QRgb* pixels, const int* places, int count) {
    quint32 *red = &sums.red[first], *green = &sums.green[first], *blue = &sums.blue[first],
            *alpha = &sums.alpha[first];
#pragma GCC ivdep
    for (int i = 0; i < count; ++i) {
        const QRgb color = pixels[places[i]];
        const quint32 a = color >> 24;
        red[i] += (color >> 16 & 255) * a;
        green[i] += (color >> 8 & 255) * a;
        blue[i] += (color & 255) * a;
        alpha[i] += a;
    }
}

// One sample of the zoom blur along one side: the places that the pixels from `first` on read. The others
// would read outside.
struct ZoomStep {
    ZoomStep(int side, int centre, double scale) {
        for (int i = 0; i < side; ++i) {
            const double place = centre + (i - centre) * scale;
            if (place >= side) break;
            if (place > -1)
                places.push_back(static_cast<int>(place));
            else
                first = i + 1;
        }
    }
    int Count() const { return static_cast<int>(places.size()); }

    int first = 0;
    std::vector<int> places;
};

// `take(y, sums)` for each row, from the bottom: of every pixel the sums of `count` samples on its way
// outwards, as far as the picture goes. Each lies `step` times the pixel's own distance farther from the
// centre.
template <class Take>
void SumOutwards(const QImage& picture, QPoint centreFromTop, QPointF step, int count, const Take& take) {
    const ConstRows rows = ReadRows(picture).FromBottom();
    const int cx = centreFromTop.x(), cy = rows.Height() - 1 - centreFromTop.y();
    std::vector<ZoomStep> across;
    for (int k = 0; k < count; ++k) across.emplace_back(rows.Width(), cx, 1 + k * step.x());
    ForEachRow(rows.Height(), [&](int y) {
        Sums sums(rows.Width());
        for (int k = 0; k < count && across[k].Count() > 0; ++k) {
            const double row = cy + (y - cy) * (1 + k * step.y());
            if (row <= -1 || row >= rows.Height()) break;
            AddSamples(sums, across[k].first, rows[static_cast<int>(row)], across[k].places.data(),
                       across[k].Count());
        }
        take(y, sums);
    });
}

// The mean of each pixel's way up to `step`. It is as opaque as the way is long and visible inside the
// picture.
QImage MeansOfWays(const QImage& picture, QPoint centre, QPointF step) {
    constexpr int kMost = 64;
    const auto farthest = [](int place, int side) {
        return std::max(std::abs(place), std::abs(side - place));
    };
    const double way = std::hypot(step.x() * farthest(centre.x(), picture.width()),
                                  step.y() * farthest(centre.y(), picture.height()));
    const int count = std::min(kMost, static_cast<int>(std::ceil(way / 2)));  // at most 2 pixels apart
    if (count <= 1) return picture;
    QImage means = picture;
    const Rows rows = WriteRows(means).FromBottom();
    SumOutwards(picture, centre, step / count, count, [&](int y, const Sums& sums) {
        for (int x = 0; x < rows.Width(); ++x)
            rows[y][x] = sums.Mean(x, (static_cast<int>(sums.alpha[x]) + count - 1) / count);
    });
    return means;
}

// The angles of a rotation blur, at most 1.5 pixels apart at the rim.
struct Arc {
    Arc(double angle, int reach) {
        const int count = static_cast<int>(std::ceil(reach * angle / 1.5)) + 1;
        const float step = static_cast<float>(angle / (count - 1)), half = (count - 1) * step / 2;
        for (int k = 0; k < count; ++k) {
            cosine.push_back(std::cos(k * step - half));
            sine.push_back(std::sin(k * step - half));
        }
    }
    int Count() const { return static_cast<int>(sine.size()); }

    std::vector<float> cosine, sine;
};

// In a whole picture. More are not taken one by one, but from running sums.
constexpr qint64 kMostArcSamples = 500'000'000;

// Neighbouring pixels that use the same angles, as seen from the centre.
struct Neighbours {
    std::vector<float> dx, dy;
};

// What they see when they are turned: their places in `rows.from`, and whether those lie inside.
VEMO_WIDE int TurnedPlaces(const Rewrite& rows, const Neighbours& pixels, float cosine, float sine,
                           int* places, int* inside) {
    const int width = rows.from.Width(), height = rows.from.Height();
    const int count = static_cast<int>(pixels.dx.size());
    const float cx = static_cast<float>(rows.cx), cy = static_cast<float>(rows.cy);
    const float *dx = pixels.dx.data(), *dy = pixels.dy.data();
    int found = 0;
#pragma GCC ivdep
    for (int i = 0; i < count; ++i) {
        const int x = static_cast<int>(cx + dx[i] * cosine - dy[i] * sine);
        const int y = static_cast<int>(cy + dx[i] * sine + dy[i] * cosine);
        const int in = (x >= 0) & (x < width) & (y >= 0) & (y < height);
        inside[i] = in;
        places[i] = x * in - y * in * width;
        found += in;
    }
    return found;
}

void BlurAlongArc(const Rewrite& rows, const Neighbours& pixels, const Arc& arc, int stride, int weight) {
    const int count = static_cast<int>(pixels.dx.size());
    Sums sums(count);
    std::vector<int> places(count), inside(count);
    for (int k = 0; k < arc.Count(); k += stride) {
        const int found =
            TurnedPlaces(rows, pixels, arc.cosine[k], arc.sine[k], places.data(), inside.data());
        if (found == count) AddSamples(sums, 0, rows.from[0], places.data(), count);
        if (found == count || found == 0) continue;
        for (int first = 0, end = 0; first < count; first = end) {
            while (end < count && inside[end] == inside[first]) ++end;
            if (inside[first]) AddSamples(sums, first, rows.from[0], &places[first], end - first);
        }
    }
    for (int i = 0; i < count; ++i) {
        const int x = rows.cx + static_cast<int>(pixels.dx[i]), y = rows.cy + static_cast<int>(pixels.dy[i]);
        sums.WriteMean(i, rows.to[y][x], weight);
    }
}

}  // namespace

WarpArea WarpArea::Inscribed(const QSize& size) {
    const int cx = (size.width() - 1) / 2, cy = (size.height() - 1) / 2;
    const double width = size.width(), height = size.height();
    return {.centre = {cx, size.height() - 1 - cy},
            .radius = static_cast<double>(std::max(cx, cy)),
            .scaleX = width < height ? height / width : 1,
            .scaleY = height < width ? width / height : 1};
}

bool WarpArea::Contains(int x, int y) const {
    return PointDistanceExact({(x - centre.x()) * scaleX, (y - centre.y()) * scaleY}, {}) < radius;
}

void FisheyeWarp(QImage& picture, const WarpArea& area, int amountX, int amountY, int weight) {
    if (amountX == 0 && amountY == 0) return;
    const double powerX = std::clamp(amountX, -100, 100) / 100.0,
                 powerY = std::clamp(amountY, -100, 100) / 100.0;
    Remap(picture, area, weight, [=](double dx, double dy, double part) {
        const double sine = std::sin(std::numbers::pi * part / 2), across = std::pow(sine, powerX);
        return QPointF(across * dx, (powerX == powerY ? across : std::pow(sine, powerY)) * dy);
    });
}

void SwirlWarp(QImage& picture, const WarpArea& area, int degrees, int weight) {
    if (degrees == 0) return;
    const double whole = DegToRad(degrees);
    Remap(picture, area, weight, [&](double dx, double dy, double part) {
        const double angle = whole * (1 - part) * (1 - part), cosine = std::cos(angle),
                     sine = std::sin(angle);
        const double x = dx * area.scaleX, y = dy * area.scaleY;
        return QPointF((cosine * x - sine * y) / area.scaleX, (sine * x + cosine * y) / area.scaleY);
    });
}

void RadialZoomBlur(QImage& picture, QPoint centre, int samplesX, int samplesY, int weight) {
    const int samples = std::max(samplesX, samplesY);
    if (samples <= 1) return;
    const auto step = [samples](int own) { return 0.02 * (std::max(0, own) / double(samples)); };
    const QPointF steps(step(samplesX), step(samplesY));
    // Far from the centre a step passes many pixels: all of them count, or each edge would show as often as
    // there are steps.
    const QImage means = MeansOfWays(picture, centre, steps);
    const Rows rows = WriteRows(picture).FromBottom();
    SumOutwards(means, centre, steps, std::min(samples, kMostSamples), [&](int y, const Sums& sums) {
        for (int x = 0; x < rows.Width(); ++x) sums.WriteMean(x, rows[y][x], weight);
    });
}

void RadialRotateBlur(QImage& picture, QPoint centre, int degrees, int weight) {
    degrees = std::abs(degrees) % 360;
    if (degrees == 0) return;
    const Rewrite rows(picture, centre);
    const int width = rows.to.Width(), height = rows.to.Height();
    const int reach =
        GetDistance(QPoint(std::max(rows.cx, width - rows.cx), std::max(rows.cy, height - rows.cy)), {});
    const Arc arc(DegToRad(degrees), reach);
    if (qint64(width) * height * arc.Count() > kMostArcSamples) {
        return ForEachArcMean(rows.from, {rows.cx, rows.cy}, reach + 1, DegToRad(degrees),
                              [&](int x, int y, QRgb mean) {
                                  const QRgb old = rows.from[y][x];
                                  if (qAlpha(old) != 0)
                                      rows.to[y][x] = Mixed(old, WithAlphaOf(mean, old), weight);
                              });
    }
    // By small squares: what one reads at an angle is still in the cache for the next.
    constexpr int kSide = 32;
    const int columns = (width + kSide - 1) / kSide;
    ForEachRow(
        columns * ((height + kSide - 1) / kSide),
        [&](int square) {
            StopIfGivenUp();
            const int left = square % columns * kSide, bottom = square / columns * kSide;
            std::map<int, Neighbours> byStride;  // short arcs do with fewer angles
            for (int y = bottom; y < std::min(height, bottom + kSide); ++y)
                for (int x = left; x < std::min(width, left + kSide); ++x) {
                    const int distance = GetDistance(QPoint(x, y), QPoint(rows.cx, rows.cy));
                    Neighbours& pixels =
                        byStride[distance == 0 ? 1 : std::clamp(reach / distance, 1, arc.Count() - 1)];
                    pixels.dx.push_back(static_cast<float>(x - rows.cx));
                    pixels.dy.push_back(static_cast<float>(y - rows.cy));
                }
            for (const auto& [stride, pixels] : byStride) BlurAlongArc(rows, pixels, arc, stride, weight);
        },
        4);
}
