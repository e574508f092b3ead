#pragma once

#include <QImage>

class CMainFrame;
struct CommandContext;

// The clipboard, filling and stroking, and the other commands of the menu 编辑.
void AddEditCommands(CMainFrame& frame);

void AddClipboardCommands(CMainFrame& frame);
void AddFillCommands(CMainFrame& frame);
void AddFadeCommand(CMainFrame& frame);

// The dialog "贴入" for a picture from the clipboard.
void OpenPasteInDialog(const CommandContext& context, const QImage& pasted);

// Whether the current layer has a selection; the user is told when not.
bool HasSelectionOrTell(const CommandContext& context);
