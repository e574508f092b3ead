#include "core/document/compositor.h"

#include <algorithm>
#include <array>
#include <bit>
#include <climits>
#include <cmath>
#include <vector>

#include "core/base/wide.h"
#include "core/document/document.h"
#include "core/picture/picture.h"

namespace {

// Which columns (or rows) of a layer a target pixel is made from: a few taps spread over its footprint, so
// that reduced pictures are smooth while a repaint costs the visible part alone.
struct Taps {
    int first = 0;  // first target pixel that the layer touches
    int end = 0;
    int count = 1;
    std::vector<int> at;  // count entries a target pixel; -1 beside the layer

    Taps(double origin, double step, int targets, int layerOrigin, int layerSize) {
        origin += kPastTheEdge;
        const double from = (layerOrigin - origin) / step, to = (layerOrigin + layerSize - origin) / step;
        count = std::clamp(static_cast<int>(std::ceil(step - 0.01)), 1, 4);
        // With a single tap a target pixel belongs to the layer when its middle does.
        first =
            std::clamp(static_cast<int>(count > 1 ? std::floor(from) : std::ceil(from - 0.5)), 0, targets);
        end = std::clamp(static_cast<int>(count > 1 ? std::ceil(to) : std::ceil(to - 0.5)), first, targets);
        at.resize(static_cast<size_t>(end - first) * count);
        for (int i = first; i < end; ++i)
            for (int k = 0; k < count; ++k) {
                const int position =
                    static_cast<int>(std::floor(origin + (i + (k + 0.5) / count) * step)) - layerOrigin;
                at[static_cast<size_t>(i - first) * count + k] =
                    count == 1                              ? std::clamp(position, 0, layerSize - 1)
                    : position >= 0 && position < layerSize ? position
                                                            : -1;
            }
    }
    const int* Of(int i) const { return &at[static_cast<size_t>(i - first) * count]; }
};

// Straight alpha: d + (s - d) · alpha · opacity / 255², and the same towards an opaque result elsewhere.
inline QRgb Over(QRgb below, QRgb above, int opacity) {
    const int cover = qAlpha(above) * opacity;  // of 255²
    if (cover == 0) return below;
    const int a = qAlpha(below);
    if (a == 255) {
        const auto mix = [cover](int d, int s) { return d + (s - d) * cover / 65025; };
        return qRgb(mix(qRed(below), qRed(above)), mix(qGreen(below), qGreen(above)),
                    mix(qBlue(below), qBlue(above)));
    }
    const double top = cover / 65025.0, bottom = a / 255.0 * (1 - top), alpha = top + bottom;
    const auto mix = [=](int d, int s) { return static_cast<int>((s * top + d * bottom) / alpha + 0.5); };
    return qRgba(mix(qRed(below), qRed(above)), mix(qGreen(below), qGreen(above)),
                 mix(qBlue(below), qBlue(above)), static_cast<int>(alpha * 255 + 0.5));
}

// The same for a whole row. Nearly always the ground is opaque, and several pixels go at a time.
VEMO_WIDE void LayOnOpaque(QRgb* below, const QRgb* above, int opacity, int count) {
    for (int i = 0; i < count; ++i) {
        const QRgb d = below[i], s = above[i];
        const int cover = static_cast<int>(s >> 24) * opacity;
        const int r = d >> 16 & 255, g = d >> 8 & 255, b = d & 255;
        const int red = r + (static_cast<int>(s >> 16 & 255) - r) * cover / 65025;
        const int green = g + (static_cast<int>(s >> 8 & 255) - g) * cover / 65025;
        const int blue = b + (static_cast<int>(s & 255) - b) * cover / 65025;
        below[i] = 0xff000000 | red << 16 | green << 8 | blue;
    }
}

VEMO_WIDE bool IsOpaque(const QRgb* colors, int count) {
    QRgb all = 0xff000000;
    for (int i = 0; i < count; ++i) all &= colors[i];
    return all == 0xff000000;
}

void LayRow(QRgb* below, const QRgb* above, int opacity, int count) {
    if (IsOpaque(below, count)) return LayOnOpaque(below, above, opacity, count);
    for (int i = 0; i < count; ++i) below[i] = Over(below[i], above[i], opacity);
}

// The mean of several pixels; transparent ones count for nothing but their transparency. At most 16 taps, so
// that sums of two channels fit beside each other.
inline QRgb MeanOf(const ConstRows& rows, const int* ys, int ny, const int* xs, int nx) {
    uint32_t redBlue = 0, alphaGreen = 0;
    for (int j = 0; j < ny; ++j) {
        if (ys[j] < 0) continue;
        const QRgb* row = rows[ys[j]];
        for (int i = 0; i < nx; ++i) {
            if (xs[i] < 0) continue;
            const QRgb c = row[xs[i]];
            redBlue += c & 0x00ff00ff;
            alphaGreen += (c >> 8) & 0x00ff00ff;
        }
    }
    const uint32_t n = nx * ny;
    if (alphaGreen >> 16 == 255 * n)
        return qRgb((redBlue >> 16) / n, (alphaGreen & 0xffff) / n, (redBlue & 0xffff) / n);
    int r = 0, g = 0, b = 0, a = 0;
    for (int j = 0; j < ny; ++j) {
        if (ys[j] < 0) continue;
        const QRgb* row = rows[ys[j]];
        for (int i = 0; i < nx; ++i) {
            if (xs[i] < 0) continue;
            const QRgb c = row[xs[i]];
            const int alpha = qAlpha(c);
            r += qRed(c) * alpha;
            g += qGreen(c) * alpha;
            b += qBlue(c) * alpha;
            a += alpha;
        }
    }
    if (a == 0) return 0;
    return qRgba(r / a, g / a, b / a, a / n);
}

VEMO_WIDE void AddBytes(quint16* sums, const uchar* bytes, int count) {
    for (int i = 0; i < count; ++i) sums[i] += bytes[i];
}

// A row of a reduced layer. Where it is opaque or empty, the rows behind it are added up first, many pixels
// at a time.
class ReducedRow {
  public:
    ReducedRow(const ConstRows& from, const Taps& columns) : m_from(from), m_columns(columns) {
        int first = INT_MAX, last = -1;
        for (const int x : columns.at)
            if (x >= 0) first = std::min(first, x), last = std::max(last, x);
        if (last < 0) return;
        m_first = first;
        m_sums.resize(last + 1 - first);
    }

    void Read(const int* ys, int ny, QRgb* to) {
        const int nx = m_columns.count, n = nx * ny;
        const bool isWhole = !m_sums.empty() && std::all_of(ys, ys + ny, [](int y) { return y >= 0; });
        if (isWhole) {
            std::fill(m_sums.begin(), m_sums.end(), Sum{});
            for (int j = 0; j < ny; ++j)
                AddBytes(m_sums.data()->data(), reinterpret_cast<const uchar*>(m_from[ys[j]] + m_first),
                         4 * static_cast<int>(m_sums.size()));
        }
        const uint32_t part = (65536 + n - 1) / n;  // x * part >> 16 is x / n, as large as x gets here
        for (int x = m_columns.first; x < m_columns.end; ++x) {
            const int* xs = m_columns.Of(x);
            if (!isWhole || xs[0] < 0 || xs[nx - 1] < 0) {
                *to++ = MeanOf(m_from, ys, ny, xs, nx);
                continue;
            }
            quint64 all = 0;  // the four sums side by side; none grows into the next
            for (int i = 0; i < nx; ++i) all += std::bit_cast<quint64>(m_sums[xs[i] - m_first]);
            const Sum sum = std::bit_cast<Sum>(all);
            *to++ = sum[3] == 255 * n ? qRgb(sum[2] * part >> 16, sum[1] * part >> 16, sum[0] * part >> 16)
                    : sum[3] == 0     ? 0
                                      : MeanOf(m_from, ys, ny, xs, nx);
        }
    }

  private:
    using Sum = std::array<quint16, 4>;  // of blue, green, red and alpha

    const ConstRows m_from;
    const Taps& m_columns;
    int m_first = 0;
    std::vector<Sum> m_sums;
};

}  // namespace

QImage Compose(const CVEMODoc& document, const QRectF& canvas, const QSize& size, QRgb ground) {
    QImage result = NewPicture(size.width(), size.height(), ground);
    if (result.isNull() || canvas.isEmpty()) return result;
    const double stepX = canvas.width() / size.width(), stepY = canvas.height() / size.height();
    const Rows to = WriteRows(result);
    for (int i = 0; i < document.LayerCount(); ++i) {
        const CLayerImage& layer = document.Layer(i);
        if (!layer.visible || layer.picture.isNull() || layer.opacity <= 0) continue;
        const QRect place = document.LayerRect(i);
        const Taps columns(canvas.left(), stepX, size.width(), place.left(), place.width());
        const Taps lines(canvas.top(), stepY, size.height(), place.top(), place.height());
        if (columns.end <= columns.first || lines.end <= lines.first) continue;
        const ConstRows from = ReadRows(layer.picture);
        const int opacity = std::min(layer.opacity, 255);
        const bool isReduced = columns.count > 1 || lines.count > 1;
        ForEachBand(lines.end - lines.first, [&](int first, int end) {
            const int count = columns.end - columns.first;
            std::vector<QRgb> line(count);
            ReducedRow reduced(from, columns);
            for (int y = lines.first + first; y < lines.first + end; ++y) {
                if (isReduced) {
                    reduced.Read(lines.Of(y), lines.count, line.data());
                } else {
                    const QRgb* in = from[*lines.Of(y)];
                    for (int i = 0; i < count; ++i) line[i] = in[columns.at[i]];
                }
                LayRow(to[y] + columns.first, line.data(), opacity, count);
            }
        });
    }
    return result;
}

QImage Flatten(const CVEMODoc& document) {
    const CLayerImage& bottom = document.Layer(0);
    const bool isFaded = bottom.visible && bottom.opacity > 0 && bottom.opacity < 255;
    if (document.LayerCount() == 1 && !isFaded) return bottom.picture;
    const QRect all = document.SavedRect();
    QImage picture = Compose(document, all, all.size());
    TakeResolution(picture, bottom.picture);
    return picture;
}
