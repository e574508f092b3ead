/*
 * Calls one registering function after another on the same frame; a new correction gets its
 * command only once its function is called here too.
 */
#include "ui/adjust/adjust_commands.h"

void AddAdjustCommands(CMainFrame& frame) {
    AddPixelCommands(frame);
    AddBrightnessContrast(frame);
    AddShadowHighlight(frame);
    AddThreshold(frame);
    AddPosterize(frame);
    AddAutoColor(frame);
    AddChannelMixer(frame);
    AddCurves(frame);
    AddExposure(frame);
    AddGradientMap(frame);
    AddHueSaturation(frame);
    AddLevels(frame);
    AddMatchColor(frame);
    AddPhotoFilter(frame);
    AddReplaceColor(frame);
    AddSelectiveColor(frame);
}
