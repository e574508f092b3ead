/*
 * Feeds mouse events in at the level of the window system, so that Qt itself pairs quick presses
 * into double clicks. A hand keeps one clock for all windows, which lets the second press land in
 * another window than the first. The tests check whether that second press is taken as a new one
 * or dropped.
 */
#include <qpa/qwindowsysteminterface.h>

#include <QMenu>

#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Clicks as the window system reports them, in quick succession.
struct QuickHand {
    // Each event comes 50 ms after the last, so two presses are 100 ms apart, well within a double
    // click. Delivery is synchronous: the event has been handled when this returns.
    void Send(QWindow* window, QPoint at, QEvent::Type type, Qt::MouseButtons buttons) {
        QWindowSystemInterface::handleMouseEvent<QWindowSystemInterface::SynchronousDelivery>(
            window, m_time += 50, window->mapFromGlobal(at), at, buttons, Qt::LeftButton, type);
    }
    void Click(QWindow* window, QPoint at) {
        Send(window, at, QEvent::MouseButtonPress, Qt::LeftButton);
        Send(window, at, QEvent::MouseButtonRelease, Qt::NoButton);
    }

  private:
    ulong m_time = 1'000'000;
};

TEST(DoubleClick, AnswersOneQuestion) {
    Program program;
    for (int i = 0; i < 2; ++i) {
        program.Add(NewPicture(40, 40, 0xff336699));
        program.frame.Commands().Run(kAdjustInvert);
    }
    QuickHand hand;
    QPoint at;
    // Remembers where the button was on the screen, so that the next click falls on the same spot
    // of the following question.
    const Use discard = [&](QDialog& question) {
        for (const auto* button : question.findChildren<QPushButton*>())
            if (button->text() == u"不保存"_s) at = button->mapToGlobal(button->rect().center());
        hand.Click(question.windowHandle(), at);
    };
    const Use next = [&](QDialog& question) {
        hand.Click(question.windowHandle(), at);
        // The second half of the double click must not answer a question the user has not read
        // yet.
        EXPECT_TRUE(question.isVisible());
        Reject(question);
    };
    Answer({discard, next}, [&] { EXPECT_FALSE(program.frame.close()); });
    EXPECT_EQ(program.frame.Documents().size(), 2u);
}

// An open menu takes the presses beside it, but they are meant for the picture.
TEST(DoubleClick, OnlyAPressInTheMenuTakesTheNextOneFromThePicture) {
    for (const bool inside : {true, false}) {
        Program program;
        program.Add(NewPicture(300, 200, 0xff000000));
        program.frame.Tools().Choose(kToolBrush);
        QMenu menu;
        menu.addAction(u"a"_s);
        const QPoint at = program.View().viewport()->mapToGlobal(program.At({150, 100}));
        // Either the corner of the menu lies 9 pixels up and left of the point, so the press is
        // inside, or 20 pixels beyond it, so the press is beside the menu.
        menu.popup(inside ? at - QPoint(9, 9) : at + QPoint(20, 20));
        QuickHand hand;
        hand.Click(menu.windowHandle(), at);
        QApplication::processEvents();
        EXPECT_FALSE(menu.isVisible());
        const size_t steps = program.Layer().steps.size();
        hand.Click(program.frame.windowHandle(), at);
        // After a press inside, the next one paints nothing. After one beside the menu it paints
        // and adds a step.
        EXPECT_EQ(program.Layer().steps.size(), steps + (inside ? 0 : 1));
    }
}

}  // namespace
