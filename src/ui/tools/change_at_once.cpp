#include "ui/tools/change_at_once.h"

#include "core/document/worth_a_step.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/long_work.h"

void ChangeAtOnce(CVEMOView& view, const QString& step, const std::function<bool(QImage&)>& change) {
    CVEMODoc& document = *view.GetDocument();
    document.PutBackPreviews();
    CLayerImage& layer = document.CurrentLayer();
    QImage picture = layer.picture;
    bool changed = false;
    const Status status = RunLong(&view, [&] {
        changed = change(picture) && !picture.isNull() &&
                  IsWorthAStep(layer, layer.picture, picture, picture.rect());
    });
    if (!FrameOf(view).Succeeded(picture.isNull() ? Status::NoMemory() : status) || !changed) return;
    layer.picture = picture;
    document.AddHistoryStep(step);
    document.TellPictureChanged(document.CurrentRect());
}
