#pragma once

#include <QDialog>

#include "ui/devices/print.h"

class QComboBox;

// Which printer, which paper, upright or across.
class PrintSetupDialog : public QDialog {
    Q_OBJECT

  public:
    PrintSetupDialog(const PrintSetup& setup, QWidget* parent);

    PrintSetup Setup() const;

  private:
    void ListPapers(const QPageSize& chosen);

    QComboBox* m_printer;
    QComboBox* m_paper;
    QComboBox* m_orientation;
};
