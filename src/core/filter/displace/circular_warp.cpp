/*
 * Bends a mask image around the middle of the picture, each column becoming a ray from the middle
 * to an elliptical outline. For each new outline point, one column is loaded into a shared buffer,
 * blended with the unbent copy and drawn along rays to the rim pixels between this point and the
 * previous one. Blending reads the copy, so rays already drawn do not feed into later ones. Where
 * rays overlap, the later one wins, so the order of the outline matters.
 */
#include "core/base/ray_fan.h"
#include "core/base/work.h"
#include "core/blend/formulas.h"
#include "core/filter/displace/displace_effects.h"

namespace {

// `step * whole / length` for one step after the other, without a division for each.
class Share {
  public:
    // The added 1 makes up for the division rounding down: a third taken three times would
    // otherwise give 0 instead of 1. The length must not be 0.
    Share(int whole, int length)
        : m_sign(whole < 0 ? -1 : 1), m_each((qint64(std::abs(whole)) << kBits) / length + 1) {}
    // The sign is applied after the shift, so negative shares round towards zero just as positive
    // ones do.
    int operator()(int step) const { return m_sign * static_cast<int>(step * m_each >> kBits); }

  private:
    static constexpr int kBits = 40;
    int m_sign;
    qint64 m_each;
};

// A column of the mask, blended with the same column of the unbent picture, whose alpha it takes.
void TakeColumn(std::vector<QRgb>& colors, ConstRows mask, ConstRows rows, int column, int modeRow) {
    for (int y = 0; y < mask.Height(); ++y) colors[y] = mask[y][column];
    // Beyond the picture's width or height there is nothing to blend with, and the mask's colours
    // stay as they are, alpha included.
    const int shared = column < rows.Width() ? std::min(mask.Height(), rows.Height()) : 0;
    const ModeFormula& formula = FormulaOf(ModeAt(ModeList::PixelShort, modeRow));
    for (int first = 0; first < shared; first += kLine) {
        const int count = std::min(kLine, shared - first);
        QRgb own[kLine], blended[kLine];
        for (int i = 0; i < count; ++i) own[i] = rows[first + i][column];
        if (modeRow > 0) formula.Blend(own, &colors[first], 128, blended, count);
        for (int i = 0; i < count; ++i)
            colors[first + i] = WithAlphaOf(modeRow > 0 ? blended[i] : colors[first + i], own[i]);
    }
}

// Each step covers two more pixels, so that no gaps stay between the rays.
void DrawRay(Rows rows, const Walk& ray, const std::vector<QRgb>& colors) {
    const int length = ray.Length(), last = static_cast<int>(colors.size()) - 1;
    if (length == 0) return;
    const QPoint way = ray.To() - ray.From();
    // With 50 colours on a ray of length 100, step 99 takes colour 49 and step 100 would take 50,
    // hence the limit below.
    const Share across(way.x(), length), up(way.y(), length), along(last + 1, length);
    for (int step = 0; step <= length; ++step) {
        const int x = ray.From().x() + across(step), y = ray.From().y() + up(step);
        const QRgb color = colors[std::min(last, along(step))];
        if (rows.Contains(x, y)) rows[y][x] = color;
        if (rows.Contains(x + 1, y)) rows[y][x + 1] = color;
        if (rows.Contains(x + 1, y + 1)) rows[y + 1][x + 1] = color;
    }
}

}  // namespace

void ApplyCircularWarp(QImage& picture, const QImage& maskImage, const DisplaceFilter& filter) {
    const QImage unbent = picture;
    const ConstRows mask = RowsToRead(maskImage), own = RowsToRead(unbent);
    const Rows rows = RowsToFilter(picture);
    const QPoint middle(rows.Width() / 2, rows.Height() / 2);
    // The end angle is a span added to the start: 50 for both gives 90 and 90 + 180 = 270.
    const int start = filter.WarpStartAngle * 180 / 100;
    const std::vector<QPoint> outline =
        EllipseOutline(middle, middle.x(), middle.y(), filter.WarpOffset * 360 / 100, start,
                       start + filter.WarpEndAngle * 360 / 100);
    const int count = static_cast<int>(outline.size());
    std::vector<QRgb> colors(mask.Height());
    WorkPass pass(count);
    for (int i = 1; i < count; ++i, pass.Advance()) {
        if (outline[i] == outline[i - 1]) continue;
        // As i stays below count, the column stays inside the mask: point 500 of 1000 takes column
        // 150 of 300.
        TakeColumn(colors, mask, own, static_cast<int>(qint64(i) * mask.Width() / count), filter.mode);
        ForEachStep(Walk(outline[i - 1], outline[i]), WalkEnd::Included,
                    [&](QPoint rim, int) { DrawRay(rows, Walk(middle, rim), colors); });
    }
}
