/*
 * Runs the edit commands in a whole program and checks the clipboard, the pixels, the recorded
 * steps and the texts of refusals. The fixture holds one blue 30 by 30 layer with a black pixel at
 * (5, 5), and several selections start on that pixel. The clipboard is shared by the whole
 * process, so what one test puts there can outlive it; the fixture therefore empties it first,
 * through the program's own command.
 */
#include <QClipboard>
#include <QMimeData>

#include "ui/adjust_hand.h"
#include "ui/dialogs.h"
#include "ui/style/layer_style_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kBlack = 0xff000000, kBlue = 0xff2040c0;

struct EditCommands : testing::Test {
    EditCommands() {
        QImage picture = NewPicture(30, 30, kBlue);
        picture.setPixel(5, 5, kBlack);
        program.Add(picture);
        Choose(program, kEditClearClipboard);
    }
    void Select(const QRect& rect) {
        program.Layer().selection.SelectRect(rect, Combine::New, SelectionBounds({30, 30}));
    }
    QString LastStep() { return program.Layer().steps.back().name; }
    // Answer demands exactly one dialog here, so a command that runs without a message, or asks
    // twice, fails the test.
    QString Refusal(int command) {
        QString said;
        Choose(program, command, {Reply(QMessageBox::Ok, &said)});
        return said;
    }
    static QImage Clipboard() { return QGuiApplication::clipboard()->image(); }

    Program program;
};

TEST_F(EditCommands, CopyAndPaste) {
    EXPECT_EQ(Refusal(kEditPasteAsNew), u"剪贴板里没有可以粘贴的图像"_s);
    EXPECT_EQ(program.Document().LayerCount(), 1);
    Choose(program, kEditCopy);
    EXPECT_EQ(Clipboard(), program.Layer().picture);
    Select({5, 5, 10, 10});
    Choose(program, kEditCopy);
    Select({40, 5, 10, 10});
    for (const int command : {kEditCopy, kEditCut})
        EXPECT_TRUE(Refusal(command).startsWith(u"选区在当前图层之外"_s));

    // The refused copy and cut must have left the clipboard alone, since the 10 by 10 piece from
    // the first selection is what gets pasted.
    Choose(program, kEditPasteAsNew);
    EXPECT_EQ(LastStep(), u"黏贴_图层1"_s);
    EXPECT_EQ(program.Layer().picture.size(), QSize(10, 10));
    EXPECT_EQ(program.Pixel(0, 0), qRgb(1, 1, 1));
    EXPECT_EQ(program.Pixel(9, 9), kBlue);
}

TEST_F(EditCommands, OtherProgramsGetACopyWithItsAlpha) {
    program.Layer().picture.setPixel(5, 5, qRgba(10, 20, 30, 40));
    program.Layer().picture.setPixel(6, 5, qRgba(10, 20, 30, 0));
    Choose(program, kEditCopy);
    EXPECT_EQ(program.Pixel(6, 5), qRgba(10, 20, 30, 0)) << "what was rubbed out can be brought back";
    // The copy drops the colour under a fully transparent pixel while the layer keeps it, so it is
    // zeroed here before the two are compared.
    program.Layer().picture.setPixel(6, 5, 0);
    const QMimeData& offered = *QGuiApplication::clipboard()->mimeData();
    EXPECT_EQ(offered.formats(), (QStringList{u"image/bmp"_s, u"image/png"_s}));
    const QImage png = QImage::fromData(offered.data(u"image/png"_s), "PNG");
    EXPECT_EQ(png.convertToFormat(QImage::Format_ARGB32), program.Layer().picture);
    const QImage bmp = QImage::fromData(offered.data(u"image/bmp"_s), "BMP");
    EXPECT_EQ(bmp.pixel(9, 9), kBlue);
    EXPECT_EQ(bmp.pixel(6, 5), 0xffffffff);
}

TEST_F(EditCommands, ASelectionBesideTheLayerCostsNoStep) {
    // Leaves the history at position 0 with the undone step still in it, so that a step recorded
    // by a refused command would show at the end.
    Choose(program, kAdjustInvert);
    Choose(program, kStepBack);
    // Its box reaches the layer's corner, the ellipse itself does not.
    program.Layer().selection.SelectEllipse({28, 28, 30, 30}, Combine::New, SelectionBounds({30, 30}));
    for (const int command : {kAdjustInvert, kAdjustLevels, kEditFill, kFlipVertical, kStyleDropShadow})
        EXPECT_TRUE(Refusal(command).startsWith(u"选区在当前图层之外"_s)) << command;

    // It may get there while a dialog is open.
    Select({5, 5, 10, 10});
    Choose(program, kAdjustGradientMap);
    const OpenDialog open(program);
    ASSERT_TRUE(open);
    Select({40, 5, 10, 10});
    Answer({Reply(QMessageBox::Ok)}, [&] { Accept(*open.dialog); });
    EXPECT_EQ(program.Layer().position, 0);
    EXPECT_TRUE(LastStep().startsWith(u"反相"_s));
}

TEST_F(EditCommands, AnEmptyPlaceIsPastedAsEmpty) {
    Select({5, 5, 10, 10});
    for (const int command : {kEditCut, kEditCut, kEditPasteAsNew}) Choose(program, command);
    ASSERT_EQ(program.Document().LayerCount(), 2);
    EXPECT_EQ(qAlpha(program.Pixel(1, 1)), 0);
}

TEST_F(EditCommands, APastedLayerGrowsForItsShadowAndNothingMoves) {
    Select({5, 5, 10, 10});
    for (const int command : {kEditCopy, kEditPasteAsNew, kSelectAll}) Choose(program, command);
    CVEMODoc& document = program.Document();
    program.Layer().offset = {8, 1};
    const QRect pasted = document.CurrentRect(), whole = document.Extent();
    // The selection is kept in the layer's coordinates; adding the layer's corner gives its place
    // in the document, which must stay while the layer's rectangle grows.
    const auto selected = [&] {
        return program.Layer().selection.GetRect().translated(document.CurrentRect().topLeft());
    };
    Choose(program, kStyleDropShadow);
    program.frame.findChild<CLayerStyleDlg*>()->accept();
    const QRect grown = document.CurrentRect();
    EXPECT_TRUE(grown.contains(pasted, true));
    EXPECT_EQ(document.Extent(), whole);
    EXPECT_EQ(selected(), pasted);
    EXPECT_EQ(CopyRect(program.Layer().picture, pasted.translated(-grown.topLeft())), Clipboard());

    // Step 0 is the layer as pasted and step 1 the one with the shadow; going between them must
    // move rectangle and selection together.
    for (const auto& [step, place] : {std::pair(0, pasted), std::pair(1, grown)}) {
        ASSERT_TRUE(document.GoToHistoryStep(1, step));
        EXPECT_EQ(document.CurrentRect(), place);
        EXPECT_EQ(selected(), pasted);
    }
}

TEST_F(EditCommands, CutClearsOnlyWhatTheClipboardTook) {
    Select({5, 5, 10, 10});
    // Counted from the selection's corner, so it is the layer's pixel (6, 6) that is only partly
    // selected.
    program.Layer().selection.SetPixel(1, 1, 200);
    {
        QObject rival;
        QClipboard* clipboard = QGuiApplication::clipboard();
        // Takes the clipboard over as soon as it changes. Setting the text signals a change again,
        // and the test for an empty text ends that round.
        QObject::connect(clipboard, &QClipboard::dataChanged, &rival, [clipboard] {
            if (clipboard->text().isEmpty()) clipboard->setText(u"mine"_s);
        });
        EXPECT_EQ(Refusal(kEditCut), u"无法在剪贴板建立数据"_s);
    }
    EXPECT_EQ(program.Pixel(6, 6), kBlue);
    EXPECT_EQ(program.Layer().steps.size(), 1u);

    Choose(program, kEditCut);
    EXPECT_EQ(qAlpha(Clipboard().pixel(1, 1)), 144);
    // What the cut leaves and what it took add up to the whole: 111 + 144 = 255.
    EXPECT_EQ(program.Pixel(6, 6), qRgba(0x20, 0x40, 0xc0, 111));
    EXPECT_EQ(LastStep(), u"剪切_图层0"_s);
}

TEST_F(EditCommands, SayWhatIsMissing) {
    // Neither an image nor a selection is there yet, and it is the image that is asked for first.
    EXPECT_TRUE(Refusal(kEditPasteInto).startsWith(u"内存中无图像"_s));
    Choose(program, kEditCopy);
    for (const int command : {kEditCut, kEditPasteInto, kEditFill, kEditStroke})
        EXPECT_EQ(Refusal(command), u"必须先建立选区"_s);
}

TEST_F(EditCommands, DialogsChangeTheSelectionAndRecordTheirSteps) {
    QGuiApplication::clipboard()->setImage(NewPicture(20, 20, qRgb(0, 200, 0)));
    program.Options().foreground = qRgb(200, 0, 0);
    Select({10, 10, 10, 10});
    const QImage before = program.Layer().picture;
    struct Case {
        int command;
        QString step;
        QPoint at;
        std::optional<QRgb> wanted;
    };
    // The points probe the edges: (9, 15) is one pixel left of the selection, where the stroke
    // still reaches, and (19, 15) is in its last column, where the fade ends at alpha 0 with the
    // colour kept. The skin texture names no point, so (0, 0) must have stayed blue.
    for (const Case& c : std::vector<Case>{{kEditFill, u"填充"_s, {15, 15}, qRgb(200, 0, 0)},
                                           {kEditStroke, u"描边"_s, {9, 15}, qRgb(200, 0, 0)},
                                           {kEditPasteInto, u"合并黏贴"_s, {10, 10}, qRgb(0, 200, 0)},
                                           {kEditFade, u"渐隐"_s, {19, 15}, kBlue & 0x00ffffff},
                                           {kEditSkinTexture, u"皮肤贴图"_s}}) {
        program.frame.Commands().Run(c.command);
        OpenDialog(program).Click(u"确定"_s);
        EXPECT_EQ(LastStep(), c.step + u"_图层0"_s);
        EXPECT_NE(program.Layer().picture, before) << c.command;
        EXPECT_EQ(program.Pixel(8, 15), kBlue) << c.command;
        EXPECT_EQ(program.Pixel(c.at.x(), c.at.y()), c.wanted.value_or(kBlue)) << c.command;
        Choose(program, kUndo);
    }
}

TEST_F(EditCommands, HistogramCommandsSpreadTheGreys) {
    QImage greys = NewPicture(2, 1, qRgb(50, 50, 50));
    greys.setPixel(1, 0, qRgb(200, 200, 200));
    program.Add(greys);
    // 50 and 200 are the darkest and the lightest grey, so they go to the ends of the scale.
    Choose(program, kHistogramStretch);
    EXPECT_EQ(qGreen(program.Pixel(0, 0)), 0);
    EXPECT_EQ(qGreen(program.Pixel(1, 0)), 255);
    Choose(program, kHistogramMatch);
    EXPECT_EQ(LastStep(), u"直方图标准化_图层0"_s);
    Choose(program, kHistogramEqualize);
    EXPECT_EQ(LastStep(), u"直方图均衡化_图层0"_s);
}

}  // namespace
