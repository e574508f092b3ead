#pragma once

class CMainFrame;

// What the shape panel does with the current shape. Each takes it out of the document, or tells the user why
// not.
void MergeCurrentShape(CMainFrame& frame);
void CurrentShapeToSelection(CMainFrame& frame);
void DeleteCurrentShape(CMainFrame& frame);
