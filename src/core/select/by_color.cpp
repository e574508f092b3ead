#include "core/select/by_color.h"

#include <algorithm>
#include <cstdlib>

#include "core/color/color_match.h"
#include "core/color/hsv_line.h"
#include "core/picture/picture.h"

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
    const QImage part = CopyRect(layer, box);
    CMaskBitmap alike(layer.rect());
    if (part.isNull() || !alike.IsValid()) return;

    constexpr int kHues = 360, kValues = 256;
    constexpr int kNearHue = 30, kNearValue = 25;
    const auto counts = CountLines<kHues + kValues>(part, [](auto& counts, const QRgb* colors, int count) {
        const HsvLine hsv(colors, count);
        for (int i = 0; i < count; ++i) {
            ++counts[hsv.hue[i]];
            ++counts[kHues + hsv.value[i]];
        }
    });
    const auto commonest = [](auto first, auto end) {
        return static_cast<int>(std::max_element(first, end) - first);
    };
    const int hue = commonest(counts.begin(), counts.begin() + kHues);
    const int value = commonest(counts.begin() + kHues, counts.end());

    const ConstRows from = ReadRows(layer);
    ForEachRow(layer.height(), [&](int y) {
        uchar* to = alike.GetRow(y);
        for (int left = 0; left < layer.width(); left += kLine) {
            const int count = std::min(kLine, layer.width() - left);
            const HsvLine hsv(from[y] + left, count);
            for (int i = 0; i < count; ++i)
                if (std::abs(hsv.hue[i] - hue) < kNearHue && std::abs(hsv.value[i] - value) < kNearValue)
                    to[left + i] = 255;
        }
    });
    selection.AddMask(alike);
}
