/*
 * Runs the picture commands as a user would, through commands, dialogs and dragged bands, and
 * checks the pixels, sizes, places and history steps that result. Choose starts a command and
 * gives the windows that open to the functions in its list, in that order, so a dialog's function
 * stands before the reply to a message it causes. Adding a picture records a step of its own,
 * which the expected step counts include.
 */
#include "core/pictures.h"
#include "core/transform/image_size.h"
#include "ui/adjust_hand.h"
#include "ui/dialogs.h"
#include "ui/transform/mesh_view.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

void Select(Program& program, const QRect& rect) {
    program.Layer().selection.SelectRect(rect, Combine::New, program.Layer().Bounds());
    ASSERT_TRUE(program.Layer().selection.IsValid());
    // The selection was set on the layer directly and not by a command, so the document has to be
    // told.
    program.Document().TellSelectionChanged();
}

// Goes down a list of a dialog, counted from the top, to a row.
void Pick(QDialog& dialog, int list, int row) {
    QComboBox* box = dialog.findChildren<QComboBox*>()[list];
    // Presses are counted as well as rows, so the loop ends even if the list stays put. It can't
    // go up: a list that already stands below the row fails the check that follows.
    for (int i = 0; i < row && box->currentIndex() < row; ++i) hand::Key(box, Qt::Key_Down);
    EXPECT_EQ(box->currentIndex(), row);
}

void Set(QDialog& dialog, const QString& label, int value) {
    // Finds rows on hidden pages too. A missing label fails the test instead of passing unnoticed.
    for (auto* row : dialog.findChildren<ValueRow*>())
        if (row->Label() == label) return row->findChild<QDoubleSpinBox*>()->setValue(value);
    ADD_FAILURE() << label.toStdString();
}

}  // namespace

TEST(ImageCommands, TurnsTakeAddedChannelsAlongAndStayInsideASelection) {
    Program program;
    const QImage before = GraysOf({1, 2, 3, 4, 5, 6}, 2);
    program.Add(before);
    program.Layer().extraChannels.push_back({u"a"_s, before});
    Choose(program, kRotateClockwise);
    EXPECT_EQ(program.Layer().picture, GraysOf({4, 1, 5, 2, 6, 3}, 3));
    EXPECT_EQ(program.Layer().extraChannels[0].picture, program.Layer().picture);
    // The first takes the turn back, and the half turn and the two flips cancel out together, so
    // the picture ends as it began.
    for (const int command : {kRotateAnticlockwise, kRotateHalf, kFlipHorizontal, kFlipVertical})
        Choose(program, command);
    EXPECT_EQ(program.Layer().picture, before);
    EXPECT_EQ(program.Layer().steps.size(), 6u);
    Select(program, before.rect());
    Choose(program, kRotateClockwise);
    // The layer stays 3 by 2. Of the turned block, 2 wide and 3 high, the row 4 1 falls outside, 5
    // 2 and 6 3 fill the first two columns, and the last column keeps its old 3 and 6.
    EXPECT_EQ(program.Layer().picture, GraysOf({5, 2, 3, 6, 3, 6}, 2));
}

TEST(ImageCommands, FreeRotationInASelectionTurnsAboutItsCentre) {
    Program program;
    program.Add(GraysOf({1, 2, 3, 4, 5, 6, 7, 8}, 2));
    Select(program, {0, 0, 4, 2});
    Choose(program, kRotateFree, {[](QDialog& dialog) {
               Set(dialog, u"角度"_s, 90);
               Accept(dialog);
           }});
    // The turned block is 2 wide and covers the middle columns: 2 3 over 6 7 becomes 3 7 over 2 6,
    // a quarter turn anticlockwise. The outer columns stay.
    EXPECT_EQ(program.Layer().picture, GraysOf({1, 3, 7, 4, 5, 2, 6, 8}, 2));
}

TEST(ImageCommands, ANegativeAngleTurnsClockwise) {
    Program program;
    program.Add(GraysOf({1, 2, 3, 4, 5, 6}, 2));
    Choose(program, kRotateFree, {[](QDialog& dialog) {
               Set(dialog, u"角度"_s, -90);
               Accept(dialog);
           }});
    EXPECT_EQ(program.Layer().picture, GraysOf({4, 1, 5, 2, 6, 3}, 3));
}

TEST(ImageCommands, QuickCropKeepsWhatTheBandCovers) {
    Program program;
    QImage picture = NewPicture(100, 80, qRgb(1, 2, 3));
    picture.setDotsPerMeterX(11811);
    program.Add(picture);
    const auto crop = [&](QPoint from, QPoint to) {
        program.Drag({from, to});
        return program.Layer().picture.size();
    };
    Choose(program, kImageQuickCrop);
    EXPECT_EQ(crop({5, 5}, {5, 5}), QSize(100, 80));
    EXPECT_EQ(crop({5, 5}, {6, 7}), QSize(100, 80)) << "a click that slips";
    EXPECT_EQ(crop({120, 0}, {140, 50}), QSize(100, 80));
    EXPECT_TRUE(program.View().Hint().startsWith(u"这里在当前图层之外"_s));
    // This band covers the whole picture, so there is nothing to cut: a message has to be answered
    // and no step is recorded.
    Answer({Reply(QMessageBox::Ok)}, [&] { EXPECT_EQ(crop({-9, -9}, {130, 130}), QSize(100, 80)); });
    EXPECT_EQ(program.Layer().steps.size(), 1u);
    EXPECT_TRUE(program.View().IsToolLent()) << "it waits for a frame that cuts something";
    // Dragged from the lower right to the upper left, with both ends counted: 29 - 10 + 1 = 20
    // wide and 19 - 10 + 1 = 10 high.
    EXPECT_EQ(crop({29, 19}, {10, 10}), QSize(20, 10));
    EXPECT_FALSE(program.View().IsToolLent());
    EXPECT_EQ(program.Document().CurrentRect().topLeft(), QPoint(10, 10));
    EXPECT_EQ(program.Layer().picture.dotsPerMeterX(), 11811);
    Choose(program, kImageQuickCrop);  // and the document closes under it
}

TEST(ImageCommands, TrimWithoutContentRecordsNothing) {
    Program program;
    program.Add(GraysOf({9, 9, 1, 9}));
    // The 9s are margin, two pixels at the left and one at the right, which leaves the 1 at x = 2.
    Choose(program, kImageTrim, {Accept});
    EXPECT_EQ(program.Layer().picture, GraysOf({1}));
    EXPECT_EQ(program.Document().CurrentRect().left(), 2);
    // The single pixel left is all margin, so nothing would remain. The message is answered and
    // the count stays at two: the added picture and the first trim.
    Choose(program, kImageTrim, {Accept, Reply(QMessageBox::Ok)});
    EXPECT_EQ(program.Layer().steps.size(), 2u);
}

TEST(ImageCommands, ImageSizeJudgesAnEntryWhenItIsFinished) {
    Program program;
    QImage picture = NewPicture(400, 300, qRgb(1, 2, 3));
    picture.setDotsPerMeterX(2835);
    program.Add(picture);
    const auto type = [](QDialog& dialog, int field, const QString& text) {
        QLineEdit* edit = dialog.findChildren<QLineEdit*>()[field];
        edit->selectAll();
        hand::Type(edit, text);
    };
    QString message;
    Choose(program, kImageSize,
           {[&](QDialog& dialog) {
                type(dialog, 2, u"300"_s);
                type(dialog, 0, u"1"_s);
                // A height of 1 brings a message and leaves the dialog open for the 150 that
                // follows. Settle lets the message appear and be answered before the typing goes
                // on.
                Accept(dialog);
                Settle();
                type(dialog, 0, u"150"_s);
                EXPECT_EQ(dialog.findChildren<QLineEdit*>()[1]->text(), u"200"_s);
                Accept(dialog);
            },
            Reply(QMessageBox::Ok, &message)});
    EXPECT_EQ(message, u"长度实际值不能小于2"_s);
    EXPECT_EQ(program.Layer().picture.size(), QSize(200, 150));
    // 300 an inch is 11811 a metre. The test set X alone at the start, so this value of Y comes
    // from the command.
    EXPECT_EQ(program.Layer().picture.dotsPerMeterY(), 11811);
}

TEST(ImageCommands, AnotherSizeEndsTheSelection) {
    Program program;
    program.Add(NewPicture(40, 30, qRgb(1, 2, 3)));
    program.frame.Commands().Run(kSelectAll);
    for (const QString& height : {u"30"_s, u"60"_s}) {
        Choose(program, kImageSize, {[&](QDialog& dialog) {
                   auto* edit = dialog.findChild<QLineEdit*>();
                   edit->selectAll();
                   hand::Type(edit, height);
                   Accept(dialog);
               }});
        // 30 is the height the picture already has, so the selection stays; 60 makes the picture
        // 80 by 60 and ends it.
        EXPECT_EQ(program.Layer().selection.IsValid(), height == u"30"_s);
    }
    program.frame.Commands().Run(kUndo);
    Choose(program, kSelectReselect);
    // Undo has brought back 40 by 30, and the area selected again has to match that size.
    EXPECT_EQ(program.Layer().selection.GetRect(), QRect(0, 0, 40, 30));
}

TEST(ImageCommands, ImageSizeNamesItsLayerAmongSeveral) {
    Program program;
    program.Add(NewPicture(40, 30));
    QString title;
    const Use read = [&](QDialog& dialog) {
        title = dialog.windowTitle();
        Reject(dialog);
    };
    Choose(program, kImageSize, {read});
    EXPECT_EQ(title, u"图像大小"_s);
    program.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(9, 9), u"标题"_s), u"+"_s);
    Choose(program, kImageSize, {read});
    EXPECT_EQ(title, u"图像大小 - 标题"_s);
}

TEST(ImageCommands, ImageSizeTakesFractions) {
    const struct {
        ImageSize::Unit unit;
        QString typed;
        int pixels;
    } cases[] = {{ImageSize::Centimetre, u"10.5"_s, 1050},
                 {ImageSize::Centimetre, u".5"_s, 50},
                 {ImageSize::Centimetre, u"2。5"_s, 250},
                 {ImageSize::Pixel, u"10.5"_s, 10}};
    Program program;
    QImage picture = NewPicture(40, 40, qRgb(1, 2, 3));
    // At 100 pixels a centimetre, 10.5 cm is 1050 pixels. A missing leading zero and the stop 。
    // are accepted as well, while a size in pixels loses its fraction: 10.5 becomes 10.
    picture.setDotsPerMeterX(10000);  // 254 an inch
    for (const auto& c : cases) {
        program.Add(picture);
        Choose(program, kImageSize, {[&](QDialog& dialog) {
                   // The unit's enum value serves as its row in the first list, so the two must
                   // keep the same order.
                   Pick(dialog, 0, c.unit);
                   QLineEdit* edit = dialog.findChild<QLineEdit*>();
                   edit->selectAll();
                   hand::Type(edit, c.typed);
                   Accept(dialog);
               }});
        EXPECT_EQ(program.Layer().GetHeight(), c.pixels) << c.typed.toStdString();
    }
}

TEST(ImageCommands, DuplicatesAreNumberedAndBeginTheirOwnHistory) {
    Program program;
    CVEMODoc* source = program.Add(GraysOf({1, 2}), u"../a"_s).GetDocument();
    program.Layer().opacity = 77;
    for (const QString& title : {u"复制0../a"_s, u"复制1../a"_s}) {
        // The copy just made is the active document; without this the second round would copy the
        // copy.
        program.frame.Activate(source);
        Choose(program, kImageDuplicate, {Accept});
        EXPECT_EQ(program.Document().Title(), title);
    }
    EXPECT_EQ(program.Layer().picture, GraysOf({1, 2}));
    EXPECT_EQ(program.Layer().opacity, 77);
    ASSERT_EQ(program.Layer().steps.size(), 1u);
    EXPECT_TRUE(program.Layer().steps[0].name.startsWith(u"复制图像"_s));
}

TEST(ImageCommands, ApplyImageReadsTheChosenChannelAndDoesNotPileUp) {
    Program program;
    program.Add(GraysOf({200, 200}));
    program.Layer().extraChannels.push_back({u"a"_s, GraysOf({0, 0})});
    // The source shows its added channel, yet the first result below comes from its picture: 200 *
    // 100 / 255 is 78, where the channel's 0 would give 0.
    program.Document().ShowChannel(4);
    program.Add(GraysOf(std::vector(6, 100), 2));
    Select(program, {0, 0, 2, 2});
    program.frame.Commands().Run(kImageApply);
    const OpenDialog open(program);
    ASSERT_TRUE(open);
    Pick(*open.dialog, 0, 3);
    EXPECT_TRUE(Soon([&] { return qRed(program.Pixel(0, 0)) == 78; }));
    Set(*open.dialog, u"不透明度"_s, 50);
    // The preview comes with a delay, so Soon waits for it. 88 is about halfway from the original
    // 100 to 78; working on from the 78 already shown would give about 69.
    EXPECT_TRUE(Soon([&] { return qRed(program.Pixel(0, 0)) == 88; }));
    Pick(*open.dialog, 3, 4);
    Accept(*open.dialog);
    // The channel of zeros at half opacity takes 100 down to 49. The third column lies outside the
    // selection and keeps its 100.
    EXPECT_EQ(GreensOf(program.Layer().picture), std::vector({49, 49, 100, 49, 49, 100}));
}

TEST(UnifiedAdjustment, ColoursAloneMoveNoPixel) {
    Program program;
    program.Add(GraysOf({10, 20, 30, 40, 50, 60}, 2));
    Choose(program, kImageUnifiedAdjust, {[](QDialog& dialog) {
               Set(dialog, u"亮度"_s, 150);
               Set(dialog, u"晕影白场"_s, 20);  // its group is not shown
               Press(u"形状调整"_s)(dialog);
               Press(u"颜色与亮度"_s)(dialog);
               Accept(dialog);
           }});
    // Each grey is exactly 1.5 times the old one: visiting the shape page has resampled nothing,
    // and the value set in the hidden group leaves no trace.
    EXPECT_EQ(program.Layer().picture, GraysOf({15, 30, 45, 60, 75, 90}, 2));
    Choose(program, kImageMeshWarp,
           {[](QDialog& dialog) { hand::Key(dialog.findChild<QComboBox*>(), Qt::Key_Escape); }});
    EXPECT_EQ(program.Layer().steps.size(), 2u);
}

TEST(UnifiedAdjustment, ThePreviewEndsWhereTheSelectionDoes) {
    for (const bool isSelected : {false, true}) {
        Program program;
        program.Add(NewPicture(100, 100, qRgb(0, 200, 0)));
        if (isSelected) Select(program, {20, 20, 60, 60});
        Choose(
            program, kImageMeshWarp, {[&](QDialog& dialog) {
                for (QWidget* child : dialog.findChildren<QWidget*>())
                    if (auto* view = dynamic_cast<MeshView*>(child)) {
                        const QPointF corner = view->ToWidget({0, 0}), beyond = view->ToWidget({-0.2, -0.2});
                        hand::Press(view, corner);
                        hand::Move(view, beyond);
                        hand::Release(view, beyond);
                        const QImage shown = view->grab().toImage();
                        const auto isGreen = [&](QPointF place) {
                            return shown.pixel(view->ToWidget(place).toPoint()) == qRgb(0, 200, 0);
                        };
                        EXPECT_TRUE(isGreen({0.1, 0.15}));
                        // This place lies outside the original corner but inside the pulled one.
                        // Without a selection the picture may grow there; with one the preview has
                        // to stop at the selection's edge.
                        EXPECT_EQ(isGreen({-0.05, -0.02}), !isSelected);
                    }
                Reject(dialog);
            }});
    }
}

TEST(UnifiedAdjustment, ADraggedCornerGrowsTheLayerAndItsChannels) {
    Program program;
    program.Add(NewPicture(100, 100, qRgb(100, 100, 100)));
    program.Layer().extraChannels.push_back({u"a"_s, program.Layer().picture});
    Choose(program, kImageMeshWarp, {[](QDialog& dialog) {
               Set(dialog, u"亮度"_s, 150);
               for (QWidget* child : dialog.findChildren<QWidget*>())
                   if (auto* view = dynamic_cast<MeshView*>(child)) {
                       hand::Press(view, view->ToWidget({0, 0}));
                       hand::Move(view, view->ToWidget({-0.2, -0.1}));
                       hand::Release(view, view->ToWidget({-0.2, -0.1}));
                       // The button is up again, so this move must not drag anything: the right
                       // edge of the layer stays at 100.
                       hand::Move(view, view->ToWidget({1.3, 1.3}));
                   }
               Accept(dialog);
           }});
    // The corner went out by 0.2 and 0.1 of 100 pixels, which adds 20 at the left and 10 at the
    // top.
    EXPECT_EQ(program.Document().CurrentRect(), QRect(-20, -10, 120, 110));
    EXPECT_EQ(program.Pixel(115, 105), qRgb(150, 150, 150));
    EXPECT_EQ(program.Layer().extraChannels[0].picture.size(), QSize(120, 110));
    // The added channel is warped along with the layer but not brightened: it keeps 100 where the
    // picture has 150.
    EXPECT_EQ(program.Layer().extraChannels[0].picture.pixel(115, 105), qRgb(100, 100, 100));
}

// A small picture has lost the single pixels that the tones are stretched by.
TEST(UnifiedAdjustment, ThePreviewStretchesTheTonesAsTheLayerGetsThem) {
    const struct {
        int hue;
        QRgb lightest;
        bool selected;
    } cases[] = {
        {100, qRgb(250, 250, 250), false},
        {100, qRgb(250, 250, 250), true},
        {150, qRgb(0, 0, 250), false},  // as dark as the darkest before it is turned
    };
    for (const auto& c : cases) {
        QImage picture = NewPicture(1000, 1000, qRgb(100, 110, 120));
        picture.setPixel(3, 3, qRgb(28, 28, 28));
        picture.setPixel(996, 3, c.lightest);
        Program program;
        program.Add(picture);
        // The ellipse leaves out the corners, and with them the single dark and light pixels.
        if (c.selected) program.Layer().selection.SelectEllipse(picture.rect(), Combine::New, picture.rect());
        QRgb shown = 0;
        Choose(program, kImageUnifiedAdjust, {[&](QDialog& dialog) {
                   for (const auto& [label, value] : {std::pair(u"全色色相"_s, c.hue),
                                                      {u"亮度"_s, 90},
                                                      {u"白扩展"_s, 140},
                                                      {u"对比度"_s, 120}})
                       Set(dialog, label, value);
                   // All but two pixels of the picture have the same colour, so preview and layer
                   // can be compared at different places, whatever the preview's scale.
                   shown = dialog.findChild<PictureView*>()->Picture().pixel(250, 250);
                   Accept(dialog);
               }});
        EXPECT_EQ(shown, program.Pixel(500, 500)) << &c - cases;
    }
}
