/*
 * The rows feed Preview, and the base class does the waiting, the showing and the putting back.
 */
#pragma once

#include "ui/select/selection_dialog.h"

class ValueRow;

// Turns the selection into a net.
class CSelectWebDlg : public SelectionDialog {
    Q_OBJECT

  public:
    explicit CSelectWebDlg(CVEMOView& view);

  protected:
    void Preview() override;

  private:
    ValueRow* m_width;
    ValueRow* m_height;
    ValueRow* m_line;
};
