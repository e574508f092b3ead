/*
 * Checks work that takes long: that a newer value or the Escape key ends it, that it leaves the
 * layer as it was, and that messages wait for it. Endless changes stand in for slow ones, and they
 * leave their loops only by the exception thrown when they are given up. Each change spoils the
 * picture first, so a later comparison shows whether the layer was really kept from it.
 */
#include <QThread>
#include <QThreadPool>

#include "no_threads.h"
#include "ui/adjust_hand.h"
#include "ui/dialogs.h"
#include "ui/preview/changes_layer.h"
#include "ui/widgets/progress_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kWhite = 0xffffffff, kBlue = 0xff0000ff;

// Is half done at once, and ends only when it is given up.
void Endless(QImage& picture) {
    picture.fill(0);
    // One of two parts done makes the 50 percent the first test waits for. Advance(0) adds nothing
    // to that, but it is the only way out of the loop.
    WorkPass pass(2);
    pass.Advance();
    for (;; QThread::msleep(1)) pass.Advance(0);
}

TEST(SlowWork, ANewValueEndsTheWorkOnTheOldOne) {
    Program program;
    program.Add(NewPicture(20, 20, kWhite));
    LivePreview preview(program.Document());
    int percent = 0;
    QObject::connect(&preview, &LivePreview::Progressed, [&](int now) { percent = now; });
    preview.Show(Endless);
    ASSERT_TRUE(Soon([&] { return percent == 50; }));
    EXPECT_EQ(QThreadPool::globalInstance()->activeThreadCount(), 0);  // the window is painted there
    // Blue can appear only if the endless work is given up for it.
    preview.Show([](QImage& picture) { picture.fill(kBlue); });
    EXPECT_TRUE(Soon([&] { return program.Pixel(0, 0) == kBlue; }));
}

TEST(SlowWork, NeedsNoNewThread) {
    Program program;
    program.Add(NewPicture(900, 600, kWhite));
    // Made after the program is up, so that only the commands and the painting have to manage
    // without new threads.
    const NoThreads none;
    Choose(program, kRotateClockwise);
    Choose(program, kAdjustInvert);
    program.frame.repaint();
    EXPECT_EQ(program.Layer().picture.size(), QSize(600, 900));
    EXPECT_EQ(program.Pixel(0, 0), qRgb(0, 0, 0));
}

TEST(SlowWork, ACommandCanBeGivenUpAndLeavesNothing) {
    Program program;
    program.Add(NewPicture(20, 20, kWhite));
    // Timers wait while the work runs; calls from another thread don't.
    const auto pressEscape = [] {
        // Calls may come before the progress window is there; the cast then gives null and a later
        // call tries again.
        if (auto* progress = qobject_cast<CProgressDlg*>(QApplication::activeModalWidget()))
            QTest::keyClick(progress, Qt::Key_Escape);
    };
    const auto change = [&](QImage& picture) {
        picture.fill(0);
        for (;; QThread::msleep(20)) {
            // The only way out of this loop. The call after it is handed to the main thread every
            // 20 milliseconds, so Escape is pressed until it takes effect.
            StopIfGivenUp();
            QMetaObject::invokeMethod(qApp, pressEscape);
        }
    };
    Answer({}, [&] {
        EXPECT_FALSE(ChangeLayer({program.frame, &program.Document(), &program.View()}, u"x"_s, change));
    });
    EXPECT_EQ(program.Layer().picture, NewPicture(20, 20, kWhite));
    EXPECT_EQ(program.Layer().steps.size(), 1u);
}

TEST(SlowWork, ALongStrokeOfAChangingBrushCanBeGivenUp) {
    Program program;
    program.Add(NewPicture(600, 400, kWhite));
    program.frame.Tools().SetForeground(kBlue);
    program.frame.Tools().SetDefaultColors();
    program.Options().m_nBrushSize = 100;
    program.Options().brush.changeAngle = true;
    program.frame.Tools().Choose(kToolBrush);
    struct GivesUp : QObject {
        bool eventFilter(QObject* watched, QEvent* event) override {
            // Once the progress window is painted it is surely up. The key is queued, since
            // closing the window in the middle of its own paint event would be too early.
            if (auto* progress = qobject_cast<CProgressDlg*>(watched);
                progress && event->type() == QEvent::Paint)
                QMetaObject::invokeMethod(
                    progress, [=] { QTest::keyClick(progress, Qt::Key_Escape); }, Qt::QueuedConnection);
            return false;
        }
    } hand;
    qApp->installEventFilter(&hand);
    std::vector<QPoint> way;
    // Goes from side to side 199 times, about 119,000 pixels in all, which is long enough for the
    // progress window to come up.
    for (int i = 0; i < 200; ++i) way.push_back({i % 2 * 600, i});
    program.Drag(way);
    EXPECT_EQ(program.Layer().picture, NewPicture(600, 400, kWhite));
    EXPECT_EQ(program.Layer().steps.size(), 1u);
    qApp->removeEventFilter(&hand);
    // A short stroke afterwards shows that the brush still works and records its step.
    program.Drag({{100, 100}, {110, 100}});
    EXPECT_EQ(program.Layer().steps.size(), 2u);
}

TEST(SlowWork, WantOfMemoryInARowIsOneMessage) {
    Program program;
    program.Add(NewPicture(20, 200, kWhite));
    const auto change = [](QImage& picture) {
        picture.fill(0);
        // Any of the 200 rows may fail, but only one reply is prepared and only one message may
        // come.
        ForEachRow(200, [](int) { throw std::bad_alloc(); });
    };
    QString said;
    Answer({Reply(QMessageBox::Ok, &said)}, [&] {
        ChangeLayer({program.frame, &program.Document(), &program.View()}, u"x"_s, change);
    });
    EXPECT_EQ(said, Status::NoMemory().Reason());
    EXPECT_EQ(program.Layer().picture, NewPicture(20, 200, kWhite));
    EXPECT_EQ(program.Layer().steps.size(), 1u);
}

TEST(SlowWork, AMessageWaitsUntilItIsOver) {
    Program program;
    Answer({Reply(QMessageBox::Ok)}, [&] {
        {
            CProgressDlg progress(&program.frame);
            program.frame.Tell(u"x"_s);
            QTest::qWait(50);
            EXPECT_EQ(QApplication::activeModalWidget(), &progress);
        }
        QTest::qWait(200);
    });
}

}  // namespace
