/*
 * Lays out the dabs of strokes that use several tips, a spray or a tip that changes along the way.
 * TipRow only computes places, and AlongStroke works on a copy of the settings, but NextSprayDab
 * writes into the caller's settings, so what one dab sets there is what the next begins with.
 */
#include "core/brush/multi_tip.h"

#include <QSize>
#include <algorithm>
#include <cmath>

#include "core/base/geometry.h"
#include "core/base/random.h"

std::vector<QPoint> TipRow(QPoint center, const BrushSettings& s, int tipWidth) {
    const int count = std::max(1, s.count);
    // Three tips 10 wide with a gap of 4 reach 15 + 4 = 19 either way; along an axis the ends lie
    // 38 apart and a step is 12. The row begins at `b` and stops a step short of `a`.
    const int reach = tipWidth * count / 2 + s.gap * (count - 1) / 2;
    const QPoint a = PolarToPoint(center, s.arrangeAngle, reach);
    const QPoint b = PolarToPoint(center, s.arrangeAngle + 180, reach);
    const QPoint step((a.x() - b.x()) / count, (a.y() - b.y()) / count);
    std::vector<QPoint> places;
    for (int i = 0; i < count; ++i) places.push_back(b + step * i);
    return places;
}

SprayDab NextSprayDab(QPoint mouse, const QSize& tip, int opacity, BrushSettings& s, Random& random) {
    const int width = 4 * tip.width(), height = 4 * tip.height();
    SprayDab dab;
    dab.place = mouse - QPoint(width / 2, height / 2);
    dab.place.rx() += random.Below(width);
    dab.place.ry() += random.Below(height);
    const int most = std::max(1, GetDistance(QPoint(0, 0), QPoint(width / 2, height / 2)));
    const int distance = std::min(most, GetDistance(mouse, dab.place));
    // 0 at the mouse, `full` at the corners, or the other way round; 0 for a steady setting.
    const auto fade = [&](int way, int full) {
        const int part = distance * full / most;
        return way == BrushSettings::FadingOut ? part : way == BrushSettings::FadingIn ? full - part : 0;
    };
    // Steady is tested first because `fade` gives 0 for it, which would make the dab invisible.
    dab.opacity = s.fade == BrushSettings::Steady ? opacity : fade(s.fade, 255);
    // A result of 0 leaves the jitter as it is, perhaps an earlier dab's.
    if (const int jitter = fade(s.jitterFade, 100); jitter > 0) s.jitter = jitter;
    if (const int catalysis = fade(s.catalysisFade, 100); catalysis > 0) s.catalysis = catalysis;
    if (s.SpraysNewTips()) {
        s.roundness = random.Below(std::max(s.maxRoundness, 10));
        s.angle = random.Below(std::max(s.maxAngle, 10));
        dab.newTip = true;
    }
    return dab;
}

BrushSettings AlongStroke(const BrushSettings& settings, int index, int count) {
    BrushSettings s = settings;
    // At size 20, dab 9 of 10 would get 2 and is raised to 3; a smaller size stays whole.
    if (s.changeSize) s.size = std::max(std::min(3, s.size), s.size - s.size * index / count);
    if (s.changeRoundness) s.roundness = std::max(1, s.roundness - s.roundness * index / count);
    if (s.changeAngle) s.angle = std::max(1, index * 360 / count);
    return s;
}
