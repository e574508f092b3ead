/*
 * Describes the option bars of the hand, zoom, brush, pencil, colour replacement and move tools as
 * lists of items. Items are bound to members of ToolOptions or run a function on the frame. Two
 * hooks are set on single items: `stored` derives further options from the chosen one, and `run`
 * acts on the frame. AddBasicBars() registers them all.
 */
#include "ui/shell/main_frame.h"
#include "ui/shell/view.h"
#include "ui/tools/move_tool.h"
#include "ui/tools/option_bar.h"
#include "ui/tools/tools.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

namespace {

OptionItem BrushPicker() {
    return Push(u"笔尖..."_s, [](CMainFrame& frame) { frame.ShowPanel(u"BrushPanel"_s); }, u"打开画笔预设选取器"_s, false);
}

// A blend mode that is chosen on the bar decides how the brush writes; "正常" goes back to plain paint.
void UseBrushMode(ToolOptions& o) {
    // Mode 0 sets the channel flag alone; a mode such as 3 sets the blend flag and fromPicture
    // instead, so the two flags are always opposites.
    const bool blends = o.m_nBrushMode > 0;
    o.m_bBrushBlendColorOnly = 0;
    o.m_bBrushBlendChannelOnly = !blends;
    o.m_bBrushBlendModeOnly = blends;
    o.brush.fromPicture = blends;
}

// Keeps flags of its own but shares brush.fromPicture with UseBrushMode(), so the mode chosen last
// on either bar decides that one.
void UsePencilMode(ToolOptions& o) {
    const bool blends = o.m_nPencilMode > 0;
    o.m_bPencilBlendColorOnly = 0;
    o.m_bPencilBlendChannelOnly = !blends;
    o.m_bPencilBlendModeOnly = blends;
    o.brush.fromPicture = blends;
}

void AddNavigationBars() {
    const auto actual = Push(u"实际像素"_s, [](CMainFrame& f) { f.ActiveView()->OnZoomActualPixels(); }, u"将当前窗口缩放为1:1"_s);
    const auto fit = Push(u"适合屏幕"_s, [](CMainFrame& f) { f.ActiveView()->OnZoomFitScreen(); },
                          u"将当前窗口缩放为适合屏幕大小"_s);
    AddOptionBar(kToolHand, {actual, fit});
    // The first two buttons change the tool instead of zooming, and the zoom tools share this
    // list, so the bar looks the same after the switch.
    const std::vector<OptionItem> zoom{
        Push(u"放大"_s, [](CMainFrame& f) { f.Tools().Choose(kToolZoomIn); }, u"点击图像时放大"_s, false),
        Push(u"缩小"_s, [](CMainFrame& f) { f.Tools().Choose(kToolZoomOut); }, u"点击图像时缩小"_s, false),
        Space(),
        Push(u"调整图像显示至满屏尺寸"_s, [](CMainFrame& f) { f.ActiveView()->OnZoomToScreenSize(); },
             u"放大到图像大于屏幕"_s),
        Space(), actual, fit};
    AddOptionBar(kToolZoomIn, zoom);
    AddOptionBar(kToolZoomOut, zoom);
}

}  // namespace

void AddBasicBars() {
    using O = ToolOptions;
    AddNavigationBars();

    OptionItem mode = ModeRows(&O::m_nBrushMode, u"绘画模式"_s);
    // Has to be set before the item is copied into the bar's list; for the same reason `mode` can
    // be used again for the pencil below.
    mode.stored = UseBrushMode;
    AddOptionBar(kToolBrush, {BrushPicker(), Space(), Text(u"模式:"_s), mode, Space(), Text(u"透明度:"_s),
                              Number(&O::m_nBrushOpacity, 1, 100, u"设置描边的不透明度"_s), Space(), Text(u"大小:"_s),
                              Number(&O::m_nBrushSize, 1, 100, u"设置画笔的直径"_s), Space(),
                              Check(&O::m_bAirbrush, u"喷壶"_s, u"选择后可以启动喷枪功能"_s)});
    mode = ModeRows(&O::m_nPencilMode, u"绘画模式"_s);
    mode.stored = UsePencilMode;
    // The pencil's opacity starts at 30, the brush's at 1.
    AddOptionBar(kToolPencil, {BrushPicker(), Space(), Text(u"模式:"_s), mode, Space(), Text(u"不透明度:"_s),
                               Number(&O::m_nPencilOpacity, 30, 100, u"设置描边的不透明度"_s)});
    AddOptionBar(kToolColorReplace,
                 {BrushPicker(), Space(), Text(u"模式:"_s),
                  List(&O::m_nColorReplaceMode, {u"颜色"_s, u"色相"_s, u"饱和度"_s, u"亮度"_s}, u"绘画模式"_s),
                  Text(u"采样:"_s),
                  List(&O::m_nColorReplaceSampling, {u"前景色板"_s, u"背景色板"_s, u"取样一次"_s, u"连续"_s}, u"选择取样方式"_s),
                  Space(), Text(u"容差:"_s), Number(&O::m_nColorReplaceTolerance, 1, 100, u"选择相关颜色的容差"_s)});

    // Serves both lists and reads both options when it runs, so a choice for one axis also applies
    // the setting of the other again.
    const auto align = [](CMainFrame& frame) {
        const O& o = frame.Tools().options;
        AlignLayers(*frame.ActiveDocument(), o.m_nMoveAlignX, o.m_nMoveAlignY);
    };
    OptionItem bounds = Check(&O::m_bMoveShowBounds, u"显示边界"_s, u"显示当前图层的边界"_s);
    // The option changes what the view draws, not the document, so a repaint is enough.
    bounds.run = [](CMainFrame& frame) { frame.ActiveView()->viewport()->update(); };
    OptionItem alignY = List(&O::m_nMoveAlignY, {u"正常"_s, u"Y轴上对齐"_s, u"Y轴中对齐"_s, u"Y轴下对齐"_s}, u"对象垂直对齐"_s);
    OptionItem alignX = List(&O::m_nMoveAlignX, {u"正常"_s, u"X轴左对齐"_s, u"X轴中对齐"_s, u"X轴右对齐"_s}, u"对象水平对齐"_s);
    alignX.run = alignY.run = align;
    AddOptionBar(kToolMove, {Check(&O::m_bMoveAutoSelect, u"自动选择对象"_s, u"自动选择图层"_s), bounds, Space(), alignY, alignX});
}
