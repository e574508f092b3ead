/*
 * Runs the gradient dialog from start to end with prepared answers, then looks at the gradient it
 * was given. The dialog edits the caller's gradient directly, so what was done stays even when it
 * is cancelled. The brush test opens the same dialog from the program's own button and reads the
 * brush settings afterwards.
 */
#include "ui/dialogs.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/gradient_template_dialog.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Finds a row by the label the user sees, so a changed label has to be changed in the test too.
// Null if no row has it.
ValueRow* Row(QDialog& dialog, const QString& label) {
    for (auto* row : dialog.findChildren<ValueRow*>())
        if (row->Label() == label) return row;
    return nullptr;
}

TEST(GradientTemplate, BeginsWithThreeStopsAndKeepsEditsAfterCancel) {
    CGradient gradient;
    const Use edit = [&](QDialog& dialog) {
        ASSERT_EQ(gradient.GetPegCount(), 3);
        EXPECT_FLOAT_EQ(gradient.GetPeg(1).position, 0.45f);
        ValueRow* opacity = Row(dialog, u"不透明度"_s);
        EXPECT_FALSE(opacity->isEnabled());
        auto* control = dialog.findChild<CGradientCtrl*>();
        control->SetSelIndex(1);
        // Sent by hand, as a click on the stop would; the opacity row takes its value on this
        // signal.
        emit control->SelectionChanged(1);
        EXPECT_EQ(opacity->Int(), 71);
        Press(u"量化"_s)(dialog);
        // Alpha 180 is 70.6 %, shown as 71; written back, 71 % would give 181.
        EXPECT_EQ(qAlpha(gradient.GetPeg(1).color), 180);  // not rounded by being looked at
        opacity->SetToNeutral();
        // Opens the colour board inside this dialog, which is why pickWhite comes second in the
        // answers.
        Press(u"添加色标点"_s)(dialog);
        Reject(dialog);
    };
    const Use pickWhite = [](QDialog& board) {
        static_cast<CColorBoardDlg&>(board).SetColor(qRgb(255, 255, 255));
        board.accept();
    };
    Answer({edit, pickWhite},
           [&] { CGradTemplateDlg::Edit(nullptr, gradient, {}, StopOpacity::Read, 0.45f); });
    // The gradient has stops by now, so opening it again adds none: three from the beginning and
    // the white one make four.
    Answer({Accept}, [&] { CGradTemplateDlg::Edit(nullptr, gradient); });
    ASSERT_EQ(gradient.GetPegCount(), 4);
    EXPECT_EQ(gradient.GetPeg(1).color, qRgb(0, 255, 0));
    EXPECT_EQ(gradient.GetPeg(2).color, qRgb(255, 255, 255));
    EXPECT_EQ(gradient.GetQuantization(), 12);
}

TEST(GradientTemplate, IsWhatTheBrushPaintsWith) {
    Program program;
    // Cancelled at once: opening the dialog is enough to make the brush use a gradient and to give
    // it its three stops.
    for (auto* button : program.frame.findChildren<QPushButton*>())
        if (button->text() == u"渐变色板"_s) Answer({Reject}, [button] { emit button->clicked(); });
    EXPECT_EQ(program.Options().brush.colorWay, BrushSettings::GradientColor);
    EXPECT_EQ(program.Options().brush.gradient.GetPegCount(), 3);
}

}  // namespace
