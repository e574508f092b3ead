#pragma once

#include <QImage>
#include <functional>

class CMainFrame;
struct CommandContext;

// The commands that make, fill and delete layers, and the gradient tool.
void AddLayerCommands(CMainFrame& frame);

// Each from the file of its dialog.
void OnLayerNewNormal(const CommandContext& context);
void OnLayerDuplicate(const CommandContext& context);
void OnLayerNewPattern(const CommandContext& context);
void AddContentCommands(CMainFrame& frame);
void AddGradientCommands(CMainFrame& frame);

// Makes the picture of a new layer beside the windows. Null when the user gave up, or was told `noMemory`.
QImage MakeLayerPicture(CMainFrame& frame, const QString& noMemory, const std::function<QImage()>& make);
