#pragma once

#include <QPrintDialog>
#include <map>

#include "ui/devices/print.h"

// The toolkit's dialog for a print. It begins with the printer, the paper and the direction of a setup; its
// properties show them, and change them when they are confirmed there. Left to itself, the toolkit begins
// with a real printer, and takes that one's usual paper.
class PrintDialog : public QPrintDialog {
    Q_OBJECT

  public:
    PrintDialog(QPrinter& printer, const PrintSetup& setup, QWidget* parent);

    void accept() override;

  protected:
    void childEvent(QChildEvent* event) override;

  private:
    QPageSize Paper() const;
    void ShowPage(const QDialog& properties) const;
    void TakePage(const QDialog& properties);

    std::map<QString, QPageSize> m_papers;  // by printer; the others have their usual one
    QPageLayout::Orientation m_orientation;
};
