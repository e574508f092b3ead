/*
 * Runs a change on a copy of the current layer's picture and puts the copy in place after it has
 * succeeded, so a failure leaves the layer as it was.
 */
#include "ui/tools/change_at_once.h"

#include "core/document/worth_a_step.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/long_work.h"

void ChangeAtOnce(CVEMOView& view, const QString& step, QPoint place,
                  const std::function<bool(QImage&, const CObjSelect&)>& change) {
    CVEMODoc& document = *view.GetDocument();
    // Comes before the copy is made, so that no preview gets into the result.
    document.PutBackPreviews();
    CLayerImage& layer = document.CurrentLayer();
    QImage picture;
    const auto changes = [&](const CObjSelect& selection) {
        picture = layer.picture;
        return change(picture, selection) && !picture.isNull() &&
               IsWorthAStep(layer, layer.picture, picture, picture.rect());
    };
    // The second trial, without the selection, serves to explain the failure: its picture is
    // dropped, as KeptOut never reaches the assignment below.
    Outcome outcome = Outcome::Unchanged;
    const Status status = RunLong(&view, [&] {
        if (changes(layer.selection))
            outcome = Outcome::Changed;
        else if (!picture.isNull() && layer.selection.IsValid() && !layer.selection.HitTest(place) &&
                 changes({}))
            outcome = Outcome::KeptOut;
    });
    if (!FrameOf(view).Succeeded(picture.isNull() ? Status::NoMemory() : status)) return;
    if (outcome == Outcome::Changed) {
        layer.picture = picture;
        document.AddHistoryStep(step);
        document.TellPictureChanged(document.CurrentRect());
    }
    HintOutcome(view, outcome);
}
