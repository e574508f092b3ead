#pragma once

class CMainFrame;

// Commands of this room that others name, beside those in the command table.
enum SelectCommandId : int {
    kSelectColorRange = 33108,
    kSelectFeather = 33109,
    kSelectBorder = 33110,
    kSelectSmooth = 33111,
    kSelectExpand = 33112,
    kSelectContract = 33113,
    kSelectSimilar = 33115,
    kSelectRotate = 33116,
    kSelectManual = 33456,
    kSelectGrow = 33457,
    kSelectScale = 33458,
    kSelectLineWarp = 33459,
    kSelectCurveWarp = 33460,
    kSelectSave = 33461,
    kSelectLoad = 33462,
    kSelectWeb = 33510,
};

// The commands of the menu 选择.
void AddSelectCommands(CMainFrame& frame);
