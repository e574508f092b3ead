#pragma once

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QComboBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QDoubleSpinBox>
#include <QLineEdit>
#include <QMessageBox>
#include <QPushButton>
#include <QTimer>
#include <algorithm>
#include <functional>
#include <vector>

#include "ui/program_fixture.h"

// What a person does with a dialog that is in front.
using Use = std::function<void(QDialog&)>;

// Does what opens dialogs, and answers them one after the other; a dialog that an answer leaves open gets the
// next one. Fails when fewer dialogs come than there are answers, or more.
inline void Answer(const std::vector<Use>& answers, const std::function<void()>& work) {
    size_t answered = 0;
    std::vector<const QDialog*> inHand;  // an answer may bring up the next dialog before it returns
    QObject working;
    const std::function<void()> look = [&] {
        QTimer::singleShot(1, &working, look);  // not a repeating timer, which would rest during an answer
        auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
        if (!dialog || std::count(inHand.begin(), inHand.end(), dialog)) return;
        if (answered == answers.size()) {
            ADD_FAILURE() << "nobody expects " << dialog->metaObject()->className() << ' '
                          << dialog->windowTitle().toStdString();
            return dialog->reject();
        }
        inHand.push_back(dialog);
        answers[answered++](*dialog);
        inHand.pop_back();
    };
    QTimer::singleShot(1, &working, look);
    work();
    EXPECT_EQ(answered, answers.size());
}

// Chooses a command, and answers its dialogs.
inline void Choose(Program& program, int command, const std::vector<Use>& answers = {}) {
    QAction* action = program.frame.Commands().Action(command);
    EXPECT_TRUE(action->isEnabled()) << command;
    Answer(answers, [action] { action->trigger(); });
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

// Presses the button whose text begins so.
inline Use Press(const QString& text) {
    return [text](QDialog& dialog) {
        for (QAbstractButton* button : dialog.findChildren<QAbstractButton*>())
            if (button->isVisible() && button->text().remove(u'&').startsWith(text)) return button->click();
        ADD_FAILURE() << "no button " << text.toStdString() << " in " << dialog.windowTitle().toStdString();
        dialog.reject();
    };
}

// Answers a message; whoever wants to know what it said hands in a text.
inline Use Reply(QMessageBox::StandardButton button, QString* text = nullptr) {
    return [=](QDialog& dialog) {
        auto* box = qobject_cast<QMessageBox*>(&dialog);
        ASSERT_TRUE(box) << dialog.windowTitle().toStdString();
        if (text) *text = box->text();
        box->button(button)->click();
    };
}

// In a file dialog: chooses a kind of file by its row, types a name and presses Enter.
inline Use ChooseFile(const QString& name, int kind = -1) {
    return [=](QDialog& dialog) {
        auto* kinds = dialog.findChild<QComboBox*>(QStringLiteral("fileTypeCombo"));
        ASSERT_TRUE(kinds) << dialog.windowTitle().toStdString();
        while (kind >= 0 && kinds->currentIndex() != kind)
            QTest::keyClick(kinds, kinds->currentIndex() < kind ? Qt::Key_Down : Qt::Key_Up);
        auto* field = dialog.findChild<QLineEdit*>(QStringLiteral("fileNameEdit"));
        dialog.activateWindow();
        field->setFocus();
        field->selectAll();
        field->insert(name);
        QTest::keyClick(field, Qt::Key_Return);
    };
}
