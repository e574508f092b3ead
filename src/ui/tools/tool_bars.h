#pragma once

// The option bars of all tools, a file for each family.
void AddToolBars();

void AddFillBars();
void AddMoveBars();
void AddNavigationBars();
void AddPaintBars();
void AddRetouchBars();
void AddSampleBars();
void AddSelectionBars();
void AddShapeBars();
void AddStampBars();
void AddToneBars();
