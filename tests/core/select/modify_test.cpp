#include <vector>

#include "core/select/masked.h"
#include "drawn_mask.h"

namespace {

const QRect kBounds(-1000, -1000, 3000, 3000);

CObjSelect Rectangle(const QRect& rect) {
    CObjSelect selection;
    selection.SelectRect(rect, Combine::New, kBounds);
    return selection;
}

}  // namespace

TEST(Modify, FeatherFadesAFill) {
    CObjSelect selection = Rectangle(QRect(5, 5, 40, 40));
    ASSERT_TRUE(selection.Feather(10));
    QImage picture = NewPicture(50, 50, 0xffffffff);
    ASSERT_TRUE(ApplyMasked(picture, selection, [](QImage& part) { part.fill(0xff000000); }));
    const int expected[] = {255, 205, 155, 103, 53, 0};
    for (int i = 0; i < 6; ++i) EXPECT_EQ(qRed(picture.pixel(5 + i, 25)), expected[i]) << i;
    EXPECT_EQ(selection.GetRect(), QRect(5, 5, 40, 40));

    const CMaskBitmap once = selection;
    ASSERT_TRUE(selection.Feather(10));
    EXPECT_EQ(selection.Image(), once.Image()) << "feathering does not add up";
}

TEST(Modify, FeatherStartsFromEveryLaterChange) {
    struct Case {
        const char* name;
        void (*change)(CObjSelect&);
        QRect place;
    };
    const Case cases[] = {
        {"invert", [](CObjSelect& s) { s.Invert(QSize(100, 100)); }, QRect(0, 0, 100, 100)},
        {"expand", [](CObjSelect& s) { s.Expand(5); }, QRect(5, 5, 50, 50)},
        {"turn", [](CObjSelect& s) { s.Rotate(90); }, QRect(10, 10, 40, 40)},
        {"scale", [](CObjSelect& s) { s.ScaleTo(QRect(0, 0, 60, 30)); }, QRect(0, 0, 60, 30)},
        {"border", [](CObjSelect& s) { s.MakeBorder(20); }, QRect(0, 0, 60, 60)},
        {"copy", [](CObjSelect& s) { s = CObjSelect(s); }, QRect(10, 10, 40, 40)},
        {"move",
         [](CObjSelect& s) {
             s.OffsetOrigin({7, 0});
         },
         QRect(17, 10, 40, 40)},
    };
    for (const Case& c : cases) {
        CObjSelect selection = Rectangle(QRect(10, 10, 40, 40));
        ASSERT_TRUE(selection.Feather(4));
        selection.Unfeather();
        c.change(selection);
        const CMaskBitmap hard = selection;
        ASSERT_TRUE(selection.Feather(3)) << c.name;
        EXPECT_EQ(selection.GetRect(), c.place) << c.name;
        CMaskBitmap expected = hard;
        expected.BoxBlurInward(3);
        EXPECT_EQ(selection.Image(), expected.Image()) << c.name;
        selection.Unfeather();
        EXPECT_EQ(selection.Image(), hard.Image()) << c.name;
    }
}

TEST(Modify, FeatherRefusesWhatIsTooSmall) {
    struct Case {
        int size, radius;
        bool works;
    };
    for (const Case& c :
         {Case{29, 3, false}, {30, 3, true}, {40, 10, true}, {39, 10, false}, {39, 3, true}, {9, 1, false}}) {
        CObjSelect selection = Rectangle(QRect(0, 0, c.size, 100));
        const Status status = selection.Smooth(c.radius);
        EXPECT_EQ(status.Ok(), c.works) << c.size << " by " << c.radius;
        if (!c.works) {
            EXPECT_EQ(status.Reason(), "选区宽度或者长度太小，无法完成羽化");
            EXPECT_EQ(selection.GetPixel(0, 0), 255);
        }
    }
    // A frame two pixels thick would fade away altogether.
    CObjSelect frame = Rectangle(QRect(0, 0, 100, 100));
    frame.SelectRect(QRect(2, 2, 96, 96), Combine::Subtract, kBounds);
    EXPECT_FALSE(frame.Feather(30));
    EXPECT_EQ(Selected(frame), 100 * 100 - 96 * 96);
}

TEST(Modify, ExpandsAndContracts) {
    struct Case {
        int amount;
        QRect place;
    };
    for (const Case& c : {Case{5, QRect(95, 45, 30, 20)},
                          {-3, QRect(103, 53, 14, 4)},
                          {-5, QRect(100, 50, 20, 10)},
                          {0, QRect(100, 50, 20, 10)}}) {
        CObjSelect selection = Rectangle(QRect(100, 50, 20, 10));
        selection.Expand(c.amount);
        EXPECT_EQ(selection.GetRect(), c.place) << c.amount;
        EXPECT_EQ(Selected(selection), c.place.width() * c.place.height()) << c.amount;
    }
    // What was cut away before does not take part: the half that is left grows on all its sides.
    CObjSelect half = Rectangle(QRect(0, 0, 1000, 100));
    half.SelectRect(QRect(50, 0, 950, 100), Combine::Subtract, kBounds);
    half.Expand(5);
    EXPECT_EQ(half.GetRect(), QRect(-5, -5, 60, 110));
}

TEST(Modify, MakesABorder) {
    CObjSelect selection = Rectangle(QRect(0, 0, 100, 100));
    selection.MakeBorder(10);
    EXPECT_EQ(selection.GetRect(), QRect(-5, -5, 110, 110));
    EXPECT_EQ(Selected(selection), 4000);
    // One pixel wide, it still goes all the way round.
    selection = Rectangle(QRect(0, 0, 6, 5));
    selection.MakeBorder(1);
    EXPECT_EQ(Drawn(selection), "######/#....#/#....#/#....#/######");
    selection = Rectangle(QRect(0, 0, 20, 20));
    selection.MakeBorder(19);
    EXPECT_EQ(Selected(selection), 400);
}
