/*
 * Drives the retouching tools with mouse strokes in a running program and checks both the pixels
 * and the steps of the layer's history. A Retoucher opens a picture, sets a small tip and chooses
 * the tool; each test then drags or clicks in canvas coordinates and reads the current layer in
 * the layer's own. Many expected values are worked out from the starting colours, so changing a
 * test picture, the tip or a path means working them out again. Sources, outlines and history
 * carry over from one stroke to the next, which makes the order of the calls part of what is
 * tested.
 */
#include <gtest/gtest.h>

#include <QMessageBox>
#include <QPainter>
#include <QSpinBox>
#include <QTemporaryDir>
#include <QTimer>
#include <QToolBar>

#include "ui/dialogs.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Written with full alpha, because they are compared whole with the pixels read back.
constexpr QRgb kWhite = 0xffffffff, kBlack = 0xff000000, kBlue = 0xff3c3cc8, kRed = 0xffc83c3c;

// Works on its own copy, so the caller's picture stays as it was. The painter is a temporary that
// ends with its statement, before the picture is returned. QColor drops the alpha of the value, so
// the rectangle is filled opaque.
QImage With(QImage picture, const QRect& rect, QRgb color) {
    QPainter(&picture).fillRect(rect, QColor(color));
    return picture;
}

// No two places share a colour: green gives the row, blue gives a pair of columns, and red differs
// within the pair. A copied area can thus be traced to the exact place it came from.
QImage Slopes() {
    QImage picture = NewPicture(300, 200);
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 300; ++x) picture.setPixel(x, y, qRgb(x * 37 % 250, y, x / 2));
    return picture;
}

// The tip is a white disc of 21.
struct Retoucher : Program {
    // The size is set before the tool is chosen; a test that wants another tip sets brush.size
    // afterwards.
    Retoucher(ToolId tool, const QImage& picture) {
        Add(picture);
        Options().m_nBrushSize = 21;
        Options().brush.tipPath.clear();
        frame.Tools().Choose(tool);
    }
    // The message that a click brings up.
    QString ToldAt(QPoint point) {
        QString told;
        // The message box runs its own event loop inside Click, so the answer has to come from a
        // timer started beforehand. It keeps firing until a box is up, reads the text and then
        // closes it. If no box appears, the result is empty.
        QTimer answer;
        answer.callOnTimeout([&] {
            auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
            if (!box) return;
            told = box->text();
            box->accept();
        });
        answer.start(0);
        Click(point);
        return told;
    }
    void Outline(const QRect& r) {
        // Width and height are added whole, so the corners lie on the outer edges of the
        // rectangle: 20 and 60 wide gives 80, where QRect::right() would give 79.
        const QPoint right(r.width(), 0), down(0, r.height()), corner = r.topLeft();
        Drag({corner, corner + right, corner + right + down, corner + down});
    }
    // The opening picture counts as a step, so an untouched layer has one.
    size_t Steps() { return Layer().steps.size(); }
};

TEST(RetouchTools, EachChangesThePictureInOneStepOfItsName) {
    const std::pair<ToolId, QString> cases[] = {{kToolGlassPen, u"玻璃水笔"_s},
                                                {kToolSpotHealing, u"污点修复"_s},
                                                {kToolHealingBrush, u"修复画笔"_s},
                                                {kToolRedEye, u"红眼工具"_s},
                                                {kToolCloneStamp, u"仿制图章"_s},
                                                {kToolHistoryBrush, u"历史记录画笔"_s},
                                                {kToolArtHistoryBrush, u"历史记录艺术画笔"_s},
                                                {kToolEraser, u"橡皮擦"_s},
                                                {kToolBackgroundEraser, u"背景橡皮擦"_s},
                                                {kToolMagicEraser, u"魔术橡皮擦"_s},
                                                {kToolPaintBucket, u"油漆桶"_s},
                                                {kToolBlur, u"模糊"_s},
                                                {kToolSharpen, u"锐化"_s},
                                                {kToolSmudge, u"涂抹"_s},
                                                {kToolDodge, u"减淡"_s},
                                                {kToolBurn, u"加深"_s},
                                                {kToolSponge, u"海绵"_s}};
    // One program serves all the tools, so each works on what the last one left. The history brush
    // depends on this: it needs earlier changes under its stroke to have anything to bring back.
    Retoucher p(kToolMove, Slopes());
    for (const auto& [tool, step] : cases) {
        p.frame.Tools().Choose(tool);
        // These two paint nothing without a source. It is picked for each of them, as healing uses
        // its source up.
        if (tool == kToolHealingBrush || tool == kToolCloneStamp) p.Drag({{30, 30}}, Qt::AltModifier);
        if (tool == kToolMagicEraser) p.Layer().picture = Slopes();  // the last eraser has left nothing there
        // Taken after the preparations, so that only the stroke itself can account for a new
        // picture and one more step.
        const QImage before = p.Layer().picture;
        const size_t steps = p.Steps();
        p.Drag({{100, 100}, {140, 120}});
        EXPECT_NE(p.Layer().picture, before) << tool;
        EXPECT_EQ(p.Steps(), steps + 1) << tool;
        EXPECT_EQ(p.Layer().steps.back().name, step + u"_图层0"_s);
    }
}

TEST(RetouchTools, ASmallTipLeavesNoGaps) {
    Retoucher p(kToolEraser, NewPicture(300, 200, kBlack));
    p.Options().brush.size = 2;  // as the panel sets it, with the tool chosen
    // With a tip of 2 the dabs must follow one another closely along the 40 pixels; any column
    // that is skipped stays black and is named by its x.
    p.Drag({{100, 100}, {140, 100}});
    for (int x = 100; x <= 140; ++x) EXPECT_EQ(p.Pixel(x, 100), kWhite) << x;
}

TEST(RetouchTools, TheBackgroundEraserFreesAnObject) {
    const QRect object(120, 104, 50, 40);
    Retoucher p(kToolBackgroundEraser, With(NewPicture(300, 200, kWhite), object, kBlue));
    p.Options().m_nBgEraserSampling = 0;
    // The stroke runs along y = 100, four rows above the object, and a tip of 21 reaches down over
    // its top rows. Row 102 between them must become clear, while the object keeps every pixel.
    p.Drag({{100, 100}, {200, 100}});
    for (int x = 100; x <= 200; ++x) EXPECT_EQ(qAlpha(p.Pixel(x, 102)), 0) << x;
    EXPECT_EQ(p.Layer().picture.copy(object), NewPicture(50, 40, kBlue));
}

TEST(RetouchTools, DodgingBuildsUpFromStrokeToStrokeOnly) {
    Retoucher p(kToolDodge, NewPicture(300, 200, qRgb(50, 50, 50)));
    p.Options().m_nDodgeExposure = 100;
    // The stroke passes x = 110 twice but may count once. From 50, which is 205 below white, it
    // goes 205/255 of the way to the double: 50 + 40 = 90. From 90 the share is 165/255, which
    // adds 58 and gives 148.
    for (const int level : {90, 148}) {
        p.Drag({{100, 100}, {140, 100}, {90, 100}});
        EXPECT_EQ(qRed(p.Pixel(110, 100)), level);
    }
    // Relies on the exposure being the last spin box on the bar.
    auto* exposure = p.frame.findChild<QToolBar*>(u"OptionBar"_s)->findChildren<QSpinBox*>().last();
    EXPECT_TRUE(exposure->isEnabled());
    p.Options().m_nDodgeRange = 1;
    // The option was changed behind the bar's back, so the bar has to be told before its state is
    // looked at.
    p.frame.Tools().TellChanged();
    EXPECT_FALSE(exposure->isEnabled());
}

TEST(RetouchTools, TheHistoryBrushFollowsTheCanvasIntoAnotherLayer) {
    Retoucher p(kToolHistoryBrush, Slopes());
    auto layer = std::make_unique<CLayerImage>(NewPicture(100, 100), u"a"_s);
    // With this offset the canvas point (90, 80) is (50, 50) in the layer. The expected colour is
    // that of the opening picture at the canvas point, so mixing up the two systems would show.
    layer->offset = {40, 30};
    p.Document().AddLayer(std::move(layer), u"a"_s);
    p.Options().m_nHistoryBrushOpacity = 100;
    p.Click({90, 80});
    EXPECT_EQ(p.Pixel(50, 50), Slopes().pixel(90, 80));
}

// The layer itself shows where each place of the opening picture has come to lie.
TEST(RetouchTools, TheHistoryBrushFollowsTurnsCutsAndOtherSizes) {
    using Way = std::function<void(Retoucher&)>;
    // Turns a menu command without a dialog into a Way, so that all changes can be lined up in one
    // list.
    const auto chosen = [](int command) -> Way { return [=](Retoucher& p) { Choose(p, command); }; };
    const Way turn = chosen(kRotateClockwise), flip = chosen(kFlipHorizontal);
    const Way lean = [](Retoucher& p) {
        Choose(p, kRotateFree, {[](QDialog& dialog) {
                   dialog.findChild<ValueRow*>()->findChild<QDoubleSpinBox*>()->setValue(20);
                   Accept(dialog);
               }});
    };
    const Way shrink = [](Retoucher& p) {
        Choose(p, kImageSize, {[](QDialog& dialog) {
                   QTest::keyClicks(dialog.findChild<QLineEdit*>(), u"120"_s);
                   Accept(dialog);
               }});
    };
    // The cut takes 13 columns and 8 rows off the top left. The amounts differ, so exchanged axes
    // would be noticed.
    const Way cut = [](Retoucher& p) {
        Choose(p, kImageQuickCrop);
        const QRect layer = p.Document().CurrentRect();
        p.Drag({layer.topLeft() + QPoint(13, 8), layer.bottomRight()});
    };
    // Marks what the layer shows, and goes back to the opening picture.
    const Way undo = [](Retoucher& p) {
        p.Document().brushSource.step = p.Layer().position;
        ASSERT_TRUE(p.Document().GoToHistoryStep(0, 0));
    };
    // Longer chains repeat and mix the changes, since each must be carried through those that
    // follow it.
    const std::vector<Way> cases[] = {{turn},
                                      {flip},
                                      {lean},
                                      {shrink},
                                      {cut, shrink, cut},
                                      {turn, cut, flip, shrink, turn},
                                      {undo},
                                      {turn, undo},
                                      {cut, undo},
                                      {shrink, lean, undo}};
    // Each pixel holds its own x in red and y in green. Both sides are below 256, so the values
    // fit their channels.
    QImage places = NewPicture(240, 180);
    for (int y = 0; y < 180; ++y)
        for (int x = 0; x < 240; ++x) places.setPixel(x, y, qRgb(x, y, 255));
    for (const auto& ways : cases) {
        Retoucher p(kToolHistoryBrush, places);
        p.Options().m_nHistoryBrushOpacity = 100;
        for (const Way& way : ways) way(p);
        for (const QPoint from : {QPoint(-20, 10), QPoint(20, 20)}) {
            // Two points off the centre and not mirrored to each other, so a turn or a flip that
            // is missed cannot give the right colour by chance.
            const QPoint at = p.Layer().Bounds().center() + from;
            // What the layer shows here is the answer expected of the brush. It has to be read
            // before the fill with black, which makes a dab that does nothing fail.
            const QRgb own = p.Layer().picture.pixel(at);
            p.Layer().picture.fill(kBlack);
            p.Click(p.Document().CurrentRect().topLeft() + at);
            // Two levels are allowed for the blending of neighbours when a picture is turned or
            // resized. The difference of the addresses is the index of the failing case.
            EXPECT_NEAR(qRed(p.Layer().picture.pixel(at)), qRed(own), 2) << &ways - cases;
            EXPECT_NEAR(qGreen(p.Layer().picture.pixel(at)), qGreen(own), 2) << &ways - cases;
            // Takes the dab back, and the black with it, so that the second point starts from the
            // same state.
            ASSERT_TRUE(p.Document().GoToHistoryStep(0, p.Layer().position - 1));
        }
    }
}

// A photograph with a hole is put straight, and all that is empty then is filled.
TEST(RetouchTools, TheHistoryBrushLeavesWhatLiesBesideATurnedPicture) {
    QImage photo = NewPicture(240, 180, kBlue);
    // Clears a square of 30 by 30 around the centre: i % 30 runs along a row and i / 30 counts the
    // rows.
    for (int i = 0; i < 900; ++i) photo.setPixel(105 + i % 30, 75 + i / 30, 0);
    Retoucher p(kToolHistoryBrush, photo);
    Choose(p, kRotateFree, {[](QDialog& dialog) {
               dialog.findChild<ValueRow*>()->findChild<QDoubleSpinBox*>()->setValue(10);
               Accept(dialog);
           }});
    // White now covers the hole and the empty corners alike. Only the history can tell the hole,
    // which belongs to the picture, from the corners, which do not.
    p.Layer().picture.fill(kWhite);
    p.Document().AddHistoryStep(u"fill"_s);
    p.Options().m_nHistoryBrushOpacity = 100;
    const QPoint corner = p.Document().CurrentRect().topLeft(), middle = p.Layer().Bounds().center();
    // Runs along the corner left empty by the turn, where there is nothing to bring back, so the
    // white must stay.
    p.Drag({corner, corner + QPoint(60, 20), corner + QPoint(120, 20)});
    // At 50 below the centre a tip of 21 is clear of the hole and well inside the picture, so
    // plain blue returns.
    p.Click(corner + middle + QPoint(0, 50));
    const QImage filled = p.Layer().picture;
    EXPECT_EQ(filled.pixel(2, 2), kWhite);
    EXPECT_EQ(filled.pixel(middle + QPoint(0, 50)), kBlue);
    // Going through a format without alpha makes every pixel opaque; equality therefore means that
    // none was even partly transparent, not even along the slanting edge.
    EXPECT_EQ(filled, filled.convertToFormat(QImage::Format_RGB32).convertToFormat(filled.format()));
    // The hole is part of the history, so here the brush does bring transparency back.
    p.Click(corner + middle);
    EXPECT_EQ(qAlpha(p.Layer().picture.pixel(middle)), 0);
}

TEST(RetouchTools, ASourceIsPickedCorrectedAndKept) {
    Retoucher p(kToolCloneStamp, With(NewPicture(300, 200, kBlack), {50, 45, 10, 10}, kWhite));
    EXPECT_TRUE(p.ToldAt({150, 50}).contains(u"ALT键或CTRL键"_s));
    // The second pick replaces the first, and either key will do. Picking paints nothing, so the
    // count stays at the opening step.
    p.Drag({{20, 150}}, Qt::AltModifier);
    p.Drag({{50, 50}}, Qt::ControlModifier);
    EXPECT_EQ(p.Steps(), 1u);
    // Another picture is opened and closed in between; the source picked before must survive that.
    p.Add(Slopes());
    p.frame.CloseWithoutAsking(&p.Document());
    p.Drag({{150, 50}, {154, 50}});
    // One dab goes a quarter of the way from black to white, 63. The press ties 150 to 50, so 149
    // reads column 49, just outside the white square.
    EXPECT_EQ(qRed(p.Pixel(150, 50)), 63);
    EXPECT_EQ(p.Pixel(149, 50), kBlack);

    // Healing takes it over, also in the source's own row, and uses it up.
    p.frame.Tools().Choose(kToolHealingBrush);
    // The press at 250 is tied to the source at 50 again, so 254 reads 54, which is white.
    p.Drag({{250, 50}, {254, 50}});
    EXPECT_EQ(p.Pixel(254, 50), kWhite);
    EXPECT_TRUE(p.ToldAt({150, 50}).contains(u"ALT键或CTRL键"_s));
}

TEST(RetouchTools, TheSourceStaysWhenAnotherLayerBecomesCurrent) {
    Retoucher p(kToolCloneStamp, NewPicture(300, 200, kBlack));
    p.Drag({{50, 50}}, Qt::ControlModifier);
    // The white square lies at canvas (50, 45), around the source, and the layer below is black
    // throughout. White can thus come only from the upper layer, read at the source's place on the
    // canvas.
    const QImage upper = With(NewPicture(200, 100, kBlack), {20, 25, 10, 10}, kWhite);
    p.Document().AddLayer(std::make_unique<CLayerImage>(upper), u"+"_s).offset = {30, 20};
    p.Drag({{150, 50}, {154, 50}});
    // (120, 30) in the layer is canvas (150, 50), where the stroke was pressed; 63 is again one
    // dab's quarter of white.
    EXPECT_EQ(qRed(p.Pixel(120, 30)), 63);
}

TEST(RetouchTools, WhatChangesNothingLeavesTheStepsAhead) {
    // Each pair is a tool and a picture it cannot alter: white on white, a blur of one flat
    // colour, a history that looks the same, or erasing what is already clear.
    const std::pair<ToolId, QRgb> cases[] = {{kToolBrush, kWhite},
                                             {kToolBlur, kWhite},
                                             {kToolHistoryBrush, kBlue},
                                             {kToolPaintBucket, kWhite},
                                             {kToolEraser, 0x00123456}};
    for (const auto& [tool, color] : cases) {
        const QImage picture = NewPicture(300, 200, color);
        Retoucher p(tool, picture);
        p.frame.Tools().SetForeground(kWhite);
        p.Options().m_nEraserMode = 2;  // to transparency
        // Going back leaves this step ahead of the current one. A stroke that records a step would
        // replace it, so its survival shows that nothing was recorded.
        p.Document().AddHistoryStep(u"ahead"_s);
        ASSERT_TRUE(p.Document().GoToHistoryStep(0, 0));
        p.Drag({{100, 100}, {140, 120}});
        EXPECT_EQ(p.Layer().position, 0) << tool;
        EXPECT_TRUE(p.Layer().steps.back().name.startsWith(u"ahead"_s)) << tool;
        EXPECT_EQ(p.Layer().picture, picture) << tool;
    }
}

TEST(RetouchTools, InAChannelOnlyWhatIsMergedMakesAStep) {
    Retoucher p(kToolMagicEraser, NewPicture(300, 200, kRed));
    p.Document().ShowChannel(1);
    p.Click({100, 100});  // a channel has no alpha to give
    EXPECT_EQ(p.Steps(), 1u);
    // The bucket does change the values of the channel at the same place, so its click makes a
    // second step.
    p.frame.Tools().Choose(kToolPaintBucket);
    p.Click({100, 100});
    EXPECT_EQ(p.Steps(), 2u);
}

TEST(RetouchTools, HealingWithAPatternTakesTheSaturationOfTheTexture) {
    const QTemporaryDir folder;
    const QString texture = folder.filePath(u"texture.png"_s);
    ASSERT_TRUE(NewPicture(8, 8, qRgb(100, 200, 100)).save(texture));
    Retoucher p(kToolHealingBrush, NewPicture(300, 200, kRed));
    p.Options().brush.texturePath = texture;
    // The pattern has a saturation of (200 - 100) / 200, or 127 of 255, while the red ground has
    // 178. A result near 127 must therefore come from the texture.
    p.Options().m_bHealingPattern = 1;
    p.Drag({{50, 50}}, Qt::ControlModifier);
    p.Drag({{150, 50}, {154, 50}});
    EXPECT_NEAR(QColor(p.Pixel(154, 50)).hsvSaturation(), 127, 2);
}

TEST(RetouchTools, APatchCopiesWhatIsThereNow) {
    Retoucher p(kToolPatch, Slopes());
    const QRect flaw(20, 20, 60, 60);
    p.Outline(flaw);
    EXPECT_EQ(p.Steps(), 1u);
    // A move of (100, 20) fills the flaw from (120, 40). Drawing the outline alone has made no
    // step.
    p.Drag({{50, 50}, {150, 70}});
    EXPECT_EQ(p.Layer().picture.copy(flaw), Slopes().copy(120, 40, 60, 60));

    // Paint, then another place for the same flaw; it is pushed back into the picture.
    p.Layer().picture = With(p.Layer().picture, {250, 150, 20, 20}, kRed);
    p.Document().AddHistoryStep(u"paint"_s);
    // Leaving the tool and coming back must not lose the flaw or the place the patch was dropped
    // at.
    p.frame.Tools().Choose(kToolMove);
    p.frame.Tools().Choose(kToolPatch);
    const QImage painted = p.Layer().picture;
    // The move of (145, 125) continues from (120, 40) and would reach (265, 165). Held inside 300
    // by 200, a square of 60 ends at (240, 140), which takes in the new red paint.
    p.Drag({{150, 70}, {295, 195}});
    EXPECT_EQ(p.Layer().picture.copy(flaw), painted.copy(240, 140, 60, 60));
    // The place that is copied from must itself stay unchanged.
    EXPECT_EQ(p.Layer().picture.copy(100, 0, 200, 200), painted.copy(100, 0, 200, 200));
    EXPECT_EQ(p.Layer().steps.back().name, u"修补工具_图层0"_s);

    // A selection from elsewhere is a flaw of its own.
    p.Layer().selection.SelectRect({100, 100, 30, 30}, Combine::New, p.Layer().Bounds());
    p.Drag({{110, 110}, {260, 160}});
    EXPECT_EQ(p.Pixel(100, 100), kRed);
}

TEST(RetouchTools, APatchReachesIntoTheCornerOfItsLayer) {
    Retoucher p(kToolPatch, Slopes());
    // The outline runs beyond the picture, whose last pixel is (299, 199). It has to be cut at the
    // outer edge and not at the last pixel, or the last row and column would be left out.
    p.Drag({{250, 150}, {299, 150}, {320, 150}, {320, 220}, {250, 220}, {250, 199}});
    EXPECT_EQ(p.Layer().selection.GetRect(), QRect(250, 150, 50, 50));
    EXPECT_EQ(p.Layer().selection.ValueAt(299, 199), 255);
}

TEST(RetouchTools, ColorReplacementPaintsTheForegroundOverTheSample) {
    Retoucher p(kToolColorReplace, With(NewPicture(300, 200, kRed), {150, 0, 150, 200}, kBlue));
    p.frame.Tools().SetForeground(qRgb(0, 200, 0));
    p.Click({148, 50});
    // One dab covers 63 of 255, about a quarter of the way from (200, 60, 60) to the foreground.
    // The blue at 152 is within the tip's reach but unlike the sample, so it stays.
    EXPECT_EQ(p.Pixel(148, 50), qRgb(150, 94, 45));
    EXPECT_EQ(p.Pixel(152, 50), kBlue);
    // Rubbing goes on, though the place is no longer like the sample.
    p.Drag({{140, 100}, {156, 100}, {140, 100}, {156, 100}, {140, 100}});
    // At a quarter of the remaining way per dab, 185 takes about eight dabs, so the stroke must
    // keep painting where the red is already half green.
    EXPECT_GT(qGreen(p.Pixel(148, 100)), 185);
    EXPECT_EQ(p.Pixel(152, 100), kBlue);
}

}  // namespace
