/*
 * Prepares layers that a caller can add to a document. LayerLike takes its place and ink mode from
 * a model layer, and DuplicateLayer builds on it, then puts the look of the current layer over
 * those defaults.
 */
#include "core/layer/new_layer.h"

#include "core/base/random.h"

using namespace Qt::Literals::StringLiterals;

void BlendWithItself(QImage& picture, Blend mode, int t) {
    if (mode == Blend::Normal || picture.isNull()) return;
    Random random;
    BlendImages(mode, picture, picture, {.t = t}, random);
}

std::unique_ptr<CLayerImage> LayerLike(const CVEMODoc& document, int model, const QImage& picture,
                                       const QString& name) {
    auto layer = std::make_unique<CLayerImage>(picture, name);
    const ColorMode mode = document.Layer(model).mode;
    layer->mode = IsInkMode(mode) ? mode : ColorMode::Rgb;
    // Offsets count from layer 0: a model at 30, 20 with layer 0 at 10, 5 gets 20, 15.
    layer->offset = document.LayerRect(model).topLeft() - document.LayerRect(0).topLeft();
    return layer;
}

std::unique_ptr<CLayerImage> DuplicateLayer(const CVEMODoc& document, const QString& name) {
    const CLayerImage& source = document.CurrentLayer();
    const int index = document.CurrentIndex();
    auto copy =
        LayerLike(document, index, source.WholePicture(), u"复制图层-"_s + QString::number(index) + name);
    // Replaces the mode that LayerLike chose, so that a grey layer is not duplicated as RGB.
    copy->mode = source.mode;
    copy->deletedChannels = source.deletedChannels;
    copy->kind = source.kind;
    copy->visible = source.visible;
    copy->opacity = source.opacity;
    copy->blendMode = source.blendMode;
    return copy;
}
