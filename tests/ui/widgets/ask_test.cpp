/*
 * Runs the question dialog twice, cancelled and then accepted, and checks that the bound values
 * change only on acceptance.
 */
#include "ui/widgets/ask.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDialog>
#include <QLineEdit>
#include <QTest>
#include <QTimer>

#include "ui/widgets/bound_form.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Answers {
    QString name = u"图层"_s;
    int size = 5;

    void Rows(BoundForm& form) {
        form.Text(u"名称"_s, name, 4);
        form.Number(u"大小"_s, size, 1, 9);
    }
};

}  // namespace

TEST(Ask, ValuesChangeOnlyWhenTheUserAgrees) {
    Answers answers;
    // Escape comes first, so that the second round still starts from the untouched name.
    for (const Qt::Key end : {Qt::Key_Escape, Qt::Key_Return}) {
        // Ask blocks until its dialog closes, so the typing is queued beforehand and runs inside
        // the dialog's own event loop.
        QTimer::singleShot(0, [end] {
            QWidget* dialog = QApplication::activeModalWidget();
            ASSERT_TRUE(dialog);
            auto* name = dialog->findChild<QLineEdit*>();
            // Typed before what is there: the cursor stays where it was.
            name->setCursorPosition(0);
            // The name may hold four characters and has two, so only "a" and "b" fit.
            QTest::keyClicks(name, u"abcd"_s);
            EXPECT_EQ(name->text(), u"ab图层"_s);
            QTest::keyClick(dialog, end);
        });
        EXPECT_EQ(Ask(nullptr, u"新建图层"_s, answers), end == Qt::Key_Return);
        EXPECT_EQ(answers.name, end == Qt::Key_Return ? u"ab图层"_s : u"图层"_s);
        EXPECT_EQ(answers.size, 5);
    }
}
