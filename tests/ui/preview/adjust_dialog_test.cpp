/*
 * Checks that an adjustment dialog shows its effect on the layer while it is open, yet records it
 * only on OK. Tests open a dialog by a command, or through the small Fill adjustment, move its
 * rows and wait for the preview to reach the layer. Then they compare pixels and the number of
 * steps, which is one for an untouched layer. Fill's static members are shared by the tests in
 * this file, so a test that changes them puts them back at its end.
 */
#include "ui/preview/adjust_dialog.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <thread>

#include "ui/adjust/adjust_commands.h"
#include "ui/adjust_hand.h"
#include "ui/canvas/tool_settings.h"
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kGray = 0xff646464, kWhite = 0xffffffff;
const QString kBrightness = u"亮度"_s;

// A picture with a little of everything, hidden colours included.
QImage Photo() {
    QImage picture = NewPicture(60, 40, kGray);
    for (int x = 0; x < 60; ++x) picture.setPixel(x, 0, qRgba(x, 200 - x, 7 * x % 256, 4 * x));
    return picture;
}

TEST(AdjustDialog, ShowsWhileSlidingAndGivesEveryByteBack) {
    const std::vector<std::pair<const char*, std::function<void(OpenDialog&)>>> ways = {
        {"cancel", [](OpenDialog& open) { open.Click(u"取消"_s); }},
        {"escape", [](OpenDialog& open) { hand::Key(open.dialog, Qt::Key_Escape); }},
        {"close box", [](OpenDialog& open) { open.dialog->close(); }},
        {"at once",
         [](OpenDialog& open) {  // with a preview still on its way
             open.Slide(kBrightness, false);
             open.Click(u"取消"_s);
         }},
    };
    Program program;
    program.Add(Photo());
    // A deep copy, so that nothing written into the layer's own buffer can reach it.
    const QImage before = program.Layer().picture.copy();
    for (const auto& [way, leave] : ways) {
        SCOPED_TRACE(way);
        program.frame.Commands().Run(kAdjustBrightness);
        OpenDialog open(program);
        ASSERT_TRUE(open);
        open.Slide(kBrightness, true);
        // The slider's upper end adds 100 to the gray: 0x64 is 100, and 0xc8 is 200.
        EXPECT_TRUE(Soon([&] { return program.Pixel(5, 5) == 0xffc8c8c8; }));
        EXPECT_EQ(program.Layer().steps.size(), 1u);
        leave(open);
        EXPECT_TRUE(Soon([&] { return !open.dialog; })) << "closed and gone";
        // Leaves time for a late preview result to arrive, which the next comparison would then
        // catch.
        QTest::qWait(50);
        EXPECT_EQ(program.Layer().picture, before);
        EXPECT_EQ(program.Layer().steps.size(), 1u);
    }
}

TEST(AdjustDialog, OkRecordsOneStepInsideTheSelectionAlone) {
    Program program;
    program.Add(Photo());
    // Starts five rows above the picture, so only rows 0 to 19 and columns 10 to 29 are inside.
    program.Layer().selection.SelectRect(QRect(10, -5, 20, 25), Combine::New, SelectionBounds({60, 40}));
    const QImage before = program.Layer().picture.copy();
    program.frame.Commands().Run(kAdjustBrightness);
    OpenDialog open(program);
    open.Slide(kBrightness, false);
    EXPECT_TRUE(Soon([&] { return program.Pixel(15, 5) == 0xff000000; }));

    open.Click(u"预览"_s);
    EXPECT_EQ(program.Layer().picture, before) << "the box shows what it was";
    open.Click(u"预览"_s);
    EXPECT_TRUE(Soon([&] { return program.Pixel(15, 5) == 0xff000000; }));
    // The third click leaves the preview switched off, so OK has to work out the result itself
    // instead of keeping what is shown.
    open.Click(u"预览"_s);
    open.Type(kBrightness,
              u"500"_s);  // the limit applies when the entry is finished, here by the click on OK
    open.Click(u"确定"_s);
    EXPECT_TRUE(Soon([&] { return !open.dialog; }));
    ASSERT_EQ(program.Layer().steps.size(), 2u);
    EXPECT_EQ(program.Layer().steps[1].name, u"亮度/对比度_图层0"_s);
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 60; ++x) {
            if (x >= 10 && x < 30 && y < 20) {
                // The top row has its own colours and so no common result; only the plain gray
                // rows below can be compared with 200. Outside the selection every pixel, the top
                // row included, has to be as before.
                ASSERT_TRUE(y == 0 || program.Pixel(x, y) == 0xffc8c8c8) << x << ", " << y;
            } else {
                ASSERT_EQ(program.Pixel(x, y), before.pixel(x, y)) << x << ", " << y;
            }
        }
    program.frame.Commands().Run(kUndo);
    EXPECT_EQ(program.Layer().picture, before);

    // Typed and confirmed in one go, before anything could be shown.
    program.frame.Commands().Run(kAdjustBrightness);
    OpenDialog again(program);
    again.Type(kBrightness, u"-100"_s);
    QTest::keyClick(again.Row(kBrightness)->findChild<QDoubleSpinBox*>(), Qt::Key_Return);
    EXPECT_TRUE(Soon([&] { return !again.dialog; }));
    EXPECT_EQ(program.Pixel(15, 5), 0xff000000);
    // The undone step was replaced by the new one, not kept beside it.
    EXPECT_EQ(program.Layer().steps.size(), 2u);
}

// A dialog as others write them, with what a test wants of its work.
struct Fill {
    int level = 10;
    static inline std::atomic<int> slowness = 0;  // milliseconds
    static inline std::atomic<int> runs = 0;
    static inline std::atomic<bool> hasMemory = true;

    void Rows(BoundForm& form) { form.Number(u"值"_s, level, 0, 255); }
    void Apply(QImage& picture) const {
        // Counts a run before it can sleep or fail, and throws before the picture is touched.
        ++runs;
        std::this_thread::sleep_for(std::chrono::milliseconds(slowness));
        if (!hasMemory) throw std::bad_alloc();
        picture.fill(qRgb(level, level, level));
    }
};
// The dialog is modeless, so the test goes on while it is open.
void OpenFill(Program& program) {
    OpensDialog<Fill>({.title = u"填"_s, .step = u"填"_s, .modeless = true})(
        {program.frame, &program.Document(), &program.View()});
}
QRgb Level(int level) {
    return qRgb(level, level, level);
}

TEST(AdjustDialog, SavingAsksOnlyAboutAPreviewThatShowsAndLetsItGoOn) {
    Program program;
    // The same gray as Fill's starting level, so the first preview changes nothing and the first
    // save has to go through without a question.
    program.Add(NewPicture(8, 8, Level(10)));
    program.frame.SetSaver([](CVEMODoc&) { return SaveResult::Cancelled; });
    OpenFill(program);
    OpenDialog open(program);
    EXPECT_TRUE(Soon([&] { return !PreviewSession::ShowsUnrecorded(program.Document()); }));
    Choose(program, kFileSave);
    open.Slide(u"值"_s, true);
    // Now the slider asks for 255, so one question comes. The saver cancels in any case, and
    // afterwards the preview has to appear with its box still ticked.
    Choose(program, kFileSave, {Reply(QMessageBox::Ok)});
    EXPECT_TRUE(Soon([&] { return program.Pixel(3, 3) == Level(255); }));
    EXPECT_TRUE(open.dialog->findChild<QCheckBox*>()->isChecked());
}

TEST(AdjustDialog, NoOtherPreviewGetsIntoItsStep) {
    Program program;
    program.Add(NewPicture(8, 8, kGray));
    CVEMODoc& document = program.Document();
    PreviewSession other(document);
    OpenFill(program);
    const OpenDialog open(program);
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(8, 8, kGray)), u"+"_s);
    // Connected after the layer was added, so that adding it does not set this off. From here a
    // change of selection announced while OK is at work makes the other session paint white.
    QObject::connect(&document, &CVEMODoc::SelectionChanged, &other,
                     [&] { other.Run([](QImage& picture) { picture.fill(kWhite); }); });
    open.Click(u"确定"_s);
    other.Cancel();
    // Going back and forward brings the picture out of the recorded steps, where white taken in by
    // mistake would show.
    Choose(program, kStepBack);
    Choose(program, kStepForward);
    EXPECT_EQ(document.Layer(0).picture.pixel(3, 3), Level(10));
}

TEST(AdjustDialog, ASecondOneLeavesTheFirstToBeSeen) {
    Program program;
    program.Add(Photo());
    OpenFill(program);
    const OpenDialog first(program);
    program.frame.Commands().Run(kAdjustExposure);
    const OpenDialog second(program);
    ASSERT_NE(first.dialog, second.dialog);
    // The second window has to open beside the first, without covering any part of it.
    EXPECT_FALSE(first.dialog->geometry().intersects(second.dialog->geometry()));
}

TEST(AdjustDialog, SlowWorkNeverHoldsTheHandUp) {
    Program program;
    program.Add(Photo());
    Fill::slowness = 100;
    OpenFill(program);
    OpenDialog open(program);
    // Set after opening, so that a run for the first preview started by then is not counted.
    Fill::runs = 0;
    QElapsedTimer time;
    time.start();
    // Each notch adds one, so the level goes from 10 to 60. Done one after another, fifty runs
    // would take five seconds.
    for (int i = 0; i < 50; ++i) hand::Wheel(open.Row(u"值"_s)->findChild<CReleaseSliderCtrl*>(), 1);
    EXPECT_LT(time.elapsed(), 1000) << "each of the fifty alone takes a tenth of a second";
    EXPECT_TRUE(Soon([&] { return program.Pixel(5, 5) == Level(60); })) << "the last one is what is seen";
    // Values overtaken by a newer one have to be skipped; a run for each notch would make fifty.
    EXPECT_LE(Fill::runs, 15);

    Fill::slowness = 600;  // long enough for the progress window
    const auto* box = open.dialog->findChild<QCheckBox*>();
    hand::Wheel(open.Row(u"值"_s)->findChild<CReleaseSliderCtrl*>(), 1);
    EXPECT_TRUE(Soon([&] { return box->text() == u"预览（正在计算）"_s; }));
    EXPECT_TRUE(Soon([&] { return box->text() == u"预览"_s; }));
    // No waiting is needed, because the label has already said that the work is over.
    EXPECT_EQ(program.Pixel(5, 5), Level(61));
    open.Type(u"值"_s, u"77"_s);
    open.Click(u"确定"_s);
    // Read directly after the click, so OK must not return before the typed value has been worked
    // out, slow as it is.
    EXPECT_EQ(program.Pixel(5, 5), Level(77));
    EXPECT_EQ(program.Layer().steps.size(), 2u);
    Fill::slowness = 0;
}

TEST(AdjustDialog, WithoutMemoryNothingIsLostAndItCanBeTriedAgain) {
    Program program;
    program.Add(Photo());
    const QImage before = program.Layer().picture.copy();
    Fill::hasMemory = false;
    OpenFill(program);
    OpenDialog open(program);
    // One reply is ready for the message about the failed work. The dialog has to stay open after
    // it, or there would be nothing to try again with.
    Answer({Reply(QMessageBox::Ok)}, [&] { open.Click(u"确定"_s); });
    EXPECT_EQ(program.Layer().picture, before);
    EXPECT_EQ(program.Layer().steps.size(), 1u);
    ASSERT_TRUE(open.dialog && open.dialog->isVisible());
    Fill::hasMemory = true;
    open.Click(u"确定"_s);
    EXPECT_EQ(program.Pixel(5, 5), Level(10));
    EXPECT_EQ(program.Layer().steps.size(), 2u);
}

TEST(AdjustDialog, AnotherCommandGetsTheLayerWithoutThePreview) {
    Program program;
    program.Add(NewPicture(60, 40, kWhite));
    OpenFill(program);
    OpenDialog open(program);
    ASSERT_TRUE(Soon([&] { return program.Pixel(5, 5) == Level(10); }));
    // The layer has its dialog already, so asking again must not open another.
    OpenFill(program);
    EXPECT_EQ(program.frame.findChildren<AdjustDialog*>().size(), 1) << "one for each layer is enough";

    program.frame.Tools().Choose(kToolBrush);
    program.frame.Tools().SetDefaultColors();
    program.Options().brush.spacing = 10;
    program.Click({30, 20});
    // The dab turns white into a middle gray. Over the preview's gray of 10, dark paint could not
    // give 128.
    EXPECT_EQ(program.Pixel(30, 20), Level(128)) << "painted on the picture, not on the preview";
    // The starting state and the stroke; the preview that was put back has left no step.
    EXPECT_EQ(program.Layer().steps.size(), 2u);

    // Whoever moves a value goes on, from what is there now; undo then takes the preview away first.
    open.Slide(u"值"_s, true);
    // The slider's end is 255, so the preview fills everything with white and covers the dab too.
    EXPECT_TRUE(Soon([&] { return program.Pixel(5, 5) == kWhite && program.Pixel(30, 20) == kWhite; }));
    program.frame.Commands().Run(kUndo);
    EXPECT_EQ(program.Pixel(30, 20), kWhite);
    open.Click(u"取消"_s);
    program.frame.Commands().Run(kStepForward);
    // Cancelling after the undo must not bring back an older picture or cut off the undone stroke.
    EXPECT_EQ(program.Pixel(30, 20), Level(128));
    EXPECT_EQ(program.Layer().steps.size(), 2u);
}

TEST(AdjustDialog, BelongsToItsLayerAndClosesWithIt) {
    Program program;
    program.Add(NewPicture(60, 40, kWhite), u"first"_s);
    CVEMODoc& first = program.Document();
    first.AddLayer(std::make_unique<CLayerImage>(NewPicture(20, 20, kWhite), u"upper"_s), u"+"_s);
    OpenFill(program);
    OpenDialog open(program);
    ASSERT_TRUE(Soon([&] { return program.Pixel(5, 5) == Level(10); }));

    program.Add(NewPicture(30, 30, kWhite), u"second"_s);
    // The dialog is only hidden, with its work kept, until its own document is in front again.
    EXPECT_FALSE(open.dialog->isVisible()) << "another document is in front";
    program.frame.Activate(&first);
    EXPECT_TRUE(open.dialog->isVisible());

    first.SetCurrentLayer(0);
    // Making another layer current takes the preview off the upper one but leaves the dialog open.
    // OK then still has to record on the upper layer and leave the bottom one alone.
    EXPECT_EQ(first.Layer(1).picture.pixel(5, 5), kWhite);
    open.Click(u"确定"_s);
    EXPECT_EQ(first.Layer(1).picture.pixel(5, 5), Level(10));
    EXPECT_EQ(first.Layer(1).steps.size(), 2u);
    EXPECT_EQ(first.Layer(0).steps.size(), 1u);

    // This dialog closes when layer 1 is deleted below, so OK must have made that layer current
    // again.
    OpenFill(program);
    OpenDialog second(program);
    ASSERT_TRUE(second);
    ASSERT_TRUE(first.DeleteLayer(1));
    EXPECT_TRUE(Soon([&] { return !second.dialog; })) << "its layer is gone";

    OpenFill(program);
    OpenDialog third(program);
    ASSERT_TRUE(Soon([&] { return program.Pixel(5, 5) == Level(10); }));
    // Slow enough that the document is closed while a preview is still being worked out.
    Fill::slowness = 50;
    third.Slide(u"值"_s, true);
    program.frame.CloseWithoutAsking(&first);
    EXPECT_TRUE(Soon([&] { return !third.dialog; })) << "its document is gone";
    Fill::slowness = 0;
}

}  // namespace
