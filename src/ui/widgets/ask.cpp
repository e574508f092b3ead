/*
 * Builds a modal dialog from rows that the caller fills in, and returns whether it was accepted.
 */
#include "ui/widgets/ask.h"

#include <QDialog>
#include <QVBoxLayout>

#include "ui/widgets/bound_form.h"
#include "ui/widgets/ok_cancel.h"

constexpr int kWidth = 220;  // the title wants to be read

bool AskRows(QWidget* parent, const QString& title, const std::function<void(BoundForm&)>& rows) {
    QDialog dialog(parent);
    dialog.setWindowTitle(title);
    auto* form = new BoundForm;
    rows(*form);
    auto* all = new QVBoxLayout(&dialog);
    all->addWidget(form);
    // In a vertical layout a strut sets the least width.
    all->addStrut(kWidth);
    all->addWidget(OkCancel(&dialog));
    all->setSizeConstraint(QLayout::SetFixedSize);
    form->FocusFirst();
    return dialog.exec() == QDialog::Accepted;
}
