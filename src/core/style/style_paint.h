#pragma once

#include <algorithm>
#include <new>

#include "core/base/random.h"
#include "core/blend/modes.h"
#include "core/picture/mix_colors.h"
#include "core/picture/paint.h"
#include "core/picture/picture.h"
#include "core/select/obj_select.h"

// What all effects share: how they go over a picture, and how they lay their colour on it.

constexpr QRgb kStyleRed = qRgb(255, 0, 0);

// A working picture that an effect can't do without; the change ends for want of memory if it is null.
inline QImage Needed(QImage picture) {
    if (picture.isNull()) throw std::bad_alloc();
    return picture;
}

// `visit(pixel, x, y, chance)` for the pixels of a picture inside a box, on all processors. Chance goes by
// the rows of the box, so that a cut-out of the picture gets the same noise as the whole.
template <class Visit>
void ForEachPixelIn(QImage& picture, const QRect& box, const Random& random, const Visit& visit) {
    const QRect area = box & picture.rect();
    if (area.isEmpty()) return;
    const Rows rows = WriteRows(picture);
    if (picture.isNull()) throw std::bad_alloc();
    ForEachRow(area.height(), [&](int row) {
        const int y = area.top() + row;
        Random chance = random.ForRow(y - box.top());
        QRgb* pixels = rows[y];
        for (int x = area.left(), last = area.right(); x <= last; ++x) visit(pixels[x], x, y, chance);
    });
}

// `visit(pixel, x, y, mask, chance)` wherever a mask is not 0; x and y count from the mask's corner.
template <class Visit>
void ForEachMasked(QImage& picture, const CMaskBitmap& mask, const Random& random, const Visit& visit) {
    const RowsOf<const uchar> levels = mask.Levels();
    const int left = mask.GetOrigin().x(), top = mask.GetOrigin().y();
    ForEachPixelIn(picture, mask.GetRect(), random, [&](QRgb& pixel, int x, int y, Random& chance) {
        if (const int level = levels[y - top][x - left]) visit(pixel, x - left, y - top, level, chance);
    });
}

// Colours what is there: the alpha stays.
inline QRgb Tint(Blend mode, QRgb under, QRgb color, int weight) {
    if (weight <= 0) return under;
    return mode == Blend::Normal ? MixColors(under, color, weight)
                                 : BlendColor(mode, color, under, 255 - weight);
}

// The same on an opaque pixel. Elsewhere the alpha rises, and the mode counts as far as there is something to
// blend with.
inline QRgb Cover(Blend mode, QRgb under, QRgb color, int weight) {
    if (weight <= 0 || qAlpha(under) == 255) return Tint(mode, under, color, weight);
    return LayPaint(under, MixColors(color, Tint(mode, under, color, 255), qAlpha(under)), weight);
}

// The weight of a mask value in satin, gradient and pattern: 0 up to 128, and 254 at most.
inline int OverlayWeight(int mask) {
    return 2 * std::max(mask - 128, 0);
}

// Between -amount / 2 and amount / 2.
inline int RandomOffset(Random& chance, int amount) {
    return static_cast<int>((chance.Next() / 32767.0 - 0.5) * amount);
}

// CObjSelect::HitTest for loops over many pixels. The mask must outlive it.
class SelectedPixels {
  public:
    explicit SelectedPixels(const CMaskBitmap& mask) : m_levels(mask.Levels()), m_origin(mask.GetOrigin()) {}

    int Level(int x, int y) const {
        const int u = x - m_origin.x(), v = y - m_origin.y();
        return m_levels.Contains(u, v) ? m_levels[v][u] : 0;
    }
    bool operator()(int x, int y) const { return Level(x, y) > 128; }

  private:
    RowsOf<const uchar> m_levels;
    QPoint m_origin;
};
