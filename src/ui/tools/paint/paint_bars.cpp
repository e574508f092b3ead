/*
 * Sets up the bars of brush, pencil, colour replacement and glass pen. Small helpers build the
 * controls that several bars share, taking the option field or the lower limit as a parameter. The
 * order of list rows matters, since the chosen row is what the option holds.
 */
#include "ui/tools/option_item.h"
#include "ui/tools/paint/paint_tools.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

namespace {

// A blend mode that is chosen on the bar decides how the brush writes; "正常" goes back to plain paint.
OptionItem PaintMode(OptionValue mode, OptionValue colorOnly, OptionValue channelOnly, OptionValue modeOnly,
                     OptionValue fromPicture) {
    OptionItem item = ModeRows(mode, u"绘画模式"_s);
    // Reads the mode back from the options, so it must run after the choice is written. Row 0 sets
    // channelOnly and clears modeOnly and fromPicture; row 3, like every row above 0, does the
    // reverse. colorOnly is cleared either way, so at most one of the three "only" flags is on.
    item.stored = [=](ToolOptions& o) {
        const bool blends = o.*mode > 0;
        o.*colorOnly = 0;
        o.*channelOnly = !blends;
        o.*modeOnly = blends;
        o.*fromPicture = blends;
    };
    return item;
}

// The lower limit differs by tool: 1 for the brush, 2 for the glass pen, 30 for the pencil.
OptionItem Opacity(OptionValue value, int least) {
    return Number(value, least, 100, u"设置描边的不透明度"_s);
}

OptionItem Size(int least) {
    return Number(&ToolOptions::m_nBrushSize, least, 100, u"设置画笔的直径"_s);
}

}  // namespace

// Brush, pencil, colour replacement and glass pen.
void AddPaintBars() {
    using O = ToolOptions;
    const OptionItem brushMode =
        PaintMode(&O::m_nBrushMode, &O::m_bBrushBlendColorOnly, &O::m_bBrushBlendChannelOnly,
                  &O::m_bBrushBlendModeOnly, &O::m_bBrushFromPicture);
    AddOptionBar(kToolBrush,
                 {Text(u"选择笔尖:"_s), TipPicker(), Space(), Text(u"模式:"_s), brushMode, Space(),
                  Text(u"透明度:"_s), Opacity(&O::m_nBrushOpacity, 1), Space(), Text(u"大小:"_s), Size(1),
                  Space(), Check(&O::m_bAirbrush, u"喷壶"_s, u"选择后可以启动喷枪功能"_s)});

    const OptionItem pencilMode =
        PaintMode(&O::m_nPencilMode, &O::m_bPencilBlendColorOnly, &O::m_bPencilBlendChannelOnly,
                  &O::m_bPencilBlendModeOnly, &O::m_bPencilFromPicture);
    AddOptionBar(kToolPencil, {Text(u"选择笔尖:"_s), TipPicker(), Space(), Text(u"模式:"_s), pencilMode,
                               Space(), Text(u"不透明度:"_s), Opacity(&O::m_nPencilOpacity, 30)});

    // With the foreground as sampling there is nothing to compare with, so mode and tolerance
    // don't count.
    const auto compares = [](const O& o) { return o.m_nColorReplaceSampling != BrushSettings::Foreground; };
    AddOptionBar(kToolColorReplace,
                 {Text(u"选择笔尖:"_s), TipPicker(), Space(), Text(u"模式:"_s),
                  CountsIf(compares, List(&O::m_nColorReplaceMode,
                                          {u"颜色"_s, u"色相"_s, u"饱和度"_s, u"亮度"_s}, u"绘画模式"_s)),
                  Text(u"采样:"_s),
                  List(&O::m_nColorReplaceSampling, {u"前景色板"_s, u"背景色板"_s, u"取样一次"_s, u"连续"_s},
                       u"选择取样方式"_s),
                  Space(), Text(u"容差:"_s),
                  CountsIf(compares, Number(&O::m_nColorReplaceTolerance, 1, 100, u"选择相关颜色的容差"_s))});

    // Opacity and size are the same fields as on the brush's bar, so a change on one bar holds for
    // both tools. Only the lower limits differ.
    AddOptionBar(kToolGlassPen, {Text(u"选择笔尖:"_s), TipPicker(), Space(), Text(u"透明度:"_s),
                                 Opacity(&O::m_nBrushOpacity, 2), Space(), Text(u"大小:"_s), Size(10)});
}
