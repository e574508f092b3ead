/*
 * Bends an outline by a biquadratic surface through nine handles. Bend scales the outline to a
 * fine square, cuts its edges into short pieces and sends each end through Map; BendInPlace then
 * stretches the result back into the old box. Moving all handles by the same amount therefore
 * changes nothing there.
 */
#include "core/vector/text_warp.h"

#include <QTransform>
#include <algorithm>

namespace {

constexpr double kFine = 1024;   // curves become lines at this size
constexpr double kLongest = 16;  // and no line is longer there, so that straight ones bend too

// The parabolas that are 1 at one of 0, ½ and 1, and 0 at the two others.
std::array<double, 3> Weights(double t) {
    // The three sum to 1 for every t: at 0.25 they are 0.375, 0.75 and -0.125. So the untouched
    // handles map each point to itself.
    return {(1 - t) * (1 - 2 * t), 4 * t * (1 - t), t * (2 * t - 1)};
}

QTransform BoxToBox(const QRectF& from, const QRectF& to) {
    // Qt applies the left factor first: to the origin, then to size, then into place. Both sides
    // of the first box must be other than zero.
    return QTransform::fromTranslate(-from.left(), -from.top()) *
           QTransform::fromScale(to.width() / from.width(), to.height() / from.height()) *
           QTransform::fromTranslate(to.left(), to.top());
}

}  // namespace

QPointF TextWarp::Map(QPointF point) const {
    const auto across = Weights(point.x()), down = Weights(point.y());
    QPointF sum;
    // The handles lie row by row: number 5 has column 5 % 3 = 2 and row 5 / 3 = 1, the middle of
    // the right edge.
    for (size_t i = 0; i < handles.size(); ++i) sum += handles[i] * across[i % 3] * down[i / 3];
    return sum;
}

QPainterPath TextWarp::Bend(const QPainterPath& outline) const {
    QPainterPath bent;
    bent.setFillRule(outline.fillRule());
    const QRectF box = outline.boundingRect();
    // A box without width or height can't be scaled to the square.
    if (box.isEmpty()) return bent;
    for (const QPolygonF& figure : outline.toSubpathPolygons(BoxToBox(box, {0, 0, kFine, kFine}))) {
        bent.moveTo(Map(figure[0] / kFine));
        for (qsizetype i = 1; i < figure.size(); ++i) {
            const QLineF line(figure[i - 1], figure[i]);
            // The extra piece keeps each below the limit and gives even the shortest line one: a
            // length of 100 makes 6 + 1 = 7 pieces of about 14.3.
            const int pieces = static_cast<int>(line.length() / kLongest) + 1;
            for (int piece = 1; piece <= pieces; ++piece)
                bent.lineTo(Map(line.pointAt(1.0 * piece / pieces) / kFine));
        }
        bent.closeSubpath();
    }
    return bent;
}

QPainterPath TextWarp::BendInPlace(const QPainterPath& outline) const {
    const QPainterPath bent = Bend(outline);
    // Handles that all fall on one line leave no area to stretch, so the outline stays unbent.
    if (bent.boundingRect().isEmpty()) return outline;
    return BoxToBox(bent.boundingRect(), outline.boundingRect()).map(bent);
}
