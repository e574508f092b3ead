#pragma once

#include <QPoint>
#include <QSize>
#include <vector>

#include "core/brush/brush_settings.h"

class Random;

// Where the dabs of a row of tips lie, for a tip of this width.
std::vector<QPoint> TipRow(QPoint center, const BrushSettings& settings, int tipWidth);

// One dab of a spray can: its place around the mouse and how strongly it paints. `settings` begins as those
// of the stroke and gets the dab's jitter, catalysis, roundness and angle; `newTip` says that the tip must
// follow.
struct SprayDab {
    QPoint place;
    int opacity = 0;
    bool newTip = false;
};
SprayDab NextSprayDab(QPoint mouse, const QSize& tip, int opacity, BrushSettings& settings, Random& random);

// The settings of dab `index` of `count` of a stroke whose tip changes along the way.
BrushSettings AlongStroke(const BrushSettings& settings, int index, int count);
