#include "ui/shell/guides_dialog.h"

#include <QCheckBox>
#include <QPushButton>
#include <QVBoxLayout>

#include "ui/shell/main_frame.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/field_row.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

namespace {
constexpr int kGuides = 33496;
constexpr int kWidth = 220;  // the title wants to be read
}  // namespace

CGuidesDlg::CGuidesDlg(CMainFrame& frame)
    : QDialog(&frame),
      m_frame(frame),
      m_chkShowGrid(new QCheckBox(u"显示网格"_s)),
      m_chkShowRulers(new QCheckBox(u"显示标尺"_s)),
      m_workspace(new ColorSwatch(frame.WorkspaceColor())) {
    setWindowTitle(u"视图辅助线"_s);
    m_chkShowGrid->setChecked(frame.ShowGrid());
    m_chkShowRulers->setChecked(frame.ShowRulers());

    auto* buttons = OkCancel(this);

    auto* rows = new QVBoxLayout(this);
    rows->addWidget(m_chkShowGrid);
    rows->addWidget(m_chkShowRulers);
    auto* workspace = new FieldRow(u"工作区底色"_s, m_workspace);
    workspace->layout()->setAlignment(m_workspace, Qt::AlignLeft);
    rows->addWidget(workspace);
    rows->addStrut(kWidth);
    rows->addWidget(buttons);
    rows->setSizeConstraint(QLayout::SetFixedSize);
}

void CGuidesDlg::accept() {
    m_frame.SetDisplay(m_chkShowGrid->isChecked(), m_chkShowRulers->isChecked(), m_workspace->Color());
    QDialog::accept();
}

void AddGuidesCommand(CMainFrame& frame) {
    frame.Commands().Handle(kGuides, [](const CommandContext& c) { CGuidesDlg(c.frame).exec(); });
}
