#pragma once

#include <QPoint>

class CMainFrame;

// The menu of slices and the buttons of the slice page. Without a document they do nothing.
void OnSliceSplitEvenly(CMainFrame& frame);
void OnSliceDeleteAll(CMainFrame& frame);
void OnSliceSaveHtml(CMainFrame& frame);

// For the slice at a pixel of the sliced layer.
void OnSliceDeleteCurrent(CMainFrame& frame, QPoint point);
void OnSliceEditContent(CMainFrame& frame, QPoint point);
