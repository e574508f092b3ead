#pragma once

#include <QRgb>
#include <array>
#include <functional>

#include "ui/preview/canvas_picker.h"

class QAbstractButton;

// The buttons for the black, the grey and the white point.
enum TonePoint { kBlackPoint, kGreyPoint, kWhitePoint };
std::array<QAbstractButton*, 3> AddPointButtons(BoundForm& form);

// The same as eyedroppers that pick from the canvas.
void AddEyedroppers(BoundForm& form, const CanvasPicker& picker,
                    const std::function<void(TonePoint, QRgb)>& take);
