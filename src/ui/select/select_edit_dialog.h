#pragma once

#include "ui/select/selection_dialog.h"

class ValueRow;

// Asks for the one number that border, smooth, expand, contract and feather need.
class CSelectEditDlg : public SelectionDialog {
    Q_OBJECT

  public:
    enum Mode { Border, Smooth, Expand, Contract, Feather };

    CSelectEditDlg(Mode mode, CVEMOView& view);

  protected:
    void Preview() override;

  private:
    Mode m_mode;
    ValueRow* m_value;
};
