#include "ui/widgets/ok_cancel.h"

#include <QButtonGroup>
#include <QDialog>
#include <QEvent>
#include <QPushButton>

#include "ui/look/style.h"

namespace {

// Tab reaches the buttons after everything else, and the first control has the focus to begin with, in
// whatever order a dialog is put together.
class LastButtons : public QDialogButtonBox {
  public:
    using QDialogButtonBox::QDialogButtonBox;

  protected:
    bool event(QEvent* event) override {
        if (event->type() == QEvent::Show && !window()->focusWidget()) {
            setTabOrder(window()->previousInFocusChain(), button(Ok));
            setTabOrder(button(Ok), button(Cancel));
            FocusFirst();
        }
        return QDialogButtonBox::event(event);
    }

  private:
    void FocusFirst() {
        QWidget* first = button(Cancel)->nextInFocusChain();
        while (!(first->focusPolicy() & Qt::TabFocus) || !first->isEnabled() || !first->isVisibleTo(window()))
            first = first->nextInFocusChain();
        // Of choices that exclude each other, the one that is made.
        if (const auto* choice = qobject_cast<QAbstractButton*>(first); choice && choice->group())
            if (QAbstractButton* made = choice->group()->checkedButton()) first = made;
        first->setFocus(Qt::TabFocusReason);
    }
};

}  // namespace

QDialogButtonBox* OkCancel(QDialog* dialog) {
    auto* buttons = new LastButtons(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    buttons->button(QDialogButtonBox::Ok)->setText(QStringLiteral("确定"));
    buttons->button(QDialogButtonBox::Cancel)->setText(QStringLiteral("取消"));
    buttons->setContentsMargins(0, house::kGap, 0, 0);  // they do not belong to the last row
    QObject::connect(buttons, &QDialogButtonBox::accepted, dialog, &QDialog::accept);
    QObject::connect(buttons, &QDialogButtonBox::rejected, dialog, &QDialog::reject);
    return buttons;
}
