/*
 * Checks the radial effects, the mesh warp and the laying back of pixels mostly by asking where a
 * result's pixels came from. Places writes each pixel's coordinates into its colour and SourceAt
 * reads them back after the warp, so an expected source can be stated as a point. Blurs are
 * compared with means computed anew here, and the mesh is tried with straight and with curved
 * edges.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "core/base/random.h"
#include "core/promises.h"
#include "core/transform/lay_back.h"
#include "core/transform/mesh_warp.h"
#include "core/transform/radial_warp.h"
#include "core/transform/rescale.h"
#include "core/transform/shape_adjustment.h"

namespace {

// Each pixel says where it lies: red is x, green is y.
QImage Places(int width, int height) {
    // Neither side may exceed 256, since a colour channel holds no larger coordinate than 255.
    QImage picture = NewPicture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) picture.setPixel(x, y, qRgb(x, y, 7));
    return picture;
}

QPoint SourceAt(const QImage& picture, int x, int y) {
    return {qRed(picture.pixel(x, y)), qGreen(picture.pixel(x, y))};
}

}  // namespace

TEST(RadialWarp, PixelsComeFromWhereTheFormulaSays) {
    const struct {
        ShapeAdjustment shape;
        // The pixel examined lies 25 right of the middle (50, 50). Fisheye 100 fetches it from 17
        // out and so enlarges, -100 from 35 out and so shrinks. The swirl keeps the distance: 23
        // across and 9 up is again about 25, turned by some 21 degrees.
        QPoint source;
    } cases[] = {{{.fisheye = 100}, {67, 50}},
                 {{.fisheye = -100}, {85, 50}},
                 {{.swirl = 90}, {73, 100 - 59}},
                 {{}, {75, 50}}};
    for (const auto& c : cases) {
        QImage picture = Places(101, 101);
        ApplyRadialEffects(picture, c.shape, 101);
        EXPECT_EQ(SourceAt(picture, 75, 50), c.source);
        EXPECT_EQ(SourceAt(picture, 50, 50), QPoint(50, 50));
        // 45 across and 45 up is about 64 from the middle, outside the inscribed circle, so
        // nothing moves here.
        EXPECT_EQ(SourceAt(picture, 95, 5), QPoint(95, 5));
    }
    QImage half = Places(101, 101);
    // 127 of 255 mixes warped and old about evenly: 67 and 75 give 71.
    FisheyeWarp(half, WarpArea::Inscribed(half.size()), 100, 100, 127);
    EXPECT_EQ(qRed(half.pixel(75, 50)), 71);
}

TEST(RadialWarp, BlursAreTheMeansOfTheirSamples) {
    const QImage before = Places(90, 70);
    // The reference loop counts y from the bottom, so the centre at y = 20 there is row 69 - 20 =
    // 49 of the picture, and row y is read at 69 - y.
    const QPoint centre(30, 69 - 20);
    QImage zoomed = before, turned = before;
    RadialZoomBlur(zoomed, centre, 40, 40);
    RadialRotateBlur(turned, centre, 90);
    const int reach = 78, angles = 83;
    for (int y = 0; y < 70; ++y)
        for (int x = 0; x < 90; ++x) {
            const double dx = x - 30, dy = y - 20;
            int sum = 0, count = 0;
            // Samples outside the picture are left out of both sum and count, so edges are not
            // darkened. Comparing red alone checks the x of the sources.
            const auto sample = [&](double sx, double sy) {
                if (before.rect().contains(static_cast<int>(sx), static_cast<int>(sy)))
                    sum += static_cast<int>(sx), ++count;
            };
            // Factors run from 1 to 1.78. The first sample is the pixel itself, so count is at
            // least 1 and the division below is defined.
            for (int k = 0; k < 40; ++k) sample(30 + dx * (1 + 0.02 * k), 20 + dy * (1 + 0.02 * k));
            ASSERT_EQ(qRed(zoomed.pixel(x, 69 - y)), sum / count) << x << ' ' << y;
            sum = count = 0;
            const int distance = static_cast<int>(std::hypot(dx, dy));
            // Near the centre neighbouring angles hit the same pixels, so steps grow there: at
            // distance 10 every 7th angle is taken, at 78 each one. At distance 0 the quotient
            // would divide by zero, hence the step of 1.
            for (int k = 0; k < angles; k += distance ? std::clamp(reach / distance, 1, angles - 1) : 1) {
                const double a = DegToRad(90.0 * k / (angles - 1) - 45);
                sample(30 + dx * std::cos(a) - dy * std::sin(a), 20 + dx * std::sin(a) + dy * std::cos(a));
            }
            // All samples may fall outside here, and then the pixel keeps its own value.
            ASSERT_NEAR(qRed(turned.pixel(x, 69 - y)), count ? sum / count : x, 1) << x << ' ' << y;
        }
}

TEST(RadialWarp, ALineLeavesNoGhosts) {
    constexpr int kSide = 700, kMiddle = 350, kAt = 630;
    // The line is two pixels wide, at x = 630 and 631. Smeared with too few samples it would show
    // as separate copies, which Peaks would count along the way of the blur.
    QImage zoomed = Painted(kSide, kSide, [](int x, int) { return Grey(x / 2 == kAt / 2 ? 255 : 0); });
    QImage turned = Painted(kSide, kSide, [](int, int y) { return Grey(y / 2 == kMiddle / 2 ? 255 : 0); });
    RadialZoomBlur(zoomed, {kMiddle, kMiddle}, 100, 100);
    RadialRotateBlur(turned, {kMiddle, kMiddle}, 40);
    EXPECT_EQ(Peaks(Along(zoomed, {kMiddle, kMiddle}, {kAt, kMiddle}), 3), 0);
    EXPECT_EQ(Peaks(Along(turned, {kAt, kMiddle}, {kAt, kSide - 1}), 3), 0);
}

TEST(RadialWarp, TransparentPixelsLendNoColourAndTinyPicturesAreSafe) {
    // The ground is red but wholly transparent. If its colour had any weight in the mean, the blue
    // row would turn reddish.
    QImage picture = NewPicture(40, 40, qRgba(255, 0, 0, 0));
    for (int x = 0; x < 40; ++x) picture.setPixel(x, 15, qRgba(0, 0, 200, 90));
    const QImage before = picture;
    ApplyRadialEffects(picture, {.zoom = 100, .rotation = 180}, 40);
    EXPECT_EQ(picture, before);
    for (const QSize size : {QSize(1, 1), QSize(1, 9), QSize(9, 2)}) {
        picture = NewPicture(size.width(), size.height(), qRgb(1, 2, 3));
        ApplyRadialEffects(picture, {-100, 180, 100, 180}, 500);
        // In a picture of one colour any mix of its own pixels gives that colour, so a difference
        // means that something was read from outside or divided by a radius of nothing.
        EXPECT_EQ(picture, NewPicture(size.width(), size.height(), qRgb(1, 2, 3)));
    }
}

TEST(RadialWarp, ZoomLooksTheSameAtEverySize) {
    QImage small = Places(200, 150), large = Rescale(small, {800, 600}, Resampling::Box);
    ApplyRadialEffects(small, {.zoom = 50}, 150);
    // The same 150 is passed for the picture four times as large, so the blur has to grow with the
    // picture to look alike once both have one size.
    ApplyRadialEffects(large, {.zoom = 50}, 150);
    large = Rescale(large, small.size(), Resampling::Box);
    // Without any blur this pixel would still be 115, and the comparison below would prove
    // nothing.
    EXPECT_GT(qRed(small.pixel(115, 75)), 118);
    for (int x = 0; x < 200; ++x) EXPECT_NEAR(qRed(large.pixel(x, 75)), qRed(small.pixel(x, 75)), 2) << x;
}

TEST(MeshWarp, HandlesThatWereOnlyPlacedBendNothing) {
    for (const Mesh::Edges edges : {Mesh::Edges::Straight, Mesh::Edges::Curved}) {
        Mesh mesh;
        mesh.edges = edges;
        ASSERT_EQ(mesh.CellAt({0.7, 0.2}, {200, 150}), Mesh::TopRight);
        EXPECT_FALSE(mesh.CellAt({1.1, 0.2}, {200, 150}));
        const auto handles = mesh.PlaceHandles(Mesh::TopRight, {0.7, 0.2}, {200, 150});
        // The handle on the top edge lies straight above the spot that was clicked, at height 0.
        EXPECT_LT((*mesh.Point(handles[1]) - QPointF(0.7, 0)).manhattanLength(), 1e-6);
        EXPECT_TRUE(mesh.IsUntouched());
        mesh.MovePoint(handles[1], {0.7, -0.2});
        const Warped warped = MeshWarp(Places(200, 150), mesh);
        // 0.2 of the height of 150 is 30 pixels above the old top edge.
        EXPECT_NEAR(warped.place.y(), -30, 2);
        EXPECT_EQ(warped.picture.width(), 200);
    }
}

TEST(MeshWarp, CellsFollowTheirPointsWithoutHoles) {
    for (const Mesh::Edges edges : {Mesh::Edges::Straight, Mesh::Edges::Curved}) {
        Mesh mesh;
        mesh.edges = edges;
        mesh.MovePoint(Mesh::kCentre, {0.7, 0.3});
        const QImage bent = MeshWarp(Places(200, 150), mesh).picture;
        ASSERT_EQ(bent.size(), QSize(200, 150));
        // The centre came from (100, 75) and now lies at 0.7 * 200 = 140 and 0.3 * 150 = 45.
        EXPECT_LE((SourceAt(bent, 140, 45) - QPoint(100, 75)).manhattanLength(), 2);
        EXPECT_EQ(std::ranges::count(PixelsOf(bent), 0u), 0);
    }
    Mesh mesh;
    mesh.MovePoint(2, {-0.1, -0.2});
    const Warped warped = MeshWarp(Places(200, 150), mesh);
    // The corner goes out by 0.1 * 200 = 20 and 0.2 * 150 = 30, and the result grows by as much.
    // Its place is the offset to the old origin, so old (100, 75) is now found at (120, 105).
    EXPECT_EQ(QRect(warped.place, warped.picture.size()), QRect(-20, -30, 220, 180));
    EXPECT_EQ(warped.picture.pixel(219, 0), 0u);
    EXPECT_EQ(warped.picture.copy(120, 105, 100, 75), Places(200, 150).copy(100, 75, 100, 75));
}

TEST(MeshWarp, BentEdgesHaveNoStepsAndTheRestIsExact) {
    // Uprights, as of a window, on a ground of noise.
    Random random(7);
    QImage picture = NewPicture(300, 200);
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 300; ++x)
            picture.setPixel(x, y, x < 150 ? Grey(x / 8 % 2 * 255) : Grey(random.Below(256)));
    for (const Mesh::Edges edges : {Mesh::Edges::Straight, Mesh::Edges::Curved}) {
        Mesh mesh;
        mesh.edges = edges;
        mesh.MovePoint(2, {0.05, 0});  // the upper left corner
        const Warped warped = MeshWarp(picture, mesh);
        const QImage bent = CopyRect(warped.picture, picture.rect().translated(-warped.place));
        // The lower right cell touches no moved point. Noise would betray even a slight
        // resampling.
        EXPECT_EQ(bent.copy(150, 100, 150, 100), picture.copy(150, 100, 150, 100));
        // An edge that leans moves by parts of a pixel from row to row.
        int greys = 0;
        for (int y = 5; y < 95; ++y) {
            const auto isGrey = [&](int x) { return std::abs(qRed(bent.pixel(x, y)) - 128) < 100; };
            for (int x = 30; x < 120; ++x) greys += isGrey(x);
        }
        EXPECT_GT(greys, 400);
    }
}

TEST(MeshWarp, FoldsOfACutOutHaveNoRim) {
    // Half-transparent beside its opaque part, over whose other half it is folded.
    QImage picture = NewPicture(200, 100, Grey(200));
    for (int y = 0; y < 100; ++y)
        for (int x = 0; x < 40; ++x) picture.setPixel(x, y, x < 20 ? 0 : qRgba(200, 200, 200, 128));
    Mesh mesh;
    // Points 0, 1 and 2 form the left edge. Moved to x = 1, they lay the left half mirrored over
    // the right one.
    for (const int left : {0, 1, 2}) mesh.MovePoint(left, {1, mesh.Point(left)->y()});
    mesh.front = Mesh::Front::TopLeft;
    for (const QRgb pixel : PixelsOf(MeshWarp(picture, mesh).picture)) EXPECT_EQ(pixel, Grey(200));
}

TEST(MeshWarp, TheCellInFrontCoversTheOthers) {
    Mesh mesh;
    for (const int left : {0, 1, 2}) mesh.MovePoint(left, {1, mesh.Point(left)->y()});  // folded over
    mesh.front = Mesh::Front::TopLeft;
    // The result begins at x = 100, so its column 10 is 110. In the mirrored half that is 200 -
    // 110.5 = 89.5, pixel 89.
    EXPECT_EQ(SourceAt(MeshWarp(Places(200, 150), mesh).picture, 10, 10), QPoint(89, 10));
    mesh.front = Mesh::Front::TopRight;
    EXPECT_EQ(SourceAt(MeshWarp(Places(200, 150), mesh).picture, 10, 10), QPoint(110, 10));
}

TEST(LayBack, SoftEdgesCutNoSeam) {
    // Laid from x = 1 on, the fourth pixel falls outside. Alpha 10 is too faint and leaves the
    // black as it was, while alpha 100 is blended to 100.
    QImage picture = GraysOf({0, 0, 0, 0});
    LayBackVisible(
        picture, PictureOf({qRgba(255, 255, 255, 10), qRgba(255, 255, 255, 100), qRgb(9, 9, 9), 0}), {1, 0});
    EXPECT_EQ(picture, GraysOf({0, 0, 100, 9}));
}
