#include <QThread>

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
    preview.Show([](QImage& picture) { picture.fill(kBlue); });
    EXPECT_TRUE(Soon([&] { return program.Pixel(0, 0) == kBlue; }));
}

TEST(SlowWork, ACommandCanBeGivenUpAndLeavesNothing) {
    Program program;
    program.Add(NewPicture(20, 20, kWhite));
    // Timers wait while the work runs; calls from another thread don't.
    const auto pressEscape = [] {
        if (auto* progress = qobject_cast<CProgressDlg*>(QApplication::activeModalWidget()))
            QTest::keyClick(progress, Qt::Key_Escape);
    };
    const auto change = [&](QImage& picture) {
        picture.fill(0);
        for (;; QThread::msleep(20)) {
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

TEST(SlowWork, WantOfMemoryInARowIsOneMessage) {
    Program program;
    program.Add(NewPicture(20, 200, kWhite));
    const auto change = [](QImage& picture) {
        picture.fill(0);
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
