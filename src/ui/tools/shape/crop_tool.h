#pragma once

#include "ui/tools/shape/band_tool.h"

class CCropShape;
class CMainFrame;

// Draws the crop frame, and then reshapes it. The frame belongs to the view and waits there for 确定 or 取消.
class ToolCrop : public BandTool {
  public:
    using BandTool::BandTool;

    bool Key(QKeyEvent& event) override;
    void Cancel() override;
    QString Hint() const override;
    bool WaitsForKeys() const override;

  private:
    void UseBand(const QRect& band, QPoint press) override;
    bool Grab(const CanvasEvent& event) override;
    void Drag(const CanvasEvent& event) override;
    void Drop() override;
};

CCropShape& CropFrameOf(const CVEMOView& view);
void DrawCropFrame(QPainter& painter, const CVEMOView& view);

// The buttons of the bar.
void OnCropCommit(CMainFrame& frame);
void OnCropCancel(CMainFrame& frame);
