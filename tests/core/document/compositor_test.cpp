/*
 * Checks how a document's layers become one picture. Compose draws a given part of the canvas at a
 * given size, and Flatten makes the picture that is saved. The tests build small gray documents,
 * change the opacity, offset or visibility of a layer, and compare single pixels or whole parts.
 */
#include "core/document/compositor.h"

#include <gtest/gtest.h>

#include "core/document/document.h"
#include "core/picture/picture.h"

namespace {

QRgb Gray(int v, int a = 255) {
    return qRgba(v, v, v, a);
}

TEST(Compositor, LaysLayersByAlphaAndOpacity) {
    struct Case {
        QRgb upper;
        int opacity;
        QRgb lower;
        QRgb expected;
    };
    // Opacity runs from 0 to 255 and works like alpha: 100 + (200 - 100) * 128 / 255 gives 150 in
    // the first case.
    const Case cases[] = {
        {Gray(200), 128, Gray(100), Gray(150)},
        {Gray(255, 128), 255, Gray(0), Gray(128)},
        {Gray(255, 0), 255, Gray(100), Gray(100)},
        {Gray(90, 128), 255, Gray(200, 0), Gray(90, 128)},  // nothing shines through from an empty place
    };
    for (const Case& c : cases) {
        CVEMODoc document(NewPicture(1, 1, c.lower), {});
        document.AddLayer(std::make_unique<CLayerImage>(NewPicture(1, 1, c.upper)), {});
        // AddLayer has made the new layer the current one, so this sets the upper layer's opacity.
        document.CurrentLayer().opacity = c.opacity;
        EXPECT_EQ(Compose(document, QRectF(0, 0, 1, 1), QSize(1, 1)).pixel(0, 0), c.expected);
    }
}

TEST(Compositor, PlacesHidesAndScales) {
    CVEMODoc document(NewPicture(10, 10, Gray(0)), {});
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(4, 4, Gray(255))), {});
    document.CurrentLayer().offset = QPoint(8, 2);
    EXPECT_EQ(document.Extent(), QRect(0, 0, 12, 10));
    const QImage whole = Flatten(document);
    ASSERT_EQ(whole.size(), QSize(12, 10));
    EXPECT_EQ(whole.pixel(7, 2), Gray(0));
    EXPECT_EQ(whole.pixel(8, 2), Gray(255));
    EXPECT_EQ(whole.pixel(11, 5), Gray(255));
    // The layer covers rows 2 to 5 and the ground ends at column 9, so this corner of the extent
    // belongs to neither and stays transparent.
    EXPECT_EQ(whole.pixel(11, 6), 0u);

    // Half the size: a pixel is the mean of the four behind it. Twice: each becomes four.
    document.CurrentLayer().offset = QPoint(3, 2);
    // The four pixels behind are columns 2 and 3 of rows 2 and 3. The layer begins at column 3, so
    // two are 255 and two are 0, and 510 / 4 is cut to 127.
    EXPECT_EQ(Compose(document, QRectF(0, 0, 10, 10), QSize(5, 5)).pixel(1, 1), Gray(127));
    EXPECT_EQ(Compose(document, QRectF(3, 2, 2, 2), QSize(4, 4), Gray(9)).pixel(0, 0), Gray(255));

    document.CurrentLayer().visible = false;
    EXPECT_EQ(Flatten(document).size(), QSize(10, 10));
    EXPECT_EQ(Flatten(document).pixel(4, 4), Gray(0));
}

// At 125 % the middles of some target pixels fall between two pixels of the picture.
TEST(Compositor, APartLooksAsItDoesInTheWhole) {
    QImage lines = NewPicture(300, 300);
    // Neighbours differ in both directions (0, 200, 50, 250), so a slip by a single pixel shows.
    for (int y = 0; y < 300; ++y)
        for (int x = 0; x < 300; ++x) lines.setPixel(x, y, Gray(x % 2 * 200 + y % 2 * 50));
    const CVEMODoc document(lines, {});
    const auto part = [&](const QRect& target) {
        // The middle of target pixel 2 lies at 2.5 / 1.25 = 2, just on the border of two pixels.
        // The choice between them must not depend on where the part begins.
        const QRectF canvas(QPointF(target.topLeft()) / 1.25, QSizeF(target.size()) / 1.25);
        return Compose(document, canvas, target.size());
    };
    const QImage whole = part({0, 0, 300, 300});
    for (int at = 0; at < 100; ++at)
        for (const int side : {7, 11, 50, 160}) {
            const QRect target(at, at, side, side);
            EXPECT_EQ(part(target), whole.copy(target)) << at << ", " << side;
        }
}

TEST(Compositor, AHiddenGroundKeepsItsSizeInTheFile) {
    CVEMODoc document(NewPicture(9, 7, Gray(90)), {});
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(2, 2, Gray(50))), {}).offset = {3, 4};
    document.Layer(0).visible = false;
    // The extent takes in visible layers alone, but the saved picture still has the size of the
    // hidden ground, with transparent pixels where no visible layer lies.
    const QImage saved = Flatten(document);
    ASSERT_EQ(saved.size(), QSize(9, 7));
    EXPECT_EQ(saved.pixel(0, 0), 0u);
    EXPECT_EQ(saved.pixel(3, 4), Gray(50));
    EXPECT_EQ(document.Extent(), QRect(3, 4, 2, 2)) << "the view shows what is seen";
}

TEST(Compositor, ASingleLayerIsSavedAsSeenUnlessNothingIs) {
    // The opacity goes into the saved alpha. Where that would leave nothing to see, because the
    // layer is hidden or its opacity is 0, the layer is saved opaque.
    for (const auto& [opacity, visible, alpha] :
         {std::tuple{255, true, 255}, {128, true, 128}, {0, true, 255}, {128, false, 255}}) {
        CVEMODoc document(NewPicture(1, 1, Gray(90)), {});
        document.CurrentLayer().opacity = opacity;
        document.CurrentLayer().visible = visible;
        EXPECT_EQ(Flatten(document).pixel(0, 0), Gray(90, alpha)) << opacity << visible;
    }
}

}  // namespace
