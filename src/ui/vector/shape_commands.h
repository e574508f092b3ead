#pragma once

#include <QString>
#include <functional>

class CMainFrame;

// What the shape panel does with the current shape. Each takes it out of the document, or tells the user why
// not.
void MergeCurrentShape(CMainFrame& frame);
void CurrentShapeToSelection(CMainFrame& frame);
void DeleteCurrentShape(CMainFrame& frame);

// What goes into a layer comes to lie under all loose shapes, though it may lie on some now. When it could
// hardly be seen there, the user is asked whether to go on with `doing` all the same. `wouldBeHidden` runs
// beside the windows.
bool AgreesToBeHidden(CMainFrame& frame, const QString& name, const QString& doing,
                      const std::function<bool()>& wouldBeHidden);
