#pragma once

#include <QDialog>

#include "ui/devices/print.h"

class QComboBox;

// Makes a paper the current one of a list. Many printers know a size twice, with and without a border, so the
// exact one counts before one of its size; a size that the list lacks gets a row.
void ChoosePaper(QComboBox& papers, const QPageSize& paper);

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
