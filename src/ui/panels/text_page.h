#pragma once

#include <QWidget>

#include "core/vector/text_style.h"

class BoundForm;
class CMainFrame;

// Font and colour of the text tool, and the buttons that make a layer or a selection of the text.
class CPropertyLayerTxtDlg : public QWidget {
  public:
    explicit CPropertyLayerTxtDlg(CMainFrame& frame);

  private:
    void AddFaces();
    void AddSizes();
    void AddColor();
    void AddNumber(const QString& label, int& value, int least, int most, const QString& tip);
    void AddChecks();
    QLayout* Buttons();
    void ShowLayers();
    void ApplyFont();

    CMainFrame& m_frame;
    BoundForm* m_form;
    TextStyle m_style;
};
