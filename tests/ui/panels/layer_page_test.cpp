/*
 * Drives the layer page with real clicks and keys and reads the results back from the document.
 * The fixture opens a whole program with one picture and two layers above it, then finds the
 * page's list, mode box and opacity box by type. Each test starts from this pile with the topmost
 * layer current. Clicks and keys go in through the widgets, while checks compare the widgets, the
 * current layer and the composed picture.
 */
#include "ui/panels/layer_page.h"

#include <gtest/gtest.h>

#include <QToolButton>

#include "core/document/compositor.h"
#include "ui/dialogs.h"
#include "ui/widgets/cell_list.h"
#include "ui/widgets/mode_combo.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QRgb Gray(int v) {
    return qRgb(v, v, v);
}

struct LayerPage : ::testing::Test {
    // The members after program are references into its window, so program has to be declared, and
    // therefore built, before them.
    LayerPage()
        : page(*program.frame.findChild<CPropertyLayerLayerDlg*>()),
          list(*page.findChild<CellList*>()),
          mode(*page.findChild<ModeCombo*>()),
          opacity(*page.findChild<QDoubleSpinBox*>()) {
        program.Add(NewPicture(30, 30, Gray(200)), u"a.png"_s);
        for (int i = 1; i < 3; ++i)
            program.Document().AddLayer(
                std::make_unique<CLayerImage>(NewPicture(30, 30, Gray(100)), u"图层 %1"_s.arg(i)), u"+"_s);
    }

    QVariant Cell(int row, int role) { return list.model()->index(row, 0).data(role); }
    // The list's viewport receives the mouse, so the cell's middle is given in viewport
    // coordinates.
    void Click(int row, CellList::Cell cell) {
        QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, list.CellRect(row, cell).center());
    }
    // One canvas pixel of the composed pile. Program::Pixel reads the current layer alone and
    // would not notice hidden layers.
    QRgb Seen() { return Compose(program.Document(), QRectF(5, 5, 1, 1), QSize(1, 1)).pixel(0, 0); }
    void Type(const QString& percent) {
        opacity.setFocus();
        // Without selecting the old number first, the typed digits would be added to it.
        opacity.selectAll();
        QTest::keyClicks(&opacity, percent);
        QTest::keyClick(&opacity, Qt::Key_Return);
    }
    // Answers the question or message that pressing the bin brings.
    QString PressDelete(QMessageBox::StandardButton answer) {
        // Stays empty if no button has this tool tip or no question comes, so a comparison with
        // the expected text fails.
        QString asked;
        for (QToolButton* button : page.findChildren<QToolButton*>())
            if (button->toolTip() == u"删除当前图层"_s)
                Answer({Reply(answer, &asked)}, [button] { button->click(); });
        return asked;
    }

    Program program;
    CPropertyLayerLayerDlg& page;
    CellList& list;
    ModeCombo& mode;
    QDoubleSpinBox& opacity;
};

TEST_F(LayerPage, ChoosesShowsAndHidesLayers) {
    ASSERT_EQ(list.model()->rowCount(), 3);
    EXPECT_EQ(Cell(0, Qt::DisplayRole).toString(), u"背景"_s);  // the bottom of the pile
    EXPECT_EQ(Cell(2, Qt::DisplayRole).toString(), u"图层 2"_s);
    EXPECT_TRUE(Cell(2, CellList::CurrentRole).toBool());

    Click(1, CellList::Name);
    EXPECT_EQ(program.Document().CurrentIndex(), 1);
    EXPECT_TRUE(program.Document().Layer(1).visible);
    // A click on the marker both chooses the layer and hides it, while the click on the name
    // before it only chose.
    Click(2, CellList::Marker);
    EXPECT_EQ(program.Document().CurrentIndex(), 2);
    EXPECT_FALSE(program.Document().Layer(2).visible);
    Click(1, CellList::Marker);
    // Layers 1 and 2 are both hidden now, so the bottom picture's 200 shows through. Layer 2 stays
    // hidden below, so the 100 comes from layer 1.
    EXPECT_EQ(Seen(), Gray(200));
    Click(1, CellList::Marker);
    EXPECT_EQ(Seen(), Gray(100));
}

TEST_F(LayerPage, OpacityIsTheCurrentLayersOwn) {
    // Percent becomes 0 to 255 by cutting off the fraction: 50 gives 127.5, kept as 127, and 1
    // gives 2.55, kept as 2. The box must go on showing the typed number although 127 is only 49.8
    // percent.
    const struct {
        QString typed;
        double shown;
        int opacity;
    } cases[] = {
        {u"50"_s, 50, 127}, {u"1"_s, 1, 2}, {u"0"_s, 0, 0}, {u"100"_s, 100, 255}, {u"40"_s, 40, 102}};
    for (const auto& c : cases) {
        Type(c.typed);
        EXPECT_EQ(program.Layer().opacity, c.opacity);
        EXPECT_EQ(opacity.value(), c.shown);
    }
    Click(1, CellList::Name);
    EXPECT_EQ(opacity.value(), 100);
    Click(2, CellList::Name);
    EXPECT_EQ(opacity.value(), 40);
    EXPECT_EQ(program.Layer().opacity, 102) << "showing a layer changes nothing";
    // The one step is the state the layer began with; opacity adds none to the history.
    EXPECT_EQ(program.Layer().steps.size(), 1u);
}

TEST_F(LayerPage, AnEnteredNumberGivesTheKeysBackToThePicture) {
    program.frame.Commands().Run(kAdjustInvert);
    // QApplication::focusWidget() is null while no window of the program is active.
    program.frame.activateWindow();
    Type(u"50"_s);
    ASSERT_TRUE(QTest::qWaitFor([&] { return QApplication::focusWidget() == &program.View(); }));
    QTest::keyClick(&program.View(), Qt::Key_Left, Qt::ControlModifier);
    // With the keys back at the picture, Ctrl+Left goes back over the invert step. In the number
    // box it would only move the text cursor.
    EXPECT_EQ(program.Layer().position, 0);
}

TEST_F(LayerPage, ModesStartFromTheLayerAsItWas) {
    const int multiply = mode.findText(u"正片叠底"_s), screen = mode.findText(u"滤色"_s);
    mode.setCurrentIndex(multiply);
    // 100 * 100 / 255 is 39.2, cut to 39.
    EXPECT_EQ(qGray(program.Pixel(5, 5)), 39);
    mode.setCurrentIndex(screen);
    // 255 - 155 * 155 / 255 is 160.8, cut to 160. Starting from the 39 left by the first mode
    // would give a darker result.
    EXPECT_EQ(qGray(program.Pixel(5, 5)), 160);
    // The second mode takes the place of the first one's step, so there is the starting state and
    // one more.
    EXPECT_EQ(program.Layer().steps.size(), 2u);
    mode.setCurrentIndex(0);
    EXPECT_EQ(program.Pixel(5, 5), Gray(100));

    // After undo or another change the list is ready for the same choice again.
    mode.setCurrentIndex(multiply);
    program.frame.Commands().Run(kUndo);
    EXPECT_EQ(mode.Row(), 0);
    program.frame.Commands().Run(kStepForward);
    EXPECT_EQ(mode.Row(), multiply);
    program.frame.Commands().Run(kAdjustInvert);
    EXPECT_EQ(mode.Row(), 0);
    mode.setCurrentIndex(multiply);
    // The starting state, the first multiply, the invert and the second multiply. Had the row
    // stayed on multiply after the invert, setting it again would have been no change.
    EXPECT_EQ(program.Layer().steps.size(), 4u);
}

TEST_F(LayerPage, DeletesTheCurrentLayerAfterAsking) {
    EXPECT_EQ(PressDelete(QMessageBox::No), u"删除后无法恢复，您确定要删除该图层吗？"_s);
    EXPECT_EQ(program.Document().LayerCount(), 3);
    Click(1, CellList::Name);
    PressDelete(QMessageBox::Yes);
    ASSERT_EQ(program.Document().LayerCount(), 2);
    // The layer above the deleted one moves down from index 2 to 1.
    EXPECT_EQ(program.Document().Layer(1).name, u"图层 2"_s);
    EXPECT_EQ(list.model()->rowCount(), 2);
    Click(0, CellList::Name);
    EXPECT_EQ(PressDelete(QMessageBox::Ok), u"最初的图层不能删除"_s);
    EXPECT_EQ(program.Document().LayerCount(), 2);
}

}  // namespace
