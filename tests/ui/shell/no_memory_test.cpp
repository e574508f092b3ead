/*
 * Makes memory run out in a stroke, a command, a change of size and a plain event, and checks what
 * the user is told. Told runs the work, answers the message box with Ok and returns its text.
 * After a failed stroke or resize the picture has to be as it was.
 */
#include <new>

#include "core/process_memory.h"
#include "ui/dialogs.h"
#include "ui/tools/stroke_tool.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kWhite = 0xffffffff;

// Has memory for the left half of the picture only.
class HungryTool : public StrokeTool {
  public:
    using StrokeTool::StrokeTool;

  protected:
    QString StepName() const override { return u"画"_s; }
    bool Begin(const CanvasEvent&) override { return true; }
    QRect Dab(QPoint point) override {
        // A drag from 5 to 90 begins well and fails on the way, so there are painted pixels to
        // take back.
        if (point.x() > 50) throw std::bad_alloc();
        Layer().picture.setPixel(point, 0xff000000);
        return {point, point};
    }
};

struct NoMemory : ::testing::Test {
    NoMemory() { p.Add(NewPicture(100, 20, kWhite)); }
    QString Told(const std::function<void()>& work) {
        QString text;
        Answer({Reply(QMessageBox::Ok, &text)}, work);
        return text;
    }
    Program p;
};

TEST_F(NoMemory, AStrokeIsGivenUpAndTheToolGoesOn) {
    p.View().SetTool(std::make_unique<HungryTool>(p.View()));
    EXPECT_EQ(Told([&] { p.Drag({{5, 5}, {90, 5}, {95, 5}}); }), Status::NoMemory().Reason());
    EXPECT_EQ(p.Pixel(5, 5), kWhite);
    EXPECT_EQ(p.Layer().steps.size(), 1u);
    p.Click({5, 5});
    EXPECT_EQ(p.Layer().steps.size(), 2u);
}

TEST_F(NoMemory, ACommandSaysSo) {
    p.frame.Commands().Handle(kAbout, [](const CommandContext&) { throw std::bad_alloc(); });
    EXPECT_EQ(Told([&] { p.frame.Commands().Run(kAbout); }), Status::NoMemory().Reason());
}

TEST_F(NoMemory, ASizeThatWouldTakeTheLastOfItIsRefused) {
    // Freed first, so that the new size can't be met from memory the store still holds.
    PictureStore::OfThisProcess().FreeMemory();
    const AddressLimit tight(500);
    QString told;
    const auto ask = [](QDialog& dialog) {
        QLineEdit* height = dialog.findChild<QLineEdit*>();
        height->selectAll();
        // In proportion, a height of 4000 makes a 100 by 20 picture 20000 wide, and 20000 * 4000
        // pixels of 4 bytes are 320 MB.
        QTest::keyClicks(height, u"4000"_s);  // 320 MB
        Accept(dialog);
        // Closes the dialog in case Accept left it open.
        Reject(dialog);
    };
    Choose(p, kImageSize, {ask, Reply(QMessageBox::Ok, &told)});
    EXPECT_EQ(told, Status::NoMemory().Reason());
    EXPECT_EQ(p.Layer().picture.size(), QSize(100, 20));
}

TEST_F(NoMemory, AnywhereElseTheUserIsToldOnceToSave) {
    // A plain event: on the way of keys and clicks the toolkit loses a few bytes when an exception passes.
    struct : QObject {
        void customEvent(QEvent*) override { throw std::bad_alloc(); }
    } greedy;
    const auto failTwice = [&] {
        QEvent event(QEvent::User);
        for (int i = 0; i < 2; ++i) QApplication::sendEvent(&greedy, &event);
        QTest::qWait(50);
    };
    EXPECT_EQ(Told(failTwice), kMemoryMessage);
}

}  // namespace
