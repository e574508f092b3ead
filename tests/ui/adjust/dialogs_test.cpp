/*
 * Follows adjustment dialogs through whole sessions: previews that come and go, other tools and
 * documents used beside an open dialog, eyedroppers that hide it, and what OK or Cancel leaves
 * behind. The fixture keeps one program; Open runs a command and takes hold of its dialog, the
 * helpers work its controls, and Confirm clicks OK and waits until it is gone. Previews arrive
 * with a delay, so a test waits with Becomes or Soon before it reads a preview pixel. History
 * steps are counted to tell a recorded change from one that is merely shown.
 */
#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>

#include "core/base/folders.h"
#include "core/pictures.h"
#include "core/transform/rescale.h"
#include "ui/adjust_hand.h"
#include "ui/dialogs.h"
#include "ui/widgets/curve_box.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QRgb Gray(int level) {
    return qRgb(level, level, level);
}

QImage Motley() {
    QImage picture = NewPicture(64, 64);
    // The factor is odd, so the 4096 products modulo 2^32 all differ, in opacity as well as in
    // colour.
    for (int i = 0; i < 64 * 64; ++i) picture.setPixel(i % 64, i / 64, i * 2654435761u);
    return picture;
}

// One colour, with another in the top left pixel.
QImage Spotted(QRgb color, QRgb spot) {
    QImage picture = NewPicture(60, 40, color);
    picture.setPixel(0, 0, spot);
    return picture;
}

struct AdjustDialogs : testing::Test {
    // Runs after folder and program have been built, so it directs what is looked up under this
    // variable from now on, such as the saved options.
    AdjustDialogs() { qputenv("XDG_DATA_HOME", folder.path().toUtf8()); }

    OpenDialog Open(int command) {
        program.frame.Commands().Run(command);
        return OpenDialog(program);
    }
    static void Confirm(const OpenDialog& open) {
        // The dialog does not have to be gone when the click returns, hence the wait; it also lets
        // what OK sets off be finished.
        open.Click(u"确定"_s);
        EXPECT_TRUE(Soon([&] { return !open.dialog; }));
    }
    static void ChooseRow(const OpenDialog& open, int row) {
        auto* list = open.dialog->findChild<QComboBox*>();
        // setCurrentIndex does not send activated, which Qt keeps for a choice by the user, so it
        // is sent by hand.
        list->setCurrentIndex(row);
        emit list->activated(row);
    }
    static void Enter(const OpenDialog& open, const QString& label, int value) {
        open.Row(label)->findChild<QDoubleSpinBox*>()->setValue(value);
    }
    static void Push(const OpenDialog& open, const QString& text) { Press(text)(*open.dialog); }
    bool Becomes(int x, int y, QRgb color) {
        return Soon([&] { return program.Pixel(x, y) == color; });
    }

    // Declared before the program and therefore removed after it.
    QTemporaryDir folder;
    Program program;
};

TEST_F(AdjustDialogs, AtRestEveryByteStays) {
    program.Add(Motley());
    // How many rows of the dialog's first list are tried. With 1 the dialog is just opened and
    // confirmed.
    const std::pair<int, int> listRows[] = {
        {kAdjustLevels, 4},         {kAdjustCurves, 14},      {kAdjustHueSaturation, 4},
        {kAdjustExposure, 1},       {kAdjustChannelMixer, 1}, {kAdjustColor, 2},
        {kAdjustSelectiveColor, 2}, {kAdjustMatchColor, 1},   {kAdjustReplaceColor, 1}};
    for (const auto& [command, rows] : listRows)
        for (int row = 0; row < rows; ++row) {
            // The layer is never put back between rounds, so a single byte lost in one of them
            // would show in all that follow. OK records a step even when nothing has changed.
            const size_t steps = program.Layer().steps.size();
            const OpenDialog open = Open(command);
            ASSERT_TRUE(open) << command;
            if (row > 0) ChooseRow(open, row);
            Confirm(open);
            ASSERT_EQ(PixelsOf(program.Layer().picture), PixelsOf(Motley())) << command << ' ' << row;
            EXPECT_EQ(program.Layer().steps.size(), steps + 1);
        }
}

TEST_F(AdjustDialogs, LevelsLeaveNoTraceInWhatIsDoneBesideThem) {
    program.Add(NewPicture(60, 40, Gray(100)));
    // Kept because the second picture added below becomes the current one, and program.Layer()
    // then no longer means this document.
    CVEMODoc& first = program.Document();
    const OpenDialog open = Open(kAdjustLevels);
    auto* bar = open.dialog->findChild<CGradientCtrl*>();
    bar->SetSelIndex(0);
    // Must do nothing: the bar still has its three stops afterwards.
    hand::Key(bar, Qt::Key_Delete);
    hand::Key(bar, Qt::Key_End);  // the black stop halts before the white one
    EXPECT_EQ(bar->GetGradient().GetPegCount(), 3);
    EXPECT_EQ(open.Row(u"黑"_s)->Int(), 253);
    EXPECT_TRUE(Becomes(5, 5, Gray(0)));

    // The stroke has to be painted on the layer itself, not on the preview, which is black. If the
    // preview were recorded with it, undo would not give back an even grey of 100.
    program.frame.Tools().Choose(kToolBrush);
    program.Drag({{10, 10}, {30, 10}});
    ASSERT_EQ(program.Layer().steps.size(), 2u);
    program.frame.Commands().Run(kUndo);
    EXPECT_EQ(program.Layer().picture, NewPicture(60, 40, Gray(100)));

    // The dialog lives on beside the brush: a new value brings the preview back, and grey 100 at a
    // black point of 100 turns to 0.
    Enter(open, u"黑"_s, 100);
    EXPECT_TRUE(Becomes(5, 5, Gray(0)));
    program.Add(NewPicture(9, 9, Gray(90)));
    // Cancelling has to restore the document the dialog was opened for, though another is current,
    // and leave that other one alone.
    open.dialog->reject();
    EXPECT_EQ(first.CurrentLayer().picture, NewPicture(60, 40, Gray(100)));
    EXPECT_EQ(program.Pixel(5, 5), Gray(90));
}

TEST_F(AdjustDialogs, EyedropperSeesTheOriginalAndAlwaysComesBack) {
    program.Add(Spotted(Gray(100), qRgb(64, 128, 192)));
    const OpenDialog open = Open(kAdjustLevels);
    // The first two ways pick the spot, the others end the eyedropper without a pick and must keep
    // the correction already there. Running the command again has to bring back the hidden dialog,
    // not open a second one.
    const std::function<void()> ways[] = {
        [&] {
            program.Click({0, 0});
        },
        [&] {
            program.Click({0, 0});
        },  // again, over the preview
        [&] {
            program.Click({-5, -5});
        },
        [&] { hand::Key(&program.View(), Qt::Key_Escape); },
        [&] { program.frame.Tools().Choose(kToolBrush); },
        [&] { program.frame.Commands().Run(kAdjustLevels); },
    };
    for (const auto& way : ways) {
        Push(open, u"灰场"_s);
        EXPECT_FALSE(open.dialog->isVisible());
        way();
        ASSERT_TRUE(open.dialog->isVisible());
        EXPECT_FALSE(program.View().IsToolLent());
        // Picking (64, 128, 192) as grey scales each channel so that the spot comes to 128: 100 *
        // 128 / 64 = 200, 100 and 100 * 128 / 192 = 67. Read from the preview, where the spot is
        // already grey, a second pick would lose the cast and fail here.
        EXPECT_TRUE(Becomes(5, 5, qRgb(200, 100, 67)));
    }
    EXPECT_EQ(program.frame.findChildren<AdjustDialog*>().size(), 1);
    // The dialog is hidden and waiting for a click when its document closes; it has to go as well.
    Push(open, u"黑场"_s);
    program.frame.CloseWithoutAsking(&program.Document());
    EXPECT_TRUE(Soon([&] { return !open.dialog; }));
}

TEST_F(AdjustDialogs, TheSecondClickOfADoubleClickThatPicksPaintsNothing) {
    program.Add(NewPicture(60, 40, Gray(80)));
    program.frame.Tools().Choose(kToolBrush);
    const OpenDialog open = Open(kAdjustLevels);
    Push(open, u"灰场"_s);
    program.DoubleClick({30, 20});
    EXPECT_EQ(program.Layer().steps.size(), 1u);
    open.Click(u"取消"_s);
    // The counterpart: without the eyedropper the same double click leaves two strokes, so the
    // single step above was no accident.
    program.DoubleClick({30, 20});
    EXPECT_EQ(program.Layer().steps.size(), 3u);
}

// Thin lines are no greys that a threshold or a few levels would take away.
TEST_F(AdjustDialogs, ASmallPreviewShowsWhatComesOut) {
    QImage page = NewPicture(1440, 960, Gray(255));
    // Every fourth column is grey 90. Reduced to a quarter first, an even mean of four columns
    // would be (90 + 3 * 255) / 4 = 214, above the threshold, and the lines would vanish. The
    // preview has to be computed first and reduced afterwards.
    for (int i = 0; i < 1440 * 960; ++i)
        if (i % 1440 % 4 == 0) page.setPixel(i % 1440, i / 1440, Gray(90));
    for (const QRect& selected : {QRect(), QRect(0, 0, 720, 960)}) {
        program.Add(page);
        if (!selected.isNull()) program.Layer().selection.SelectRect(selected, Combine::New, page.rect());
        for (const int command : {kAdjustThreshold, kAdjustPosterize}) {
            const OpenDialog open = Open(command);
            // Taken before OK, since the view goes away with the dialog.
            const QImage shown = open.dialog->findChild<PictureView*>()->Picture();
            Confirm(open);
            // In the reduced picture column 90 stands for 360 and 270 for 1080. With the left half
            // selected only the second lies outside and stays as it was.
            for (const int x : {90, 270}) {
                const QRgb real = Reduced(program.Layer().picture, {360, 240}).pixel(x, 100);
                EXPECT_EQ(shown.pixel(x, 100), real) << command << ' ' << x;
                EXPECT_EQ(real == Reduced(page, {360, 240}).pixel(x, 100), x == 270 && !selected.isNull());
            }
            // Puts the untouched page back for the next command.
            ASSERT_TRUE(program.Document().GoToHistoryStep(0, 0));
        }
    }
}

TEST_F(AdjustDialogs, ACurveOutlivesTheNextDialog) {
    program.Add(NewPicture(60, 40, Gray(80)));
    const OpenDialog open = Open(kAdjustCurves);
    auto* box = open.dialog->findChild<CurveBox*>();
    // The first number of a point is the level that comes out, the second the one that goes in. So
    // 80 gives 179, and the Up key raises that to 180.
    box->SetCurve(ControlCurve({{0, 0}, {179, 80}, {255, 255}}), 1);
    hand::Key(box, Qt::Key_Up);
    // The curve was bent before the green channel was chosen and now applies to it alone; red
    // stays at 80.
    ChooseRow(open, 2);
    Confirm(open);
    // Opening and cancelling another dialog right after OK must not take the curve's result back
    // with its own preview.
    Open(kAdjustBrightness).Click(u"取消"_s);
    EXPECT_NEAR(qGreen(program.Pixel(5, 5)), 180, 1);
    EXPECT_EQ(qRed(program.Pixel(5, 5)), 80);
    EXPECT_EQ(program.Layer().steps.back().name, u"统一的曲线调整_图层0"_s);
}

TEST_F(AdjustDialogs, AutomaticCorrectionsUseTheSavedOptions) {
    program.Add(GraysOf({50, 115, 180}));
    program.frame.Commands().Run(kAutoLevels);
    // The range 50 to 180 is stretched to 0 to 255: 115 becomes 65 * 255 / 130 = 127. Using the
    // options unchanged must not write a file.
    EXPECT_EQ(GreensOf(program.Layer().picture), (std::vector{0, 127, 255}));
    EXPECT_FALSE(QFile::exists(UserPath(u"colorgradpad.ini"_s)));

    const OpenDialog options = Open(kAutoOptions);
    Enter(options, u"修剪"_s, 60);
    Confirm(options);
    EXPECT_EQ(Open(kAutoOptions).Row(u"修剪"_s)->Int(), 60);
    // Black and white are present already, so it is the saved clip that takes 100 down to 0.
    program.Add(GraysOf({0, 100, 255}));
    program.frame.Commands().Run(kAutoColor);
    EXPECT_EQ(GreensOf(program.Layer().picture), (std::vector{0, 0, 255}));
}

TEST_F(AdjustDialogs, MixerKeepsTheValuesOfEachChannel) {
    program.Add(NewPicture(9, 9, qRgb(100, 101, 50)));
    const OpenDialog open = Open(kAdjustChannelMixer);
    Enter(open, u"绿色"_s, 100);
    // The green value belongs to the output channel it was entered for; the third row shows its
    // own, still 0.
    ChooseRow(open, 2);
    EXPECT_EQ(open.Row(u"绿色"_s)->Int(), 0);
    Enter(open, u"常数"_s, 50);
    ChooseRow(open, 0);
    EXPECT_EQ(open.Row(u"绿色"_s)->Int(), 100);
    // Switches the preview off; OK must apply the values all the same.
    open.Click(u"预览"_s);
    Confirm(open);
    // The constant 50 adds half of 255 to blue: 50 + 127 = 177.
    EXPECT_EQ(program.Pixel(5, 5), qRgb(50, 101, 177));
}

TEST_F(AdjustDialogs, ACornerOfTheCurveThatIsLiftedTakesBlackAlong) {
    program.Add(NewPicture(60, 40, Gray(0)));
    const OpenDialog open = Open(kAdjustCurves);
    auto* box = open.dialog->findChild<CurveBox*>();
    // Two points take in level 0, one giving 0 and the other 60. Black has to follow the lifted
    // one, while the drawn table still starts at 0.
    box->SetCurve(ControlCurve({{0, 0}, {60, 0}, {255, 255}}));
    emit box->Finished();
    EXPECT_TRUE(Soon([&] { return qGray(program.Pixel(5, 5)) > 50; }));
    EXPECT_EQ(box->Table()[0], 0) << "the line stays as it is";
}

TEST_F(AdjustDialogs, GradientIsSavedAndLoaded) {
    program.Add(NewPicture(60, 40, Gray(0)));
    const OpenDialog open = Open(kAdjustGradientMap);
    EXPECT_TRUE(Becomes(5, 5, qRgb(255, 0, 0)));
    const QString path = folder.filePath(u"a.cip"_s);
    Answer({ChooseFile(path)}, [&] { Push(open, u"保存"_s); });
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    EXPECT_EQ(
        file.readAll().mid(36),
        QByteArray::fromHex(
            "03000000 FF0000FF 00000000 00000000 0000FFB4 6666E63E 00000000 00FF0078 0000803F 00000000"));

    auto* strip = open.dialog->findChild<CGradientCtrl*>();
    // Selecting the stop again makes the control show what was stored, which must be the
    // percentage entered in the round before. Rounding is the danger: 50 percent is 127.5 of 255,
    // and if 127 is stored it reads back as 49.8, which has to show as 50.
    for (int opacity = 100; opacity >= 0; --opacity) {
        strip->SetSelIndex(0);
        emit strip->SelectionChanged(0);
        ASSERT_EQ(open.Row(u"不透明度"_s)->Int(), std::min(opacity + 1, 100));
        Enter(open, u"不透明度"_s, opacity);
    }
    // At opacity 0 the picture's own black shows through the first stop.
    EXPECT_TRUE(Becomes(5, 5, Gray(0)));
    Answer({ChooseFile(path)}, [&] { Push(open, u"载入"_s); });
    EXPECT_TRUE(Becomes(5, 5, qRgb(255, 0, 0)));
}

TEST_F(AdjustDialogs, GradientFollowsADrawnLineInsideTheSelection) {
    program.Add(NewPicture(100, 100, Gray(255)));
    const OpenDialog open = Open(kAdjustGradientMap);
    ChooseRow(open, 4);
    // Pixel (50, 70) lies 40 rows off the line and must be white: after the plain filling further
    // down, this shows that the drawn line has replaced it.
    const auto draw = [&] {
        Push(open, u"手工应用"_s);
        program.Drag({{10, 30}, {50, 30}, {90, 30}});
        EXPECT_TRUE(Soon([&] { return program.Pixel(50, 30) != Gray(255); }));
        EXPECT_EQ(program.Pixel(50, 70), Gray(255));
    };
    draw();
    // Paused, it stays away whatever becomes of the selection.
    program.Document().PutBackPreviews();
    program.Document().TellSelectionChanged();
    EXPECT_FALSE(PreviewSession::ShowsUnrecorded(program.Document()));
    // Pressed a second time the button ends drawing by hand, and the gradient fills the whole
    // layer again.
    Push(open, u"手工应用"_s);
    EXPECT_TRUE(Soon([&] { return program.Pixel(50, 70) != Gray(255); }));
    draw();
    program.Layer().selection.SelectRect(QRect(40, 25, 60, 75), Combine::New, program.Layer().Bounds());
    program.Document().TellSelectionChanged();
    Confirm(open);
    EXPECT_NE(program.Pixel(50, 30), Gray(255));
    // The first point is on the line but left of the selection, the second inside the selection
    // but 25 rows off the line.
    for (const QPoint beside : {QPoint(20, 30), QPoint(60, 55)})
        EXPECT_EQ(program.Pixel(beside.x(), beside.y()), Gray(255));
}

TEST_F(AdjustDialogs, ReplacesAllSamplesAndDropsTheSelection) {
    const QRgb red = qRgb(200, 0, 0), blue = qRgb(0, 0, 200), hidden = qRgba(200, 0, 0, 0);
    program.Add(PictureOf({red, blue, hidden, Gray(250)}));
    program.frame.Commands().Run(kSelectAll);
    const OpenDialog open = Open(kAdjustReplaceColor);
    auto* view = open.dialog->findChild<BoundForm*>()->findChild<PictureView*>();
    // Aims at the middle of a pixel of the small picture, so that rounding cannot hit its
    // neighbour.
    const auto pick = [view](int x) { hand::Click(view, view->ToWidget().map(QPointF(x + 0.5, 0.5))); };
    pick(0);
    Push(open, u"添加"_s);
    pick(1);
    pick(2);
    // The view shows the mask: white where a sample matches. The third pixel has the red of the
    // first but is fully clear, so it stays out.
    EXPECT_EQ(GreensOf(view->Picture()), (std::vector{255, 255, 0, 0}));
    Enter(open, u"明度"_s, 50);
    Confirm(open);
    // Both samples get the colour made from blue, the last one that counted, at half its
    // lightness. Had the click on the hidden pixel been taken as a sample, red would be the base.
    EXPECT_EQ(PixelsOf(program.Layer().picture),
              (std::vector{qRgb(0, 0, 100), qRgb(0, 0, 100), hidden, Gray(250)}));
    EXPECT_FALSE(program.Layer().selection.IsValid());
}

TEST_F(AdjustDialogs, TheSmallPictureShowsTheReplacementInTheSelectionAlone) {
    program.Add(NewPicture(1080, 720, Gray(200)));
    CObjSelect& selection = program.Layer().selection;
    selection.SelectRect(QRect(300, 0, 255, 720), Combine::New, program.Layer().Bounds());
    // The mask climbs from 1 to 255 across the selection, so a wrong place or weight in the small
    // picture shows up in some column.
    for (int x = 0; x < 255; ++x)
        for (int y = 0; y < 720; ++y) selection.SetPixel(x, y, x + 1);
    const OpenDialog open = Open(kAdjustReplaceColor);
    auto* view = open.dialog->findChild<BoundForm*>()->findChild<PictureView*>();
    Push(open, u"图像"_s);
    hand::Click(view, view->ToWidget().map(QPointF(5, 5)));
    Enter(open, u"明度"_s, 50);
    const QImage small = view->Picture();
    Confirm(open);
    ASSERT_EQ(small.size(), QSize(360, 240));
    // A pixel of the small picture stands for three by three of the layer; 3 * x + 1 is the middle
    // column and 301 the middle row.
    for (int x = 0; x < 360; ++x) ASSERT_EQ(small.pixel(x, 100), program.Pixel(3 * x + 1, 301)) << x;
    // Column 184 is 553 in the layer and 253 in the selection, where the mask is 254: nearly the
    // full step from 200 to 100.
    EXPECT_LT(qGreen(small.pixel(184, 100)), 110);
}

}  // namespace
