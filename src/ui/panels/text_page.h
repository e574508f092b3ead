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
    void AddNumber(const QString& label, int TextFont::*value, int least, int most, const QString& tip);
    void AddChecks();
    QLayout* Buttons();
    void ShowLayers();
    // The selected characters get the one thing that was chosen, also when it is shown already.
    template <class Value>
    void Take(Value TextFont::*part, const Value& value);

    CMainFrame& m_frame;
    BoundForm* m_form;
    TextStyle m_style;
};
