/*
 * Checks the geometry of shapes, the list that picks and drags them with the mouse, and the crop
 * frame. Drag plays a whole press, move and release, and Around names points by their angle about
 * a centre, so that turns can be written in degrees. Presses choose the current shape, and that
 * choice carries over to the next calls on the same manager; several tests rely on it.
 */
#include <gtest/gtest.h>

#include <QPainter>

#include "core/base/geometry.h"
#include "core/pictures.h"
#include "core/vector/crop_shape.h"
#include "core/vector/shape_manager.h"

namespace {

// Takes the building method as a pointer so that one loop can run over several kinds of shape.
// Rounded stands apart because its method wants a radius as well.
CShape Built(void (CShape::*build)(const QRectF&), const QRectF& rect) {
    CShape shape;
    (shape.*build)(rect);
    return shape;
}

CShape Rounded(const QRectF& rect) {
    CShape shape;
    shape.BuildRoundedRect(rect, 30);
    return shape;
}

// The first point is the press, the others are moves. ASSERT_TRUE leaves just this function, so
// after a failed press nothing is dragged, yet the calling test goes on.
void Drag(CShapeManager& shapes, const QPolygonF& way, Qt::KeyboardModifiers keys = {}) {
    ASSERT_TRUE(shapes.OnMouseDown(way.first(), 1, keys));
    for (const QPointF& point : way.mid(1)) shapes.OnMouseDrag(point);
    shapes.OnMouseUp();
}

QPointF Around(QPointF centre, double degrees, double distance) {
    // fromPolar counts counterclockwise from the right, so 90 degrees is above the centre, at a
    // smaller y.
    return centre + QLineF::fromPolar(distance, degrees).p2();
}

TEST(Shape, RoundedCornersAreNoLargerThanHalfASide) {
    const CShape wide = Rounded({0, 0, 200, 40});
    // The nodes are the centres of the corners. The radius of 30 fits across, but half the height
    // allows only 20, so the corners become elliptic.
    EXPECT_EQ(wide.Nodes(), QPolygonF({{30, 20}, {170, 20}, {170, 20}, {30, 20}}));
    EXPECT_EQ(wide.Outline().boundingRect(), QRectF(0, 0, 200, 40));
    EXPECT_FALSE(wide.Contains({3, 3}));
    EXPECT_TRUE(wide.Contains({31, 1}));
}

TEST(Shape, OneCurveFollowsAnyNumberOfControlPoints) {
    // The weights at 0.25 are 0.5625, 0.375 and 0.0625: x is 0.375 * 80 + 0.0625 * 80 = 35 and y
    // is 0.0625 * 160 = 10.
    EXPECT_EQ(EvalBezierPoint(QPolygonF({{0, 0}, {80, 0}, {80, 160}}), 0.25), QPointF(35, 10));
    QPolygonF way;
    // With 5001 points the binomial factors of the plain formula would overflow a double. The
    // zigzag between 0 and 10 averages out to 5.
    for (int i = 0; i <= 5000; ++i) way << QPointF(i, i % 2 * 10);
    CShape shape;
    shape.BuildCurve(way);
    ASSERT_EQ(shape.Outline().size(), 30);
    EXPECT_EQ(shape.Outline().last(), way.last());
    // 30 points make 29 steps, so point 10 stands at 10 / 29 of the way.
    EXPECT_LT(PointDistanceExact(shape.Outline()[10], {5000.0 * 10 / 29, 5}), 0.01);
}

TEST(Shape, ACurveOfThePenStaysWithTheNodeBeforeIt) {
    CShape shape;
    shape.BuildLine({0, 0}, {100, 0});
    shape.MakeSmoothNode({120, 30});
    // The control point is the given one mirrored through the end node: (120, 30) about (100, 0)
    // is (80, -30).
    EXPECT_EQ(shape.Segments()[1].points, QPolygonF({{0, 0}, {80, -30}, {100, 0}}));
    shape.MoveNode(*shape.HitTestNodes({1, 1}, 12), {10, 50});
    // The outline holds the node twice, as its own point and as the start of the curve, and both
    // have to move.
    EXPECT_EQ(shape.Outline().mid(0, 2), QPolygonF({{10, 50}, {10, 50}}));
}

TEST(ShapeList, TakesNodesBeforeBodiesAndUpperShapesFirst) {
    CShapeManager shapes;
    shapes.Add(Built(&CShape::BuildRectangle, {100, 100, 200, 200}));
    CShape triangle;
    triangle.BuildPolygon({300, 300}, {400, 300}, 3);
    shapes.Add(triangle);
    // A node is taken when it is less than 12 away: (92, 92) is 11.3 from the corner, (91, 92) is
    // 12.04. At (300, 300) the rectangle's corner wins although the triangle lies above it.
    const std::pair<QPointF, int> cases[] = {{{89, 100}, 0},  {{88, 100}, -1}, {{92, 92}, 0},  {{91, 92}, -1},
                                             {{300, 300}, 0}, {{280, 280}, 1}, {{150, 150}, 0}};
    for (const auto& [point, shape] : cases) {
        EXPECT_EQ(shapes.OnMouseDown(point, 1, {}), shape >= 0);
        EXPECT_EQ(shapes.CurrentIndex(), shape) << point.x() << ' ' << point.y();
        shapes.OnMouseUp();
    }
}

TEST(ShapeList, ALineIsHitWhereItIsSeenAndElseNearby) {
    CShapeManager shapes;
    const auto add = [&](CShape shape, bool closed = true, int width = 1) {
        shape.look.closed = closed;
        shape.look.outlineWidth = width;
        shapes.Add(shape);
    };
    add(Built(&CShape::BuildRectangle, {100, 100, 100, 100}));
    add(Built(&CShape::BuildRectangle, {200, 100, 100, 100}));  // touches the first
    CShape thick;
    thick.BuildLine({100, 300}, {200, 300});
    add(thick, true, 10);
    for (const bool closed : {false, true}) {
        CShape angle;
        for (const QPointF node : {QPointF(300, 300), {350, 350}, {400, 300}})
            angle.AddNode(node + QPointF(0, closed * 100));
        add(angle, closed);
    }
    // A press on empty ground misses, and the cases below start from there.
    EXPECT_FALSE(shapes.OnMouseDown({}, 1, {}));
    struct Case {
        QPointF point;
        double zoom;
        int shape;
    };
    // The reach is measured in the window: 3 away hits at zoom 1, but at zoom 4 that is 12 and
    // misses, while 15 away at 0.25 is 3.75 and hits. The open angle has no side along y = 300, so
    // (350, 298) finds nothing, where (350, 398) finds the closed one.
    for (const auto& [point, zoom, shape] : {Case{{199, 150}, 1, 0},
                                             {{200, 150}, 1, 1},
                                             {{97, 150}, 1, 0},
                                             {{96, 150}, 1, -1},
                                             {{97, 150}, 4, -1},
                                             {{85, 150}, 0.25, 0},
                                             {{150, 310}, 1, 2},
                                             {{150, 311}, 1, -1},
                                             {{323, 326}, 1, 3},
                                             {{350, 298}, 1, -1},
                                             {{350, 398}, 1, 4}})
        EXPECT_EQ(shapes.TargetAt(point, zoom), shape) << point.x() << ' ' << point.y() << " at " << zoom;

    // Without its outline, a shape ends where its fill does.
    shapes.OnMouseDown({250, 150}, 1, {});
    // The press has made the second box current. Its wider outline now reaches over x = 195,
    // inside the first box.
    shapes.Current()->look.outlineWidth = 10;
    EXPECT_EQ(shapes.TargetAt({195, 150}, 1), 1);
    shapes.Current()->look.outlined = false;
    EXPECT_EQ(shapes.TargetAt({195, 150}, 1), 0);
}

TEST(ShapeList, DrawingToolsHoldOnlyLinesThatShowNoNodes) {
    CShapeManager shapes;
    CShape line;
    line.BuildLine({100, 100}, {300, 100});
    shapes.Add(line);
    EXPECT_FALSE(shapes.OnMouseDown({200, 101}, 1, {}));
    shapes.ChooseTopmost();
    shapes.Current()->look.showsNodes = false;
    EXPECT_FALSE(shapes.OnMouseDown({200, 101}, 1, {}, HeldByLine::None));
    // With no nodes shown, a press right beside the line's end moves the whole line by (10, 20)
    // instead of pulling that end.
    Drag(shapes, {{101, 101}, {111, 121}});
    EXPECT_EQ(shapes.Shape(0).Nodes(), QPolygonF({{110, 120}, {310, 120}}));
}

TEST(ShapeList, TurnsAddUp) {
    const QRectF rect(100, 100, 200, 100);
    const QPointF centre = rect.center();
    for (const CShape& shape :
         {Built(&CShape::BuildRectangle, rect), Built(&CShape::BuildEllipse, rect), Rounded(rect)}) {
        CShapeManager shapes;
        shapes.Add(shape);
        // The first drag passes through zero: 350 to 20 is a turn by 30. The second adds 10, which
        // makes 40.
        Drag(shapes, {Around(centre, 350, 40), Around(centre, 5, 40), Around(centre, 20, 40)},
             Qt::ShiftModifier);
        Drag(shapes, {Around(centre, 90, 40), Around(centre, 100, 40)}, Qt::ShiftModifier);
        const QPointF before = shape.Outline()[3], after = shapes.Shape(0).Outline()[3];
        EXPECT_NEAR(QLineF(centre, before).angleTo(QLineF(centre, after)), 40, 0.01);
        EXPECT_NEAR(PointDistanceExact(after, centre), PointDistanceExact(before, centre), 0.01);
    }
}

TEST(ShapeList, StretchingLosesNoPixelAndSurvivesADragTooFar) {
    const QRectF rect(100, 100, 200, 100);
    for (const CShape& shape :
         {Built(&CShape::BuildRectangle, rect), Built(&CShape::BuildEllipse, rect), Rounded(rect)}) {
        CShapeManager shapes;
        shapes.Add(shape);
        // The drag first goes 720 to the left, more than the width of 200, and then comes back in
        // small steps. In the end it has gone 61 right and 61 up.
        QPolygonF way{{220, 160}, {-500, 160}};
        for (int i = 1; i <= 61; ++i) way << QPointF(220 + i, 160 - i);
        Drag(shapes, way, Qt::ControlModifier);
        // The width becomes 200 + 61 and the height 100 - 61 about the unmoved middle (200, 150).
        // The halves of a pixel must not be rounded away at each step.
        EXPECT_EQ(shapes.Shape(0).Outline().boundingRect(), QRectF(69.5, 130.5, 261, 39));
    }
}

TEST(ShapeList, DrawsAnewOnlyWhatHasChanged) {
    CShapeManager shapes;
    for (const int x : {0, 100}) shapes.Add(Built(&CShape::BuildEllipse, QRectF(x, 0, 80, 80)));
    QImage window(200, 100, QImage::Format_RGB32);
    const auto paint = [&](double zoom, QPointF origin) {
        QPainter painter(&window);
        shapes.DrawShapes(painter, zoom, origin, window.size());
        // The cache key changes when a picture is drawn anew, so equal keys mean that the sprite
        // was kept.
        return std::pair{shapes.Sprite(0).Picture().cacheKey(), shapes.Sprite(1).Picture().cacheKey()};
    };
    const auto first = paint(1, {});
    EXPECT_EQ(paint(1, {-7, 3}), first);
    // The shape added last is the current one, so the second sprite alone may change.
    shapes.Current()->look.fill = ShapeLook::SolidFill;
    const auto filled = paint(1, {});
    EXPECT_EQ(filled.first, first.first);
    EXPECT_NE(filled.second, first.second);
    // Far into the picture, where nothing was kept.
    paint(16, {});
    window.fill(Qt::white);
    paint(16, {-2000, -600});
    // With zoom 16 and this origin the pixel shows (2020 / 16, 620 / 16), about (126, 39), inside
    // the second ellipse.
    EXPECT_EQ(window.pixel(20, 20), qRgb(0, 0, 0));
}

TEST(CropFrame, KeepsWhatIsInsideAndOnTheLayer) {
    const QImage picture = GrayRamp(60);
    CCropShape crop;
    crop.Begin({-10, 30, 50, 100});
    // The layer lies at (5, 10), so in its own coordinates the frame spans -15 to 35 and 20 to
    // 120. Cut to the layer, 35 by 40 pixels from (0, 20) are left.
    EXPECT_EQ(crop.Apply(picture, {5, 10}), picture.copy(0, 20, 35, 40));
    EXPECT_EQ(crop.Kept({5, 10, 256, 60}), QRect(0, 20, 35, 40));
    EXPECT_TRUE(crop.Kept({40, 0, 256, 60}).isEmpty());

    // The very first press finds a node, and the two turns are about the frame's middle.
    crop.Begin({100, 10, 40, 40});
    crop.OnLButtonDown({141, 51}, 18, {});
    crop.OnMouseMove({150, 55});
    EXPECT_EQ(crop.Frame().Outline().boundingRect(), QRectF(100, 10, 50, 45));
    // The next turns need the square of 40 that was there before this drag.
    crop.CancelDrag();
    for (const int turn : {30, 15}) {
        crop.OnLButtonDown(Around({120, 30}, 0, 90), 18, Qt::ShiftModifier);
        crop.OnMouseMove(Around({120, 30}, turn, 90));
        crop.OnLButtonUp();
    }
    const QImage cut = crop.Apply(picture, {});
    // 30 and 15 add up to 45 degrees, where the square is as wide as its diagonal, 40 * 1.414 =
    // 56.6. Its corners are empty, and its middle still shows (120, 30).
    EXPECT_EQ(cut.size(), QSize(56, 56));
    EXPECT_EQ(cut.pixel(3, 3), 0u);
    EXPECT_EQ(cut.pixel(28, 28), picture.pixel(120, 30));
}

}  // namespace
