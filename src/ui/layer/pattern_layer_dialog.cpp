/*
 * Asks for a picture, repeats it as tiles over the size of the bottom layer, and adds the result
 * as a fill layer. One function makes both the small preview and the full layer, so the two follow
 * the same values. Opacity is worked into the pixels of the preview, but is kept as a property of
 * the layer.
 */
#include <cmath>

#include "core/layer/new_layer.h"
#include "core/layer/pattern.h"
#include "core/picture/pixel_pass.h"
#include "ui/layer/layer_commands.h"
#include "ui/layer/preview_question.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/picture_file_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CLayerPicDlg {
    QImage pattern;
    QSize area;
    int scale = 100;
    PatternLayout layout;
    int mode = 0;
    int opacity = 100;

    void Rows(BoundForm& form) {
        form.Heading(u"基本处理"_s);
        form.Number(u"缩放"_s, scale, 10, 500, u"%"_s);
        form.Number(u"横间隔"_s, layout.gapX, 0, 100, u"像素"_s);
        form.Number(u"纵间隔"_s, layout.gapY, 0, 100, u"像素"_s);
        form.Number(u"横向移动量"_s, layout.offsetX, 0, 100, u"%"_s);
        form.Number(u"纵向移动量"_s, layout.offsetY, 0, 100, u"%"_s);
        form.Gap();
        form.Modes(u"模式"_s, mode, ModeList::WithDissolve);
        form.Number(u"图层透明度"_s, opacity, 0, 100, u"%"_s);
    }

    // The layer, `ratio` times as large.
    QImage Picture(double ratio = 1) const {
        PatternLayout scaled = layout;
        scaled.tile = TileSize(pattern.size(), scale) * ratio;
        // Rounded up so that a narrow gap does not vanish from the preview: 3 pixels at a ratio of
        // 0.25 give 1, while 0 stays 0. The offsets are percentages and need no scaling.
        scaled.gapX = static_cast<int>(std::ceil(layout.gapX * ratio));
        scaled.gapY = static_cast<int>(std::ceil(layout.gapY * ratio));
        // A long thin area could shrink to nothing: 2000 x 1 at 0.32 would have a height of 0, so
        // each side is kept at 1 or more.
        QImage picture = TilePattern(pattern, scaled, (area * ratio).expandedTo(QSize(1, 1)));
        BlendWithItself(picture, ModeAt(ModeList::WithDissolve, mode), 128);
        return picture;
    }

    QImage Preview() const {
        QImage picture = Picture(PreviewRatio(area));
        ChangePixels(picture, [share = opacity](QRgb c) { return WithAlpha(c, qAlpha(c) * share / 100); });
        return picture;
    }
};

}  // namespace

void OnLayerNewPattern(const CommandContext& context) {
    CVEMODoc& document = *context.document;
    document.PutBackPreviews();
    CLayerPicDlg values{.pattern = AskForPicture(&context.frame), .area = document.Layer(0).picture.size()};
    // A null pattern ends the command before the dialog is opened.
    if (values.pattern.isNull() ||
        !AskWithPreview(
            &context.frame, u"图案图层"_s, [&](BoundForm& form) { values.Rows(form); },
            [&] { return values.Preview(); }))
        return;
    const QImage picture =
        MakeLayerPicture(context.frame, u"内存不够，创建新背景图失败"_s, [&] { return values.Picture(); });
    // Unlike the plain layer, a failure here ends the command without asking again.
    if (picture.isNull()) return;
    auto layer = LayerLike(document, 0, picture, u"图案图层%1"_s.arg(document.LayerCount()));
    layer->kind = LayerKind::Fill;
    layer->opacity = PercentToByte(values.opacity);
    document.AddLayer(std::move(layer), u"+添加新图层(普通)"_s);
}
