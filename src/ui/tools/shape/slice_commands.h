#pragma once

#include <QPoint>

class CMainFrame;
class CVEMODoc;

// The index of the layer that new slices are cut from. It is the current one; but a caption is no page, and
// leaves them to the layer that has slices, or else to the bottom one.
int LayerToSlice(const CVEMODoc& document);

// The menu of slices and the buttons of the slice page. Without a document they do nothing.
void OnSliceSplitEvenly(CMainFrame& frame);
void OnSliceDeleteAll(CMainFrame& frame);
void OnSliceSaveHtml(CMainFrame& frame);

// For the slice at a pixel of the sliced layer.
void OnSliceDeleteCurrent(CMainFrame& frame, QPoint point);
void OnSliceEditContent(CMainFrame& frame, QPoint point);
