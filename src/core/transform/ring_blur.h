#pragma once

#include <QPoint>
#include <functional>

#include "core/picture/picture.h"

// `take(x, y, mean)` for every pixel nearer to the centre than `reach`, on any thread: the mean colour of the
// arc of `angle` (radians) in whose middle the pixel lies. Each colour counts as much as it is visible; where
// nothing is, there is no call. Running sums around each ring make the time the same for every angle.
void ForEachArcMean(ConstRows rows, QPoint centre, int reach, double angle,
                    const std::function<void(int x, int y, QRgb mean)>& take);
