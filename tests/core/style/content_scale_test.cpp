/*
 * Checks the effects that draw a smaller or a larger copy of the selected part onto the picture. A
 * ramp whose green tells the source column shows where a drawn pixel came from, and Difference
 * gives the box and the number of changed pixels. The tests vary size, hardness and kind of
 * expansion, then try selections that reach past the picture.
 */
#include "core/style/content_scale.h"

#include "core/style/style_fixture.h"

namespace {

// Black with a grey that rises to the right inside `rect`.
QImage Ramp(const QRect& rect) {
    QImage picture = NewPicture(200, 200, kBlack);
    // Green is twice the column inside `rect`, so it identifies the source column. 120 columns end
    // at 238, still within a byte.
    for (int y = rect.top(); y <= rect.bottom(); ++y)
        for (int x = 0; x < rect.width(); ++x) picture.setPixel(rect.left() + x, y, qRgb(255, 2 * x, 0));
    return picture;
}

constexpr QRect kBox(40, 40, 120, 120), kSmall(80, 80, 40, 40);

}  // namespace

TEST(ContentScale, ShrinksTowardsTheMiddle) {
    const QImage before = Ramp(kBox);
    QImage picture = before;
    ApplyShrink(picture, Selected({kBox}), {.hardness = 100});
    // The 120 wide box is drawn 70 wide about the same middle: 25 pixels go on each side, and x =
    // 65 now shows column 0.
    EXPECT_EQ(Difference(picture, before).box, QRect(65, 65, 70, 70));
    EXPECT_NEAR(qGreen(picture.pixel(65, 100)), 1, 2);
    EXPECT_NEAR(qGreen(picture.pixel(134, 100)), 237, 2);

    picture = before;
    ApplyShrink(picture, Selected({kBox}), {});
    // The ramp itself has 2 * (65 - 40) = 50 there, so the copy has faded to almost nothing at its
    // rim.
    EXPECT_NEAR(qGreen(picture.pixel(65, 100)), 50, 3);  // a soft edge

    picture = before;
    ApplyShrink(picture, Selected({kBox}), {.size = 100});
    EXPECT_EQ(picture.pixel(90, 100), before.pixel(90, 100));  // however small
}

TEST(ContentScale, AShrunkenFrameStaysWholeSomewhereAndHardensStepByStep) {
    const QRect hole(65, 65, 70, 70);
    CObjSelect frame = Selected({kBox});
    frame.SelectRect(hole, Combine::Subtract, kAnywhere);
    QImage cutOut = NewPicture(200, 200);
    for (int i = 0; i < 200 * 200; ++i)
        if (frame.HitTest({i % 200, i / 200})) cutOut.setPixel(i % 200, i / 200, kBlack);
    for (const int size : {60, 80, 100}) {
        int wholeBefore = 0;
        for (const int hardness : {0, 50, 100}) {
            QImage picture = cutOut;
            ApplyShrink(picture, frame, {.size = size, .hardness = hardness});
            // The hole was transparent before, so what is opaque in it comes from the shrunken
            // frame. The count starts from 0 and must rise with each step of hardness.
            const std::vector<QRgb> inHole = PixelsOf(CopyRect(picture, hole));
            const int whole = std::ranges::count_if(inHole, [](QRgb pixel) { return qAlpha(pixel) >= 253; });
            EXPECT_GT(whole, wholeBefore) << size << ' ' << hardness;
            wholeBefore = whole;
        }
    }
}

TEST(ContentScale, ExpandsOverOrAroundTheSelection) {
    const QImage before = Ramp(kSmall);
    for (const Expansion expansion : {Expansion::Whole, Expansion::AroundSelection}) {
        QImage picture = before;
        ApplyExpand(picture, Selected({kSmall}), {.hardness = 100}, expansion);
        EXPECT_EQ(Difference(picture, before).box, QRect(70, 70, 60, 60));
        EXPECT_EQ(qRed(picture.pixel(70, 70)), 253);
        // Both kinds reach 10 pixels past the selection, but AroundSelection leaves the pixels
        // within it as they were.
        EXPECT_EQ(CopyRect(picture, kSmall) == CopyRect(before, kSmall), expansion != Expansion::Whole);
    }
}

TEST(ContentScale, ShowsOnEmptyPlacesAndBehindASoftEdge) {
    QImage cutOut = NewPicture(200, 200);
    for (int i = 0; i < 40 * 40; ++i)
        cutOut.setPixel(80 + i % 40, 80 + i / 40, qRgba(0, 0, 200, i % 40 == 0 ? 128 : 255));
    for (const Expansion expansion : {Expansion::Whole, Expansion::AroundSelection}) {
        QImage picture = cutOut;
        ApplyExpand(picture, Selected({kSmall}), {.hardness = 100}, expansion);
        EXPECT_EQ(picture.pixel(75, 100), qRgba(0, 0, 200, 253));
        EXPECT_GE(qAlpha(picture.pixel(80, 100)), 253);
    }
}

TEST(ContentScale, TheEdgeIsDrawnInwardsWithoutHoles) {
    const QImage before = Ramp({72, 72, 56, 56});
    QImage picture = before;
    ApplyExpand(picture, Selected({kSmall}), {.hardness = 100}, Expansion::Edge);
    // The ramp reaches 8 pixels beyond the selection on each side, and that whole ring of 1536
    // pixels must change.
    EXPECT_EQ(Difference(picture, before).count, 56 * 56 - 40 * 40);
    EXPECT_EQ(qRed(picture.pixel(78, 100)), 2);
}

TEST(ContentScale, OnlyWhatLiesOnThePictureCounts) {
    const QImage before = Ramp(kBox);
    const auto results = [&](const QRect& rect) {
        std::vector<QImage> pictures(3, before);
        ApplyShrink(pictures[0], Selected({rect}), {});
        ApplyExpand(pictures[1], Selected({rect}), {}, Expansion::Whole);
        ApplyExpand(pictures[2], Selected({rect}), {}, Expansion::Edge);
        return pictures;
    };
    // Cut to the picture, the first rectangle equals the second, so the scaling goes by the
    // visible part. Further down, the one pixel left at (199, 199) is too little to change
    // anything.
    EXPECT_EQ(results({-50, 100, 150, 300}), results({0, 100, 100, 100}));
    EXPECT_EQ(results({300, 300, 50, 50}), std::vector(3, before));
    EXPECT_EQ(results({199, 199, 50, 50}), std::vector(3, before));
}
