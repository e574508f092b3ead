#include "ui/tools/tool_bars.h"

void AddToolBars() {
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
