#pragma once

#include "core/document/preview_session.h"
#include "ui/shell/command_table.h"

// Changes the current layer inside its selection and records one step. The change runs beside the windows, so
// that a slow one shows its progress and can be given up. False when nothing was changed, as with a selection
// beside the layer; the user knows why.
bool ChangeLayer(const CommandContext& context, const QString& step, const PreviewSession::Change& change,
                 Scope scope = Scope::SelectionBox);

// The same for CVEMODoc::ReshapeLayer.
bool ReshapeLayer(const CommandContext& context, const QString& step,
                  const std::function<QImage(const QImage&)>& change, QPoint corner = {},
                  const QTransform& turn = {});

// After work that leaves other pixels under the selection: removes it, and keeps the hint about that work.
void EndSelection(const CommandContext& context);

// The work of a command that asks nothing, and calls ChangeLayer.
CommandHandler ChangesLayer(const QString& step, PreviewSession::Change change,
                            Scope scope = Scope::SelectionBox);
