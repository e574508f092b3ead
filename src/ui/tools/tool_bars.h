#pragma once

// The option bars of all tools but the selection tools, a file for each family.
void AddToolBars();

void AddFillBars();
void AddMoveBars();
void AddNavigationBars();
void AddPaintBars();
void AddRetouchBars();
void AddSampleBars();
void AddShapeBars();
void AddStampBars();
void AddToneBars();
