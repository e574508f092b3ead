#pragma once

#include <QRgb>
#include <functional>

class CMainFrame;
struct TextFont;

// What the text page and the text bar do with the current text line. Each tells the user when it can't.

// For what is typed next; the selected characters get it too, and keep the rest of their style. `choose` sets
// one thing of a font.
void SetTextFont(CMainFrame& frame, const std::function<void(TextFont&)>& choose);
void SetTextColor(CMainFrame& frame, QRgb color);

// The line becomes a new layer, or the current layer's selection. False when it is still there.
bool TextToImage(CMainFrame& frame);
bool TextToSelection(CMainFrame& frame);

// Bends the one selected character in a dialog; makes the line a selection and begins to bend that.
void OnTextWarpChar(CMainFrame& frame);
void OnTextWarpAll(CMainFrame& frame);
