#pragma once

#include "core/document/preview_session.h"
#include "ui/shell/command_table.h"

class CMainFrame;

// The corrections of tone and colour.
void AddAdjustCommands(CMainFrame& frame);

// Those that ask nothing: desaturate, invert, equalise.
void AddPixelCommands(CMainFrame& frame);

// The work of a command that asks nothing: it changes the current layer inside its selection and records one
// step.
CommandHandler ChangesLayer(const QString& step, PreviewSession::Change change,
                            Scope scope = Scope::SelectionBox);

// One function a dialog.
void AddBrightnessContrast(CMainFrame& frame);
void AddPosterize(CMainFrame& frame);
void AddShadowHighlight(CMainFrame& frame);
void AddThreshold(CMainFrame& frame);

constexpr int kAdjustBrightness = 32916;
constexpr int kAdjustShadowHighlight = 32925;
