/*
 * Registers the commands that change the layer at once, each with the name of its step and a
 * function on the picture.
 */
#include "core/adjust/luminance.h"
#include "core/adjust/recolor.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

void AddPixelCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kAdjustDesaturate, ChangesLayer(u"去色"_s, Desaturate));
    commands.Handle(kAdjustInvert, ChangesLayer(u"反相"_s, Invert));
    // The lambda calls Equalize with the picture alone.
    commands.Handle(kAdjustEqualize, ChangesLayer(u"色调均化"_s, [](QImage& picture) { Equalize(picture); }));
}
