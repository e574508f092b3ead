#include "core/style/satin.h"

#include <utility>

#include "core/base/geometry.h"
#include "core/color/color_triple.h"
#include "core/picture/box_mean.h"
#include "core/picture/color_sum.h"
#include "core/style/surroundings.h"

namespace {

using Lay = QRgb (*)(Blend mode, QRgb under, QRgb color, int weight);

constexpr float kHiding = 240 / 255.f;  // the alpha that hides what lies behind it

// How far each of the two copies is moved.
std::pair<QPoint, QPoint> CopyOffsets(const QSize& box, const Satin& satin) {
    const QPoint to(static_cast<int>(box.width() * satin.direction.x()),
                    static_cast<int>(box.height() * satin.direction.y()));
    const QPoint from = QPoint(box.width(), box.height()) - to, way = to - from;
    const int length = way.manhattanLength(), half = length / 2;
    if (length == 0) return {};
    const auto offset = [&](double apart) {
        const double step = std::trunc(half + apart);
        const auto along = [&](int start, int delta, int side) {
            return static_cast<int>(std::trunc(start + step * delta / length) - side / 2.0);
        };
        return QPoint(along(from.x(), way.x(), box.width()), along(from.y(), way.y(), box.height()));
    };
    const double apart = half * satin.distance / 100.0;
    return {offset(-apart), offset(apart)};
}

// The back colour from the centre (0) to the corners (255): the contour makes it lighter or darker.
std::array<QRgb, 256> BandColors(const Satin& satin) {
    const CColorTriple hsv = CColorTriple::Of(satin.backColor).RgbToHsv();
    std::array<QRgb, 256> colors;
    for (int k = 0; k < 256; ++k)
        colors[k] = CColorTriple{hsv.r, hsv.g, hsv.b + satin.contour(k) - k}.HsvToRgb().ToRgb();
    return colors;
}

// The sheen over the selection's box.
QImage SatinField(const CObjSelect& selection, const Satin& satin) {
    QImage field = Needed(NewPicture(selection.GetWidth(), selection.GetHeight(), satin.foreColor));
    const auto offsets = CopyOffsets(field.size(), satin);
    const QPoint first = selection.GetOrigin() - offsets.first,
                 second = selection.GetOrigin() - offsets.second;
    const std::array<QRgb, 256> band = BandColors(satin);
    const QPoint centre(field.width() / 2, field.height() / 2);
    const int farthest = std::max(1, PointDistance({}, centre));
    const SelectedPixels mask(selection);
    ForEachPixelIn(field, field.rect(), Random(), [&](QRgb& color, int x, int y, Random&) {
        if (mask.Level(x + first.x(), y + first.y()) != mask.Level(x + second.x(), y + second.y()))
            color = band[std::min(255, PointDistance(QPoint(x, y), centre) * 255 / farthest)];
    });
    // A window as wide as the field would not blur at all.
    BoxBlurPadded(field, std::min({satin.size / 2, field.width() - 1, field.height() - 1}));
    return Needed(field);
}

// The colours of the edge on the first columns of a row: each edge pixel spreads its own around itself, the
// fainter the farther, and the later ones cover the earlier.
std::vector<ColorSum> OutlineRow(const std::vector<QPoint>& edge, const ConstRows& field, int y, int columns,
                                 int radius) {
    std::vector<ColorSum> row(columns);
    // From the last to the first, each behind those that are there: most are hidden and cost little.
    const auto first = std::ranges::lower_bound(edge, y - radius, {}, &QPoint::y);
    for (auto from = std::ranges::upper_bound(edge, y + radius, {}, &QPoint::y); from != first;) {
        --from;
        const int end = std::min(from->x() + radius, columns);
        for (int x = std::max(from->x() - radius, 0); x < end; ++x) {
            if (row[x].alpha >= kHiding) continue;
            const int nearness = radius - PointDistance(QPoint(x, y), *from);
            if (nearness > 0) row[x].Add(field[from->y()][from->x()], (1 - row[x].alpha) * nearness / radius);
        }
    }
    return row;
}

// The colours of the edge gather apart and are laid once. Laid one by one, they would add up to full strength
// at any opacity.
void SpreadOutline(QImage& picture, const CObjSelect& selection, const ConstRows& field, Lay lay, Blend mode,
                   int opacity, int radius) {
    const QPoint origin = selection.GetOrigin();
    const QRect area = (selection.GetRect() & picture.rect()).translated(-origin);
    const RowsOf<const uchar> mask = selection.Levels();
    const Rows rows = WriteRows(picture);
    ForEachRow(area.height(), [&](int row) {
        const int y = area.top() + row;
        const auto outline = OutlineRow(selection.EdgePixels(), field, y, area.right() + 1, radius);
        for (int x = area.left(); x <= area.right(); ++x) {
            if (outline[x].alpha == 0) continue;
            const QRgb color = outline[x].Mean(1);
            QRgb& pixel = rows[y + origin.y()][x + origin.x()];
            const int weight = OverlayWeight(mask[y][x]) * qAlpha(color) / 255;
            pixel = lay(mode, pixel, color, opacity * weight / 255);
        }
    });
}

}  // namespace

void RenderSatin(QImage& picture, const CObjSelect& selection, const Satin& satin) {
    const QImage sheen = SatinField(selection, satin);
    const ConstRows field = ReadRows(sheen);
    const Blend mode = ModeAt(ModeList::Pixel, satin.mode);
    const int opacity = PercentToByte(satin.opacity);
    // It fills an empty shape; the soft edge of what is there stays as soft.
    const Lay lay = IsMostlyEmpty(picture, selection) ? Cover : Tint;
    ForEachMasked(picture, selection, Random(), [&](QRgb& pixel, int x, int y, int mask, Random&) {
        pixel = lay(mode, pixel, field[y][x], opacity * OverlayWeight(mask) / 255);
    });
    if (satin.outline > 0) SpreadOutline(picture, selection, field, lay, mode, opacity, satin.outline);
}
