/*
 * Converts between gradient positions and pixels, and lays out and hit-tests the stops. Rect does
 * the work for both orientations: callers give distances along the bar and inwards from a side,
 * and it turns them into x and y. Nothing is cached, so each answer follows the current size,
 * shown sides and gradient.
 */
#include "core/base/gradient_bar.h"

#include <algorithm>

namespace {

constexpr int kShownMargin = 24;  // beside the strip, with stops and without
constexpr int kHiddenMargin = 5;
constexpr int kRow = 11;  // from one row of triangles to the next
constexpr double kPegWidth = 9;

}  // namespace

double GradientBar::Length() const {
    // At least 2, so that PixelToPos never divides by zero on a tiny control.
    return std::max((IsVertical() ? size.height() : size.width()) - 2 * kEdge, 2);
}

float GradientBar::PixelToPos(double pixel) const {
    return static_cast<float>(std::clamp((pixel - kEdge) / (Length() - 1), 0.0, 1.0));
}

// From `from` to `to` along the bar, and from `near` to `far` counted inwards from the edge of a side.
QRectF GradientBar::Rect(Side side, double from, double to, double near, double far) const {
    const bool fromFarEdge = (side == RightOrTop) == IsVertical();  // right and bottom
    // With a thickness of 60, a range of 2 to 12 from the far edge becomes 48 to 58.
    const double low = fromFarEdge ? Thickness() - far : near;
    const double high = fromFarEdge ? Thickness() - near : far;
    return IsVertical() ? QRectF(QPointF(low, from), QPointF(high, to))
                        : QRectF(QPointF(from, low), QPointF(to, high));
}

QRectF GradientBar::StripRect() const {
    const auto margin = [this](Side side) { return shown[side] ? kShownMargin : kHiddenMargin; };
    // Both distances count from the RightOrTop side, so the other margin is taken off the
    // thickness: at 60, with margins 24 and 5, the strip runs from 24 to 55.
    return Rect(RightOrTop, kEdge, kEdge + Length(), margin(RightOrTop), Thickness() - margin(LeftOrBottom));
}

int GradientBar::GetPegRow(const CGradient& gradient, int index) const {
    int run = 0;
    for (int i = 1; i <= index; ++i) {
        const double gap =
            PosToPixel(gradient.GetPeg(i).position) - PosToPixel(gradient.GetPeg(i - 1).position);
        // Stops at pixels 20, 28, 36 and 60 give runs 0, 1, 2, 0 and so rows 0, 1, 0, 0; a gap
        // above 10 pixels starts afresh.
        run = gap <= kPegWidth + 1 ? run + 1 : 0;
    }
    return run % 2;
}

QRectF GradientBar::GetPegRect(const CGradient& gradient, int index, Side side) const {
    const double middle = PosToPixel(gradient.GetPeg(index).position) + 0.5;
    const bool isSquare = index < 0;
    // Row 1 and the squares lie at the outer edge; row 0 spans 13 to 23, just short of the strip's
    // margin of 24.
    const double near = isSquare || GetPegRow(gradient, index) == 1 ? 2 : 2 + kRow;
    const double height = isSquare ? kPegWidth : kPegWidth + 1;
    return Rect(side, middle - kPegWidth / 2, middle + kPegWidth / 2, near, near + height);
}

int GradientBar::HitTest(const CGradient& gradient, QPointF point) const {
    const auto hit = [&](int index) {
        return (shown[RightOrTop] && GetPegRect(gradient, index, RightOrTop).contains(point)) ||
               (shown[LeftOrBottom] && GetPegRect(gradient, index, LeftOrBottom).contains(point));
    };
    // The end is tried first, so it wins where both squares overlap.
    for (int index : {CGradient::kEndPeg, CGradient::kStartPeg})
        if (hit(index)) return index;
    for (int i = 0; i < gradient.GetPegCount(); ++i)
        if (hit(i)) return i;
    return CGradient::kNoPeg;
}
