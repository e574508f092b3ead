#pragma once

#include <QDialog>
#include <QImage>

#include "ui/shell/command_table.h"

class CColorAdjustPage;
class CShapeAdjustPage;

// Colours and shape in one step. Both pages try their values on a thumbnail; the layer changes only at 确定,
// by the same functions, colours first.
class CUnifiedAdjustDlg : public QDialog {
  public:
    enum Page { ColorPage, ShapePage };

    CUnifiedAdjustDlg(const CommandContext& context, Page first);

    void accept() override;

  private:
    const CommandContext m_context;
    const QImage m_thumbnail;
    CColorAdjustPage* m_colorPage;
    CShapeAdjustPage* m_shapePage;
};

// Both pages look alike: the preview on the left, the rows on the right.
void LayOutUnifiedPage(QWidget& page, QWidget* preview, QWidget* rows);
