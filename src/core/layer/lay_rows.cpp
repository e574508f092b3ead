/*
 * Lays rows of colours from any source on a picture, confined to an area and a selection. LayRows
 * clips the area and fetches each row, then LayLine handles it in pieces of at most kLine pixels:
 * it works out the coverage, blends if a mode asks for it, and mixes. Tinting leaves transparent
 * pixels alone, while painting can fill them.
 */
#include "core/layer/lay_rows.h"

#include <algorithm>
#include <vector>

#include "core/blend/formulas.h"
#include "core/picture/mix_colors.h"
#include "core/picture/paint.h"
#include "core/picture/pixel_pass.h"
#include "core/select/masked.h"

namespace {

VEMO_WIDE void Cover(const QRgb* colors, int opacity, int* coverage, int count) {
    for (int i = 0; i < count; ++i) coverage[i] = static_cast<int>(colors[i] >> 24) * opacity / 255;
}

// Mask values up to 128 count as unselected. Above that, paint fades in over the upper half, 192
// giving 2 · 192 - 256 = 128, while a tint takes full weight at once and has a hard edge.
VEMO_WIDE void Confine(int* __restrict coverage, const uchar* mask, bool fades, int count) {
    for (int i = 0; i < count; ++i) {
        const int m = mask[i], weight = m <= 128 ? 0 : (m == 255) | !fades ? 255 : 2 * m - 256;
        coverage[i] = coverage[i] * weight / 255;
    }
}

VEMO_WIDE bool AreOpaque(const QRgb* pixels, int count) {
    // The AND of all pixels keeps an alpha of 255 only if every one of them has it.
    QRgb all = ~0u;
    for (int i = 0; i < count; ++i) all &= pixels[i];
    return all >> 24 == 255;
}

// `pixels` must not overlap the other two arrays, as __restrict promises. A transparent pixel gets
// share 0, whatever its coverage.
VEMO_WIDE void MixVisible(QRgb* __restrict pixels, const QRgb* colors, const int* coverage, int count) {
    for (int i = 0; i < count; ++i) {
        const QRgb p = pixels[i], c = colors[i];
        const int share = p >> 24 != 0 ? coverage[i] : 0;
        pixels[i] = MixColorsRoundedBack(p, c, share);
    }
}

void LayLine(QRgb* pixels, const QRgb* colors, const uchar* mask, int count, const Laying& laying) {
    // Sized for kLine, so `count` must not exceed it.
    int coverage[kLine];
    Cover(colors, laying.opacity, coverage, count);
    if (mask) Confine(coverage, mask, laying.way == Laying::Paint, count);
    if (std::all_of(coverage, coverage + count, [](int c) { return c == 0; })) return;
    // A separate buffer, because the mix below still needs the old pixels.
    QRgb blended[kLine];
    const bool blends = laying.mode != Blend::Normal;
    if (blends) FormulaOf(laying.mode).Blend(colors, pixels, 0, blended, count);
    const QRgb* wanted = blends ? blended : colors;
    // On opaque pixels the mode counts in full, so the plain mix will do for paint as well. The
    // loop after it weighs the mode by the pixel's alpha: at 0 the bare colour is laid, at 255 the
    // blended one.
    if (laying.way == Laying::Tint || AreOpaque(pixels, count))
        return MixVisible(pixels, wanted, coverage, count);
    // The mode counts as far as there is something to blend with.
    for (int i = 0; i < count; ++i)
        pixels[i] = LayPaint(pixels[i], MixColors(colors[i], wanted[i], qAlpha(pixels[i])), coverage[i]);
}

}  // namespace

void LayRows(QImage& picture, const QRect& area, const CObjSelect& selection, const Laying& laying,
             const RowSource& source) {
    const Rows rows = WriteRows(picture);
    // The source is asked only for pixels of this box, in the picture's coordinates; the mask has
    // its own origin.
    const QRect box = area & SelectedArea(picture, selection);
    const QPoint inMask = box.topLeft() - selection.GetOrigin();
    // Each band has a colour buffer of its own for its rows.
    ForEachThinBand(box.height(), [&](int first, int end) {
        std::vector<QRgb> colors(box.width());
        for (int y = first; y < end; ++y) {
            source(box.left(), box.top() + y, box.width(), colors.data());
            QRgb* pixels = rows[box.top() + y] + box.left();
            // Without a valid selection there is no mask, and LayLine leaves the coverage
            // unconfined.
            const uchar* mask = selection.IsValid() ? selection.GetRow(inMask.y() + y) + inMask.x() : nullptr;
            for (int x = 0; x < box.width(); x += kLine)
                LayLine(pixels + x, &colors[x], mask ? mask + x : nullptr, std::min(kLine, box.width() - x),
                        laying);
        }
    });
}

RowSource ColorRows(QRgb color) {
    return [color](int, int, int count, QRgb* colors) { std::fill_n(colors, count, color); };
}

// Copies without checking bounds, so the area given to LayRows must lie within the picture as
// placed at `place`.
RowSource PictureRows(const QImage& picture, QPoint place) {
    return [rows = ReadRows(picture), place](int x, int y, int count, QRgb* colors) {
        std::copy_n(rows[y - place.y()] + (x - place.x()), count, colors);
    };
}
