/*
 * Describes the option bars of four retouching tools as lists of items, each tied to a field of
 * ToolOptions. The tools read those fields when they work, so a bar and its tool meet only there.
 */
#include "ui/tools/option_item.h"
#include "ui/tools/retouch/retouch_tools.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

// Healing brushes, patch and red eye.
void AddRetouchBars() {
    using O = ToolOptions;
    // One item serves both healing bars, so they offer the same tips.
    const OptionItem tip = TipPicker(u"点击可以选择笔尖"_s);
    AddOptionBar(
        kToolSpotHealing,
        {Text(u"选择笔尖:"_s), tip, Space(), Text(u"模式:"_s), ModeRows(&O::m_nSpotHealMode, u"绘画模式"_s),
         Space(), Text(u"类型:"_s), Radio(&O::m_bSpotHealBaseColor, u"配置底色"_s, u"近似匹配"_s),
         Radio(&O::m_bSpotHealTexture, u"配置纹理"_s, u"创建纹理"_s),
         Radio(&O::m_bSpotHealOriginal, u"配置原图"_s, u"从复合数据中取样仿制数据"_s)});

    // Who looks for a pattern wants to heal with it.
    const auto usePattern = [](O& o) {
        // Each radio button has a field of its own, so one must be cleared as the other is set, or
        // both would show as chosen.
        o.m_bHealingSampled = 0;
        o.m_bHealingPattern = 1;
    };
    AddOptionBar(kToolHealingBrush,
                 {Text(u"选择笔尖:"_s), tip, Space(), Text(u"模式:"_s),
                  ModeRows(&O::m_nHealingMode, u"绘画模式"_s), Space(), Text(u"源:"_s),
                  Radio(&O::m_bHealingSampled, u"取样"_s, u"设置修复区的源：按住ALT键或CTRL键点击的地方"_s),
                  Radio(&O::m_bHealingPattern, u"图案"_s, u"设置修复区的源：同一个地方，改用图案的饱和度"_s),
                  TexturePicker(u"选择源图样"_s, usePattern)});

    // Patching the source without a pattern is the one case that makes this false: source 1 and
    // pattern 0 give false, while source 1 and pattern 1 give true.
    const auto weighs = [](const O& o) { return !o.m_bPatchSource || o.m_bPatchUsePattern; };
    AddOptionBar(kToolPatch,
                 {Text(u"选取方式:"_s),
                  List(&O::m_nPatchMode,
                       {u"新选择"_s, u"添加到选区"_s, u"从选区中减去"_s, u"相交选区"_s, u"异或选区"_s},
                       u"点选相应的选取方式"_s),
                  Space(), Text(u"修补:"_s), Radio(&O::m_bPatchSource, u"源"_s, u"从目标修补源"_s),
                  Radio(&O::m_bPatchDestination, u"目标"_s, u"从源修补目标"_s),
                  CountsIf(weighs, Check(&O::m_bPatchTransparent, u"透明"_s, u"选择修补行为"_s)), Space(),
                  Check(&O::m_bPatchUsePattern, u"使用图案"_s, u"使用图案填充区域并进行修补"_s),
                  TexturePicker(u"点选图案"_s)});

    // Neither number starts at zero: the size runs from 2 and the darkening from 5, both up to
    // 100.
    AddOptionBar(kToolRedEye,
                 {Text(u"瞳孔大小:"_s),
                  Number(&O::m_nRedEyePupilSize, 2, 100, u"设置红眼的瞳孔或中间黑色部分的大小"_s), Space(),
                  Text(u"变暗量:"_s), Number(&O::m_nRedEyeDarken, 5, 100, u"设置瞳孔的变暗量"_s)});
}
