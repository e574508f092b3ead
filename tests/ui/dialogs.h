#pragma once

#include <gtest/gtest.h>

#include <QDialog>
#include <QDialogButtonBox>
#include <QDoubleSpinBox>
#include <QPushButton>
#include <QTimer>
#include <functional>
#include <vector>

#include "ui/program_fixture.h"

using Use = std::function<void(QDialog&)>;

// Chooses a command, and answers the dialogs that open one after the other. Fails when there are fewer.
inline void Choose(Program& program, int command, const std::vector<Use>& answers = {}) {
    size_t answered = 0;
    std::function<void()> next = [&] {
        if (answered == answers.size()) return;
        auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
        if (!dialog) return;
        const Use& use = answers[answered++];
        if (answered < answers.size()) QTimer::singleShot(0, next);
        use(*dialog);
        if (dialog->isVisible()) {
            ADD_FAILURE() << "the dialog is still open";
            dialog->reject();
        }
    };
    if (!answers.empty()) QTimer::singleShot(0, next);
    QAction* action = program.frame.Commands().Action(command);
    EXPECT_TRUE(action->isEnabled()) << command;
    action->trigger();
    EXPECT_EQ(answered, answers.size()) << command;
}

// Lets everything happen that waits for its turn.
inline void Settle() {
    bool settled = false;
    QTimer::singleShot(1, [&] { settled = true; });
    EXPECT_TRUE(QTest::qWaitFor([&] { return settled; }));
}

// Types into the number fields of a dialog, from the top.
inline void Type(QDialog& dialog, const std::vector<int>& numbers) {
    const auto fields = dialog.findChildren<QDoubleSpinBox*>();
    ASSERT_GE(fields.size(), static_cast<qsizetype>(numbers.size()));
    ASSERT_TRUE(QTest::qWaitFor([&] {
        dialog.activateWindow();
        return QApplication::activeWindow() == &dialog;
    }));
    for (size_t i = 0; i < numbers.size(); ++i) {
        fields[i]->setFocus();
        fields[i]->selectAll();
        QTest::keyClicks(fields[i], QString::number(numbers[i]));
        QTest::keyClick(fields[i], Qt::Key_Tab);
    }
    Settle();
}

inline QPushButton* Button(QDialog& dialog, QDialogButtonBox::StandardButton which) {
    return dialog.findChild<QDialogButtonBox*>()->button(which);
}

inline void Accept(QDialog& dialog) {
    Button(dialog, QDialogButtonBox::Ok)->click();
}

inline void Reject(QDialog& dialog) {
    QTest::keyClick(&dialog, Qt::Key_Escape);
}
