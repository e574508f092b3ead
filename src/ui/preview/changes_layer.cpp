/*
 * Runs a change on the current layer as one recorded step and lets the frame tell the user when it
 * fails. ChangeLayer uses a LivePreview that lives for a single Commit; ReshapeLayer gives the
 * document a function that does its work in RunLong.
 */
#include "ui/preview/changes_layer.h"

#include "ui/canvas/view.h"
#include "ui/preview/live_preview.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/long_work.h"

bool ChangeLayer(const CommandContext& context, const QString& step, const PreviewSession::Change& change,
                 Scope scope) {
    if (!context.frame.Succeeded(context.document->CurrentLayer().CheckSelection())) return false;
    const Status status = LivePreview(*context.document, scope).Commit(step, change, &context.frame);
    return context.frame.Succeeded(status);
}

bool ReshapeLayer(const CommandContext& context, const QString& step,
                  const std::function<QImage(const QImage&)>& change, QPoint corner, const QTransform& turn) {
    // The document sees just a null picture when the work fails, so the reason is kept here and
    // goes before the document's own status.
    Status ran;
    const auto beside = [&](const QImage& picture) {
        QImage result;
        ran = RunLong(&context.frame, [&] { result = change(picture); });
        return ran ? result : QImage();
    };
    const Status status = context.document->ReshapeLayer(step, beside, corner, turn);
    return context.frame.Succeeded(ran ? status : ran);
}

void EndSelection(const CommandContext& context) {
    if (!context.document->CurrentLayer().selection.IsValid()) return;
    // Read before the command runs, since that may replace the hint.
    const QString hint = context.view->Hint();
    context.frame.Commands().Run(kSelectNone);
    context.view->ShowHint(hint);
}

CommandHandler ChangesLayer(const QString& step, PreviewSession::Change change, Scope scope) {
    return [=](const CommandContext& context) { ChangeLayer(context, step, change, scope); };
}
