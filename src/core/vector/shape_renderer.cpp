/*
 * Paints a scaled shape into premultiplied tiles, then blends them into a picture, tests whether
 * they reach a layer, or measures how much of a picture they would hide. The constructor settles
 * outline, pen and colour tables once, and drawing only reads them, so several tiles can be drawn
 * at the same time. Each tile gets the fill first and the outline over it, then goes to the
 * caller's function. Tiles are placed on the canvas, and their users take off the corner of their
 * own picture or layer.
 */
#include "core/vector/shape_renderer.h"

#include <QPainter>
#include <algorithm>
#include <atomic>
#include <new>

#include "core/base/gradient.h"
#include "core/base/random.h"
#include "core/blend/modes.h"
#include "core/color/color_match.h"
#include "core/picture/paint.h"
#include "core/picture/pixel_pass.h"
#include "core/select/masked.h"

namespace {

constexpr int kTileWidth = 1024, kTileHeight = 64;

// Without a gradient all entries are opaque black. Kept alpha is premultiplied here, as DrawFill
// writes the entries straight into a premultiplied tile.
std::array<QRgb, 256> ColorsOf(const CGradient* gradient, bool keepsAlpha) {
    std::array<QRgb, 256> colors{};
    if (gradient) colors = gradient->BuildColourTable256();
    for (QRgb& color : colors)
        color = keepsAlpha && qAlpha(color) > 0 ? qPremultiply(color) : color | 0xff000000;
    return colors;
}

// All four parts of a premultiplied colour by `cover` of 255.
QRgb Covered(QRgb color, int cover) {
    // Rounds down: a part of 200 at cover 128 becomes 25600 / 255 = 100.
    const auto part = [cover](int value) { return value * cover / 255; };
    return qRgba(part(qRed(color)), part(qGreen(color)), part(qBlue(color)), part(qAlpha(color)));
}

// What a square pen covers on its way from one point to another.
void DrawPenWay(QPainter& painter, QPointF from, QPointF to, double pen) {
    // The pen's corner that leads the way; `aside` is one of the two beside it. From (0, 0) to
    // (10, 5) with a pen of 2 they are (1, 1) and (1, -1), and the hexagon starts (-1, -1), (1,
    // -1), (11, 4), (11, 6). Equal points leave the pen's plain square.
    const QPointF ahead(to.x() < from.x() ? -pen / 2 : pen / 2, to.y() < from.y() ? -pen / 2 : pen / 2);
    const QPointF aside(ahead.x(), -ahead.y());
    const QPointF corners[] = {from - ahead, from + aside, to + aside, to + ahead, to - aside, from - aside};
    painter.drawPolygon(corners, std::size(corners));
}

// Paint of a mode on a pixel, by its coverage.
QRgb LayByMode(Blend mode, QRgb under, QRgb paint, int cover) {
    switch (mode) {
        case Blend::Normal:
        case Blend::Dissolve:
            return LayPaint(under, paint, cover);
        case Blend::Behind:
            // The roles are swapped: the paint, with the coverage as its alpha, is the ground, and
            // the old pixel is laid on it by its own alpha.
            return LayPaint(WithAlphaOf(paint, QRgb(cover) << 24), under, qAlpha(under));
        case Blend::Erase:
            return WithAlphaOf(under, QRgb(qAlpha(under) * (255 - cover) / 255) << 24);
        default:  // where there is nothing to blend with, the paint shows as it is
            return LayPaint(under, LayPaint(paint, BlendColor(mode, paint, under, 0), qAlpha(under)), cover);
    }
}

}  // namespace

// The members' order of declaration matters: m_smooth reads m_pen, and m_gradient reads m_look and
// m_outline. The pen never falls below one pixel: a size of 3 at zoom 0.25 would be 0.75 and
// becomes 1; at zoom 4 it is 12, with an offset of 2.
ShapeRenderer::ShapeRenderer(const CShape& shape, double zoom)
    : m_look(shape.look),
      m_outline(QTransform::fromScale(zoom, zoom).map(shape.Outline())),
      m_pen(std::max(1.0, shape.PenSize() * zoom)),
      m_penOffset(std::max(1.0, zoom) / 2, std::max(1.0, zoom) / 2),
      m_smooth(m_look.antiAlias || (zoom < 1 && m_pen > 1)),
      m_gradient(m_look, m_outline, shape.GradientCentre() * zoom),
      m_fillColors(ColorsOf(m_look.fillGradient.get(), m_look.gradientKind == ShapeLook::Polygon ||
                                                           m_look.gradientKind == ShapeLook::Linear)),
      m_outlineColors(ColorsOf(m_look.outlineGradient.get(), false)) {}

QRect ShapeRenderer::Bounds() const {
    const QRectF box = m_outline.boundingRect();
    if (!m_look.outlined) return box.toAlignedRect();
    const double half = m_pen / 2;
    return box.translated(m_penOffset).adjusted(-half, -half, half, half).toAlignedRect();
}

void ShapeRenderer::ForEachTile(const QRect& area,
                                const std::function<void(QPoint, const QImage&)>& use) const {
    if (area.isEmpty()) return;
    const int columns = (area.width() - 1) / kTileWidth + 1, rows = (area.height() - 1) / kTileHeight + 1;
    // Runs for several tiles at once, so `use` must bear calls from several threads; tiles never
    // overlap. With 2 columns, tile 3 lies at (1024, 64) from the area's corner.
    const auto draw = [&](int i) {
        const QPoint place = area.topLeft() + QPoint(i % columns * kTileWidth, i / columns * kTileHeight);
        QImage tile((QRect(place, QSize(kTileWidth, kTileHeight)) & area).size(),
                    QImage::Format_ARGB32_Premultiplied);
        if (tile.isNull()) throw std::bad_alloc();
        // A new image holds undefined pixels, and DrawFill takes each one that isn't 0 for
        // covered. That is also why the outline has to come after the fill.
        tile.fill(0);
        if (IsFilled()) DrawFill(tile, place);
        if (m_look.outlined) DrawOutline(tile, place);
        use(place, tile);
    };
    ForEachRow(columns * rows, draw, 1);
}

// For a gradient the plain polygon is only a stencil: the alpha it leaves tells how far a pixel is
// covered, and the table's colour replaces it.
void ShapeRenderer::DrawFill(QImage& tile, QPoint place) const {
    QPainter painter(&tile);
    painter.setRenderHint(QPainter::Antialiasing, m_smooth);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(m_look.fillColor));
    painter.drawPolygon(m_outline.translated(-place), Qt::WindingFill);
    painter.end();
    if (m_look.fill != ShapeLook::GradientFill) return;
    uchar indices[kTileWidth];
    for (int y = 0, width = tile.width(); y < tile.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(tile.scanLine(y));
        m_gradient.Indices(place + QPoint(0, y), width, indices);
        for (int x = 0; x < width; ++x) {
            const QRgb color = m_fillColors[indices[x]];
            if (row[x] != 0) row[x] = qAlpha(row[x]) == 255 ? color : Covered(color, qAlpha(row[x]));
        }
    }
}

void ShapeRenderer::DrawOutline(QImage& tile, QPoint place) const {
    QPolygonF way = m_outline.translated(m_penOffset - place);
    if (m_look.closed && way.size() > 2) way << QPointF(way.first());
    // Lengths are Manhattan ones throughout, so that the edges' shares add up to the whole. If all
    // points coincide the whole is 0, `graded` turns false and nothing is divided by it.
    double whole = 0, walked = 0;
    for (qsizetype i = 1; i < way.size(); ++i) whole += (way[i] - way[i - 1]).manhattanLength();

    QPainter painter(&tile);
    painter.setRenderHint(QPainter::Antialiasing, m_smooth);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(m_look.outlineColor));
    const QRectF near = QRectF(tile.rect()).adjusted(-m_pen, -m_pen, m_pen, m_pen);
    const bool graded = m_look.outlineSource == ShapeLook::OutlineGradient && whole > 0;
    for (qsizetype i = 1; i < way.size(); ++i) {
        const QLineF edge(way[i - 1], way[i]);
        const double length = (edge.p2() - edge.p1()).manhattanLength();
        // A gradient goes once round the outline: a piece for each of its colours.
        const int pieces = graded ? static_cast<int>(length * 255 / whole) + 1 : 1;
        // Each side of a closed square is a quarter of the way, so it falls into 63 + 1 = 64
        // pieces.
        for (int piece = 0; piece < pieces; ++piece) {
            const QPointF from = edge.pointAt(1.0 * piece / pieces),
                          to = edge.pointAt((piece + 1.0) / pieces);
            // Level and upright pieces have a rectangle without area, which would intersect
            // nothing; hence the extra pixel.
            if (!near.intersects(QRectF(from, to).normalized().adjusted(0, 0, 1, 1))) continue;
            if (graded)
                painter.setBrush(
                    QColor(m_outlineColors[ClampToByte((walked + length * piece / pieces) * 255 / whole)]));
            DrawPenWay(painter, from, to, m_pen);
        }
        // Skipped pieces count too, so that a spot on the outline has the same colour in whichever
        // tile it is drawn.
        walked += length;
    }
}

void Rasterize(const CShape& shape, QImage& picture, QPoint place, const CObjSelect& selection) {
    const ShapeRenderer renderer(shape);
    const Blend mode = ModeAt(ModeList::Shape, shape.look.mode);
    const SelectionGate gate(selection);
    const Rows rows = WriteRows(picture);
    renderer.ForEachTile(
        renderer.Bounds() & QRect(place, picture.size()), [&](QPoint at, const QImage& tile) {
            at -= place;
            for (int y = 0, width = tile.width(); y < tile.height(); ++y) {
                const auto* paint = reinterpret_cast<const QRgb*>(tile.constScanLine(y));
                QRgb* row = rows[at.y() + y] + at.x();
                // Tiles are worked on at the same time, so each row of a tile has a generator of
                // its own, started from its place in the picture.
                Random random = Random().ForRow(at.y() + y).ForRow(at.x());
                for (int x = 0; x < width; ++x) {
                    // Alpha 128 at opacity 50 gives 64. Dissolve then makes it all or nothing, and
                    // the higher it is, the likelier all.
                    int cover = qAlpha(paint[x]) * shape.look.opacity / 100;
                    if (mode == Blend::Dissolve) cover = random.Below(255) < cover ? 255 : 0;
                    if (cover == 0) continue;
                    // The paint goes in opaque, because its alpha is already in `cover` and would
                    // count twice.
                    const QRgb wanted = LayByMode(mode, row[x], qUnpremultiply(paint[x]) | 0xff000000, cover);
                    row[x] = MixPaintByMask(row[x], wanted, gate.MaskAt(at.x() + x, at.y() + y));
                }
            }
        });
}

bool MeetsLayer(const CShape& shape, const QRect& layer, const CObjSelect& selection,
                const std::function<bool(QPoint)>& counts) {
    const ShapeRenderer renderer(shape);
    const SelectionGate gate(selection);
    QRect open = renderer.Bounds() & layer;
    if (selection.IsValid()) open &= selection.GetRect().translated(layer.topLeft());
    if (renderer.PaintsNothing()) return !open.isEmpty();
    std::atomic<bool> meets = false;
    // Runs on several threads, and `counts` with it; the atomic flag ends all of their loops soon
    // after one has found a pixel.
    const auto look = [&](QPoint place, const QImage& tile) {
        const QPoint at = place - layer.topLeft();
        for (int y = 0; y < tile.height() && !meets; ++y) {
            const auto* paint = reinterpret_cast<const QRgb*>(tile.constScanLine(y));
            for (int x = 0, width = tile.width(); x < width && !meets; ++x)
                if (qAlpha(paint[x]) > 0 && MaskWeight(gate.MaskAt(at.x() + x, at.y() + y)) > 0 &&
                    (!counts || counts(place + QPoint(x, y))))
                    meets = true;
        }
    };
    // Most shapes answer in the first rows.
    for (int top = open.top(); top <= open.bottom() && !meets; top += kTileHeight)
        renderer.ForEachTile(open & QRect(open.left(), top, open.width(), kTileHeight), look);
    return meets;
}

bool WouldBeHidden(const QImage& painted, QPoint place, std::span<const CShape> shapes) {
    constexpr int kSeen = 8;  // levels: less is no loss
    QRect common;
    for (const CShape& shape : shapes) common |= ShapeRenderer(shape).Bounds();
    common &= QRect(place, painted.size());
    if (common.isEmpty()) return false;
    QImage cover = NewPicture(common.width(), common.height());
    if (cover.isNull()) throw std::bad_alloc();
    for (CShape shape : shapes) {
        shape.look.mode = 0;  // as the window shows it
        Rasterize(shape, cover, common.topLeft(), {});
    }
    // Laid the other way round, two colours differ by their distance, as far as both cover.
    const auto changes = [](QRgb a, QRgb b) {
        // Compares whole products instead of dividing: two opaque pixels need a step of 8, but if
        // one has alpha 128, about 16.
        return ColorStep(a, b) * qAlpha(a) * qAlpha(b) >= kSeen * 255 * 255;
    };
    const ConstRows below = ReadRows(painted), above = ReadRows(cover);
    std::atomic<qint64> seen = 0, changed = 0;
    ForEachRow(below.Height(), [&](int y) {
        const QRgb* row = below[y];
        seen += std::count_if(row, row + below.Width(), [](QRgb pixel) { return qAlpha(pixel) > 0; });
        const int inCover = y + place.y() - common.top();
        if (inCover < 0 || inCover >= above.Height()) return;
        row += common.left() - place.x();
        int ofRow = 0;
        for (int x = 0; x < above.Width(); ++x) ofRow += changes(row[x], above[inCover][x]);
        changed += ofRow;
    });
    // Of 1000 visible pixels, 50 changed ones are not enough, 51 are. With no visible pixel the
    // answer is false.
    return changed * 20 > seen;
}
