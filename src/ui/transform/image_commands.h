#pragma once

#include "ui/shell/command_table.h"

// The commands of this room; each has a file of its own.
CommandHandler OpensApplyImage();
CommandHandler OpensTwoColors();
CommandHandler DuplicatesImage();
void OnImageSize(const CommandContext& context);
void OnImageTrim(const CommandContext& context);
void OnImageQuickCrop(const CommandContext& context);
void AddTurnCommands(CommandTable& commands);

// Cuts the current layer down to `kept`, a box of its pixels. False when nothing was cut; the user knows why.
bool CropLayer(const CommandContext& context, const QString& step, const QRect& kept,
               const std::function<QImage(const QImage&)>& cut);
