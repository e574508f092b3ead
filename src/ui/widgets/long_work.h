#pragma once

#include <functional>

#include "core/base/work.h"

class QWidget;

// Does work that touches no window beside the windows, and returns when it is over. When it takes more than a
// moment, the progress window shows how far it is and lets the user give it up. Fails as Work::Run does; the
// work leaves its result aside, and the caller takes it only on success.
Status RunLong(QWidget* window, const std::function<void()>& change, const QString& text = {});

// The same for work that is under way already. `isOver(milliseconds)` waits at most so long for its end.
void WaitLong(QWidget* window, Work& work, const std::function<bool(int)>& isOver, const QString& text = {});
