/*
 * Runs the layer commands from start to end and checks what they leave in the document: layers,
 * names, positions, single pixels and history steps. Most tests begin with a plain black picture,
 * which makes changed pixels easy to tell. Answers for dialogs are handed over before the action
 * that opens them, in the order in which they come up. Commands that need an outline are chosen
 * first and then finished with Outline, while the gradient tool is driven by drags.
 */
#include <QTemporaryDir>

#include "ui/adjust_hand.h"
#include "ui/dialogs.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kBlack = 0xff000000;

// Names come oldest first, so the first belongs to the layer's creation and last() is the newest.
QStringList Steps(const CLayerImage& layer) {
    QStringList names;
    for (const HistoryStep& step : layer.steps) names << step.name;
    return names;
}

// Clicks the corners, closes the outline with the right button and answers what comes.
void Outline(Program& program, const std::vector<QPoint>& corners, const std::vector<Use>& answers) {
    for (const QPoint corner : corners) program.Click(corner);
    Answer(answers, [&] { QTest::mouseClick(program.View().viewport(), Qt::RightButton); });
    // The command borrows the view's tool for the outline and must have given it back by now, also
    // when the outline was refused.
    EXPECT_FALSE(program.View().IsToolLent());
}

TEST(LayerCommands, NewLayersGoOnTopAndCountTheirOpacityOnce) {
    Program program;
    program.Add(NewPicture(20, 10, kBlack));
    program.Document().SetMode(ColorMode::Cmyk);
    for (int i = 0; i < 3; ++i) Choose(program, kLayerNew, {Accept});
    Choose(program, kLayerNew, {Reject});
    // One layer to begin with and three accepted make 4; the rejected dialog must add none. The
    // current index is therefore 3.
    ASSERT_EQ(program.Document().LayerCount(), 4);
    EXPECT_EQ(program.Document().CurrentIndex(), 3);
    EXPECT_EQ(program.Layer().name, u"普通图层3"_s);
    EXPECT_EQ(Steps(program.Layer()), QStringList{u"+添加新图层(普通)_图层3"_s});
    EXPECT_EQ(program.Layer().opacity, 127);
    // The layer's opacity is 127, yet its pixels stay fully opaque white. If the opacity were
    // worked into the pixels too, it would count twice.
    EXPECT_EQ(program.Pixel(19, 9), qRgb(255, 255, 255));
    EXPECT_EQ(program.Layer().mode, ColorMode::Cmyk);

    program.Document().SetMode(ColorMode::Gray);
    Choose(program, kLayerNew, {Accept});
    // A new layer takes on the document's Cmyk mode, as seen above, but under Gray it becomes Rgb.
    EXPECT_EQ(program.Layer().mode, ColorMode::Rgb);
}

TEST(LayerCommands, DuplicateAndDelete) {
    Program program;
    program.Add(NewPicture(20, 10, qRgb(1, 2, 3)));
    QString said;
    Choose(program, kLayerDelete, {Reply(QMessageBox::Ok, &said)});
    EXPECT_EQ(said, u"最初的图层不能删除"_s);
    // A single channel is on show while duplicating; the copy must still hold all three colours,
    // (1, 2, 3).
    program.Document().ShowChannel(1);
    Choose(program, kLayerDuplicate, {[](QDialog& dialog) {
               QTest::keyClicks(dialog.findChild<QLineEdit*>(), u"x"_s);
               Accept(dialog);
           }});
    // The typed x ends up behind 复制图层-0 in the layer's name, while the history step carries the x
    // alone.
    EXPECT_EQ(program.Layer().name, u"复制图层-0x"_s);
    EXPECT_EQ(Steps(program.Layer()), QStringList{u"x_图层1"_s});
    EXPECT_EQ(program.Pixel(0, 0), qRgb(1, 2, 3));
    Choose(program, kLayerDelete, {Reply(QMessageBox::No)});
    EXPECT_EQ(program.Document().LayerCount(), 2);
    Choose(program, kLayerDelete, {Reply(QMessageBox::Yes)});
    EXPECT_EQ(program.Document().LayerCount(), 1);
}

TEST(LayerCommands, PatternLayerCoversTheBottomLayer) {
    Program program;
    program.Add(NewPicture(25, 25, kBlack));
    const QTemporaryDir folder;
    QImage tile = NewPicture(10, 10, qRgb(0, 0, 200));
    tile.setPixel(0, 9, qRgb(200, 0, 0));
    ASSERT_TRUE(tile.save(folder.filePath(u"tile.png"_s)));
    Choose(program, kLayerNewPattern, {ChooseFile(folder.filePath(u"tile.png"_s)), [](QDialog& dialog) {
                                           // The 100 keeps the tile at 10 pixels and the 3 is the
                                           // gap across, so tiles repeat every 13 columns: 10 to
                                           // 12 are empty and 13 starts the next tile. Rows count
                                           // from the bottom: row 24, the last of 25, shows the
                                           // tile's row 9 with its red corner.
                                           Type(dialog, {100, 3, 0, 0, 0, 50});
                                           Accept(dialog);
                                       }});
    EXPECT_EQ(program.Layer().name, u"图案图层1"_s);
    EXPECT_EQ(program.Layer().opacity, 127);
    EXPECT_EQ(program.Pixel(12, 24), 0u);
    EXPECT_EQ(program.Pixel(13, 24), qRgb(200, 0, 0));
}

TEST(GradientCommands, ALayerLiesWhereItWasOutlined) {
    Program program;
    // The zoom and the shifted layer are there to show that outlines are kept in page coordinates:
    // neither may move the new layer.
    program.Add(NewPicture(200, 200, kBlack)).SetZoom(2);
    program.Layer().offset = {7, 9};
    Choose(program, kLayerNewGradient);
    // Two corners enclose nothing, so a message comes instead of the dialog. After that, Escape in
    // the middle of an outline must give the tool back as well.
    Outline(program, {{20, 30}, {120, 30}}, {Reply(QMessageBox::Ok)});
    Choose(program, kLayerNewGradient);
    program.Click({5, 5});
    QTest::keyClick(&program.View(), Qt::Key_Escape);
    EXPECT_FALSE(program.View().IsToolLent());

    Choose(program, kLayerNewGradient);
    Outline(program, {{20, 30}, {120, 30}, {20, 90}}, {Accept});
    EXPECT_EQ(program.Layer().name, u"任意渐变图层1"_s);
    EXPECT_EQ(program.Document().CurrentRect(), QRect(20, 30, 100, 60));
    // Within the box of 100 by 60 the slanted side runs from (100, 0) to (0, 60). (10, 10) lies
    // inside the triangle and is opaque; (90, 50) lies beyond that side and stays clear.
    EXPECT_EQ(qAlpha(program.Pixel(10, 10)), 255);
    EXPECT_EQ(qAlpha(program.Pixel(90, 50)), 0);
    EXPECT_EQ(Steps(program.Layer()), (QStringList{u"+添加新图层(渐变填充)_图层1"_s, u"渐变填充_图层1"_s}));

    Choose(program, kLayerNewEquilateral, {[](QDialog& dialog) {
               Type(dialog, {4});
               Accept(dialog);
           }});
    // The drag runs from the centre to a corner 50 away, so the box reaches from 50 to 150 both
    // ways.
    Answer({Accept}, [&] { program.Drag({{100, 100}, {150, 100}}); });
    EXPECT_EQ(program.Layer().name, u"等边渐变图层2"_s);
    EXPECT_EQ(program.Document().CurrentRect(), QRect(50, 50, 100, 100));

    const QRect page = program.Document().Extent();
    Choose(program, kLayerNewGradient);
    // The corners lie outside the page on all sides, and the layer is cut to the page.
    Outline(program, {{-9, -9}, {220, -9}, {220, 220}, {-9, 220}}, {Accept});
    EXPECT_EQ(program.Document().CurrentRect(), page);

    QString said;
    Choose(program, kLayerNewGradient);
    // Three corners within 3 pixels of height are too flat for a region. Unlike the two corners
    // above, this is not refused: after the message the dialog still comes, and the layer takes
    // the place of layer 0.
    Outline(program, {{20, 30}, {120, 30}, {70, 33}}, {Reply(QMessageBox::Ok, &said), Accept});
    EXPECT_TRUE(said.startsWith(u"由于未划出渐变区域"_s));
    EXPECT_EQ(program.Document().CurrentRect(), program.Document().LayerRect(0));
}

TEST(GradientCommands, NothingIsRecordedForAGradientThatCannotBeMade) {
    Program program;
    program.Add(NewPicture(50, 50, kBlack));
    Choose(program, kLayerNewEquilateral, {Accept});
    QString said;
    // A radius of 70000 asks for a picture 140000 pixels on a side, about 78 GB at four bytes a
    // pixel. The failure shows after the fill dialog is accepted, and neither a layer nor a step
    // may remain.
    Answer({Accept, Reply(QMessageBox::Ok, &said)}, [&] { program.Drag({{0, 0}, {70000, 0}}); });
    EXPECT_EQ(said, u"内存不够，创建渐变效果图失败"_s);
    EXPECT_EQ(program.Document().LayerCount(), 1);
    EXPECT_EQ(program.Layer().steps.size(), 1u);
}

TEST(GradientCommands, TheToolPaintsWhereItWasDraggedOnASmallLayer) {
    Program program;
    program.Add(NewPicture(200, 200, kBlack));
    auto small = std::make_unique<CLayerImage>(NewPicture(60, 60, kBlack));
    small->offset = {100, 50};
    program.Document().AddLayer(std::move(small), u"small"_s);
    program.frame.Tools().Choose(kToolGradient);
    program.Options().m_nGradientType = 1;
    Answer({Accept}, [&] { program.Drag({{110, 60}, {140, 60}, {140, 80}}); });
    QRect painted;
    for (int y = 0; y < 60; ++y)
        for (int x = 0; x < 60; ++x)
            if (program.Pixel(x, y) != kBlack) painted |= QRect(x, y, 1, 1);
    // The drag spans (110, 60) to (140, 80) on the page. Less the layer's offset of (100, 50),
    // that is (10, 10) to (40, 30), a box of 30 by 20.
    EXPECT_EQ(painted, QRect(10, 10, 30, 20));
    EXPECT_EQ(Steps(program.Layer()).last(), u"渐变填充_图层1"_s);
}

TEST(GradientCommands, AStraightDragPaintsTheLayerOrTheBoxThatItSpans) {
    const auto painted = [](const std::vector<QPoint>& way) {
        Program program;
        program.Add(NewPicture(600, 400, kBlack));
        program.frame.Tools().Choose(kToolGradient);
        Answer({Accept}, [&] { program.Drag(way); });
        int count = 0;
        // Walks the picture row by row and adds 1 for each pixel that is no longer black.
        for (int i = 0; i < 600 * 400; ++i) count += program.Pixel(i % 600, i / 600) != kBlack;
        return count;
    };
    const int all = 600 * 400;
    EXPECT_EQ(painted({{100, 200}, {300, 200}, {500, 200}}), all);
    // A drag that wavers by 16 pixels over a length of 400 still counts as straight and fills the
    // whole layer; the next one does the same upwards, with 8 over 300.
    EXPECT_EQ(painted({{100, 200}, {300, 216}, {500, 208}}), all);
    EXPECT_EQ(painted({{208, 350}, {200, 250}, {200, 50}}), all);
    EXPECT_EQ(painted({{100, 100}, {300, 210}, {500, 300}}), 400 * 200);
    // Once around a narrow strip.
    EXPECT_EQ(painted({{100, 200}, {500, 200}, {500, 210}, {100, 210}}), 400 * 10);
}

TEST(GradientCommands, TheOpacityOfTheStopsIsGreyForAnOpaqueGradient) {
    Program program;
    program.Add(NewPicture(60, 60, kBlack));
    const Use edit = [](QDialog& editor) {
        auto* strip = editor.findChild<CGradientCtrl*>();
        strip->SetSelIndex(1);
        // Sent by hand, so that the editor reacts as it would to a user's choice, whether or not
        // SetSelIndex reports the change itself.
        emit strip->SelectionChanged(1);
        const auto rows = editor.findChildren<ValueRow*>();
        EXPECT_FALSE((*std::ranges::find(rows, u"不透明度"_s, &ValueRow::Label))->isEnabled());
        Accept(editor);
    };
    Choose(program, kLayerNewGradient);
    // Three answers in turn: the first opens the editor from the fill dialog, the second checks
    // and accepts it, and the third rejects the fill dialog that is in front again.
    Outline(program, {{0, 0}, {50, 0}, {0, 50}}, {Press(u"渐变模板"_s), edit, Reject});
}

TEST(GradientCommands, ARightPressEndsTheDragOfTheTool) {
    Program program;
    program.Add(NewPicture(60, 60, kBlack));
    program.frame.Tools().Choose(kToolGradient);
    program.Send(QEvent::MouseButtonPress, {10, 10}, Qt::LeftButton);
    for (const QPoint corner : {QPoint(50, 10), QPoint(50, 50)})
        program.Send(QEvent::MouseMove, corner, Qt::LeftButton);
    // The left button is still down here. The right click ends the drag and records its step, and
    // the left release that follows must not record another.
    Answer({Accept}, [&] { QTest::mouseClick(program.View().viewport(), Qt::RightButton); });
    EXPECT_EQ(program.Layer().steps.size(), 2u);
    program.Send(QEvent::MouseButtonRelease, {50, 50}, Qt::NoButton);
    EXPECT_EQ(program.Layer().steps.size(), 2u);
}

TEST(ContentCommands, ChangeTheLayerWithOneStepEach) {
    Program program;
    program.Add(NewPicture(60, 60, kBlack));
    program.frame.Commands().Run(kLayerToColor);
    OpenDialog(program).Click(u"确定"_s);
    // Yellow laid over black at 127 of 255 gives 127 in red and green and leaves blue at 0.
    EXPECT_EQ(program.Pixel(0, 0), qRgb(127, 127, 0));

    Choose(program, kLayerToGradient);
    Outline(program, {{0, 0}, {30, 0}, {30, 30}, {0, 30}}, {Reply(QMessageBox::Ok)});
    Choose(program, kLayerToGradient);
    // The same square as before, which was refused with four corners. (15, 30) lies on its lower
    // side, so it changes nothing in the shape and serves as the fifth corner.
    Outline(program, {{0, 0}, {30, 0}, {30, 30}, {15, 30}, {0, 30}}, {Accept});
    // (57, 57) is far outside the outlined square and had no blue, so the conversion reaches the
    // whole layer and not just the outline.
    EXPECT_GT(qBlue(program.Pixel(57, 57)), 80);

    Choose(program, kLayerDefringe);
    // Columns 0 and 1 are cleared and column 2 stays, so the fringe taken off at this side is two
    // pixels wide.
    EXPECT_EQ(program.Pixel(1, 30), 0u);
    EXPECT_NE(program.Pixel(2, 30), 0u);
    // Leaves out the step from adding the picture. The refused outline must not show up among the
    // others.
    EXPECT_EQ(Steps(program.Layer()).mid(1),
              (QStringList{u"转换-纯色_图层0"_s, u"转换-渐变转换-渐变图层1_图层0"_s, u"去边_图层0"_s}));
}

TEST(ContentCommands, RetouchedOutlinesComeBackWithCancel) {
    Program program;
    QImage picture = NewPicture(40, 20, qRgb(200, 30, 30));
    // The temporary painter ends with this statement, so the painting is finished before the
    // picture is handed on. Red meets blue at column 20, which gives the command an outline to
    // work on.
    QPainter(&picture).fillRect(20, 0, 20, 20, Qt::blue);
    program.Add(picture);
    // Cancelling comes first, and the second round relies on it: it starts from the same picture
    // again, with still one step.
    for (const bool agreed : {false, true}) {
        program.frame.Commands().Run(kLayerRetouchOutline);
        const OpenDialog dialog(program);
        dialog.Slide(u"色相"_s, true);
        dialog.Slide(u"明度"_s, false);
        // The preview is painted into the layer itself while the dialog is open, so cancelling has
        // to restore the pixels. It records no step; agreeing adds the second.
        EXPECT_TRUE(Soon([&] { return program.Layer().picture != picture; }));
        dialog.Click(agreed ? u"确定"_s : u"取消"_s);
        EXPECT_EQ(program.Layer().picture != picture, agreed);
        EXPECT_EQ(program.Layer().steps.size(), agreed ? 2u : 1u);
    }
}

}  // namespace
