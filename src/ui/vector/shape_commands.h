#pragma once

#include <QImage>
#include <span>

class CMainFrame;
class CShape;

// What the shape panel does with the current shape. Each takes it out of the document, or tells the user why
// not.
void MergeCurrentShape(CMainFrame& frame);
void CurrentShapeToSelection(CMainFrame& frame);
void DeleteCurrentShape(CMainFrame& frame);

// What goes into a layer comes to lie under all loose shapes. When it lies on `shapes` now and could hardly
// be seen below them, the user is asked whether to go on with `doing` all the same. `painted` is what `name`
// paints, at `place` on the canvas.
bool AgreesToBeHidden(CMainFrame& frame, const QString& name, const QString& doing, const QImage& painted,
                      QPoint place, std::span<const CShape> shapes);
