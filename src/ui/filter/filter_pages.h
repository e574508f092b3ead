#pragma once

class CMainFrame;
class QWidget;

// The pages of the filter panel, each in a file of its own.

QWidget* NewContourPage(CMainFrame& frame);
QWidget* NewLightPage(CMainFrame& frame);
QWidget* NewColourPage(CMainFrame& frame);
QWidget* NewClarityPage(CMainFrame& frame);
QWidget* NewDisplacePage(CMainFrame& frame);
