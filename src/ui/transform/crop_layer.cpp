/*
 * Cuts the current layer to a box by passing the caller's cut to ReshapeLayer, with the box's
 * corner as the place of what remains. A box of the whole layer is tried out first, and if the
 * picture would look the same, the user gets a message and no step is made.
 */
#include "ui/transform/crop_layer.h"

#include "core/picture/look_alike.h"
#include "ui/canvas/layer_hints.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

bool CropLayer(const CommandContext& context, const QString& step, const QRect& kept,
               const std::function<QImage(const QImage&)>& cut) {
    CVEMODoc& document = *context.document;
    document.PutBackPreviews();
    const QImage before = document.CurrentLayer().WholePicture();
    // Even a full box may alter pixels, so the cut runs once just to compare; a smaller box skips
    // the trial.
    if (kept == before.rect() && LookAlike(before, cut(before))) {
        QString text = u"裁剪框里是整个当前图层%1，图像没有改变。"_s.arg(
            QuotedName(*context.view, document.CurrentLayer()));
        if (document.LayerCount() > 1) text += u"\n\n要裁剪别的图层，请先在图层面板中选择它。"_s;
        context.frame.Tell(text);
        return false;
    }
    if (!ReshapeLayer(context, step, cut, kept.topLeft())) return false;
    // An upper layer has lost nothing but empty margins.
    if (document.CurrentIndex() > 0 && !ShowsBeside(before, kept))
        HintOutcome(*context.view, Outcome::Unchanged);
    return true;
}
