/*
 * Sharpens by the difference to a neighbour and lays tone operations over contours and surfaces.
 * Both passes pick their operations from ToneOperations by the numbers in the filter, and a row
 * without a function means that no operation is applied. The sharpening handles single pixels and
 * decides for each whether it is a contour, while the tone pass works in pieces of up to kLine
 * pixels with a contour mask for the whole picture.
 */
#include "core/filter/clarity/clarity_tone.h"

#include "core/blend/formulas.h"
#include "core/filter/color_mix.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Of 255: the share of a colour that an operation leaves, where nothing else says so.
constexpr int kKept = 100;

// The colours are both inputs of the blend, so the result goes through a buffer first; `count`
// must not exceed kLine.
template <Blend Mode>
void BlendWithItself(QRgb* colors, int count, int kept) {
    QRgb blended[kLine];
    FormulaOf(Mode).Blend(colors, colors, kept, blended, count);
    std::copy_n(blended, count, colors);
}

// Ignores the share to keep. Mirrored, a hue of 120 becomes 240; otherwise all hues become 0,
// which is red.
template <bool Mirrored>
void ReplaceHue(QRgb* colors, int count, int) {
    HsvLine hsv(colors, count);
    for (int i = 0; i < count; ++i) hsv.hue[i] = Mirrored ? 360 - hsv.hue[i] : 0;
    HsvToColors(hsv.hue, hsv.saturation, hsv.value, colors, count);
}

}  // namespace

const FilterList<void(QRgb*, int, int)>& ToneOperations() {
    static const FilterList<void(QRgb*, int, int)> rows = {{u"正常"_s},
                                                           {u"增强"_s, BlendWithItself<Blend::Screen>},
                                                           {u"减暗"_s, BlendWithItself<Blend::LinearBurn>},
                                                           {u"单色"_s, ReplaceHue<false>},
                                                           {u"反色"_s, ReplaceHue<true>}};
    return rows;
}

void ApplySharpen(QImage& picture, const ClarityFilter& filter) {
    const ClarityGroup &h = filter.horizontal, &v = filter.vertical;
    const int right = h.mode == kClaritySharpen ? std::abs(h.Away()) / 10 : 0;
    const int up = v.mode == kClaritySharpen ? std::max(1, std::abs(v.Away()) / 10) : 0;
    // The same number sets the reach and the gain: a distance of 35 compares pixels 3 apart and
    // triples their difference.
    const int gain = std::max(right, up);
    const auto onContour = ToneOperations().at(filter.contour.operation).run;
    const auto onSurface = ToneOperations().at(filter.surface.operation).run;

    const auto sharpen = [&](QRgb pixel, QRgb neighbour) {
        QRgb sharp = MapChannels(pixel, neighbour, [gain](int c, int n) { return c + (c - n) * gain; });
        const int change = std::abs(MeanGrey(sharp) - MeanGrey(pixel));
        // With a channel of 120, a neighbour of 110 and a gain of 3, a grey pixel goes to 150. The
        // change of 30 exceeds 120 / 6 = 20, so it is a contour.
        const bool isContour = change > MeanGrey(pixel) / 6;
        const int opacity = isContour ? filter.contour.opacity : filter.surface.opacity;
        if (const auto operation = isContour ? onContour : onSurface) {
            const bool isFlat = WithAlphaOf(neighbour, pixel) == pixel;
            // On contours, a stronger change lets more of the operation through.
            operation(&sharp, 1, isContour ? 255 - change : isFlat ? kKept : PercentToByte(opacity));
        }
        return MapChannels(pixel, sharp,
                           [opacity](int c, int s) { return (c * 100 + (s - c) * opacity) / 100; });
    };
    const QImage before = picture;
    const ConstRows from = RowsToRead(before);
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&](int y) {
        // Past the edge the last row or column stands in, so a pixel there may be compared with
        // itself.
        const QRgb* neighbours = from[std::min(rows.Height() - 1, y + up)];
        for (int x = 0, last = rows.Width() - 1; x <= last; ++x)
            rows[y][x] = sharpen(from[y][x], neighbours[std::min(last, x + right)]);
    });
}

void ApplyContourAndSurface(QImage& picture, const ClarityFilter& filter) {
    const auto onContour = ToneOperations().at(filter.contour.operation).run;
    const auto onSurface = ToneOperations().at(filter.surface.operation).run;
    if (!onContour && !onSurface) return;
    const int contourWeight = PercentToByte(filter.contour.opacity),
              surfaceWeight = PercentToByte(filter.surface.opacity);
    // The contours are found before the rows are written, so that they describe the picture as it
    // came in.
    const CMaskBitmap contours = onContour ? FindContours(picture, 4) : CMaskBitmap();
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&](int y) {
        for (int left = 0; left < rows.Width(); left += kLine) {
            const int count = std::min(kLine, rows.Width() - left);
            QRgb* pixels = rows[y] + left;
            QRgb line[kLine];
            std::copy_n(pixels, count, line);
            if (onContour) {
                onContour(line, count, kKept);
                const uchar* found = contours.GetRow(y) + left;
                for (int i = 0; i < count; ++i)
                    line[i] = MixColors(pixels[i], line[i], contourWeight & found[i]);
            }
            if (onSurface) onSurface(line, count, kKept);
            // This mix also weighs the contour result, even without a surface operation: at a
            // surface opacity of 0 nothing of either shows.
            for (int i = 0; i < count; ++i) pixels[i] = MixColors(pixels[i], line[i], surfaceWeight);
        }
    });
}
