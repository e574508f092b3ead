/*
 * Checks the controls that shape a selection by comparing the selection they leave with worked out
 * positions. One test drags a warp handle on the canvas, the other works the colour range dialog.
 */
#include "ui/controls.h"
#include "core/pictures.h"
#include "ui/dialogs.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

TEST(SelectControls, WarpsJoinTheHandlesByLinesOrByCurves) {
    // The middle of the top side is pulled up by 30; half way to it a line has risen by 15.
    Program program;
    const auto topHalfWay = [&](int command) {
        // Each warp gets a fresh picture, so the second does not start from the first one's shape.
        program.Add(NewPicture(200, 150, 0xffffffff));
        CObjSelect& selection = program.Layer().selection;
        selection.SelectRect({50, 40, 100, 60}, Combine::New, program.Layer().Bounds());
        program.Document().TellSelectionChanged();
        Choose(program, command);
        program.Drag({{100, 40}, {100, 10}});
        int y = 0;
        while (y < 100 && !selection.HitTest({75, y})) ++y;
        return y;
    };
    EXPECT_NEAR(topHalfWay(kSelectLineWarp), 25, 1);
    EXPECT_LT(topHalfWay(kSelectCurveWarp), 23);
}

TEST(SelectControls, TheToleranceSaysHowFarAColorRangeReaches) {
    Program program;
    program.Add(GrayRamp(100));
    for (const int tolerance : {10, 70}) {
        Choose(program, kSelectColorRange, {[&](QDialog& dialog) {
                   emit dialog.findChild<PictureView*>()->Pressed({128, 5});
                   Set(dialog, u"颜色容差"_s, tolerance);
                   // Lets the selection follow the new tolerance before the dialog is accepted.
                   Settle();
                   Accept(dialog);
               }});
        // The gray rises by one with each column, so a tolerance of 10 around 128 reaches from 118
        // to 138, and 70 from 58 to 198.
        EXPECT_NEAR(program.Layer().selection.GetRect().left(), 128 - tolerance, 1);
        EXPECT_NEAR(program.Layer().selection.GetRect().right(), 128 + tolerance, 1);
    }
}

}  // namespace
