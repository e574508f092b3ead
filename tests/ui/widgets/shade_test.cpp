#include <gtest/gtest.h>

#include "core/base/random.h"
#include "ui/widgets/shade_button.h"
#include "ui/widgets/shade_face.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Without grain a face is its formula alone; x, y count from the top left.
TEST(ShadeFace, Patterns) {
    struct Case {
        int pattern, x, y, value;
    };
    const Case cases[] = {
        {0, 3, 3, 128},                 // plain
        {1, 0, 0, 127 * 9 / 10 + 127},  // lightest at the top left
        {1, 19, 9, 127 / 20},           // darkest at the bottom right
        {2, 7, 0, 229},
        {2, 7, 9, 0},  // light from above
        {3, 10, 4, 127},
        {3, 0, 4, 255},  // light from the left
        {4, 5, 0, 192},
        {4, 5, 9, 3},  // flat in the middle, steep at the edges
        {4, 5, 4, 128},
        {5, 0, 0, 0},  // 256, of which a byte keeps 0
        {6, 0, 0, 255},
        {6, 10, 4, 128},
    };
    for (const Case& c : cases) {
        Random random(5);
        const QImage face = ShadeFace(c.pattern, QSize(20, 10), 0, random);
        EXPECT_EQ(face.constScanLine(c.y)[c.x], c.value) << c.pattern << " at " << c.x << ", " << c.y;
    }
}

TEST(ShadeFace, AnySizeAndGrain) {
    for (int pattern = 0; pattern < 10; ++pattern)
        for (const QSize size : {QSize(0, 0), QSize(1, 1), QSize(3, 1), QSize(300, 2), QSize(40, 26)})
            for (const int grain : {0, 8, 127, 500}) {
                Random random;
                EXPECT_EQ(ShadeFace(pattern, size, grain, random).size(), size.expandedTo(QSize(1, 1)));
            }
}

TEST(ShadeButton, TipFollowsTheState) {
    CShadeButton button;
    button.setCheckable(true);
    button.SetToolTipText(u"画"_s, u"正在画"_s);
    EXPECT_EQ(button.toolTip(), u"画"_s);
    button.click();
    EXPECT_EQ(button.toolTip(), u"正在画"_s);
    button.SetToolTipText(u"画"_s);
    EXPECT_EQ(button.toolTip(), u"画"_s);
}

}  // namespace
