/*
 * Builds the option bars of the six toning tools from one pattern: tip, a choice, and a strength
 * from 1 to 100. A single lambda holds the layout, so a change there reaches all of them.
 */
#include "core/brush/toning.h"
#include "ui/tools/option_item.h"
#include "ui/tools/retouch/retouch_tools.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

// Blur, sharpen and smudge; dodge, burn and sponge.
void AddToneBars() {
    using O = ToolOptions;
    // The last argument tells when the strength counts; blur, sharpen, smudge and sponge leave it
    // empty and so set no condition.
    const auto add = [](ToolId tool, const QString& whatText, const OptionItem& what,
                        const QString& strengthText, OptionValue strength, const QString& strengthTip,
                        std::function<bool(const O&)> counts = {}) {
        AddOptionBar(tool, {Text(u"选择笔尖:"_s), TipPicker(u"点按可打开“画笔预设”选取器"_s), Space(),
                            Text(whatText), what, Space(), Text(strengthText),
                            CountsIf(counts, Number(strength, 1, 100, strengthTip))});
    };
    const QString paint = u"绘画模式"_s, power = u"设置描边强度"_s, exposure = u"设置描边的曝光度"_s;
    const QStringList tones{u"阴影"_s, u"中间调"_s, u"高光"_s};
    // The inner function keeps its own copy of the member pointer, so it stays usable after this
    // call, and it reads the range anew from the options it is given.
    const auto inShadows = [](OptionValue range) {
        return [range](const O& o) { return ToneRange{o.*range} == ToneRange::Shadows; };
    };

    add(kToolBlur, u"模式:"_s, ModeRows(&O::m_nBlurMode, paint), u"强度:"_s, &O::m_nBlurStrength, power);
    add(kToolSharpen, u"模式:"_s, ModeRows(&O::m_nSharpenMode, paint), u"强度:"_s, &O::m_nSharpenStrength,
        power);
    add(kToolSmudge, u"模式:"_s, ModeRows(&O::m_nSmudgeMode, paint), u"强度:"_s, &O::m_nSmudgeStrength,
        power);
    add(kToolDodge, u"范围:"_s, List(&O::m_nDodgeRange, tones, paint), u"爆光度:"_s, &O::m_nDodgeExposure,
        exposure, inShadows(&O::m_nDodgeRange));
    add(kToolBurn, u"范围:"_s, List(&O::m_nBurnRange, tones, paint), u"爆光度:"_s, &O::m_nBurnExposure,
        exposure, inShadows(&O::m_nBurnRange));
    // ToolSponge casts this field straight to SpongeMode, so the rows must keep that enum's order.
    add(kToolSponge, u"范围:"_s, List(&O::m_nSpongeMode, {u"加色"_s, u"减色"_s}, paint), u"力度:"_s,
        &O::m_nSpongeFlow, power);
}
