/*
 * Drives the move, hand and zoom tools with mouse events and checks what they take hold of and how
 * far it goes. The fixture lays a picture of 200 by 100 at (50, 40) on one of 600 by 400, so that
 * the upper one covers x 50 to 249 and y 40 to 139. Drags are given either in the picture's
 * coordinates or, where the zoom matters, in pixels of the window. Most expected places follow
 * from adding the drag to the place before it, so the steps within a test depend on each other.
 */
#include <gtest/gtest.h>

#include <QScrollBar>

#include "core/vector/shape_manager.h"
#include "core/vector/text_line_manager.h"
#include "ui/program_fixture.h"
#include "ui/tools/navigate/move_tool.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A layer that can be moved, on a larger one.
struct Mover : Program {
    explicit Mover(ToolId tool) {
        Add(NewPicture(600, 400, 0xffffffff));
        Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(200, 100, 0xff0000ff), u"b"_s), u"+"_s);
        Layer().offset = QPoint(50, 40);
        frame.Tools().Choose(tool);
    }
    // A drag by pixels of the window.
    void DragInWindow(QPoint from, QPoint by) {
        QWidget* view = View().viewport();
        const auto send = [&](QEvent::Type type, QPoint at, Qt::MouseButtons buttons) {
            // As in real Qt events, a move names no button of its own but reports the one held,
            // and the release reports none as held any more.
            QMouseEvent event(type, at, view->mapToGlobal(at),
                              type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton, buttons, {});
            QApplication::sendEvent(view, &event);
        };
        send(QEvent::MouseButtonPress, from, Qt::LeftButton);
        send(QEvent::MouseMove, from + by / 2, Qt::LeftButton);
        send(QEvent::MouseMove, from + by, Qt::LeftButton);
        send(QEvent::MouseButtonRelease, from + by, Qt::NoButton);
    }
};

TEST(MoveTool, MovesTheSelectionUnderTheMouseOrElseTheLayer) {
    Mover p(kToolMove);
    const size_t steps = p.Layer().steps.size();
    const QImage pixels = p.Layer().picture;
    p.Layer().selection.SelectRect(QRect(10, 10, 30, 30), Combine::New, pixels.rect());
    // The position counts from the selection's own corner, so the weak pixel travels with it.
    p.Layer().selection.SetPixel(5, 5, 128);  // too weak to be held
    // (70, 70) is (20, 20) in the layer, inside the selection, which moves by (20, 5) from (10,
    // 10) to (30, 15).
    p.Drag({{70, 70}, {90, 75}});
    EXPECT_EQ(p.Layer().selection.GetOrigin(), QPoint(30, 15));
    EXPECT_EQ(p.Layer().offset, QPoint(50, 40));
    // The press hits the weak pixel: 85 - 50 - 30 = 5 and 60 - 40 - 15 = 5. The layer therefore
    // moves, and the selection keeps its place within it.
    p.Drag({{85, 60}, {95, 70}});
    EXPECT_EQ(p.Layer().offset, QPoint(60, 50));
    EXPECT_EQ(p.Layer().selection.GetOrigin(), QPoint(30, 15));
    EXPECT_EQ(p.Layer().picture, pixels);
    EXPECT_EQ(p.Layer().steps.size(), steps);

    p.Send(QEvent::MouseButtonPress, {200, 100}, Qt::LeftButton);
    p.Send(QEvent::MouseMove, {230, 100}, Qt::LeftButton);
    EXPECT_EQ(p.Layer().offset, QPoint(90, 50));
    // Escape during the drag puts the layer back where the press found it.
    QTest::keyClick(&p.View(), Qt::Key_Escape);
    EXPECT_EQ(p.Layer().offset, QPoint(60, 50));
}

TEST(MoveTool, TakesTheLayerThatIsSeenUnderTheMouse) {
    Mover p(kToolMove);
    QImage top = NewPicture(100, 100, 0xffff0000);
    top.setPixel(70, 70, 0);
    p.Document().AddLayer(std::make_unique<CLayerImage>(top, u"c"_s), u"+"_s);
    p.Layer().offset = {};
    const auto taken = [&](QPoint at, Qt::KeyboardModifiers keys = {}) {
        p.Drag({at}, keys);
        return p.Document().CurrentIndex();
    };
    EXPECT_EQ(taken({70, 70}), 1);    // through the hole
    EXPECT_EQ(taken({500, 300}), 1);  // never the bottom one
    // Control turns the automatic choice round: here it keeps the current layer although another
    // one lies on top.
    EXPECT_EQ(taken({60, 60}, Qt::ControlModifier), 1);
    EXPECT_EQ(taken({60, 60}), 2);
    p.Options().m_bMoveAutoSelect = 0;
    EXPECT_EQ(taken({200, 100}), 2);
    // With the choice switched off, Control switches it on for this drag, and Shift keeps to the
    // longer direction: of (40, 5) only 40 across remains.
    p.Drag({{200, 100}, {240, 105}}, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(p.Document().Layer(1).offset, QPoint(90, 40));
}

TEST(MoveTool, TakesATextBetweenItsStrokes) {
    Mover p(kToolMove);
    QImage letters = NewPicture(100, 50);
    letters.setPixel(50, 20, 0xff000000);
    for (const QPoint at : {QPoint(300, 200), QPoint(360, 200)}) {
        p.Document().AddLayer(std::make_unique<CLayerImage>(letters, u"t"_s), u"+"_s).kind = LayerKind::Text;
        p.Layer().offset = at;
    }
    // The order matters, because a point in both boxes stays with the text that the case before
    // has chosen. The boxes span x 300 to 399 and 360 to 459, so they share 360 to 399.
    const std::pair<QPoint, int> cases[] = {{{60, 60}, 1},    // leads away from the texts
                                            {{310, 210}, 2},  // inside its box alone
                                            {{380, 210}, 2},  // in both, it stays
                                            {{440, 210}, 3}, {{380, 210}, 3},
                                            {{350, 220}, 2}};  // on its stroke
    for (const auto& [at, layer] : cases) {
        p.Drag({at});
        EXPECT_EQ(p.Document().CurrentIndex(), layer) << at.x();
    }
    p.Document().SetCurrentLayer(0);
    p.Drag({{380, 210}});
    EXPECT_EQ(p.Document().CurrentIndex(), 3) << "the upper one, when neither is current";
}

TEST(MoveTool, MovesByWholePixelsOfTheLayer) {
    Mover p(kToolMove);
    p.View().SetZoom(4);
    const QPoint corner = p.View().Map().ToView(QPointF(100, 80)).toPoint();  // of a pixel
    // Three window pixels are less than one picture pixel at zoom 4, so nothing moves. The next
    // drag of (4, 8) gives (1, 2).
    p.DragInWindow(corner, {3, 3});
    EXPECT_EQ(p.Layer().offset, QPoint(50, 40));
    p.DragInWindow(corner, {4, 8});
    EXPECT_EQ(p.Layer().offset, QPoint(51, 42));
}

TEST(MoveTool, AClickThatSlipsMovesNothingInAReducedPicture) {
    Mover p(kToolMove);
    p.View().SetZoom(0.25);
    const QPoint at = p.View().Map().ToView(QPointF(100, 80)).toPoint();
    // At zoom 0.25 a window pixel stands for four picture pixels, so even a slip of one would be
    // seen. Up to three window pixels are ignored; four move the layer by 16.
    for (const QPoint slip : {QPoint(1, 0), QPoint(-2, 2), QPoint(0, 3)}) p.DragInWindow(at, slip);
    EXPECT_EQ(p.Layer().offset, QPoint(50, 40));
    p.DragInWindow(at, {4, 0});
    EXPECT_EQ(p.Layer().offset, QPoint(66, 40));
    // Once it has begun to move, it follows the pointer back.
    p.Send(QEvent::MouseButtonPress, {100, 80}, Qt::LeftButton);
    // The last point is only 4 picture pixels, or one window pixel, from the press, yet it counts:
    // 66 + 4 = 70. The threshold applies to the start of a drag alone.
    for (const int x : {140, 104}) p.Send(QEvent::MouseMove, {x, 80}, Qt::LeftButton);
    EXPECT_EQ(p.Layer().offset, QPoint(70, 40));
}

TEST(MoveTool, AlignmentLastsOnlyWhileItIsChosen) {
    Mover p(kToolMove);
    // The first number aligns across and the second down, with 0 leaving that direction to the
    // layer's own offset. Centred across is (600 - 200) / 2 = 200, and at the bottom is 400 - 100
    // = 300.
    AlignLayers(p.Document(), 2, 3);
    EXPECT_EQ(p.Document().CurrentRect().topLeft(), QPoint(200, 300));
    AlignLayers(p.Document(), 0, 1);
    EXPECT_EQ(p.Document().CurrentRect().topLeft(), QPoint(50, 0));
    AlignLayers(p.Document(), 0, 0);
    EXPECT_EQ(p.Document().CurrentRect().topLeft(), QPoint(50, 40));
    AlignLayers(p.Document(), 3, 0);
    // The drag starts from the aligned place (400, 40), not from the layer's own offset, and ends
    // at (390, 45).
    p.Drag({{450, 60}, {440, 65}});
    EXPECT_EQ(p.Document().CurrentRect().topLeft(), QPoint(390, 45));
}

TEST(NavigationTools, ScrollWithTheHandAndZoomByClicks) {
    Mover p(kToolHand);
    p.View().SetZoom(4);
    const QPointF before = p.View().Map().origin;
    p.DragInWindow({300, 300}, {-70, 40});
    EXPECT_EQ(p.View().Map().origin, before + QPointF(-70, 40));
    p.View().SetZoom(0.5);
    p.DragInWindow({300, 300}, {-70, 40});  // all is seen: nothing to scroll
    EXPECT_EQ(p.View().horizontalScrollBar()->value(), p.View().horizontalScrollBar()->minimum());

    p.frame.Tools().Choose(kToolZoomIn);
    p.Click({300, 200});
    EXPECT_EQ(p.View().GetZoom(), 0.625);
    p.frame.Tools().Choose(kToolZoomOut);
    p.Click({300, 200});
    EXPECT_EQ(p.View().GetZoom(), 0.5);
}

TEST(MoveTool, TakesTextsAndShapesThatLieOverThePicture) {
    Mover p(kToolMove);
    p.View().SetZoom(0.5);
    CTextLineManager& texts = p.Document().Texts();
    for (const QPoint at : {QPoint(60, 250), QPoint(300, 250)}) {
        texts.BeginLine(at, 1);
        texts.Current()->SetText(u"口口\n口"_s, 4, {});
    }
    CShapeManager& shapes = p.Document().Shapes();
    CShape shape;
    // The first rectangle is only an outline; its copy has neither fill nor outline, so there is
    // nothing of it to grasp.
    shape.BuildRectangle({300, 20, 100, 60});
    shape.look.fill = ShapeLook::NoFill;
    shapes.Add(shape);
    shape.look.outlined = false;
    shape.Move({120, 0});
    shapes.Add(shape);

    const QRectF second = texts.Current()->Bounds();
    // The second line of the text is shorter, which leaves the lower right corner of its box
    // empty. The first text is taken there although the second is current.
    p.Drag({{150, 340}, {170, 350}});
    EXPECT_EQ(texts.Current()->Bounds().topLeft(), QPointF(80, 260)) << "in the corner without a letter";
    p.Drag({{305, 50}, {325, 60}});
    EXPECT_EQ(shapes.CurrentIndex(), 0);
    EXPECT_EQ(shapes.Shape(0).Outline().boundingRect(), QRectF(320, 30, 100, 60));
    EXPECT_EQ(p.Layer().offset, QPoint(50, 40));

    shape = shapes.Shape(0);
    shape.Move({140 - 320, 350 - 30});  // its corner shows where the text has no letter
    shapes.Add(shape);
    p.Drag({{140, 350}, {160, 360}});
    EXPECT_EQ(shapes.CurrentIndex(), 2);
    EXPECT_EQ(shapes.Shape(2).Outline().boundingRect().topLeft(), QPointF(160, 360));

    p.Document().SetCurrentLayer(0);
    p.Drag({{380, 60}, {390, 80}});  // inside an empty frame
    p.Drag({{480, 21}, {490, 41}});  // on one that nobody sees
    // Both drags fall through to the bottom layer, 2 times (10, 20), and the texts and shapes have
    // gone along by the same (20, 40).
    EXPECT_EQ(p.Document().Layer(0).offset, QPoint(20, 40));
    EXPECT_EQ(texts.Current()->Bounds().topLeft(), QPointF(100, 300));
    EXPECT_EQ(shapes.Shape(0).Outline().boundingRect().topLeft(), QPointF(340, 70));
    // The second text was carried too: (25, 45) less (20, 40) is a point (5, 5) inside its box.
    EXPECT_TRUE(texts.ChooseLineAt(second.topLeft() + QPointF(25, 45)));
}

}  // namespace
