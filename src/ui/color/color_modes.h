#pragma once

#include <functional>

#include "core/document/layer_image.h"

class CMainFrame;

// The commands of the menu 模式.
void AddModeCommands(CMainFrame& frame);

// Work on the current layer as a whole, whatever is selected and whichever channel is shown: `change`, if
// there is one, makes its pixels, it gets the mode without the `deleted` channels, and one step is recorded.
// False when nothing was changed; the user knows why.
bool ChangeWholeLayer(CMainFrame& frame, ColorMode mode, const QString& step, StepKind kind,
                      const std::function<void(QImage&)>& change, const QList<int>& deleted = {});
