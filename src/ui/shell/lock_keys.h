#pragma once

class QStatusBar;

// 大写, 数字 and 滚动 stand in the status bar while those keys are locked, where the window system tells
// that.
void ShowLockKeys(QStatusBar& bar);
