/*
 * Offers two buttons, both of which bring the help bar back and close the dialog. The one for the
 * keys goes on to choose their page.
 */
#include "ui/help/help_settings_dialog.h"

#include <QPushButton>
#include <QVBoxLayout>

#include "ui/help/help_bar.h"

using namespace Qt::Literals::StringLiterals;

CHelpCtrlDlg::CHelpCtrlDlg(QWidget* parent, helpbar& bar) : QDialog(parent), m_bar(bar) {
    setWindowTitle(u"帮助设置"_s);
    auto* rows = new QVBoxLayout(this);
    const auto add = [&](const QString& text, void (CHelpCtrlDlg::*handler)()) {
        auto* button = new QPushButton(text);
        button->setMinimumWidth(200);
        connect(button, &QPushButton::clicked, this, handler);
        rows->addWidget(button);
    };
    add(u"显示快捷键表"_s, &CHelpCtrlDlg::OnShowShortcuts);
    add(u"显示实时帮助"_s, &CHelpCtrlDlg::OnShowLiveHelp);
}

void CHelpCtrlDlg::OnShowShortcuts() {
    // reject in there hides the dialog and returns, so the page can still be set afterwards.
    OnShowLiveHelp();
    m_bar.ShowPage(u"快捷键表"_s);
}

void CHelpCtrlDlg::OnShowLiveHelp() {
    m_bar.show();
    // show alone could leave the bar behind another tab.
    m_bar.raise();
    reject();
}
