/*
 * Builds the option bar of the move tool, whose entries are bound to fields of ToolOptions.
 * Entries with a run handler also act on the active view or document when used.
 */
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/navigate/move_tool.h"
#include "ui/tools/navigate/navigate_tools.h"
#include "ui/tools/option_item.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

void AddMoveBars() {
    using O = ToolOptions;
    OptionItem bounds = Check(&O::m_bMoveShowBounds, u"显示边界"_s, u"显示当前图层的边界"_s);
    // The frame is an overlay that reads the option while painting, so a repaint is enough.
    bounds.run = [](CMainFrame& frame) { frame.ActiveView()->viewport()->update(); };
    OptionItem alignY = List(&O::m_nMoveAlignY, {u"正常"_s, u"Y轴上对齐"_s, u"Y轴中对齐"_s, u"Y轴下对齐"_s},
                             u"对象垂直对齐"_s);
    OptionItem alignX = List(&O::m_nMoveAlignX, {u"正常"_s, u"X轴左对齐"_s, u"X轴中对齐"_s, u"X轴右对齐"_s},
                             u"对象水平对齐"_s);
    // Both lists share this handler, since AlignLayers sets both axes at once and needs the other
    // list's value too.
    alignX.run = alignY.run = [](CMainFrame& frame) {
        const O& o = frame.Tools().options;
        AlignLayers(*frame.ActiveDocument(), o.m_nMoveAlignX, o.m_nMoveAlignY);
    };
    const OptionItem autoSelect = Check(&O::m_bMoveAutoSelect, u"自动选择对象"_s, u"自动选择图层"_s);
    AddOptionBar(kToolMove,
                 {autoSelect, bounds, Space(), Text(u"垂直对齐:"_s), alignY, Text(u"水平对齐:"_s), alignX});
}
