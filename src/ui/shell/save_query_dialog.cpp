/*
 * Builds a question with three buttons, each of which ends the dialog through done() with its own
 * Answer, the value that Ask gets back from exec().
 */
#include "ui/shell/save_query_dialog.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

#include "ui/look/style.h"

using namespace Qt::Literals::StringLiterals;

CSaveQueryDlg::CSaveQueryDlg(QWidget* parent, const QString& title, const QString& loss) : QDialog(parent) {
    setWindowTitle(u"关闭 %1"_s.arg(title));
    auto* question = new QLabel(u"是否需要保存一下？"_s, this);
    auto* save = new QPushButton(u"确定"_s, this);
    auto* discard = new QPushButton(u"不保存"_s, this);
    auto* stay = new QPushButton(u"取消"_s, this);
    // Enter saves, so a hasty key press loses nothing.
    save->setDefault(true);
    connect(save, &QPushButton::clicked, this, [this] { done(SaveFirst); });
    connect(discard, &QPushButton::clicked, this, [this] { done(CloseUnsaved); });
    // KeepOpen is 0, the same as QDialog::Rejected, which is how Escape and the close button
    // arrive here. It must stay first in the enum.
    connect(stay, &QPushButton::clicked, this, [this] { done(KeepOpen); });

    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(save);
    buttons->addWidget(discard);
    buttons->addWidget(stay);
    auto* column = new QVBoxLayout(this);
    column->addWidget(question);
    if (!loss.isEmpty()) column->addWidget(new QLabel(loss, this));
    column->addSpacing(house::kGap);
    column->addLayout(buttons);
}
