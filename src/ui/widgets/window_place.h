#pragma once

#include <QRect>

class QWidget;

// Places for windows that are about to open. Each hides as little as it can of the dialogs that are open, and
// becomes a tool window: a modeless one gets the keys only when it is activated. Rectangles are on the
// screen.

// Beside `keepFree`, and with its top no higher than `top` if it is not too high for that.
void MoveBeside(QWidget& window, const QRect& keepFree, int top);

// Over the middle of `area`; a window that is larger reaches out at the right and below.
void MoveOver(QWidget& window, const QRect& area);

// For an editor whose edits are seen at once in the preview of the window that opened it: over that window,
// beside the preview. Without such a preview the editor opens where it would.
void MoveBesidePreview(QWidget& editor);
