#include "ui/tools/change_at_once.h"

#include "core/base/work.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/busy.h"

void ChangeAtOnce(CVEMOView& view, const QString& step, const std::function<bool(QImage&)>& change) {
    CVEMODoc& document = *view.GetDocument();
    document.PutBackPreviews();
    QImage picture = document.CurrentLayer().picture;
    bool changed = false;
    const Status status = Work().Run([&] {
        const BusyCursor busy;
        changed = change(picture);
    });
    if (!FrameOf(view).Succeeded(picture.isNull() ? Status::NoMemory() : status) || !changed) return;
    document.CurrentLayer().picture = picture;
    document.AddHistoryStep(step);
    document.TellPictureChanged(document.CurrentRect());
}
