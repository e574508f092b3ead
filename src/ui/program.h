#pragma once

class CMainFrame;

// Brings every room of the program to its window. This is the one place that knows them all.
void AddAllRooms(CMainFrame& frame);
