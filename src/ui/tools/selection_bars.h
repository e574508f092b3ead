#pragma once

// The option bars of the selection tools.
void AddSelectionBars();
