#pragma once

#include <QImage>
#include <QRect>

class CVEMODoc;

// Turns a document into pixels. Screen, navigator, print and the saving of several layers all call this.
//
// `canvas` is the part wanted, `size` the pixels it becomes: a larger or smaller size scales. Each visible
// layer is laid over what is below it by its alpha and opacity; blend modes are not applied. The result
// begins as `ground`; with a transparent ground it keeps the alpha of the picture.
QImage Compose(const CVEMODoc& document, const QRectF& canvas, const QSize& size, QRgb ground = 0);

// In pixels of the canvas. By it, a target pixel whose middle falls between two of them shows the second,
// whichever part is wanted. Whoever looks for the pixel that is shown adds it, too.
constexpr double kPastTheEdge = 1e-6;

// What saving writes: all that the screen shows. A single layer that can't be seen is written as it is, so
// that no empty picture takes the place of a photograph.
QImage Flatten(const CVEMODoc& document);
