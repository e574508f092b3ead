#pragma once

#include <QImage>
#include <vector>

#include "core/blend/modes.h"
#include "core/effect/gradient_fill.h"
#include "core/select/obj_select.h"

// The three uses of an outlined gradient. Opacities are in percent. Without memory they leave a null picture.

// The gradient of a region, turned by its angle; the linear style has that in it already.
QImage TurnedGradient(const QSize& region, const GradientFill& fill);
// Where that lies: about the middle of the region, however it was turned.
QPoint GradientPlace(const QRect& region, const QSize& turned);

// Paints the gradient on a region of the picture; the mode has it as the upper colour. Dissolved, it covers
// as many of the pixels as the opacity says.
void PaintGradientIntoLayer(QImage& picture, const CObjSelect& selection, const QRect& region,
                            const GradientFill& fill, Blend mode, int opacity);

// Stretches the gradient of a region over the whole picture, and tints what is visible and selected with it.
void ChangeToGradient(QImage& picture, const CObjSelect& selection, const QSize& region,
                      const GradientFill& fill, Blend mode, int opacity);
