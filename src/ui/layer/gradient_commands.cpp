/*
 * Puts gradients into a picture as a new layer, painted into the current layer with the gradient
 * tool, or by changing the current layer's content. The menu commands only lend the view a tool;
 * when an outline has been drawn, the tool calls back one of the functions ending in Outlined.
 * These check the outline, give it to a dialog through its fill and region, and make the change
 * only when the user agrees. Outlines are in document coordinates, so positions are converted for
 * the layer that is changed.
 */
#include <QLabel>
#include <algorithm>

#include "core/layer/gradient_layer.h"
#include "core/layer/lay_rows.h"
#include "core/layer/new_layer.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/layer/gradient_dialog.h"
#include "ui/layer/layer_commands.h"
#include "ui/layer/outline_tools.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/change_at_once.h"
#include "ui/tools/tool_table.h"
#include "ui/widgets/ask.h"
#include "ui/widgets/bound_form.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using Outline = std::vector<QPoint>;

// A box 200 wide and 4 high already counts as no outline, since one short side is enough.
constexpr int kLeastSide = 5;

struct CLayerELineDlg {
    int sides = 3;

    void Rows(BoundForm& form) {
        form.Number(u"边数"_s, sides, 3, 70);
        auto* note = new QLabel(
            u"点击“确定”按钮后，在图像显示区拖动鼠标，建立适合的方向与大小的等边多边形渐变图层。"_s);
        note->setWordWrap(true);
        form.Add(note);
    }
};

// Such an outline stands for the whole of a layer.
bool HoldsNextToNothing(const Outline& outline) {
    const QRect box = OutlineBox(outline);
    return box.width() < kLeastSide || box.height() < kLeastSide;
}

// The region is the box of the outline, and the preview scales both by one ratio, so they must be
// set together.
void TakeOutline(GradientDialog& dialog, const Outline& outline) {
    dialog.fill.outline = outline;
    dialog.region = OutlineBox(outline);
}

void CreateGradientLayer(const CommandContext& context, const Outline& outline, const QString& name,
                         bool hasStyles) {
    CVEMODoc& document = *context.document;
    CLayerNewGradientDlg dialog;
    dialog.name = name + QString::number(document.LayerCount());
    dialog.hasStyles = hasStyles;
    const bool isWhole = HoldsNextToNothing(outline);
    if (isWhole)
        context.frame.Tell(
            u"由于未划出渐变区域，无法得知适合的图层长宽（左键按下并拖动鼠标建立），因此将建立一个全透明的与当前图层同样大的图层。"_s);
    // Layer 0 supplies the area when nothing useful was drawn; the new layer is modelled on it
    // too, further down.
    TakeOutline(dialog, isWhole ? OutlineOf(document.LayerRect(0)) : outline);
    if (!dialog.Ask(&context.frame)) return;
    const QImage picture = MakeLayerPicture(context.frame, u"内存不够，创建渐变效果图失败"_s, [&] {
        return dialog.LayerPicture(dialog.region.size(), dialog.Fill());
    });
    if (picture.isNull()) return;
    auto layer = LayerLike(document, 0, picture, dialog.name);
    layer->kind = LayerKind::Fill;
    // The offset counts from the corner of layer 0: a place of (120, 80) with layer 0 at (20, 30)
    // gives (100, 50).
    layer->offset = GradientPlace(dialog.region, picture.size()) - document.LayerRect(0).topLeft();
    layer->opacity = PercentToByteBelowFull(dialog.opacity);
    layer->blendMode = dialog.mode;
    document.AddLayer(std::move(layer), u"+添加新图层(渐变填充)"_s);
    document.AddHistoryStep(u"渐变填充"_s);
}

// Whoever wants the whole page clicks beside its corners, and must not get a larger page for it.
Outline HeldInside(Outline outline, const QRect& page) {
    // The far limit is left plus width and not right(), which is one less in QRect. On a page 800
    // by 600 at the origin, (-12, 640) becomes (0, 600).
    for (QPoint& corner : outline)
        corner = {std::clamp(corner.x(), page.left(), page.left() + page.width()),
                  std::clamp(corner.y(), page.top(), page.top() + page.height())};
    return outline;
}

void FreeLayerOutlined(const CommandContext& context, const Outline& outline) {
    if (outline.size() < 3)
        return context.frame.Tell(
            u"请先用鼠标划出渐变图层的区域大小，并选择合适的渐变样式。当前没有区域大小无法建立渐变图层"_s);
    CreateGradientLayer(context, HeldInside(outline, context.document->Extent()), u"任意渐变图层"_s, true);
}

void EquilateralLayerOutlined(const CommandContext& context, const Outline& outline) {
    // Not held inside the page: moving single corners would make the sides unequal.
    CreateGradientLayer(context, outline, u"等边渐变图层"_s, false);
}

void ToolOutlined(const CommandContext& context, const Outline& outline) {
    if (outline.size() < 3)
        return context.frame.Tell(
            u"请先用鼠标划出渐变区域大小，并选出合适的渐变样式。当前没有区域大小，无法建立。"_s);
    CVEMODoc& document = *context.document;
    // Asked before the dialog, so nobody fills it in for a selection that fails the check.
    if (!context.frame.Succeeded(document.CurrentLayer().CheckSelection())) return;
    // The tool's options are only starting values; what is changed in the dialog is not written
    // back to them.
    const ToolOptions& options = context.frame.Tools().options;
    CLayerNewGradientDlg dialog;
    dialog.hasName = false;
    dialog.fill.style = options.m_nGradientType;
    dialog.mode = options.m_nGradientMode;
    dialog.opacity = options.m_nGradientOpacity;
    // A tiny outline or a level or upright line takes the whole layer, a slanting line takes its
    // box, and any other outline is used as drawn.
    if (HoldsNextToNothing(outline) || IsLevelOrUpright(outline))
        TakeOutline(dialog, OutlineOf(document.CurrentRect()));
    else  // a slanting line encloses nothing, but it spans a box
        TakeOutline(dialog, IsStraight(outline) ? OutlineOf(OutlineBox(outline)) : outline);
    if (!dialog.Ask(&context.frame)) return;
    // The region is moved into layer coordinates: with the layer at (50, 40), a region at (70, 90)
    // starts at (20, 50). The dialog is copied, so the change does not lean on a local variable.
    const auto paint = [dialog, region = dialog.region.translated(-document.CurrentRect().topLeft())](
                           QImage& picture, const CObjSelect& selection) {
        PaintGradientIntoLayer(picture, selection, region, dialog.Fill(),
                               ModeAt(ModeList::WithDissolve, dialog.mode), dialog.opacity);
        return true;
    };
    const QRect drawn = OutlineBox(outline);  // a level line has no height
    // Half the size is added to the corner, so a box at (10, 20), 100 wide and 0 high, gives (60,
    // 20).
    const QPoint middle = drawn.topLeft() + QPoint(drawn.width() / 2, drawn.height() / 2);
    ChangeAtOnce(*context.view, u"渐变填充"_s, middle - document.CurrentRect().topLeft(), paint);
}

void ContentOutlined(const CommandContext& context, const Outline& outline) {
    if (outline.size() < 4)
        return context.frame.Tell(
            u"请先用鼠标划出渐变区域形状，并选择合适的渐变样式。当前没有区域形状，无法完成。"_s);
    CLayerChangeGradientDlg dialog;
    dialog.region = OutlineBox(outline);
    // Three points or fewer get the hint above, exactly four end here, and five or more go on if
    // their box has an area.
    if (outline.size() < 5 || dialog.region.isEmpty()) return context.frame.Tell(u"无法构建"_s);
    dialog.fill.outline = outline;
    dialog.name = u"转换-渐变图层%1"_s.arg(context.document->LayerCount());
    if (!dialog.Ask(&context.frame)) return;
    const auto change = [dialog, selection = context.document->CurrentLayer().selection](QImage& picture) {
        ChangeToGradient(picture, selection, dialog.region.size(), dialog.Fill(),
                         ModeAt(ModeList::WithDissolve, dialog.mode), dialog.opacity);
    };
    ChangeLayer(context, u"转换-渐变"_s + dialog.name, change, Scope::Unconfined);
}

void OnLayerNewGradientFill(const CommandContext& context) {
    context.view->LendTool(std::make_unique<FreePolygonTool>(*context.view, FreeLayerOutlined),
                           Qt::CrossCursor);
}

void OnLayerNewEquilateralGradient(const CommandContext& context) {
    context.document->PutBackPreviews();
    CLayerELineDlg values;
    // The number of sides is settled before the tool is lent, since the tool takes it when it is
    // made; cancelling lends nothing.
    if (!Ask(&context.frame, u"等边渐变填充图层"_s, values)) return;
    context.view->LendTool(
        std::make_unique<EquilateralTool>(*context.view, EquilateralLayerOutlined, values.sides),
        Qt::CrossCursor);
}

void OnLayerContentGradient(const CommandContext& context) {
    context.view->LendTool(std::make_unique<FreePolygonTool>(*context.view, ContentOutlined),
                           Qt::CrossCursor);
}

}  // namespace

void AddGradientCommands(CMainFrame& frame) {
    frame.Commands().Handle(kLayerNewGradient, OnLayerNewGradientFill);
    frame.Commands().Handle(kLayerNewEquilateral, OnLayerNewEquilateralGradient);
    frame.Commands().Handle(kLayerToGradient, OnLayerContentGradient);
    // The table is given a maker and not a tool, because a tool is bound to one view.
    AddTool(kToolGradient,
            [](CVEMOView& view) { return std::make_unique<ToolGradient>(view, ToolOutlined); });
}
