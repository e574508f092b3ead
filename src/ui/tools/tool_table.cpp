/*
 * Keeps what is known about the tools apart from the means of building them. AllTools and
 * ToolGroups hand out constant tables for the descriptions and the buttons, and ToolRowOf looks up
 * a row in the first. Makers holds the functions that build tools: AddTool fills it at run time,
 * HasTool and MakeTool read it. Only the tool id ties the two sides together, so a tool may have a
 * row and a button while nothing can build it. Its maker must be added before MakeTool is asked
 * for it.
 */
#include "ui/tools/tool_table.h"

#include <map>

using namespace Qt::Literals::StringLiterals;

// A row is read as one line.
// clang-format off

// All tools, in the order of the tool box: name, menu text, hint, help page.
const std::vector<ToolRow>& AllTools() {
    // Built at the first call and kept until the program ends, so references to rows stay good.
    // The first row is also what ToolRowOf falls back on, so a new row put in front of it changes
    // that answer as well. Ids have to be unique, since the search stops at the first match.
    static const std::vector<ToolRow> rows{
        {kToolRectMarquee, u"方形选择工具"_s, u"矩形选择"_s,
         u"建立/移动方形选区.附加选项使用shift键"_s, u"左工具栏-形状选区"_s},
        {kToolEllipseMarquee, u"椭圆选择工具"_s, u"椭圆选择"_s,
         u"建立/移动椭圆形选区.附加选项使用shift,ctrl键"_s, u"左工具栏-形状选区"_s},
        {kToolFreehandMarquee, u"随笔选择工具"_s, u"随笔选择"_s,
         u"建立/移动任意形选区.附加选项使用shift,ctrl键"_s, u"左工具栏-形状选区"_s},
        {kToolMove, u"移动工具"_s, u"移动工具"_s,
         u"点按并拖移移动图层/选区.附加选项使用shift,ctrl键"_s, u"左工具栏-移动工具"_s},
        {kToolLasso, u"套索工具"_s, u"套索工具"_s,
         u"绘制/移动任意选区.附加选项使用shift,ctrl键"_s, u"左工具栏-套索工具"_s},
        {kToolPolygonLasso, u"多边形套索工具"_s, u"多边形套索工具"_s,
         u"点击建立多边形选区.附加选项使用shift,ctrl键"_s, u"左工具栏-多边形套索工具"_s},
        {kToolMagneticLasso, u"磁吸套索工具"_s, u"磁性套索工具"_s,
         u"点击并移动建立紧固点,绘制/移动任意选区.附加选项使用shift,ctrl键"_s, u"左工具栏-磁性套索工具"_s},
        {kToolMagicWand, u"魔棒工具"_s, u"魔棒工具"_s,
         u"点击获得相邻像素并建立选取轮廓.附加选项使用shift,ctrl键"_s, u"左工具栏-魔棒工具"_s},
        {kToolQuickSelect, u"快速选择工具(魔棒)"_s, u"快速选择工具"_s,
         u"点击并拖动获得相邻像素并建立选取轮廓.附加选项使用shift,ctrl键"_s, u"左工具栏-快速选择工具"_s},
        {kToolCrop, u"裁剪工具"_s, u"裁剪工具"_s,
         u"点按并拖移建立/移动裁剪框.按shift旋转,按ctrl改变长宽"_s, u"左工具栏-裁减工具"_s},
        {kToolSlice, u"切片工具"_s, u"切片工具"_s,
         u"点按并拖移建立切片,右键打开切片菜单"_s, u"左工具栏-切片工具"_s},
        {kToolGlassPen, u"画笔工具(玻璃水笔)"_s, u"玻璃画笔"_s,
         u"点击并移动将当前图添加玻璃效果"_s, u"左工具栏-玻璃水笔"_s},
        {kToolSpotHealing, u"污点修复画笔工具"_s, u"污点修复画笔工具"_s,
         u"在污点上点击或拖动,用周围的颜色盖住它"_s, u"左工具栏-污点修复画笔"_s},
        {kToolHealingBrush, u"修复画笔工具"_s, u"修复画笔工具"_s,
         u"按住alt或ctrl点击定义源,然后点按并移动绘画"_s, u"左工具栏-修复画笔"_s},
        {kToolPatch, u"修补工具"_s, u"修补工具"_s,
         u"先画一圈围住要修补的地方,再从圈里拖到干净的地方.右键取消选区"_s, u"左工具栏-修补工具"_s},
        {kToolRedEye, u"红眼工具"_s, u"红眼工具"_s,
         u"拖一个方框围住眼睛,去除红眼"_s, u"左工具栏-红眼工具"_s},
        {kToolBrush, u"画笔工具(画笔)"_s, u"画笔工具"_s,
         u"点击并移动则使用前景色绘图"_s, u"左工具栏-画笔工具"_s},
        {kToolPencil, u"铅笔工具(画笔)"_s, u"铅笔工具"_s,
         u"点击并移动可任意绘制"_s, u"左工具栏-铅笔工具"_s},
        {kToolColorReplace, u"颜色替换工具(画笔)"_s, u"颜色替换工具"_s,
         u"点击并移动,用前景色替换与取样相近的颜色"_s, u"左工具栏-颜色替换工具"_s},
        {kToolCloneStamp, u"仿制图章工具"_s, u"仿制图章工具"_s,
         u"按住ALT键或CTRL键，鼠标点击，作为源位置，放开后拖动鼠标，开始对源位置数据进行复制。"_s, u"左工具栏-仿制图章工具"_s},
        {kToolPatternStamp, u"图案图章工具"_s, u"图案图章工具"_s,
         u"画笔类的属性板中选择的膜板作为图案，作为画笔写到当前图层中。"_s, u"左工具栏-图案图章工具"_s},
        {kToolHistoryBrush, u"历史记录画笔工具"_s, u"历史记录画笔工具"_s,
         u"使用历史记录中选定的一步绘图"_s, u"左工具栏-历史记录画笔工具"_s},
        {kToolArtHistoryBrush, u"历史记录艺术画笔工具"_s, u"历史记录艺术画笔"_s,
         u"使用历史记录中选定的一步绘图,增加艺术感"_s, u"左工具栏-历史记录艺术画笔"_s},
        {kToolEraser, u"橡皮擦工具"_s, u"橡皮擦工具"_s,
         u"点击并移动,用前景色或背景色盖住,或擦成透明"_s, u"左工具栏-橡皮擦工具"_s},
        {kToolBackgroundEraser, u"背景橡皮擦工具"_s, u"背景橡皮擦工具"_s,
         u"点击并移动删除与取样相近的颜色"_s, u"左工具栏-背景橡皮擦工具"_s},
        {kToolMagicEraser, u"魔术橡皮擦工具"_s, u"魔术橡皮擦工具"_s,
         u"点击删除颜色相近并且相连的一片"_s, u"左工具栏-魔术橡皮擦工具"_s},
        {kToolGradient, u"渐变工具"_s, u"渐变工具"_s,
         u"按住左键圈出范围，松开后选择渐变"_s, u"左工具栏-渐变工具"_s},
        {kToolPaintBucket, u"油漆桶工具"_s, u"油漆桶工具"_s,
         u"点击用前景色或图案填充颜色相近的一片"_s, u"左工具栏-油漆桶工具"_s},
        {kToolBlur, u"模糊工具"_s, u"模糊工具"_s,
         u"点击并拖动模糊化所选区域"_s, u"左工具栏-模糊工具"_s},
        {kToolSharpen, u"锐化工具"_s, u"锐化工具"_s,
         u"点击并拖动锐化所选区域"_s, u"左工具栏-锐化工具"_s},
        {kToolSmudge, u"涂抹工具"_s, u"涂抹工具"_s,
         u"点击并拖动涂抹所选区域"_s, u"左工具栏-涂抹工具"_s},
        {kToolDodge, u"减淡工具"_s, u"减淡工具"_s,
         u"点按并移动增亮"_s, u"左工具栏-减淡工具"_s},
        {kToolBurn, u"加深工具"_s, u"加深工具"_s,
         u"点按并移动变暗"_s, u"左工具栏-加深工具"_s},
        {kToolSponge, u"海绵工具"_s, u"海棉工具"_s,
         u"点按并移动调整饱和度"_s, u"左工具栏-海棉工具"_s},
        {kToolRectShape, u"方形工具"_s, u"矩形工具"_s,
         u"点击并拖动绘制方形.在形状上拖动可移动它,按shift旋转,按ctrl改变长宽"_s, u"左工具栏-方形工具"_s},
        {kToolRoundRectShape, u"圆角方形工具"_s, u"圆角矩形工具"_s,
         u"点击并拖动绘制圆角方形.在形状上拖动可移动它,按shift旋转,按ctrl改变长宽"_s, u"左工具栏-圆角方形工具"_s},
        {kToolEllipseShape, u"圆形工具"_s, u"椭圆工具"_s,
         u"点击并拖动绘制圆形.在形状上拖动可移动它,按shift旋转,按ctrl改变长宽"_s, u"左工具栏-圆形工具"_s},
        {kToolPolygonShape, u"多边形工具"_s, u"多边形工具"_s,
         u"点击并拖动绘制多边形.在形状上拖动可移动它,按shift旋转,按ctrl改变长宽"_s, u"左工具栏-多边形工具"_s},
        {kToolPen, u"钢笔工具"_s, u"钢笔工具"_s,
         u"单击添加节点,按住拖动使这一段弯曲,双击结束"_s, u"左工具栏-钢笔工具"_s},
        {kToolLineShape, u"直线工具"_s, u"直线工具"_s,
         u"点击并拖动绘制直线.拖动端点可修改它,按shift旋转,按ctrl改变长宽"_s, u"左工具栏-直线工具"_s},
        {kToolCustomShape, u"自定义形状工具"_s, u"自定义形状工具"_s,
         u"点击并拖动绘制任意形状.附加选项使用shift,ctrl键"_s, u"左工具栏-自定形状工具"_s},
        {kToolText, u"文字工具"_s, u"文字工具"_s,
         u"建立文本图层，可与形状和路径工具结合"_s, u"左工具栏-文字工具"_s},
        {kToolFreePen, u"自由钢笔工具"_s, u"自由钢笔工具"_s,
         u"拖移画出一条平滑的曲线.在形状上拖动可移动它,按shift旋转,按ctrl改变长宽"_s, u"左工具栏-自由钢笔工具"_s},
        {kToolCopyShape, u"复制形状"_s, u"复制形状"_s,
         u"点击复制当前形状"_s, u"左工具栏-复制形状"_s},
        {kToolDeleteShape, u"删除形状"_s, u"删除当前形状"_s,
         u"点击要删除的形状"_s, u"左工具栏-删除形状"_s},
        {kToolStretchShape, u"形状进行长宽的变形"_s, u"形状长宽变形"_s,
         u"按下并拖拉鼠标左键，效果同按下Ctrl效果"_s, u"左工具栏-形状进行长宽的变形"_s},
        {kToolRotateShape, u"形状旋转"_s, u"形状旋转"_s,
         u"按下并拖动，使形状旋转"_s, u"左工具栏-形状旋转"_s},
        {kToolAnnotation, u"注释工具"_s, u"注释工具"_s,
         u"点击建立文本注释置入点"_s, u"左工具栏-注释工具"_s},
        {kToolEyedropper, u"吸管工具"_s, u"吸管工具"_s,
         u"点击选取新的前景色.附加选项使用shift,ctrl键"_s, u"左工具栏-吸管工具"_s},
        {kToolMeasure, u"度量工具"_s, u"度量工具"_s,
         u"点击并移动,测量距离.附加选项使用shift,ctrl键"_s, u"左工具栏-测量工具"_s},
        {kToolHand, u"抓手工具"_s, u"抓手工具"_s,
         u"点按并拖移移动图像.附加选项使用shift,ctrl键"_s, u"左工具栏-抓手工具"_s},
        {kToolZoomIn, u"放大工具"_s, u"放大"_s,
         u"点击放大图像"_s, u"左工具栏-放大工具"_s},
        {kToolZoomOut, u"缩小工具"_s, u"缩小"_s,
         u"点击缩小图像"_s, u"左工具栏-缩小工具"_s},
    };
    return rows;
}

// Returns a reference into the static table, so there is no null to check for. An id without a
// row, such as kToolNone, gets the first row, that of kToolRectMarquee; comparing the id of the
// result with the one asked for tells whether the tool was found.
const ToolRow& ToolRowOf(ToolId tool) {
    for (const ToolRow& row : AllTools())
        if (row.id == tool) return row;
    return AllTools().front();
}

// The buttons of the tool box, in pairs. A group shows the tool that was last chosen from it.
const std::vector<ToolGroup>& ToolGroups() {
    // A row {} keeps id 0 and is a line between buttons; it has no tools, so Face() must not be
    // asked of it. The kToolNone in row 1006 is a line in that menu, and code that walks the tools
    // has to pass over it. The same row names its face, since otherwise the button would begin
    // with kToolGlassPen, the front of its list. kToolPen is in rows 1017 and 1016, and its place
    // is on 1016, the later one.
    static const std::vector<ToolGroup> groups{
        {1000, u"Alt+1"_s, {kToolRectMarquee, kToolEllipseMarquee, kToolFreehandMarquee}},
        {1001, u"Alt+F1"_s, {kToolMove}},
        {1002, u"Alt+2"_s, {kToolLasso, kToolPolygonLasso, kToolMagneticLasso}},
        {1003, u"Alt+F2"_s, {kToolMagicWand, kToolQuickSelect}},
        {1004, {}, {kToolCrop}},
        {1005, u"Alt+F3"_s, {kToolSlice}},
        {},
        {1006, u"Alt+3"_s,
         {kToolGlassPen, kToolNone, kToolSpotHealing, kToolHealingBrush, kToolPatch, kToolRedEye},
         kToolHealingBrush},
        {1007, u"Alt+F4"_s, {kToolBrush, kToolPencil, kToolColorReplace}},
        {1008, u"Alt+4"_s, {kToolCloneStamp, kToolPatternStamp}},
        {1009, u"Alt+F5"_s, {kToolHistoryBrush, kToolArtHistoryBrush}},
        {1010, u"Alt+5"_s, {kToolEraser, kToolBackgroundEraser, kToolMagicEraser}},
        {1011, u"Alt+F6"_s, {kToolGradient, kToolPaintBucket}},
        {1012, u"Alt+6"_s, {kToolBlur, kToolSharpen, kToolSmudge}},
        {1013, u"Alt+F7"_s, {kToolDodge, kToolBurn, kToolSponge}},
        {},
        {1017, u"Alt+7"_s,
         {kToolRectShape, kToolRoundRectShape, kToolEllipseShape, kToolPen, kToolLineShape, kToolPolygonShape,
          kToolCustomShape}},
        {1015, u"Alt+F8"_s, {kToolText}},
        {1016, u"Alt+8"_s, {kToolPen, kToolFreePen}},
        {1014, u"Alt+F9"_s, {kToolCopyShape, kToolDeleteShape, kToolStretchShape, kToolRotateShape}},
        {},
        {1018, u"Alt+9"_s, {kToolAnnotation}},
        {1019, u"Alt+F10"_s, {kToolEyedropper, kToolMeasure}},
        {1020, u"Alt+0"_s, {kToolHand}},
        {1021, u"Alt+F11"_s, {kToolZoomIn, kToolZoomOut}},
    };
    return groups;
}

// clang-format on

namespace {
// The map is made at the first call, so AddTool works even from the start-up code of another file.
// It is returned by reference, since a copy would lose what AddTool writes.
std::map<ToolId, ToolMaker>& Makers() {
    static std::map<ToolId, ToolMaker> makers;
    return makers;
}
}  // namespace

// A second call for the same id replaces the first maker, so the last one added wins. Tools
// already built are not touched, as the map holds makers and not tools. The template of the same
// name ends here too, with a maker that calls make_unique.
void AddTool(ToolId tool, ToolMaker maker) {
    Makers()[tool] = std::move(maker);
}

// Tells whether a maker was added, not whether the tool has a row in AllTools. Looking with []
// instead of count() would add an empty maker and turn the next answer into true.
bool HasTool(ToolId tool) {
    return Makers().count(tool) > 0;
}

// Builds a new tool at each call and gives its ownership to the caller. The result is null when no
// maker was added for the id. AddTools passes this function to the main window as its tool
// factory.
std::unique_ptr<CanvasTool> MakeTool(ToolId tool, CVEMOView& view) {
    const auto maker = Makers().find(tool);
    return maker == Makers().end() ? nullptr : maker->second(view);
}
