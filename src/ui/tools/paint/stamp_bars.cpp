/*
 * Sets up the bars of stamps, history brushes and erasers. Each control is bound to the field of
 * ToolOptions that the tool reads in Prepare or Press, so a change takes effect with the next
 * press. Several lists hold rows that the tools turn straight into enums, which ties the order of
 * the rows to the enumerators.
 */
#include "core/brush/eraser.h"
#include "ui/tools/option_item.h"
#include "ui/tools/paint/paint_tools.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

// Stamps, history brushes and erasers.
void AddStampBars() {
    using O = ToolOptions;
    // Items that recur are built once and copied into each bar.
    const OptionItem tip = Text(u"选择笔尖:"_s), mode = Text(u"模式:"_s), opacity = Text(u"不透明度:"_s);
    const QString howOpaque = u"设置描边的不透明度"_s, howToPaint = u"绘画模式"_s;

    AddOptionBar(kToolCloneStamp,
                 {tip, TipPicker(), Space(), mode, ModeRows(&O::m_nCloneStampMode, howToPaint), Space(),
                  opacity, Number(&O::m_nCloneStampOpacity, 1, 100, howOpaque)});
    AddOptionBar(kToolPatternStamp, {tip, TipPicker()});
    AddOptionBar(kToolHistoryBrush,
                 {tip, TipPicker(), Space(), mode, ModeRows(&O::m_nHistoryBrushMode, howToPaint), Space(),
                  opacity, Number(&O::m_nHistoryBrushOpacity, 1, 100, howOpaque)});
    // ToolArtHistoryBrush casts the style row to ArtStyle, so a new style must take the same place
    // in both.
    AddOptionBar(kToolArtHistoryBrush,
                 {tip, TipPicker(), Space(), mode, ModeRows(&O::m_nArtHistoryMode, howToPaint), Space(),
                  opacity, Number(&O::m_nArtHistoryOpacity, 1, 100, howOpaque), Text(u"样式:"_s),
                  List(&O::m_nArtHistoryStyle, {u"轻柔"_s, u"坚硬"_s, u"凹反射"_s, u"平面"_s, u"块化"_s},
                       u"笔触的样式"_s),
                  Text(u"区域:"_s), Number(&O::m_nArtHistoryArea, 1, 100, u"绘画区直径"_s), Text(u"容差:"_s),
                  Number(&O::m_nArtHistoryTolerance, 1, 100, u"绘画容差"_s)});

    // The first two rows match the Row enum in ToolEraser::Prepare. The third, 2, matches neither
    // and so leaves the colour empty.
    AddOptionBar(kToolEraser,
                 {tip, TipPicker(), Space(), mode,
                  List(&O::m_nEraserMode, {u"前景色"_s, u"背景色"_s, u"去掉所有颜色"_s}, howToPaint), Space(),
                  opacity, Number(&O::m_nEraserOpacity, 1, 100, howOpaque)});
    // Of the two conditions, LikeSample meets both, so sampling and tolerance count. Everything
    // meets neither. Any other limit leaves only the tolerance.
    const auto samples = [](const O& o) {
        return EraserLimit{o.m_nBgEraserLimits} == EraserLimit::LikeSample;
    };
    const auto compares = [](const O& o) {
        return EraserLimit{o.m_nBgEraserLimits} != EraserLimit::Everything;
    };
    // The background eraser casts both rows, to EraserSampling and to EraserLimit, so neither list
    // may be reordered alone.
    AddOptionBar(kToolBackgroundEraser,
                 {tip, TipPicker(), Space(), Text(u"取样:"_s),
                  CountsIf(samples, List(&O::m_nBgEraserSampling, {u"连续"_s, u"单次"_s, u"背景色板"_s},
                                         u"抹除哪种颜色"_s)),
                  Text(u"限制:"_s),
                  List(&O::m_nBgEraserLimits, {u"连续"_s, u"不连续"_s, u"查找边缘"_s}, u"抹除操作的范围"_s),
                  Text(u"容差:"_s),
                  CountsIf(compares, Number(&O::m_nBgEraserTolerance, 1, 100, u"抹除相近颜色的范围"_s))});
    // No tip picker here, since this eraser works on a region around a click and not with dabs.
    AddOptionBar(kToolMagicEraser,
                 {Text(u"容差:"_s), Number(&O::m_nMagicEraserTolerance, 1, 100, u"抹除相近颜色的范围"_s),
                  Space(), opacity, Number(&O::m_nMagicEraserOpacity, 1, 100, u"为填充设置不透明度"_s)});
}
