/*
 * Builds the option bars of the hand and zoom tools from shared buttons, which call the active
 * view when pushed and so need no state of their own.
 */
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/navigate/navigate_tools.h"
#include "ui/tools/option_item.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

// Hand and zoom.
void AddNavigationBars() {
    const OptionItem actual = Push(
        u"实际像素"_s, [](CMainFrame& f) { f.ActiveView()->OnZoomActualPixels(); }, u"将当前窗口缩放为1:1"_s);
    const OptionItem fit = Push(
        u"适合屏幕"_s, [](CMainFrame& f) { f.ActiveView()->OnZoomFitScreen(); },
        u"将当前窗口缩放为适合屏幕大小"_s);
    const OptionItem full = Push(
        u"调整图像显示至满屏尺寸"_s, [](CMainFrame& f) { f.ActiveView()->OnZoomToScreenSize(); },
        u"放大图像，直到它占满窗口"_s);

    AddOptionBar(kToolHand, {actual, fit});
    // Both zoom tools get the same bar, with a button for each of the two.
    for (const ToolId tool : {kToolZoomIn, kToolZoomOut})
        AddOptionBar(tool, {ToolPush(kToolZoomIn, u"放大"_s), ToolPush(kToolZoomOut, u"缩小"_s), Space(),
                            full, Space(), actual, fit});
}
