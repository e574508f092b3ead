#include "core/document/compositor.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/document/document.h"
#include "core/image/picture.h"

namespace {

// Which columns (or rows) of a layer a target pixel is made from: a few taps spread over its footprint, so that
// reduced pictures are smooth while a repaint costs the visible part alone.
struct Taps {
    int first = 0;  // first target pixel that the layer touches
    int end = 0;
    int count = 1;
    std::vector<int> at;  // count entries a target pixel; -1 beside the layer

    Taps(double origin, double step, int targets, int layerOrigin, int layerSize) {
        const double from = (layerOrigin - origin) / step, to = (layerOrigin + layerSize - origin) / step;
        count = std::clamp(static_cast<int>(std::ceil(step - 0.01)), 1, 4);
        // With a single tap a target pixel belongs to the layer when its middle does.
        first = std::clamp(static_cast<int>(count > 1 ? std::floor(from) : std::ceil(from - 0.5)), 0, targets);
        end = std::clamp(static_cast<int>(count > 1 ? std::ceil(to) : std::ceil(to - 0.5)), first, targets);
        at.resize(static_cast<size_t>(end - first) * count);
        for (int i = first; i < end; ++i)
            for (int k = 0; k < count; ++k) {
                const int position = static_cast<int>(std::floor(origin + (i + (k + 0.5) / count) * step)) - layerOrigin;
                at[static_cast<size_t>(i - first) * count + k] =
                    count == 1 ? std::clamp(position, 0, layerSize - 1) : position >= 0 && position < layerSize ? position : -1;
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
        return qRgb(mix(qRed(below), qRed(above)), mix(qGreen(below), qGreen(above)), mix(qBlue(below), qBlue(above)));
    }
    const double top = cover / 65025.0, bottom = a / 255.0 * (1 - top), alpha = top + bottom;
    const auto mix = [=](int d, int s) { return static_cast<int>((s * top + d * bottom) / alpha + 0.5); };
    return qRgba(mix(qRed(below), qRed(above)), mix(qGreen(below), qGreen(above)), mix(qBlue(below), qBlue(above)),
                 static_cast<int>(alpha * 255 + 0.5));
}

// The mean of several pixels; transparent ones count for nothing but their transparency. At most 16 taps, so that
// sums of two channels fit beside each other.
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
        ForEachRow(lines.end - lines.first, [&](int row) {
            const int y = lines.first + row;
            const int* ys = lines.Of(y);
            QRgb* out = to[y];
            if (columns.count == 1 && lines.count == 1) {
                const QRgb* in = from[ys[0]];
                for (int x = columns.first; x < columns.end; ++x) out[x] = Over(out[x], in[*columns.Of(x)], opacity);
                return;
            }
            for (int x = columns.first; x < columns.end; ++x)
                out[x] = Over(out[x], MeanOf(from, ys, lines.count, columns.Of(x), columns.count), opacity);
        });
    }
    return result;
}

QImage Flatten(const CVEMODoc& document) {
    if (document.LayerCount() == 1) return document.Layer(0).picture;
    const QRect extent = document.Extent();
    QImage picture = Compose(document, extent, extent.size());
    picture.setDotsPerMeterX(document.Layer(0).picture.dotsPerMeterX());
    picture.setDotsPerMeterY(document.Layer(0).picture.dotsPerMeterY());
    return picture;
}
