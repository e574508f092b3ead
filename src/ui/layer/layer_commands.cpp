/*
 * Binds the layer commands to their handlers, deletes layers after a question, and gives the
 * dialogs one shared way to build a picture as long work. The handlers of the content and gradient
 * commands are bound by two functions of their own.
 */
#include "ui/layer/layer_commands.h"

#include <QMessageBox>

#include "ui/shell/main_frame.h"
#include "ui/widgets/long_work.h"

using namespace Qt::Literals::StringLiterals;

namespace {

void OnLayerDelete(const CommandContext& context) {
    const int index = context.document->CurrentIndex();
    // The bottom layer is refused without a question.
    if (index > 0 && QMessageBox::question(&context.frame, u"警告"_s,
                                           u"删除后无法恢复，您确定要删除该图层吗？"_s) != QMessageBox::Yes)
        return;
    context.frame.Succeeded(context.document->DeleteLayer(index));
}

}  // namespace

QImage MakeLayerPicture(CMainFrame& frame, const QString& noMemory, const std::function<QImage()>& make) {
    QImage picture;
    const Status status = RunLong(&frame, [&] { picture = make(); });
    // A failed status without a reason counts as giving up and gets no message. `noMemory` is told
    // when there is no picture for another cause, even if the work itself reported success.
    const bool givenUp = !status && status.Reason().isEmpty();
    if (picture.isNull() && !givenUp) frame.Tell(noMemory);
    return status ? picture : QImage();
}

void AddLayerCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kLayerNew, OnLayerNewNormal);
    commands.Handle(kLayerNewPattern, OnLayerNewPattern);
    commands.Handle(kLayerDuplicate, OnLayerDuplicate);
    commands.Handle(kLayerDelete, OnLayerDelete);
    AddContentCommands(frame);
    AddGradientCommands(frame);
}
