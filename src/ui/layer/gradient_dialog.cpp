/*
 * Asks for the colours, style, angle and centre of a gradient and shows a preview while the user
 * chooses. The rows write into fill and the other fields, and Fill gives the version to be drawn.
 * For a new layer the preview goes through LayerPicture at a reduced size, the same way the full
 * picture is made. Rows that do not apply to a caller stay visible but switched off, with a
 * reason.
 */
#include "ui/layer/gradient_dialog.h"

#include <QPushButton>

#include "core/layer/gradient_layer.h"
#include "core/layer/new_layer.h"
#include "ui/layer/preview_question.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/button_rows.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/dial_row.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/gradient_template_dialog.h"

using namespace Qt::Literals::StringLiterals;

bool GradientDialog::Ask(QWidget* parent) {
    const auto rows = [this](BoundForm& form) {
        EnableIfRead(form.Text(u"名称"_s, name, 100), hasName, u"渐变工具画在当前图层上，不建立新图层"_s);
        AddColorRows(form);
        AddShapeRows(form);
    };
    return AskWithPreview(parent, u"渐变填充"_s, rows, [this] { return Preview(); });
}

GradientFill GradientDialog::Fill() const {
    GradientFill drawn = fill;
    // Only the copy is changed. The mix in fill stays as set, so it counts again as soon as a base
    // colour is chosen.
    if (!baseColorSet) drawn.colorMix = 0;
    return drawn;
}

QImage GradientDialog::LayerPicture(const QSize& size, const GradientFill& drawn) const {
    QImage gradient = TurnedGradient(size, drawn);
    BlendWithItself(gradient, ModeAt(ModeList::WithDissolve, mode), PercentToByteBelowFull(drawn.colorMix));
    return gradient;
}

void GradientDialog::AddColorRows(BoundForm& form) {
    // The swatch and the colour board are not rows bound to the form, so the change has to be told
    // by hand. The slots keep copies of this lambda, which is gone when the method returns.
    const auto take = [this, &form](QRgb color) {
        fill.baseColor = color;
        baseColorSet = true;
        form.TellChanged();
    };
    auto* swatch = new ColorSwatch;
    QObject::connect(swatch, &ColorSwatch::ColorChanged, &form, take);
    const auto pick = [this, &form, take] {
        if (const auto color = CColorBoardDlg::Ask(form.window(), fill.baseColor)) take(*color);
    };
    const auto edit = [this, &form] {
        CGradTemplateDlg::Edit(
            form.window(), fill.gradient, [&form] { form.TellChanged(); },
            fill.family == GradientFill::NewLayer ? StopOpacity::Unread : StopOpacity::Read);
    };
    AddSideBySide(form, u"基本色"_s, {swatch, NewButton(u"颜色"_s, pick), NewButton(u"渐变模板"_s, edit)});
    ValueRow* mix = form.Number(u"颜色混合透明度"_s, fill.colorMix, 0, 100, u"%"_s);
    form.Modes(u"模式"_s, mode, ModeList::WithDissolve);
    form.Number(u"图像混合透明度"_s, opacity, 0, 100, u"%"_s);
    form.Follow([=, this] {
        // A colour picked on the board reaches the swatch here.
        swatch->SetColor(fill.baseColor);
        EnableIfRead(mix, baseColorSet, u"选了基本色之后才起作用"_s);
    });
}

void GradientDialog::AddShapeRows(BoundForm& form) {
    form.Gap();
    EnableIfRead(form.List(u"样式"_s, fill.style, GradientStyleNames()), hasStyles, u"等边渐变总是多边形"_s);
    EnableIfRead(AddDialRow(form, u"旋转角度"_s, fill.angle), turns, u"铺满图层的渐变不能旋转"_s);
    form.Check(u"反向"_s, fill.reverse);
    EnableIfRead(form.Check(u"与图层对齐"_s, m_aligned), false, u"对渐变不起作用"_s);
    form.Heading(u"中心点调整"_s);
    QWidget* const centre[] = {form.Number(u"横向"_s, fill.centreX, 0, 100, u"%"_s),
                               form.Number(u"纵向"_s, fill.centreY, 0, 100, u"%"_s)};
    form.Follow([=, this] {
        for (QWidget* row : centre)
            EnableIfRead(row, fill.style != GradientFill::Linear, u"线性渐变没有中心点"_s);
    });
}

QImage GradientDialog::Preview() const {
    const double ratio = PreviewRatio(region.size());
    GradientFill small = Fill();
    // Region and outline shrink by the same ratio, or the shape would no longer fit its box.
    for (QPoint& corner : small.outline) corner *= ratio;
    // A region 2000 by 3 at a ratio of 0.1 would round to a height of 0, so each side is held to
    // at least 1.
    const QSize size = (region.size() * ratio).expandedTo(QSize(1, 1));
    // Only a new layer blends the gradient with itself. With the gradient tool the mode acts on
    // the picture already in the layer, so the plain gradient is shown.
    const bool isNewLayer = hasName && fill.family == GradientFill::NewLayer;
    return isNewLayer ? LayerPicture(size, small) : TurnedGradient(size, small);
}
