/*
 * Adds the option bars of the tools by calling each family in turn.
 */
#include "ui/tools/tool_bars.h"

void AddToolBars() {
    AddSelectionBars();
    AddMoveBars();
    AddRetouchBars();
    AddPaintBars();
    AddStampBars();
    AddFillBars();
    AddToneBars();
    AddShapeBars();
    AddSampleBars();
    AddNavigationBars();
}
