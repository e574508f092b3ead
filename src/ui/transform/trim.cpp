/*
 * Trims blank edges off the current layer. The dialog fills a TrimOptions, TrimmedRect finds the
 * box to keep from it, and ReshapeLayer cuts the layer to that box as one step. An empty box means
 * that nothing would remain, so the layer is left as it is.
 */
#include "core/transform/trim.h"

#include <QRadioButton>

#include "core/picture/picture.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/transform/image_commands.h"
#include "ui/widgets/ask.h"
#include "ui/widgets/bound_form.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CImageCaiqieDlg : TrimOptions {
    void Rows(BoundForm& form) {
        const auto choice = [&](const QString& text, Background which) {
            auto* button = new QRadioButton(text);
            form.Add(button);
            button->setChecked(background == which);
            // clicked comes from the user and not from setChecked above, so setting up the rows
            // changes nothing. The lambda holds this, so the options must outlive the form.
            QObject::connect(button, &QRadioButton::clicked, [=, this] { background = which; });
        };
        form.Heading(u"基于"_s);
        choice(u"透明像素"_s, Transparent);
        choice(u"左上角像素颜色"_s, TopLeftColor);
        choice(u"右下角像素颜色"_s, BottomRightColor);
        form.Heading(u"裁切"_s);
        form.Check(u"顶"_s, top);
        form.Check(u"底"_s, bottom);
        form.Check(u"左"_s, left);
        form.Check(u"右"_s, right);
    }
};

}  // namespace

void OnImageTrim(const CommandContext& context) {
    CImageCaiqieDlg options;
    context.document->PutBackPreviews();
    if (!Ask(&context.frame, u"裁切"_s, options)) return;
    const QRect kept = TrimmedRect(context.document->CurrentLayer().picture, options);
    if (kept.isEmpty())
        context.frame.Tell(u"整个图层都是空白，图像没有改变"_s);
    else
        ReshapeLayer(
            context, u"裁切"_s, [=](const QImage& picture) { return CopyRect(picture, kept); },
            kept.topLeft());
}
