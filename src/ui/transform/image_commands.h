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
