/*
 * Moves pixels towards gradient colours that are looked up in a table built beforehand. For a
 * whole picture, MovePixels visits the rows and a small lambda picks the entry by the pixel's
 * value or its place. For a line, a fixed set of offsets is stamped at each step along it, with
 * one entry per step. Both ways end in Mapped, which leaves transparent pixels alone.
 */
#include "core/adjust/gradient_map.h"

#include <algorithm>
#include <vector>

#include "core/base/geometry.h"
#include "core/base/work.h"
#include "core/picture/mix_colors.h"
#include "core/picture/pixel_pass.h"

namespace {

// The alpha of a table's entry says how much of it is taken.
inline QRgb Mapped(QRgb pixel, QRgb entry) {
    const QRgb moved = MixColorsRoundedBack(pixel, entry, qAlpha(entry));
    return qAlpha(pixel) != 0 ? moved : pixel;
}

std::vector<QRgb> ColorsOf(const CGradient& gradient, int count, bool reverse) {
    std::vector<QRgb> colors = gradient.BuildColourTable(count);
    if (reverse) std::reverse(colors.begin(), colors.end());
    return colors;
}

// `entry(pixel, x, y)` gives the colour to move towards; rows count from the bottom.
template <class Entry>
VEMO_WIDE_CALLS void MoveRow(QRgb* __restrict row, int width, int y, Entry entry) {
    for (int x = 0; x < width; ++x) row[x] = Mapped(row[x], entry(row[x], x, y));
}

template <class Entry>
void MovePixels(QImage& picture, Entry entry) {
    const Rows rows = WriteRows(picture).FromBottom();
    ForEachRow(rows.Height(), [&](int y) { MoveRow(rows[y], rows.Width(), y, entry); });
}

void FillAcross(QImage& picture, const CGradient& gradient, bool reverse) {
    // The table is as long as the longer side, so x or y is the index itself. As rows count from
    // the bottom, a tall picture has entry 0 in its lowest row.
    const std::vector<QRgb> colors = ColorsOf(gradient, std::max(picture.width(), picture.height()), reverse);
    if (picture.width() >= picture.height())
        MovePixels(picture, [table = colors.data()](QRgb, int x, int) { return table[x]; });
    else
        MovePixels(picture, [table = colors.data()](QRgb, int, int y) { return table[y]; });
}

// A line is walked in half pixels, so that a slanting band has no holes.
int StepsOf(const QLine& line) {
    // A line from (0, 0) to (3, 4) has 2 * 7 = 14 steps. It is 0 when both ends are the same
    // point.
    return 2 * (line.p2() - line.p1()).manhattanLength();
}

// Step 7 of 14 on the way to (3, 4) gives 7 * 3 / 14 = 1 and 7 * 4 / 14 = 2. The 64-bit step keeps
// the products from overflowing, and `steps` must not be 0.
QPoint PointOn(const QLine& line, qint64 step, int steps) {
    return line.p1() +
           QPoint(static_cast<int>(step * line.dx() / steps), static_cast<int>(step * line.dy() / steps));
}

}  // namespace

void MapImage(QImage& picture, const CGradient& gradient, GradientMapping mapping, bool reverse) {
    if (mapping == GradientMapping::Across) return FillAcross(picture, gradient, reverse);
    const std::vector<QRgb> colors = ColorsOf(gradient, 256, reverse);
    const QRgb* table = colors.data();
    if (mapping == GradientMapping::Grey)
        return MovePixels(picture, [table](QRgb c, int, int) { return table[GreyLevel(c)]; });
    // Green of 0xff804020 is the byte above the lowest 8 bits, 0x40, so entry 64 is taken.
    const int shift = mapping == GradientMapping::Red ? 16 : mapping == GradientMapping::Green ? 8 : 0;
    MovePixels(picture,
               [table, shift](QRgb c, int, int) { return table[static_cast<int>(c >> shift & 255)]; });
}

void ApplyAlongLine(QImage& picture, const CGradient& gradient, const QLine& line, int radius) {
    const int steps = StepsOf(line);
    // Without a length there is no direction for the rung, and PointOn would divide by zero.
    if (steps == 0) return;
    const std::vector<QRgb> colors = gradient.BuildColourTable(steps);
    const double angle = GetAngle(line.p1(), line.p2());
    // The rung lies across the line, `radius` to either side. If it has no length, `spots` stays
    // empty and nothing is painted.
    const QLine rung(PolarToPoint({}, angle - 90, radius), PolarToPoint({}, angle + 90, radius));
    std::vector<QPoint> spots;  // what is painted around each point of the line
    for (int j = 0; j < StepsOf(rung); ++j)
        for (const QPoint corner : {QPoint(-1, -1), QPoint(1, 1), QPoint(-1, 1), QPoint(1, -1)})
            spots.push_back(PointOn(rung, j, StepsOf(rung)) + corner);

    const Rows rows = WriteRows(picture);
    WorkPass pass(steps);
    // Spots of neighbouring steps overlap, so a pixel can be mixed several times, and the colours
    // of later steps go over earlier ones.
    for (int i = 0; i < steps; ++i, pass.Advance()) {
        const QPoint middle = PointOn(line, i, steps);
        for (const QPoint spot : spots)
            if (const QPoint p = middle + spot; rows.Contains(p.x(), p.y()))
                rows[p.y()][p.x()] = Mapped(rows[p.y()][p.x()], colors[i]);
    }
}
