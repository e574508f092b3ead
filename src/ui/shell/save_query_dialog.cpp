#include "ui/shell/save_query_dialog.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

#include "ui/look/style.h"

using namespace Qt::Literals::StringLiterals;

CSaveQueryDlg::CSaveQueryDlg(QWidget* parent, const QString& title) : QDialog(parent) {
    setWindowTitle(u"关闭 %1"_s.arg(title));
    auto* question = new QLabel(u"是否需要保存一下？"_s, this);
    auto* hint = new QLabel(u"“取消”不保存而关闭；按 Esc 键继续编辑。"_s, this);
    QPalette faint;
    faint.setColor(QPalette::WindowText, house::kFaintText);
    hint->setPalette(faint);
    auto* save = new QPushButton(u"确定"_s, this);
    auto* discard = new QPushButton(u"取消"_s, this);
    save->setDefault(true);
    connect(save, &QPushButton::clicked, this, [this] { done(SaveFirst); });
    connect(discard, &QPushButton::clicked, this, [this] { done(CloseUnsaved); });

    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(save);
    buttons->addWidget(discard);
    auto* column = new QVBoxLayout(this);
    column->addWidget(question);
    column->addWidget(hint);
    column->addSpacing(house::kGap);
    column->addLayout(buttons);
}
