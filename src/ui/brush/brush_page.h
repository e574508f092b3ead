#pragma once

#include "core/brush/brush_settings.h"
#include "ui/widgets/bound_form.h"

class CMainFrame;
class ToolSettings;

// A page of the brush panel: rows bound to the brush's settings. What changes here reaches the option bar,
// and the other way round.
class BrushPage : public BoundForm {
    Q_OBJECT

  public:
    explicit BrushPage(CMainFrame& frame);

  protected:
    BrushSettings& Brush() const;
    const ToolSettings& Tools() const;

    // One of several ways; exactly one of them is on.
    QWidget* Way(const QString& text, std::function<bool(const BrushSettings&)> isOn,
                 std::function<void(BrushSettings&)> choose);
    // The pictures of a folder of the program's data, the first one chosen.
    void Pictures(const QString& folder, QString BrushSettings::*chosen);

  private:
    ToolSettings& m_tools;
};

// The tip itself.
class CBrushEngine : public BrushPage {
    Q_OBJECT

  public:
    explicit CBrushEngine(CMainFrame& frame);
};

// A texture that marks the tip or the paint.
class CRBrushProperty_Mask : public BrushPage {
    Q_OBJECT

  public:
    explicit CRBrushProperty_Mask(CMainFrame& frame);
};

// How paint combines with the layer.
class CRBrushProperty_Mix : public BrushPage {
    Q_OBJECT

  public:
    explicit CRBrushProperty_Mix(CMainFrame& frame);
};

// Many tips at once.
class CRBrushProperty_Element : public BrushPage {
    Q_OBJECT

  public:
    explicit CRBrushProperty_Element(CMainFrame& frame);
};

// Colour and change along the stroke.
class CRBrushProperty_Clr : public BrushPage {
    Q_OBJECT

  public:
    explicit CRBrushProperty_Clr(CMainFrame& frame);
};
