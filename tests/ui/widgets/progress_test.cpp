/*
 * Checks what a progress dialog lets through while long work runs: painting goes on, clicks are
 * thrown away and timers wait until it is gone. The test posts clicks and lets a timer fall due
 * while the dialog lives, first with SetPos and then with Run. After the block it counts what
 * arrived and makes sure that the canvas can be clicked again.
 */
#include "ui/widgets/progress_dialog.h"

#include <gtest/gtest.h>

#include <QPushButton>
#include <QThread>
#include <QTimer>

#include "ui/widgets/hand.h"

namespace {

// Counts its paintings instead of drawing; being a button, it also tells of clicks.
class Canvas : public QPushButton {
  public:
    int painted = 0;

  protected:
    void paintEvent(QPaintEvent*) override { ++painted; }
};

// Posted, as the window system's events are.
void PostClick(QWidget* widget) {
    // On the heap because postEvent takes ownership and deletes them after delivery.
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
        QApplication::postEvent(
            widget, new QMouseEvent(type, QPointF(3, 3), widget->mapToGlobal(QPointF(3, 3)), Qt::LeftButton,
                                    type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton,
                                    Qt::NoModifier));
}

TEST(Progress, WindowsPaintButNothingElseStarts) {
    Canvas canvas;
    int clicks = 0, timers = 0;
    QObject::connect(&canvas, &QPushButton::clicked, [&clicks] { ++clicks; });
    canvas.resize(100, 50);
    canvas.show();
    QApplication::processEvents();
    // Due after 1 ms, long before the first SetPos, so it would fire in the loop if timers were
    // let through.
    QTimer::singleShot(1, &canvas, [&timers] { ++timers; });
    {
        CProgressDlg progress(&canvas);
        const int before = canvas.painted;
        for (int i = 0; i < 5; ++i) {
            canvas.update();
            PostClick(&canvas);
            QThread::msleep(20);
            progress.SetPos(20 * i);
        }
        EXPECT_GE(canvas.painted, before + 4);
        PostClick(&canvas);

        bool done = false;
        // Run returns only when the work is done, so done can be a local variable.
        progress.Run([&done] {
            QThread::msleep(100);
            done = true;
        });
        EXPECT_TRUE(done);
        // No SetPos or Run follows, so this click has to be dropped as the dialog goes.
        PostClick(&canvas);
        EXPECT_EQ(timers, 0);
    }
    // Gives the timer up to half a second, but stops as soon as it has fired.
    for (int i = 0; i < 100 && timers == 0; ++i) {
        QThread::msleep(5);
        QApplication::processEvents();
    }
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(timers, 1) << "put off, not lost";
    hand::Click(&canvas, {3, 3});
    EXPECT_EQ(clicks, 1);
}

}  // namespace
