#include "core/select/by_color.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <mutex>

#include "core/image/color_triple.h"
#include "core/image/picture.h"
#include "core/select/color_match.h"

bool MarkColorRange(CMaskBitmap& marks, const QImage& picture, QRgb color, int tolerance, Sample how) {
    const QRect whole = picture.rect();
    if (how == Sample::New || marks.GetRect() != whole) {
        CMaskBitmap blank;
        if (!blank.CreateBlank(whole)) return false;
        marks = blank;
    }
    const uchar value = how == Sample::Remove ? 0 : 255;
    const ConstRows from = ReadRows(picture);
    marks.Detach();
    ForEachRow(whole.height(), [&](int y) {
        const QRgb* colors = from[y];
        uchar* to = marks.GetRow(y);
        for (int x = 0, width = from.Width(), most = tolerance; x < width; ++x)
            to[x] = IsColorSimilar(colors[x], color, most) ? value : to[x];
    });
    return true;
}

void SelectGrow(CObjSelect& selection, const QImage& layer) {
    constexpr int kTolerance = 30;
    // About ten places along the edge, which itself grows with each of them.
    for (size_t i = 0; i < selection.EdgePixels().size();) {
        selection.MagicWand(selection.EdgePixels()[i] + selection.GetOrigin(), kTolerance, layer,
                            Combine::Add);
        i += std::max<size_t>(1, selection.EdgePixels().size() / 10);
    }
}

void SelectSimilar(CObjSelect& selection, const QImage& layer) {
    const QRect box = selection.GetRect() & layer.rect();
    if (!selection.IsValid() || box.isEmpty()) return;
    const ConstRows from = ReadRows(layer);

    std::array<int, 360> hues{};
    std::array<int, 256> values{};
    std::mutex mutex;
    ForEachBand(box.height(), [&](int first, int end) {
        std::array<int, 360> someHues{};
        std::array<int, 256> someValues{};
        for (int y = first; y < end; ++y)
            for (int x = box.left(); x <= box.right(); ++x) {
                const CColorTriple hsv = CColorTriple::Of(from[box.top() + y][x]).RgbToHsv();
                ++someHues[hsv.r];
                ++someValues[hsv.b];
            }
        std::lock_guard lock(mutex);
        for (size_t i = 0; i < hues.size(); ++i) hues[i] += someHues[i];
        for (size_t i = 0; i < values.size(); ++i) values[i] += someValues[i];
    });
    const int hue = static_cast<int>(std::max_element(hues.begin(), hues.end()) - hues.begin());
    const int value = static_cast<int>(std::max_element(values.begin(), values.end()) - values.begin());

    CMaskBitmap alike(layer.rect());
    if (!alike.IsValid()) return;
    ForEachRow(layer.height(), [&](int y) {
        uchar* to = alike.GetRow(y);
        for (int x = 0; x < layer.width(); ++x) {
            const CColorTriple hsv = CColorTriple::Of(from[y][x]).RgbToHsv();
            if (std::abs(hsv.r - hue) < 30 && std::abs(hsv.b - value) < 25) to[x] = 255;
        }
    });
    selection.AddMask(alike);
}
