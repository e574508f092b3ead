#pragma once

#include "ui/select/selection_dialog.h"

class QButtonGroup;
class ValueRow;

// The pen that adds to or takes from the selection by hand. It works on the canvas as long as this dialog is
// open beside it.
class CSelectManualDlg : public SelectionDialog {
    Q_OBJECT

  public:
    explicit CSelectManualDlg(CVEMOView& view);

    // Half the width and height of the pen, in pixels of the layer.
    QSize Pen() const;
    bool Adds() const;

    void done(int result) override;

  protected:
    // Drawing goes on all over the layer.
    QRect KeepFree() const override;

  private:
    ValueRow* m_width;
    ValueRow* m_height;
    QButtonGroup* m_way;
};
