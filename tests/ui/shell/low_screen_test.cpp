/*
 * Checks that the main window and high dialogs fit a screen of 1024 by 600. The fixture tells Qt
 * that the primary screen has shrunk, and gives the old geometry back when the test is over. The
 * dialog tests look at heights and at whether the rows that get the focus can be seen.
 */
#include <gtest/gtest.h>
#include <qpa/qwindowsysteminterface.h>

#include <QScreen>

#include "ui/adjust_hand.h"
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct LowScreen : ::testing::Test {
    LowScreen() { Resize(QRect(0, 0, 1024, 600)); }
    ~LowScreen() override { Resize(before); }

    void Resize(const QRect& whole) const {
        QWindowSystemInterface::handleScreenGeometryChange(screen, whole, whole);
        QApplication::processEvents();
        ASSERT_EQ(screen->availableGeometry(), whole);
    }

    QScreen* const screen = QGuiApplication::primaryScreen();
    // Initialised before the constructor body shrinks the screen, and after the pointer it reads
    // from. The destructor depends on it.
    const QRect before = screen->geometry();
};

TEST_F(LowScreen, TheWindowDoesNotGrowForTheFirstPicture) {
    Program program;
    const QSize size(1024, 560);
    program.frame.resize(size);
    for (int i = 0; i < 2; ++i) {
        program.Add(NewPicture(80, 60, 0xffffffff));
        Settle();
        EXPECT_EQ(program.frame.size(), size);
        program.frame.CloseWithoutAsking(&program.Document());
    }
    // It still can't be made too small for what it holds.
    program.Add(NewPicture(80, 60, 0xffffffff));
    Settle();
    program.frame.resize(100, 100);
    EXPECT_GT(program.frame.height(), 300);
}

TEST_F(LowScreen, HighDialogsKeepTheirButtonsInSight) {
    Program program;
    program.Add(NewPicture(80, 60, 0xffffffff));
    for (const int command : {kAdjustGradientMap, kAdjustReplaceColor, kImageUnifiedAdjust}) {
        const auto look = [&] {
            for (QWidget* window : QApplication::topLevelWidgets()) {
                auto* dialog = qobject_cast<QDialog*>(window);
                if (!dialog || !dialog->isVisible()) continue;
                EXPECT_LE(dialog->height() + 40, 600) << dialog->windowTitle().toStdString();
                return dialog->reject();
            }
            ADD_FAILURE() << command;
        };
        // Set before the command runs, because a dialog with its own event loop would not return
        // until it is closed. The timer then closes it from inside, and a missing dialog counts as
        // a failure.
        QTimer::singleShot(50, look);
        program.frame.Commands().Run(command);
        QTest::qWait(100);
    }
}

TEST_F(LowScreen, TheKeysReachTheRowsOfAHighDialog) {
    Program program;
    program.Add(NewPicture(80, 60, 0xffffffff));
    program.frame.Commands().Run(kAdjustGradientMap);
    OpenDialog map(program);
    EXPECT_TRUE(qobject_cast<QComboBox*>(map.dialog->focusWidget())) << "its first row";
    map.dialog->reject();
    program.frame.Commands().Run(kAdjustReplaceColor);
    OpenDialog replace(program);
    replace.Click(u"预览"_s);
    // Shift+Tab moves the focus backwards, and the row it lands on must have been scrolled into
    // sight.
    QTest::keyClick(replace.dialog->focusWidget(), Qt::Key_Backtab);
    EXPECT_FALSE(replace.dialog->focusWidget()->visibleRegion().isEmpty()) << "its last row";
}

}  // namespace
