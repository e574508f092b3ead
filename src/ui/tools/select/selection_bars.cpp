/*
 * Builds the option bars of the selection tools around a common core of mode, feather and smooth
 * edge. The fields for that core come from a table looked up by tool; each tool adds only what is
 * its own.
 */
#include "ui/tools/select/select_tools.h"
#include "ui/tools/select/selection_options.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

namespace {

using Items = std::vector<OptionItem>;

// Mode, feather and smooth edge are on every bar; the last of them may have something on its left and right.
void AddBar(ToolId tool, const QStringList& modes, const Items& left = {}, const Items& right = {}) {
    // The result is used at once, so a tool given to AddBar must have an entry in that table.
    const SelectionOptions& names = *SelectionOptionsOf(tool);
    Items items{Text(u"选取方式:"_s), List(names.mode, modes, u"选取模式"_s), Space(), Text(u"羽化:"_s),
                Number(names.feather, 0, 100, u"羽化"_s)};
    // These go between feather and smooth edge: the magic wand shows mode, feather, tolerance,
    // then smooth edge.
    items.insert(items.end(), left.begin(), left.end());
    items.push_back(Check(names.antiAlias, u"消除锯齿"_s, u"消除锯齿"_s));
    items.insert(items.end(), right.begin(), right.end());
    AddOptionBar(tool, std::move(items));
}

}  // namespace

// Marquees, lassos and wands.
void AddSelectionBars() {
    using O = ToolOptions;
    // The longer lists extend this one, so the first three modes keep their places on every bar.
    const QStringList three{u"新选择"_s, u"添加到选区"_s, u"从选区中减去"_s};
    const QStringList five = three + QStringList{u"相交选区"_s, u"异或选取"_s};
    const QStringList ofLassos = three + QStringList{u"相交选区"_s, u"异或选区"_s};

    AddBar(kToolRectMarquee, five);
    AddBar(kToolEllipseMarquee, five);
    const auto resizes = [](const O& o) { return o.m_nFreehandMarqueeStyle != O::FixedSize; };
    AddBar(kToolFreehandMarquee, five, {},
           {Space(), Text(u"调整模式:"_s),
            List(&O::m_nFreehandMarqueeStyle, {u"正常"_s, u"约束长宽比"_s, u"固定大小"_s}, u"长宽比样式"_s),
            Text(u"宽度:"_s),
            CountsIf(resizes, Number(&O::m_nFreehandMarqueeWidth, 1, 30000, u"设置选取区宽度"_s)),
            Text(u"高度:"_s),
            CountsIf(resizes, Number(&O::m_nFreehandMarqueeHeight, 1, 30000, u"设置选取区高度"_s))});
    AddBar(kToolLasso, ofLassos);
    AddBar(kToolPolygonLasso, ofLassos);
    // Both numbers go into the trace when it begins, so a change counts from the next outline on.
    AddBar(kToolMagneticLasso, ofLassos, {},
           {Text(u"宽度:"_s), Number(&O::m_nMagneticLassoWidth, 1, 10000, u"宽度"_s), Text(u"边对比度:"_s),
            Number(&O::m_nMagneticLassoContrast, 1, 100, u"边对比度"_s)});
    AddBar(kToolMagicWand, five, {Text(u"容差:"_s), Number(&O::m_nMagicWandTolerance, 0, 100, u"容差"_s)});
    // Quick select offers no intersection or exclusive mode, so its list ends after subtracting.
    AddBar(kToolQuickSelect, three);
}
