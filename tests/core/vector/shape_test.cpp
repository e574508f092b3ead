#include <gtest/gtest.h>

#include <QPainter>

#include "core/base/geometry.h"
#include "core/pictures.h"
#include "core/vector/crop_shape.h"
#include "core/vector/shape_manager.h"

namespace {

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

void Drag(CShapeManager& shapes, const QPolygonF& way, Qt::KeyboardModifiers keys = {}) {
    ASSERT_TRUE(shapes.OnMouseDown(way.first(), 12, keys));
    for (const QPointF& point : way.mid(1)) shapes.OnMouseDrag(point);
    shapes.OnMouseUp();
}

QPointF Around(QPointF centre, double degrees, double distance) {
    return centre + QLineF::fromPolar(distance, degrees).p2();
}

TEST(Shape, RoundedCornersAreNoLargerThanHalfASide) {
    const CShape wide = Rounded({0, 0, 200, 40});
    EXPECT_EQ(wide.Nodes(), QPolygonF({{30, 20}, {170, 20}, {170, 20}, {30, 20}}));
    EXPECT_EQ(wide.Outline().boundingRect(), QRectF(0, 0, 200, 40));
    EXPECT_FALSE(wide.Contains({3, 3}));
    EXPECT_TRUE(wide.Contains({31, 1}));
}

TEST(Shape, OneCurveFollowsAnyNumberOfControlPoints) {
    EXPECT_EQ(EvalBezierPoint(QPolygonF({{0, 0}, {80, 0}, {80, 160}}), 0.25), QPointF(35, 10));
    QPolygonF way;
    for (int i = 0; i <= 5000; ++i) way << QPointF(i, i % 2 * 10);
    CShape shape;
    shape.BuildCurve(way);
    ASSERT_EQ(shape.Outline().size(), 30);
    EXPECT_EQ(shape.Outline().last(), way.last());
    EXPECT_LT(PointDistanceExact(shape.Outline()[10], {5000.0 * 10 / 29, 5}), 0.01);
}

TEST(Shape, ACurveOfThePenStaysWithTheNodeBeforeIt) {
    CShape shape;
    shape.BuildLine({0, 0}, {100, 0});
    shape.MakeSmoothNode({120, 30});
    EXPECT_EQ(shape.Segments()[1].points, QPolygonF({{0, 0}, {80, -30}, {100, 0}}));
    shape.MoveNode(*shape.HitTestNodes({1, 1}, 12), {10, 50});
    EXPECT_EQ(shape.Outline().mid(0, 2), QPolygonF({{10, 50}, {10, 50}}));
}

TEST(ShapeList, TakesNodesBeforeBodiesAndUpperShapesFirst) {
    CShapeManager shapes;
    shapes.Add(Built(&CShape::BuildRectangle, {100, 100, 200, 200}));
    CShape triangle;
    triangle.BuildPolygon({300, 300}, {400, 300}, 3);
    shapes.Add(triangle);
    const std::pair<QPointF, int> cases[] = {{{89, 100}, 0},  {{88, 100}, -1}, {{92, 92}, 0},  {{91, 92}, -1},
                                             {{300, 300}, 0}, {{280, 280}, 1}, {{150, 150}, 0}};
    for (const auto& [point, shape] : cases) {
        EXPECT_EQ(shapes.OnMouseDown(point, 12, {}), shape >= 0);
        EXPECT_EQ(shapes.CurrentIndex(), shape) << point.x() << ' ' << point.y();
        shapes.OnMouseUp();
    }
}

TEST(ShapeList, TurnsAddUp) {
    const QRectF rect(100, 100, 200, 100);
    const QPointF centre = rect.center();
    for (const CShape& shape :
         {Built(&CShape::BuildRectangle, rect), Built(&CShape::BuildEllipse, rect), Rounded(rect)}) {
        CShapeManager shapes;
        shapes.Add(shape);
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
        QPolygonF way{{220, 160}, {-500, 160}};
        for (int i = 1; i <= 61; ++i) way << QPointF(220 + i, 160 - i);
        Drag(shapes, way, Qt::ControlModifier);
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
        return std::pair{shapes.Sprite(0).Picture().cacheKey(), shapes.Sprite(1).Picture().cacheKey()};
    };
    const auto first = paint(1, {});
    EXPECT_EQ(paint(1, {-7, 3}), first);
    shapes.Current()->look.fill = ShapeLook::SolidFill;
    const auto filled = paint(1, {});
    EXPECT_EQ(filled.first, first.first);
    EXPECT_NE(filled.second, first.second);
    // Far into the picture, where nothing was kept.
    paint(16, {});
    window.fill(Qt::white);
    paint(16, {-2000, -600});
    EXPECT_EQ(window.pixel(20, 20), qRgb(0, 0, 0));
}

TEST(CropFrame, KeepsWhatIsInsideAndOnTheLayer) {
    const QImage picture = GrayRamp(60);
    CCropShape crop;
    crop.Begin({-10, 30, 50, 100});
    EXPECT_EQ(crop.Apply(picture, {5, 10}), picture.copy(0, 20, 35, 40));
    EXPECT_EQ(crop.Kept({5, 10, 256, 60}), QRect(0, 20, 35, 40));
    EXPECT_TRUE(crop.Kept({40, 0, 256, 60}).isEmpty());

    // The very first press finds a node, and the two turns are about the frame's middle.
    crop.Begin({100, 10, 40, 40});
    crop.OnLButtonDown({141, 51}, 18, {});
    crop.OnMouseMove({150, 55});
    EXPECT_EQ(crop.Frame().Outline().boundingRect(), QRectF(100, 10, 50, 45));
    crop.CancelDrag();
    for (const int turn : {30, 15}) {
        crop.OnLButtonDown(Around({120, 30}, 0, 90), 18, Qt::ShiftModifier);
        crop.OnMouseMove(Around({120, 30}, turn, 90));
        crop.OnLButtonUp();
    }
    const QImage cut = crop.Apply(picture, {});
    EXPECT_EQ(cut.size(), QSize(56, 56));
    EXPECT_EQ(cut.pixel(3, 3), 0u);
    EXPECT_EQ(cut.pixel(28, 28), picture.pixel(120, 30));
}

}  // namespace
