/*
 * Finds the title of a tool's option bar in three steps: one common title for the tools that draw
 * shapes, then a table of special titles, then the name in the tool's own row. The table is built
 * at the first call and kept.
 */
#include "ui/tools/bar_title.h"

#include <map>

#include "ui/tools/shape/shape_tools.h"
#include "ui/tools/tool_table.h"

using namespace Qt::Literals::StringLiterals;

QString BarTitle(ToolId tool) {
    // The other bars are called after their tools.
    static const std::map<ToolId, QString> titles{
        {kToolMove, u"移动工具条"_s},
        {kToolRectMarquee, u"矩形选择工具条"_s},
        {kToolEllipseMarquee, u"圆形选择工具条"_s},
        {kToolFreehandMarquee, u"随笔选择工具条"_s},
        {kToolLasso, u"套索选择工具条"_s},
        {kToolPolygonLasso, u"套索选择工具条"_s},
        {kToolMagneticLasso, u"磁性套索选择工具条"_s},
        {kToolMagicWand, u"魔术棒选取工具栏"_s},
        {kToolQuickSelect, u"图案和画笔选择工具条"_s},
        {kToolCrop, u"剪切工具栏"_s},
        {kToolGlassPen, u"画笔工具"_s},
        {kToolSpotHealing, u"污点修复画笔"_s},
        {kToolHealingBrush, u"修复笔工具栏"_s},
        {kToolPatch, u"修补工具栏"_s},
        {kToolRedEye, u"红眼工具栏"_s},
        {kToolBrush, u"画笔工具"_s},
        {kToolPencil, u"铅笔工具"_s},
        {kToolColorReplace, u"颜色转换工具"_s},
        {kToolEraser, u"像皮擦工具"_s},
        {kToolBackgroundEraser, u"背景像皮擦工具"_s},
        {kToolMagicEraser, u"魔术像皮擦工具"_s},
        {kToolPaintBucket, u"油桶工具"_s},
        {kToolSponge, u"海棉工具"_s},
        {kToolText, u"横排文字工具"_s},
        {kToolAnnotation, u"文字注释工具"_s},
        {kToolZoomIn, u"缩放工具"_s},
        {kToolZoomOut, u"缩放工具"_s},
    };
    // Comes before the table, so an entry there for a tool that draws shapes would have no effect.
    if (DrawsShapes(tool)) return u"钢笔与形状工具"_s;
    const auto title = titles.find(tool);
    // A tool missing from the table is no error; a new one needs an entry just when its bar is to
    // be called something else.
    return title == titles.end() ? ToolRowOf(tool).name : title->second;
}
