/*
 * Tests the colour board and the swatch that opens it. Numbers are typed into the board's fields
 * as a user would, and the resulting colour is read after accepting or rejecting.
 */
#include <gtest/gtest.h>

#include <QLineEdit>
#include <QSpinBox>

#include "ui/dialogs.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/color_field.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/hand.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The fields in the order in which they stand: H S V R G B.
void Enter(CColorBoardDlg& board, int field, const QString& number) {
    // The position among the spin boxes picks the field, so a change in their order breaks the
    // callers' numbers.
    auto* edit = board.findChildren<QSpinBox*>()[field]->findChild<QLineEdit*>();
    edit->selectAll();
    hand::Type(edit, number);
}

TEST(ColorBoard, AllWaysLeadToOneColour) {
    CColorBoardDlg board;
    board.SetColor(qRgba(10, 20, 30, 77));
    board.show();
    Enter(board, 3, u"255"_s);
    Enter(board, 4, u"0"_s);
    Enter(board, 5, u"0"_s);
    board.accept();
    EXPECT_EQ(board.Color(), qRgba(255, 0, 0, 77)) << "the fourth byte stays";

    Enter(board, 0, u"120"_s);
    Enter(board, 2, u"50"_s);
    board.accept();
    // Hue 120 is pure green, and half of 255 rounds to 128.
    EXPECT_EQ(board.Color(), qRgba(0, 128, 0, 77));

    // A grey has no hue, but the board remembers the one that was set.
    Enter(board, 1, u"0"_s);
    Enter(board, 1, u"100"_s);
    Enter(board, 2, u"100"_s);
    board.accept();
    EXPECT_EQ(board.Color(), qRgba(0, 255, 0, 77));

    auto* field = board.findChild<ColorField*>();
    // The far corner holds another colour than the one set, so rejecting has something to discard.
    hand::Click(field, {double(field->width() - 1), double(field->height() - 1)});
    board.reject();
    EXPECT_EQ(board.Color(), qRgba(0, 255, 0, 77)) << "cancelled";
}

TEST(ColorSwatch, OpensTheBoardAndTellsOnlyOfAChange) {
    ColorSwatch swatch(qRgb(1, 2, 3));
    int told = 0;
    QObject::connect(&swatch, &ColorSwatch::ColorChanged, [&told] { ++told; });
    swatch.show();
    // The reply is registered before the click, because the board blocks until it is closed.
    const auto clickAndLeave = [&](const Use& leave) {
        const Use choose = [&leave](QDialog& dialog) {
            auto* board = qobject_cast<CColorBoardDlg*>(&dialog);
            ASSERT_TRUE(board);
            Enter(*board, 3, u"200"_s);
            leave(dialog);
        };
        Answer({choose}, [&] { hand::Click(&swatch, {5, 5}); });
    };
    clickAndLeave(Reject);
    EXPECT_EQ(swatch.Color(), qRgb(1, 2, 3));
    EXPECT_EQ(told, 0);
    clickAndLeave(Accept);
    // Only red was typed, so 2 and 3 stay.
    EXPECT_EQ(swatch.Color(), qRgb(200, 2, 3));
    EXPECT_EQ(told, 1);
}

}  // namespace
