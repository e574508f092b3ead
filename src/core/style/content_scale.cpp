#include "core/style/content_scale.h"

#include <algorithm>
#include <span>
#include <vector>

#include "core/base/ray_fan.h"
#include "core/base/work.h"
#include "core/style/surroundings.h"
#include "core/transform/rescale.h"

namespace {

// The selection inside `box`, larger by `change` (smaller for a negative one).
CMaskBitmap ScaledMask(const CMaskBitmap& selection, const QRect& box, const QSize& change) {
    CMaskBitmap mask = selection.CopyRect(box);
    if (!mask.Stretch(box.width() + change.width(), box.height() + change.height())) throw std::bad_alloc();
    mask.OffsetOrigin(QPoint(-change.width() / 2, -change.height() / 2));
    return mask;
}

// The side of the largest square in which a mask is nowhere weaker than at its strongest.
int WholeSquare(const CMaskBitmap& mask) {
    const int width = mask.GetWidth(), height = mask.GetHeight();
    uchar strongest = 0;
    for (int y = 0; y < height; ++y)
        strongest = std::max(strongest, std::ranges::max(std::span(mask.GetRow(y), width)));
    // The largest square that ends in a pixel is one larger than the smallest of those that end to its left,
    // above it and between the two.
    std::vector<int> sides(width + 1);  // up to x of this row, from there on of the row above
    int largest = 0;
    WorkPass pass(height);
    for (int y = 0; y < height; ++y) {
        const uchar* row = mask.GetRow(y);
        int between = 0;
        for (int x = 0; x < width; ++x) {
            const int above = sides[x + 1];
            sides[x + 1] = row[x] < strongest ? 0 : 1 + std::min({sides[x], above, between});
            largest = std::max(largest, sides[x + 1]);
            between = above;
        }
        pass.Advance();
    }
    return largest;
}

// `widest` pixels at hardness 0.
void Soften(CMaskBitmap& mask, int widest, int hardness) {
    mask.BoxBlurInward(widest - widest * hardness / 100);
    Needed(mask.Image());
}

QImage ScaledContents(const QImage& picture, const QRect& box, const CMaskBitmap& mask) {
    return Needed(Rescale(Needed(CopyRect(picture, box)), mask.GetRect().size(), Resampling::Box));
}

// Over a mask's box, the colour at its outline from where a ray runs through each pixel to the middle.
QImage EdgeColors(const QImage& picture, const CMaskBitmap& mask, const CMaskBitmap& spared) {
    CObjSelect outlined;
    static_cast<CMaskBitmap&>(outlined) = mask;
    outlined.Finish(true);
    const QRect box = mask.GetRect();
    QImage colors = Needed(NewPicture(box.width(), box.height()));
    const Rows rows = WriteRows(colors);
    const SelectedPixels selected(spared);
    WorkPass pass(static_cast<int>(outlined.EdgePixels().size()));
    for (const QPoint& edge : outlined.EdgePixels()) {
        const QPoint from = edge + outlined.GetOrigin();
        const QRgb color = picture.pixel(std::clamp(from.x(), 0, picture.width() - 1),
                                         std::clamp(from.y(), 0, picture.height() - 1));
        const Walk ray(from - box.topLeft(), QPoint(box.width() / 2, box.height() / 2));
        ForEachStep(ray, WalkEnd::Excluded, [&](QPoint at, int) {
            if (selected.Level(at.x() + box.left(), at.y() + box.top()) == 0) rows[at.y()][at.x()] = color;
        });
        pass.Advance();
    }
    return colors;
}

// `contents` is as large as the mask. Where `spared` is above 0 they only lie behind a soft edge.
void LayThrough(QImage& picture, const QImage& contents, const CMaskBitmap& mask, const ContentScale& scale,
                const CMaskBitmap& spared = {}) {
    const ConstRows colors = ReadRows(contents);
    const SelectedPixels kept(spared);
    const Surroundings around(picture, spared, spared.GetRect() & picture.rect());
    const QPoint corner = mask.GetOrigin();
    const Blend mode = ModeAt(ModeList::Pixel, scale.mode);
    const int opacity = PercentToByteBelowFull(scale.opacity);
    ForEachMasked(picture, mask, Random(), [&](QRgb& pixel, int x, int y, int level, Random&) {
        const QRgb color = colors[y][x];
        const int weight = OverlayWeight(level) * opacity / 255 * qAlpha(color) / 255;
        if (kept.Level(x + corner.x(), y + corner.y()) > 0)
            around.LayBehind(pixel, x + corner.x(), y + corner.y(), mode, color, weight);
        else
            pixel = Cover(mode, pixel, color, weight);
    });
    around.MergeInto(picture);
}

}  // namespace

void ApplyShrink(QImage& picture, const CMaskBitmap& selection, const ContentScale& scale) {
    const QRect box = selection.GetRect() & picture.rect();
    if (box.isEmpty()) return;
    // A sixth is left at the least.
    const auto less = [&](int side) { return -static_cast<int>(side / 1.2 * scale.size / 100); };
    const QSize change(less(box.width()), less(box.height()));
    CMaskBitmap mask = ScaledMask(selection, box, change);
    Soften(mask, std::min({-change.width(), -change.height(), WholeSquare(mask)}), scale.hardness);
    LayThrough(picture, ScaledContents(picture, box, mask), mask, scale);
}

void ApplyExpand(QImage& picture, const CMaskBitmap& selection, const ContentScale& scale,
                 Expansion expansion) {
    const QRect box = selection.GetRect() & picture.rect();
    if (box.isEmpty()) return;
    const QSize more(box.width() * scale.size / 100, box.height() * scale.size / 100);
    CMaskBitmap mask = ScaledMask(selection, box, more);
    Soften(mask, std::min(more.width(), more.height()), scale.hardness);
    const QImage contents = expansion == Expansion::Edge ? EdgeColors(picture, mask, selection)
                                                         : ScaledContents(picture, box, mask);
    LayThrough(picture, contents, mask, scale,
               expansion == Expansion::AroundSelection ? selection : CMaskBitmap());
}
