#include "core/effect/gradient_fill.h"

#include <QTransform>
#include <algorithm>
#include <array>
#include <cmath>

#include "core/effect/outline.h"
#include "core/picture/mix_colors.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

// Rows count from the bottom here. Lengths along rays are |dx| + |dy|, and a ray's colours are spread over
// kMargin more steps at either end, so that the very ends of the gradient are not reached.
namespace {

constexpr int kMargin = 5;
constexpr int kShades = 4096;
constexpr int kRim = 3;
constexpr double kTremble = 0.04;  // of a line's length, to either side

std::vector<QRgb> ColorTable(const GradientFill& fill, int count) {
    std::vector<QRgb> table = fill.gradient.BuildColourTable(count);
    const bool isNew = fill.family == GradientFill::NewLayer;
    const int share = PercentToByteBelowFull(fill.colorMix);
    for (QRgb& c : table)
        c = isNew ? WithAlpha(MixColors(c, fill.baseColor, share), 255)
                  : MixColorsRoundedBack(c, fill.baseColor, share);
    return table;
}

// The entry of a table of kShades for a place in the gradient; what is no number counts as its start.
VEMO_INLINE int ShadeAt(float place) {
    const float least = place > 0 ? place * kShades : 0;
    return static_cast<int>(least < kShades - 1 ? least : kShades - 1);
}

QPoint Centre(const QSize& area, const GradientFill& fill) {
    return {area.width() * fill.centreX / 100, area.height() - area.height() * fill.centreY / 100};
}

double Cross(QPointF a, QPointF b) {
    return a.x() * b.y() - a.y() * b.x();
}

struct Side {
    QPoint from, to;
    int margin = kMargin;
};

// The triangle that the rays from the centre to one side cover, relative to the centre.
struct Wedge {
    QPoint from, to;
    int lowest, highest;
    float perX, perY;  // how much of the way to the side a pixel is
    float margin;
};

std::vector<Wedge> WedgesOf(const std::vector<Side>& sides, QPoint centre) {
    std::vector<Wedge> wedges;
    for (const Side& side : sides) {
        const QPoint a = side.from - centre, b = side.to - centre, along = b - a;
        const double area = Cross(a, along);
        if (area == 0) continue;
        wedges.push_back({a, b, std::min({0, a.y(), b.y()}), std::max({0, a.y(), b.y()}),
                          static_cast<float>(along.y() / area), static_cast<float>(-along.x() / area),
                          static_cast<float>(side.margin)});
    }
    return wedges;
}

// The first and the last column of a row that a wedge covers, its edges included.
std::pair<int, int> SpanOf(const Wedge& wedge, int y) {
    constexpr double kHair = 1e-6;
    const QPoint corners[] = {{0, 0}, wedge.from, wedge.to, {0, 0}};
    double left = 1e9, right = -1e9;
    for (int i = 0; i < 3; ++i) {
        const QPoint a = corners[i], b = corners[i + 1];
        if (a.y() == b.y() || y < std::min(a.y(), b.y()) || y > std::max(a.y(), b.y())) continue;
        const double x = a.x() + static_cast<double>(b.x() - a.x()) * (y - a.y()) / (b.y() - a.y());
        left = std::min(left, x);
        right = std::max(right, x);
    }
    return {static_cast<int>(std::ceil(left - kHair)), static_cast<int>(std::floor(right + kHair))};
}

VEMO_WIDE void ShadeSpan(QRgb* __restrict row, int first, int last, int y, const Wedge& wedge, bool reverse,
                         const QRgb* __restrict table) {
    const float up = static_cast<float>(std::abs(y)), perX = wedge.perX, ofRow = wedge.perY * y;
    const float margin = wedge.margin, anyLength = static_cast<float>(wedge.from.manhattanLength());
    for (int x = first; x <= last; ++x) {
        const float step = std::abs(static_cast<float>(x)) + up;
        const float length = step > 0 ? step / (perX * x + ofRow) : anyLength;
        const float index = reverse ? length - step - margin : step + margin;
        row[x - first] = table[ShadeAt(index / (length + 2 * kMargin))];
    }
}

// Where the rays to several sides cover a pixel, the later side counts.
void DrawRays(QImage& target, const std::vector<Side>& sides, QPoint centre, const GradientFill& fill) {
    const std::vector<QRgb> table = ColorTable(fill, kShades);
    const std::vector<Wedge> wedges = WedgesOf(sides, centre);
    const Rows rows = WriteRows(target).FromBottom();
    ForEachRow(rows.Height(), [&](int row) {
        const int y = row - centre.y();
        for (const Wedge& wedge : wedges) {
            if (y < wedge.lowest || y > wedge.highest) continue;
            const auto [left, right] = SpanOf(wedge, y);
            const int first = std::max(left, -centre.x()),
                      last = std::min(right, rows.Width() - 1 - centre.x());
            if (first <= last)
                ShadeSpan(rows[row] + centre.x() + first, first, last, y, wedge, fill.reverse, table.data());
        }
    });
}

// A circle that is stretched over the target. `place(step, length)` says where in the gradient a pixel lies
// that is `step` away from the rim on a ray of that length.
template <class Place>
void DrawRound(QImage& target, const GradientFill& fill, const Place& place) {
    const int radius = std::max(1, std::min(target.width(), target.height()) / 2);
    const std::vector<QRgb> table = ColorTable(fill, kShades);
    const QPoint centre = Centre(QSize(2 * radius, 2 * radius), fill), off = centre - QPoint(radius, radius);
    const double outside = QPointF::dotProduct(off, off) - static_cast<double>(radius) * radius;
    const double perX = 2.0 * radius / target.width(), perY = 2.0 * radius / target.height();
    const Rows rows = WriteRows(target).FromBottom();
    ForEachRow(rows.Height(), [&](int y) {
        QRgb* row = rows[y];
        const double dy = (y + 0.5) * perY - centre.y();
        for (int x = 0; x < rows.Width(); ++x) {
            const double dx = (x + 0.5) * perX - centre.x();
            // The ray from the centre through the pixel leaves the circle at `reach` times the pixel's
            // distance.
            const double square = dx * dx + dy * dy, along = off.x() * dx + off.y() * dy;
            const double root = along * along - square * outside;
            if (root < 0) continue;
            const double reach = (std::sqrt(root) - along) / square, inner = std::abs(dx) + std::abs(dy);
            if (reach < 1) continue;
            const double length = square > 0 ? inner * reach : radius;
            row[x] = table[ShadeAt(static_cast<float>(place(length - inner, length)))];
        }
    });
}

}  // namespace

QStringList GradientStyleNames() {
    return {u"线性渐变"_s,   u"矩形渐变"_s, u"三角形渐变"_s,
            u"多边形渐变"_s, u"圆形渐变"_s, u"圆形四叶花渐变"_s};
}

QRect OutlineBox(const std::vector<QPoint>& outline) {
    if (outline.empty()) return {};
    const auto [left, right] = std::ranges::minmax_element(outline, {}, &QPoint::x);
    const auto [top, bottom] = std::ranges::minmax_element(outline, {}, &QPoint::y);
    return QRect(left->x(), top->y(), right->x() - left->x(), bottom->y() - top->y());
}

std::vector<QPoint> OutlineOf(const QRect& box) {
    const QPoint corner = box.topLeft(), across(box.width(), 0), down(0, box.height());
    return {corner, corner + across, corner + across + down, corner + down};
}

bool IsStraight(const std::vector<QPoint>& outline) {
    if (outline.empty()) return true;
    const auto fromStart = [&](QPoint p) { return QPointF(p - outline.front()); };
    const QPointF way =
        fromStart(std::ranges::max(outline, {}, [&](QPoint p) { return fromStart(p).manhattanLength(); }));
    return std::ranges::all_of(outline, [&](QPoint p) {
        return std::abs(Cross(way, fromStart(p))) <= kTremble * QPointF::dotProduct(way, way);
    });
}

bool IsLevelOrUpright(const std::vector<QPoint>& outline) {
    const QRect box = OutlineBox(outline);
    return !outline.empty() && std::min(box.width(), box.height()) <=
                                   kTremble * (outline.back() - outline.front()).manhattanLength();
}

// The colours span the target in their own direction, whatever its proportions. Rows count from the top.
void DrawLinearGradient(QImage& target, const GradientFill& fill) {
    const QPointF way = QTransform().rotate(fill.angle).map(QPointF(0, fill.reverse ? 1 : -1));
    const double width = target.width(), height = target.height();
    const QPointF per = way / (width * std::abs(way.x()) + height * std::abs(way.y()));
    const std::vector<QRgb> table = ColorTable(fill, kShades);
    const Rows rows = WriteRows(target);
    ForEachRow(rows.Height(), [&](int y) {
        QRgb* row = rows[y];
        const double first = 0.5 + (1 - width) / 2 * per.x() + (2 * y + 1 - height) / 2 * per.y();
        for (int x = 0; x < rows.Width(); ++x)
            row[x] = table[ShadeAt(static_cast<float>(first + x * per.x()))];
    });
}

void DrawRectangleGradient(QImage& target, const GradientFill& fill) {
    const int w = target.width(), h = target.height();
    DrawRays(target, {{{0, 0}, {0, h}}, {{w, 0}, {w, h}, 0}, {{0, 0}, {w, 0}}, {{0, h}, {w, h}}},
             Centre(target.size(), fill), fill);
}

void DrawTriangleGradient(QImage& target, const GradientFill& fill) {
    const QPoint left(0, target.height()), right(target.width(), target.height()),
        apex(target.width() / 2, 0);
    DrawRays(target, {{left, right}, {apex, right}, {apex, left}}, Centre(target.size(), fill), fill);
    if (fill.family == GradientFill::NewLayer) DefringeImage(target, kRim);
}

void DrawPolygonGradient(QImage& target, const GradientFill& fill) {
    const QRect box = OutlineBox(fill.outline);
    const auto corner = [&](size_t i) {
        const QPoint p = fill.outline[i % fill.outline.size()] - box.topLeft();
        return QPoint(p.x(), target.height() - p.y());
    };
    std::vector<Side> sides;
    for (size_t i = 0; i < fill.outline.size(); ++i) sides.push_back({corner(i), corner(i + 1)});
    DrawRays(target, sides, Centre(box.size(), fill) + QPoint(0, target.height() - box.height()), fill);
    // A box has no ragged rim, and one over a whole layer must not leave a frame.
    if (fill.family == GradientFill::NewLayer && fill.outline != OutlineOf(box)) DefringeImage(target, kRim);
}

void DrawCircleGradient(QImage& target, const GradientFill& fill) {
    const bool reverse = fill.reverse;
    if (fill.family == GradientFill::NewLayer)
        return DrawRound(target, fill, [reverse](double step, double length) {
            return ((reverse ? length - step : step) + kMargin) / (length + 2 * kMargin);
        });
    DrawRound(target, fill, [reverse](double step, double length) {
        const double place = step / length + kMargin / (length + 2 * kMargin);
        return reverse ? 1 - place : place;
    });
}

// All rays share the colours of the shortest, so those along the diagonals run out of them early.
void DrawFlowerGradient(QImage& target, const GradientFill& fill) {
    const double perStep = 1.0 / (std::min(target.width(), target.height()) / 2 + 2 * kMargin);
    DrawRound(target, fill, [perStep, reverse = fill.reverse](double step, double length) {
        return (reverse ? length - step - kMargin : step + kMargin) * perStep;
    });
}

QImage RenderGradient(const QSize& size, const GradientFill& fill) {
    constexpr std::array kRenderers{DrawLinearGradient,  DrawRectangleGradient, DrawTriangleGradient,
                                    DrawPolygonGradient, DrawCircleGradient,    DrawFlowerGradient};
    QImage picture = NewPicture(size.width(), size.height());
    if (!picture.isNull()) kRenderers[std::clamp<int>(fill.style, 0, GradientFill::Flower)](picture, fill);
    return picture;
}
