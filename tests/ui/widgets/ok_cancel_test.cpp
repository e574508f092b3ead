/*
 * Checks that the focus passes through a dialog in the order the eye does, with OK and Cancel
 * last, although those buttons were made first. Qt's tab order otherwise follows the order of
 * making.
 */
#include "ui/widgets/ok_cancel.h"

#include <gtest/gtest.h>

#include <QButtonGroup>
#include <QDialog>
#include <QPushButton>
#include <QRadioButton>
#include <QSpinBox>
#include <QTest>
#include <QVBoxLayout>

// The buttons are made first, as a dialog does that enables them by what is chosen.
TEST(OkCancel, TabGoesThroughTheChoicesBeforeTheButtons) {
    QDialog dialog;
    auto* rows = new QVBoxLayout(&dialog);
    auto* buttons = OkCancel(&dialog);
    rows->addWidget(buttons);
    QButtonGroup choices;
    for (const char* text : {"a", "b"}) {
        auto* choice = new QRadioButton(QString::fromLatin1(text));
        choices.addButton(choice);
        // Puts each choice above the buttons, which stay the last row.
        rows->insertWidget(rows->count() - 1, choice);
    }
    choices.buttons()[1]->setChecked(true);
    auto* number = new QSpinBox;
    rows->insertWidget(rows->count() - 1, number);
    dialog.show();
    dialog.activateWindow();
    // Key focus can only be relied on once the window is active.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));

    // A group of radio buttons is one stop for Tab, at the checked button, so the first choice is
    // missing here. The last entry shows that the round closes.
    QWidget* const order[] = {choices.buttons()[1], number, buttons->button(QDialogButtonBox::Ok),
                              buttons->button(QDialogButtonBox::Cancel), choices.buttons()[1]};
    for (QWidget* widget : order) {
        EXPECT_EQ(dialog.focusWidget(), widget);
        QTest::keyClick(dialog.focusWidget(), Qt::Key_Tab);
    }
}
