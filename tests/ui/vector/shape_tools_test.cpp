/*
 * Plays the shape tools and the buttons of the shape panel with mouse and keys, and checks the
 * document's list of shapes, the layer's pixels and its selection. A drag either makes a shape or,
 * when it begins on one, moves or reshapes it, and the panel then merges a shape, turns it into a
 * selection or deletes it. Shapes are found by their index in the list, which shifts when one is
 * removed. Much of this is about what must not be lost: a merge that would show nothing asks or
 * explains first and leaves the shape where it is.
 */
#include "core/vector/shape_manager.h"
#include "ui/vector/vector_program.h"
#include "ui/widgets/hand.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kRed = 0xffff0000, kWhite = 0xffffffff;

struct Shapes : VectorProgram {
    using VectorProgram::VectorProgram;
    CShapeManager& List() { return Document().Shapes(); }
    // The bounds of the outline as geometry, without the width of its line.
    QRectF Box(int index) { return List().Shape(index).Outline().boundingRect(); }
};

TEST(ShapeTools, DrawOnlyWithADrag) {
    Shapes p(kToolRectShape);
    for (const ToolId tool :
         {kToolRectShape, kToolRoundRectShape, kToolEllipseShape, kToolLineShape, kToolPolygonShape}) {
        // A click has no extent, so none of these tools may leave an empty shape behind.
        p.Take(tool);
        p.Click({50, 50});
    }
    EXPECT_EQ(p.List().Count(), 0);
    p.Options().m_nPolygonSides = 4;
    p.Drag({{200, 150}, {300, 150}});
    // The drag runs from the centre to a corner. With a radius of 100 the four corners lie 100
    // from (200, 150), and the last one is where the mouse was let go.
    EXPECT_EQ(p.List().Shape(0).Outline(), QPolygonF({{200, 250}, {100, 150}, {200, 50}, {300, 150}}));
    // Drawing is no step of the layer. Only a merge changes its picture.
    EXPECT_EQ(p.Layer().steps.size(), 1u);
}

TEST(ShapeTools, ANodeIsTakenAtAnyZoomAndEscPutsItBack) {
    Shapes p(kToolRectShape);
    p.Drag({{150, 100}, {250, 200}});
    p.View().SetZoom(2);
    // The press is 2 beside the node at (250, 200), which is 4 on the screen at zoom 2. The node
    // jumps to the pointer: it ends at (270, 210) and not at (268, 208), hence 120 by 110.
    p.Drag({{252, 202}, {270, 210}});
    ASSERT_EQ(p.List().Count(), 1);
    EXPECT_EQ(p.Box(0), QRectF(150, 100, 120, 110));
    // Pressed inside, the shape moves as a whole. There is no release before Esc, as the key has
    // to undo a move that is still going on.
    p.Send(QEvent::MouseButtonPress, {200, 150}, Qt::LeftButton);
    p.Send(QEvent::MouseMove, {210, 150}, Qt::LeftButton);
    EXPECT_EQ(p.Box(0).left(), 160);
    QTest::keyClick(&p.View(), Qt::Key_Escape);
    EXPECT_EQ(p.Box(0).left(), 150);
}

TEST(ShapeTools, PensNeedEnoughPoints) {
    Shapes p(kToolPen);
    p.Click({20, 20});
    EXPECT_EQ(p.Told([&] { p.DoubleClick({90, 20}); }), u"钢笔控制点不能少于3"_s);
    // The refused path is gone, since the nodes below hold nothing of it.
    p.Click({20, 20});
    p.Drag({{90, 20}, {100, 40}});
    p.DoubleClick({90, 90});
    ASSERT_EQ(p.List().Count(), 1);
    // A dragged node gets a handle opposite to the pointer: (100, 40) mirrored at (90, 20) is (80,
    // 0). The first node stands twice because it was only clicked, so its own handle lies on it.
    EXPECT_EQ(p.List().Shape(0).Nodes(), QPolygonF({{20, 20}, {20, 20}, {80, 0}, {90, 20}, {90, 90}}));
    p.Take(kToolFreePen);
    // Three places are too few for a free stroke, and the one below with a fourth is kept.
    EXPECT_EQ(p.Told([&] { p.Drag({{200, 200}, {210, 220}, {230, 200}}); }), u"自由钢笔移动点必须大于4"_s);
    p.Drag({{200, 200}, {210, 220}, {230, 200}, {260, 250}});
    ASSERT_EQ(p.List().Count(), 2);
    EXPECT_FALSE(p.List().Shape(1).look.showsNodes);
}

TEST(ShapeTools, ThePenTakesBackItsLastNode) {
    Shapes p(kToolPen);
    p.Click({20, 20});
    p.Drag({{90, 20}, {100, 40}});
    p.Click({300, 20});
    // Takes away (300, 20) only. The curve before it keeps its handle, so the nodes equal those of
    // a path that never had this one.
    QTest::keyClick(&p.View(), Qt::Key_Backspace);
    p.DoubleClick({90, 90});
    ASSERT_EQ(p.List().Count(), 1);
    EXPECT_EQ(p.List().Shape(0).Nodes(), QPolygonF({{20, 20}, {20, 20}, {80, 0}, {90, 20}, {90, 90}}));
}

TEST(ShapeTools, CopyStretchTurnAndDelete) {
    Shapes p(kToolRectShape);
    p.Drag({{100, 100}, {200, 140}});
    p.Take(kToolCopyShape);
    p.Told([&] { p.Click({5, 5}); });
    // The tool copies once each time it is taken. The second click only explains that, and the
    // count stays at two.
    EXPECT_EQ(p.Told([&] { p.Click({5, 5}); }), u"重新选择复制形状工具，每次仅执行一次"_s);
    ASSERT_EQ(p.List().Count(), 2);
    p.Take(kToolStretchShape);
    p.Drag({{105, 105}, {115, 105}});
    // Pulling by 10 widens the box by 10 in all, 5 to either side: 100 to 200 becomes 95 to 205.
    EXPECT_EQ(p.Box(0), QRectF(95, 100, 110, 40));
    p.Take(kToolRotateShape);
    // From right of the copy's centre (170, 140) to straight above it is a quarter turn, so 100 by
    // 40 becomes 40 by 100 around the same centre. The drag begins beside both shapes and turns
    // the copy.
    p.Drag({{300, 140}, {170, 10}});
    EXPECT_EQ(p.Box(1), QRectF(150, 90, 40, 100));
    p.Take(kToolDeleteShape);
    p.Click({5, 5});
    ASSERT_EQ(p.List().Count(), 1);
    // The copy went first, as the stretched original is still there.
    EXPECT_EQ(p.Box(0).left(), 95);
    p.Click({5, 5});
    EXPECT_EQ(p.Told([&] { p.Click({5, 5}); }), u"已经没有形状了"_s);
}

TEST(ShapeTools, AStrokeIsHeldByItsLine) {
    Shapes p(kToolFreePen);
    const std::vector<QPoint> stroke{{50, 50}, {90, 51}, {120, 50}, {150, 50}};
    p.Drag(stroke);
    p.Drag({{100, 50}, {110, 90}, {120, 130}, {130, 200}});  // begins on the first
    ASSERT_EQ(p.List().Count(), 2);
    p.Take(kToolRectShape);
    p.Drag({{250, 200}, {350, 250}});
    // The press is on the stroke's line, so it is moved up by 20 and no fourth shape appears.
    p.Drag({{60, 51}, {60, 31}});
    ASSERT_EQ(p.List().Count(), 3);
    EXPECT_EQ(p.Box(0).topLeft(), QPointF(50, 30));
    p.Take(kToolCopyShape);
    p.Told([&] { p.Click({60, 30}); });
    // A copy is set 20 right of and below its original, here at (50, 30).
    EXPECT_EQ(p.Box(3).topLeft(), QPointF(70, 50));
    p.Take(kToolStretchShape);
    p.Drag({{60, 30}, {70, 30}});
    EXPECT_EQ(p.Box(0).width(), 110);
    p.Take(kToolRotateShape);
    p.Drag({{60, 30}, {100, 80}});
    EXPECT_GT(p.Box(0).height(), 50);
    p.Take(kToolDeleteShape);
    p.Click({300, 202});
    // Turning has moved the line, so the place to click is read from the outline as it is now.
    p.Click(p.List().Shape(0).Outline()[5].toPoint());
    ASSERT_EQ(p.List().Count(), 2);
    // With the first stroke and the rectangle gone, the second stroke has moved up to index 0.
    EXPECT_EQ(p.Box(0).topLeft(), QPointF(100, 50));
}

TEST(ShapePanel, MergesWhatWasSeenInsideTheSelection) {
    Shapes p(kToolRectShape);
    p.frame.Tools().SetForeground(kRed);
    p.Drag({{50, 50}, {150, 110}});
    p.Pick(u"填充方式"_s, u"单色填充"_s);
    EXPECT_EQ(p.View().viewport()->grab().toImage().pixel(p.At({125, 80})), kRed);
    // Columns 0 to 99 are selected, so of the shape's 50 to 150 only 50 to 99 may be painted.
    p.Layer().selection.SelectRect({0, 0, 100, 300}, Combine::New, p.Layer().Bounds());
    p.Push(u"合并到图像"_s);
    for (const auto& [x, color] :
         {std::pair{49, kWhite}, {50, kRed}, {99, kRed}, {100, kWhite}, {150, kWhite}})
        EXPECT_EQ(p.Pixel(x, 80), color) << x;
    EXPECT_TRUE(p.Layer().steps.back().name.startsWith(u"形状并入图像"_s));
    QString text;
    // The shape is used up by the first merge, even though half of it lay outside the selection.
    p.Push(u"合并到图像"_s, {Reply(QMessageBox::Ok, &text)});
    EXPECT_EQ(text, u"当前工作区没有形状，不能完成设置"_s);
}

TEST(ShapePanel, APathThatIsStillDrawnIsWhatIsUsed) {
    for (const QString& button : {u"合并到图像"_s, u"转为选区"_s, u"删除形状"_s}) {
        Shapes p(kToolRectShape);
        p.Drag({{200, 50}, {260, 110}});
        p.Take(kToolPen);
        p.Click({20, 20});
        p.Click({90, 20});
        // The button tries to finish the open path, which has only two nodes. It must not fall
        // back on the finished rectangle. The two nodes stay, so a single click more is enough.
        EXPECT_EQ(p.Told([&] { p.Push(button); }), u"钢笔控制点不能少于3"_s);
        ASSERT_EQ(p.List().Count(), 1) << "the other one is not meant";
        p.Click({90, 90});
        p.Push(button);
        ASSERT_EQ(p.List().Count(), 1);
        // The rectangle is the one that is left, so it was the path that the button used.
        EXPECT_EQ(p.Box(0).left(), 200);
        if (button == u"转为选区"_s) {
            EXPECT_EQ(p.Layer().selection.GetRect(), QRect(20, 20, 70, 70));
        }
    }
}

TEST(ShapePanel, ADoubleClickUsesUpOneShape) {
    for (const QString& button : {u"合并到图像"_s, u"转为选区"_s, u"删除形状"_s}) {
        Shapes p(kToolRectShape);
        for (const int x : {50, 200}) p.Drag({{x, 50}, {x + 60, 110}});
        // Two presses in quick succession count as one use, or the second would take the other
        // shape unasked.
        hand::DoubleClick(p.Button(button), {5, 5});
        EXPECT_EQ(p.List().Count(), 1) << button.toStdString();
    }
}

TEST(ShapePanel, AShapeInAHoleOfTheSelectionIsNotLost) {
    Shapes p(kToolEllipseShape);
    p.Drag({{50, 50}, {150, 110}});
    p.Layer().selection.SelectRect({40, 40, 120, 80}, Combine::New, p.Layer().Bounds());
    // The selection is now everything but a hole of 40 to 160 by 40 to 120, and the whole ellipse
    // lies in that hole.
    p.Layer().selection.Invert(p.Layer().picture.size());
    p.Push(u"合并到图像"_s, {Reply(QMessageBox::Ok)});
    EXPECT_EQ(p.List().Count(), 1);
    EXPECT_EQ(p.Layer().steps.size(), 1u);
    // Adds a strip from x 150, where the ellipse has its right end. That touch is enough for the
    // merge to go ahead.
    p.Layer().selection.SelectRect({150, 40, 10, 80}, Combine::Add, p.Layer().Bounds());
    p.Push(u"合并到图像"_s);
    EXPECT_EQ(p.List().Count(), 0);
}

TEST(ShapePanel, AShapeBesideTheLayerIsNotLost) {
    Shapes p(kToolRectShape);
    p.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(40, 40)), u"+"_s).offset = {10, 10};
    p.Drag({{100, 100}, {150, 150}});
    p.Push(u"合并到图像"_s, {Reply(QMessageBox::Ok)});
    // Moves the shape by -70 to 30 to 80, partly over the layer, which ends at 50. The merge would
    // cut it off, so it asks, and Cancel leaves everything as it was.
    p.Drag({{125, 125}, {55, 55}});
    p.Push(u"合并到图像"_s, {Reply(QMessageBox::Cancel)});
    EXPECT_EQ(p.Layer().steps.size(), 1u);
    p.Push(u"转为选区"_s);
    // Selections count from the layer's corner: 30 less the offset 10 is 20. The size stays 50,
    // although the layer is only 40 wide.
    EXPECT_EQ(p.Layer().selection.GetRect(), QRect(20, 20, 50, 50));
    EXPECT_EQ(p.List().Count(), 0);
}

// What is merged comes to lie under all shapes that are not.
TEST(ShapePanel, AShapeOnAnotherIsNotLost) {
    Shapes p(kToolRectShape);
    p.frame.Tools().SetForeground(kRed);
    p.Drag({{20, 20}, {120, 120}});
    p.Pick(u"填充方式"_s, u"单色填充"_s);
    p.Take(kToolEllipseShape);
    p.frame.Tools().SetForeground(0xff0000ff);
    p.Drag({{200, 200}, {240, 240}});
    // The ellipse is drawn clear of the square and then pulled onto it, as a drag that starts on
    // the square would take hold of that.
    p.Drag({{220, 220}, {70, 70}});
    QString text;
    p.Push(u"合并到图像"_s, {Reply(QMessageBox::Cancel, &text)});
    EXPECT_TRUE(text.contains(u"用形状工具点中下面的形状"_s)) << text.toStdString();
    ASSERT_EQ(p.List().Count(), 2);
    // This place is in the square but outside the ellipse, so the lower shape becomes current and
    // can be merged first.
    p.Click({30, 110});
    p.Push(u"合并到图像"_s);
    p.Push(u"合并到图像"_s);
    EXPECT_EQ(p.List().Count(), 0);
    EXPECT_EQ(p.Pixel(30, 110), kRed);
    EXPECT_EQ(p.Pixel(50, 70), 0xff0000ff);
}

TEST(ShapePanel, SaysWhyAShapeIsNoSelection) {
    Shapes p(kToolRectShape);
    p.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(10, 10)), u"+"_s);
    p.Drag({{100, 100}, {150, 150}});
    EXPECT_TRUE(p.Told([&] { p.Push(u"转为选区"_s); }).startsWith(u"形状在当前图层之外"_s));
    p.Take(kToolLineShape);
    p.Drag({{100, 200}, {150, 200}});
    EXPECT_TRUE(p.Told([&] { p.Push(u"转为选区"_s); }).startsWith(u"这个形状没有围出区域"_s));
}

TEST(ShapePanel, AFrameAroundTheLayerIsNotLost) {
    Shapes p(kToolRectShape);
    p.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(40, 40)), u"+"_s).offset = {50, 50};
    p.Drag({{30, 30}, {110, 110}});
    // The outline runs from 30 to 110 around a layer at 50 to 90 and never touches it. With a
    // filling the same frame covers the layer, and Ok lets the merge through.
    p.Push(u"合并到图像"_s, {Reply(QMessageBox::Ok)});
    EXPECT_EQ(p.List().Count(), 1);
    p.Pick(u"填充方式"_s, u"单色填充"_s);
    p.Push(u"合并到图像"_s, {Reply(QMessageBox::Ok)});
    EXPECT_EQ(p.List().Count(), 0);
}

TEST(ShapePanel, AShapeThatNobodyWouldSeeStays) {
    Shapes p(kToolRectShape);
    p.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(100, 300, kWhite)), u"+"_s);
    p.Drag({{20, 20}, {60, 60}});
    const auto merge = [&](const std::vector<Use>& answers, int left) {
        p.Push(u"合并到图像"_s, answers);
        EXPECT_EQ(p.List().Count(), left);
    };
    // The white layer hides columns 0 to 99 of the bottom one, so this shape would vanish under
    // it.
    p.Document().SetCurrentLayer(0);
    merge({Reply(QMessageBox::Ok)}, 1);
    p.Layer().visible = false;
    p.Document().Layer(1).visible = false;
    merge({Reply(QMessageBox::Ok)}, 1);
    p.Layer().visible = true;
    merge({}, 0);
    p.Document().Layer(1).visible = true;
    // From 80 to 120 it passes the cover's edge at 100, and being seen in part is enough to merge
    // without a question.
    p.Drag({{80, 20}, {120, 60}});  // shows in part
    merge({}, 0);

    // A file has room for all of it, also when its ground is hidden.
    p.Document().SetCurrentLayer(1);
    p.Document().Layer(0).visible = false;
    // Now the current layer is 100 wide, so the part from 100 to 120 would be lost, and the
    // question comes even with nothing visible there.
    p.Drag({{80, 120}, {120, 160}});
    merge({Reply(QMessageBox::Cancel)}, 1);
}

TEST(ShapePanel, TheGradientDialogShowsAtOnceAndCanBeTakenBack) {
    Shapes p(kToolEllipseShape);
    p.Drag({{50, 50}, {150, 110}});
    p.Pick(u"填充方式"_s, u"渐变填充"_s);
    p.Pick(u"渐变方式"_s, u"线性渐变"_s);
    const ShapeLook before = p.List().Shape(0).look;
    for (FieldRow* row : p.frame.Panel(u"ShapePanel"_s)->findChildren<FieldRow*>())
        if (row->Label() == u"填充渐变"_s)
            Answer({[&](QDialog& dialog) {
                       Type(dialog, {90});
                       // The typed 90 is stored as 270, that is 360 - 90. It is read while the
                       // dialog is open, so the shape follows at once, and Reject must bring back
                       // the whole look.
                       EXPECT_EQ(p.List().Shape(0).look.gradientAngle, 270);
                       Reject(dialog);
                   }},
                   [row] { static_cast<QAbstractButton*>(row->Field())->click(); });
    EXPECT_TRUE(before.fillGradient && p.List().Shape(0).look == before);
}

TEST(LooseObjects, SavingAndPrintingSaySoAndCanBeGivenUp) {
    Shapes p(kToolRectShape);
    p.Drag({{50, 50}, {150, 110}});
    for (const int command : {kFileSave, kFileSaveAndClose, kFilePrint}) {
        QString text;
        Choose(p, command, {Reply(QMessageBox::Cancel, &text)});
        EXPECT_TRUE(text.contains(u"形状"_s));
    }
    // Ok goes on to the next dialog, and that one is turned down.
    Choose(p, kFileSave, {Reply(QMessageBox::Ok), Reject});
}

}  // namespace
