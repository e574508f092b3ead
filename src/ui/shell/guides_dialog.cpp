#include "ui/shell/guides_dialog.h"

#include <QVBoxLayout>

#include "ui/shell/main_frame.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

namespace {
constexpr int kWidth = 220;  // the title wants to be read
}  // namespace

CGuidesDlg::CGuidesDlg(CMainFrame& frame)
    : QDialog(&frame),
      m_frame(frame),
      m_showGrid(frame.ShowGrid()),
      m_showRulers(frame.ShowRulers()),
      m_workspace(frame.WorkspaceColor()) {
    setWindowTitle(u"视图辅助线"_s);
    auto* form = new BoundForm;
    form->Check(u"显示网格"_s, m_showGrid);
    form->Check(u"显示标尺"_s, m_showRulers);
    form->Color(u"工作区底色"_s, m_workspace);

    auto* rows = new QVBoxLayout(this);
    rows->addWidget(form);
    rows->addStrut(kWidth);
    rows->addWidget(OkCancel(this));
    rows->setSizeConstraint(QLayout::SetFixedSize);
}

void CGuidesDlg::accept() {
    m_frame.SetDisplay(m_showGrid, m_showRulers, m_workspace);
    QDialog::accept();
}

void AddGuidesCommand(CMainFrame& frame) {
    frame.Commands().Handle(kGuides, [](const CommandContext& c) { CGuidesDlg(c.frame).exec(); });
}
