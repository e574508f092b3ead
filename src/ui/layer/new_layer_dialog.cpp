/*
 * Asks for a new plain layer or for a copy of the current one, and adds the result to the
 * document. Each struct holds the answers and binds them to the rows of a form, so that the
 * handler reads them from the struct once Ask has returned true. Both handlers put back previews
 * before they take pixels from the document.
 */
#include <QLabel>

#include "core/layer/lay_rows.h"
#include "core/layer/new_layer.h"
#include "ui/layer/layer_commands.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/ask.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kFormWidth = 320;  // room for a name and a slider

struct CLayerNewLayerDlg {
    QString name;
    QRgb color = qRgb(255, 255, 255);
    int mode = 0;
    int opacity = 50;
    bool useCurrentLayer = false;

    void Rows(BoundForm& form) {
        form.setMinimumWidth(kFormWidth);
        form.Text(u"名称"_s, name);
        FieldRow* colorRow = form.Color(u"图层颜色"_s, color);
        static_cast<ColorSwatch*>(colorRow->Field())->SetWithAlpha(true);  // the way to an empty layer
        form.Modes(u"模式"_s, mode, ModeList::WithDissolve);
        form.Number(u"不透明度"_s, opacity, 0, 100, u"%"_s);
        form.Check(u"使用前一指定图层填充"_s, useCurrentLayer);
        // The row is captured by value, because the form can call this after Rows has returned.
        form.Follow([=, this] { EnableIfRead(colorRow, !useCurrentLayer, u"用当前图层填充时不使用颜色"_s); });
    }

    // `current` gives the size even when the layer is filled with a colour.
    QImage Picture(const QImage& current) const {
        QImage picture = useCurrentLayer ? current : NewPicture(current.width(), current.height(), color);
        const Blend blend = ModeAt(ModeList::WithDissolve, mode);
        // Dissolve gets a share that grows with the opacity. The other modes get one that falls: 0
        // % gives 255, 50 % gives 127 and 100 % gives 0.
        BlendWithItself(picture, blend,
                        blend == Blend::Dissolve ? PercentToByteBelowFull(opacity)
                                                 : static_cast<int>(255 - opacity * 2.55));
        return picture;
    }
};

struct CLayerCopyDlg {
    QString source;
    QString name;

    void Rows(BoundForm& form) {
        auto* label = new QLabel(source);
        label->setTextFormat(Qt::PlainText);
        label->setWordWrap(true);
        form.Add(u"复制"_s, label);
        form.Text(u"为"_s, name, 100);
        form.setMinimumWidth(kFormWidth);
    }
};

}  // namespace

void OnLayerNewNormal(const CommandContext& context) {
    CVEMODoc& document = *context.document;
    document.PutBackPreviews();
    CLayerNewLayerDlg values{.name = u"普通图层%1"_s.arg(document.LayerCount())};
    QImage picture;
    // When the picture fails or is given up, the dialog opens again with the values entered
    // before. Only refusing the dialog leaves without a layer.
    while (picture.isNull()) {
        if (!Ask(&context.frame, u"新建图层"_s, values)) return;
        picture = MakeLayerPicture(context.frame, u"内存不够，创建新图层失败"_s,
                                   [&] { return values.Picture(document.CurrentLayer().WholePicture()); });
    }
    auto layer = LayerLike(document, document.CurrentIndex(), picture, values.name);
    layer->opacity = PercentToByte(values.opacity);
    layer->blendMode = values.mode;
    document.AddLayer(std::move(layer), u"+添加新图层(普通)"_s);
}

void OnLayerDuplicate(const CommandContext& context) {
    CVEMODoc& document = *context.document;
    CLayerCopyDlg values{.source = document.CurrentLayer().name};
    document.PutBackPreviews();
    if (!Ask(&context.frame, u"复制图层"_s, values)) return;
    document.AddLayer(DuplicateLayer(document, values.name), values.name);
}
