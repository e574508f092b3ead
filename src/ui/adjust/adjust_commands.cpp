#include "ui/adjust/adjust_commands.h"

void AddAdjustCommands(CMainFrame& frame) {
    AddPixelCommands(frame);
    AddBrightnessContrast(frame);
    AddShadowHighlight(frame);
    AddThreshold(frame);
    AddPosterize(frame);
}
