/*
 * Builds the option bars for the pens, the shape tools, text, crop and slices. A choice made on a
 * drawing bar goes through the item's run function into OnSelShapeFill, which reads the options
 * afresh and copies the part that was chosen into the look of the document's current shape. The
 * tools read the same options when a new shape starts, so both ways meet in NextShapeLook.
 * AddShapeBars is the entry point.
 */
#include <algorithm>

#include "core/vector/shape_manager.h"
#include "ui/canvas/tool_settings.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/option_item.h"
#include "ui/tools/shape/shape_tools.h"
#include "ui/vector/new_shape.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

namespace {

// One table feeds the list for choosing a tool, the bars that AddShapeBars makes and the answer of
// DrawsShapes. A row added here gets all three, but the tool itself still has to be registered in
// AddShapeTools.
const std::vector<std::pair<ToolId, QString>> kDrawing{
    {kToolPen, u"钢笔工具"_s},          {kToolFreePen, u"自由钢笔"_s},
    {kToolRectShape, u"矩形工具"_s},    {kToolRoundRectShape, u"圆角矩形"_s},
    {kToolEllipseShape, u"椭圆工具"_s}, {kToolPolygonShape, u"多边形"_s},
    {kToolLineShape, u"直线工具"_s},    {kToolCustomShape, u"自定义形状"_s}};

using O = ToolOptions;

// What is chosen on the bar holds for the next shapes. The current one takes over that alone (a filling with
// all that the bar shows for it), and never becomes a path.
void OnSelShapeFill(CMainFrame& frame, OptionValue chosen) {
    CVEMODoc& document = *frame.ActiveDocument();
    if (CShape* shape = document.Shapes().Current()) {
        const ShapeLook next = NextShapeLook(frame.Tools().options);
        ShapeLook& look = shape->look;
        // The chosen value is told by its pointer to a member of ToolOptions. Choosing the
        // gradient sets fills but not colors, so just the fill changes and mode, opacity and
        // smoothing stay. Choosing the colour sets both, and all four are copied. Choosing the
        // path sets neither.
        const bool fills = chosen == &O::m_nShapeFillType && next.fill != ShapeLook::NoFill;
        // The bar shows the others for a colour only.
        const bool colors = fills && next.fill == ShapeLook::SolidFill;
        if (fills) look.fill = next.fill;
        if (colors || chosen == &O::m_nShapeMode) look.mode = next.mode;
        if (colors || chosen == &O::m_nShapeOpacity) look.opacity = next.opacity;
        if (colors || chosen == &O::m_bShapeAntiAlias) look.antiAlias = next.antiAlias;
        ProvideGradients(look, frame.Tools().options);
    }
    // Runs without a current shape too, as the choice then still counts for the next one.
    document.TellOverlaysChanged();
    frame.ShowPanel(u"ShapePanel"_s);
}

OptionItem ForShapes(OptionItem item) {
    // The value is copied into the closure, because the item itself is a parameter and is gone
    // when the bar calls run.
    item.run = [chosen = item.value](CMainFrame& frame) { OnSelShapeFill(frame, chosen); };
    return item;
}

// One bar for all tools that draw shapes; polygon and line have a field of their own.
void AddDrawingBar(ToolId tool) {
    const auto coloured = [](const O& o) { return o.m_nShapeFillType == O::ColorFill; };
    const OptionItem fill =
        List(&O::m_nShapeFillType, {u"路径"_s, u"渐变填充"_s, u"颜色填充"_s}, u"选择类别"_s);

    std::vector<OptionItem> items{Text(u"类型:"_s), ForShapes(fill), Space(), Text(u"工具选择:"_s),
                                  ToolChoice(kDrawing, u"选择工具"_s)};
    if (tool == kToolPolygonShape)
        items.insert(items.end(),
                     {Space(), Text(u"边:"_s), Number(&O::m_nPolygonSides, 3, 100, u"多边形的边数"_s)});
    if (tool == kToolLineShape)
        items.insert(items.end(),
                     {Space(), Text(u"粗细:"_s), Number(&O::m_nLineWidth, 1, 100, u"直线的粗细"_s)});
    // Captions and spaces are wrapped along with their fields, so that the whole group depends on
    // the colour filling and no lone caption is left on the bar.
    for (const OptionItem& item :
         {Space(), Text(u"模式:"_s),
          ModeRows(&O::m_nShapeMode, u"图层应用方式：合并到图像时起作用"_s, ModeList::Shape), Space(),
          Text(u"不透明度:"_s), Number(&O::m_nShapeOpacity, 0, 100, u"为填充设置不透明度"_s), Space(),
          Check(&O::m_bShapeAntiAlias, u"消除锯齿"_s, u"消除锯齿"_s)})
        items.push_back(Only(coloured, ForShapes(item)));
    AddOptionBar(tool, std::move(items));
}

}  // namespace

bool DrawsShapes(ToolId tool) {
    return std::ranges::count(kDrawing, tool, &std::pair<ToolId, QString>::first) > 0;
}

// Pens and shapes, the tools that change shapes, and text.
void AddShapeBars() {
    for (const auto& [tool, name] : kDrawing) AddDrawingBar(tool);

    AddOptionBar(kToolCopyShape, {Text(u"复制当前形状"_s)});
    AddOptionBar(kToolDeleteShape, {Text(u"删除形状没有选项"_s)});
    AddOptionBar(kToolStretchShape, {Text(u"形状长宽变形没有选项,效果同各形状工具热键：Ctrl和鼠标左键下"_s)});
    AddOptionBar(kToolRotateShape, {Text(u"形状旋转没有选项,效果同各形状工具热键：shift和鼠标左键下"_s)});

    AddOptionBar(kToolText,
                 {Text(u"设置字体:"_s), Faces(u"设置字体系列"_s), Space(),
                  Push(u"单字变形"_s, BarAction::WarpCharacter, u"把选中的一个文字变成另一种形状"_s),
                  Push(u"全文变形"_s, BarAction::WarpText, u"把全部文字变为选区并弯曲"_s)});

    AddOptionBar(kToolCrop, {Push(u"确定"_s, BarAction::ApplyCrop, u"确定后裁剪生效"_s),
                             Push(u"取消"_s, BarAction::CancelCrop, u"取消后所有内容不变"_s)});
    AddOptionBar(kToolSlice, {});
}
