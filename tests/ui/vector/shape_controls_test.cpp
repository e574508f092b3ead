// Each control of the shape bar, the shape panel and its gradient dialog, followed to the merged shape.

#include "core/vector/shape_manager.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/hand.h"
#include "ui/widgets/radial_ctrl.h"
#include "ui/workbench.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The square that is dragged, and places on and in it.
constexpr QPoint kFrom(20, 20), kTo(100, 100), kMiddle(60, 60);
// The middles of the four sides, so these places lie on the outline itself, while kMiddle shows
// the filling.
constexpr QPoint kTop(60, 20), kRight(100, 60), kBottom(60, 100), kLeft(20, 60);
constexpr QRgb kGreen = qRgb(0, 200, 0);

const Entry kGraded{u"填充方式"_s, u"渐变填充"_s}, kLinear{u"渐变方式"_s, u"线性渐变"_s};

QImage Plain() {
    return NewPicture(120, 120, kGround);
}

// A place lies so far along the start gradient, which runs from the foreground to the background colour
// and is slow at both ends.
Shows Graded(int percent, const std::vector<QPoint>& places) {
    // The cosine makes the slow ends: 0 stays 0, 50 stays 50, but 75 becomes 85, as 50 - 50 *
    // cos(135°) is 85.4. The last number is the tolerance for each place.
    return Has(PartWay(kFore, kBack, qRound(50 - 50 * std::cos(percent * M_PI / 100))), places, 10);
}

// Draws on a fresh picture, sets controls by their labels and judges the picture after merging.
// Since Merged() uses the shape up, each trial has to begin again.
struct ShapeControls : testing::Test, Workbench {
    QWidget& Panel() { return *frame.Panel(u"ShapePanel"_s)->widget(); }
    QImage Merged() {
        Push(Panel(), u"合并到图像"_s);
        return Layer().picture;
    }

    enum When { BeforeDrawing, AfterDrawing };
    enum Where { OnBar, OnPanel };
    // Runs every trial once for each moment in whens. Entries made before the drag must reach the
    // shape through the settings for new shapes, those made after it must change the shape that is
    // there.
    void Expect(ToolId tool, Where where, std::initializer_list<When> whens,
                const std::vector<Trial>& trials) {
        for (const When when : whens) {
            SCOPED_TRACE(when == BeforeDrawing ? "set for the next shape" : "set for the current shape");
            const auto draw = [&](const Entries& entries) {
                Begin(tool, Plain());
                if (when == AfterDrawing) Drag(way);
                Enter(where == OnBar ? Bar() : Panel(), entries);
                if (when == BeforeDrawing) Drag(way);
                return Merged();
            };
            ExpectTrials(draw, trials);
        }
    }

    // A square with these entries on the panel, and then one of its two gradient dialogs used.
    QImage WithDialog(const Entries& entries, const QString& row, const Use& use,
                      const std::vector<Use>& inside = {}) {
        Begin(kToolRectShape, Plain());
        Drag(way);
        Enter(Panel(), entries);
        // Accept comes after the use, so what is done inside the dialog is taken over before the
        // merge.
        const Use useAndAccept = [&](QDialog& dialog) {
            use(dialog);
            Accept(dialog);
        };
        // Answers are used in the order in which dialogs open. The gradient dialog comes first,
        // then those that are opened from within it, such as the colour board.
        std::vector<Use> answers{useAndAccept};
        answers.insert(answers.end(), inside.begin(), inside.end());
        Answer(answers, [&] { PartOf<QAbstractButton>(ControlOf(Panel(), row))->click(); });
        return Merged();
    }

    // The drag that draws the shape. A test can put another one here before it calls Expect.
    std::vector<QPoint> way{kFrom, kTo};
};

TEST_F(ShapeControls, TheBarFills) {
    const Entry coloured{u"类型"_s, u"颜色填充"_s};
    // Without entries the shape is only an outline: ground in the middle, foreground on the edge.
    Expect(kToolRectShape, OnBar, {BeforeDrawing, AfterDrawing},
           {{{}, Has(kGround, {kMiddle}) && Has(kFore, {kTop})},
            {{coloured}, Has(kFore, {kMiddle, {25, 25}})},
            {{{u"类型"_s, u"渐变填充"_s}}, Graded(50, {{80, 60}})},
            {{coloured, {u"模式"_s, u"变暗"_s}}, Has(qRgb(40, 100, 50), {kMiddle})},
            {{coloured, {u"不透明度"_s, 40}}, Has(PartWay(kGround, kFore, 40), {kMiddle})}});
    // Only a curved edge needs smoothing, hence the ellipse. More than 0.005 of 120 by 120 pixels,
    // so over 72, must be neither paint nor ground.
    Expect(kToolEllipseShape, OnBar, {BeforeDrawing, AfterDrawing},
           {{{coloured, {u"消除锯齿"_s, true}},
             That("has tones between paint and ground", [](const QImage& made) {
                 return MeanOf(made, [](QRgb c) { return c != kFore && c != kGround; }) > 0.005;
             })}});
}

TEST_F(ShapeControls, TheBarChangesNothingElseOfTheCurrentShape) {
    const Entry coloured{u"类型"_s, u"颜色填充"_s}, path{u"类型"_s, u"路径"_s}, half{u"不透明度"_s, 50};
    // Sets the bar, draws, changes the shape on the panel and then makes a single entry on the
    // bar. Whatever that last entry does not name must come through unchanged.
    const auto made = [&](const Entries& before, const Entries& onPanel, const Entry& after) {
        Begin(kToolRectShape, Plain());
        Enter(Bar(), before);
        Drag(way);
        Enter(Panel(), onPanel);
        Enter(Bar(), {after});
        return Merged();
    };
    const Shows halfFilled = Has(PartWay(kGround, kFore, 50), {kMiddle});
    // Choosing a path on the bar does not empty a shape that is already filled.
    EXPECT_TRUE(halfFilled(made({coloured, half}, {}, path)));
    // What the bar shows for a filling belongs to it.
    EXPECT_TRUE(halfFilled(made({coloured, half, path}, {}, coloured)));
    // The gradient begins in the middle. The bar shows nothing else for it, so it stays half transparent.
    for (const QImage& graded :
         {made({coloured}, {kGraded}, half), made({coloured, half}, {}, {u"类型"_s, u"渐变填充"_s})}) {
        EXPECT_TRUE(halfFilled(graded));
        // At (80, 60) the gradient is half way between the two colours, and this mix is laid over
        // the ground at 50 percent. In the middle it is still pure foreground, so the check for
        // the solid filling fits there too.
        EXPECT_TRUE(Has(PartWay(kGround, PartWay(kFore, kBack, 50), 50), {{80, 60}}, 10)(graded));
    }
}

TEST_F(ShapeControls, TheBarChoosesTheFigure) {
    const std::pair<QString, ToolId> figures[] = {
        {u"钢笔工具"_s, kToolPen},          {u"自由钢笔"_s, kToolFreePen},
        {u"矩形工具"_s, kToolRectShape},    {u"圆角矩形"_s, kToolRoundRectShape},
        {u"椭圆工具"_s, kToolEllipseShape}, {u"多边形"_s, kToolPolygonShape},
        {u"直线工具"_s, kToolLineShape},    {u"自定义形状"_s, kToolCustomShape}};
    Begin(kToolRectShape, Plain());
    for (const auto& [name, tool] : figures) {
        // The bar is fetched anew in each round, since the choice before has changed the tool.
        Set(Bar(), u"工具选择"_s, name);
        EXPECT_EQ(frame.Tools().Current(), tool);
    }

    // A width counts to either side of the line.
    way = {kMiddle, kRight};
    // The drag goes from the centre to a corner, 40 long. Four sides therefore give a square
    // standing on its tip, with corners at the four edge places, and (80, 80) is the middle of one
    // side.
    Expect(kToolPolygonShape, OnBar, {BeforeDrawing},
           {{{{u"边"_s, 4}}, Has(kFore, {kTop, kRight, kBottom, kLeft, {80, 80}})}});
    // The line is 40 long. With 4 added all round it covers x 56 to 104 and y 56 to 64, which is
    // 49 by 9 pixels.
    Expect(kToolLineShape, OnBar, {BeforeDrawing}, {{{{u"粗细"_s, 4}}, Spans(Plain(), 49, 9)}});
}

TEST_F(ShapeControls, ThePanelOutlines) {
    // A width of 4 reaches from 16 to 104, which is 89 pixels each way. Foreground is chosen after
    // background because it is also what a new shape starts with, and alone would show nothing.
    Expect(kToolRectShape, OnPanel, {BeforeDrawing, AfterDrawing},
           {{{{u"轮廓宽度"_s, 4}}, Spans(Plain(), 89, 89) && Has(kGround, {kMiddle})},
            {{{u"轮廓颜色"_s, u"背景色"_s}}, Has(kBack, {kTop, kLeft})},
            {{{u"轮廓颜色"_s, u"背景色"_s}, {u"轮廓颜色"_s, u"前景色"_s}}, Has(kFore, {kTop, kLeft})},
            {{{u"轮廓颜色"_s, u"渐变色"_s}}, Graded(50, {kRight})},
            {{{u"轮廓颜色设置"_s, QColor(kGreen)}}, Has(kGreen, {kTop, kLeft})}});
    // With neither outline nor filling the merge leaves the picture as it was. Without the closing
    // side three edges remain, and (20, 80) on the left one shows ground.
    Expect(kToolRectShape, OnPanel, {AfterDrawing},
           {{{{u"显示轮廓"_s, false}}, Equals(Plain())},
            {{{u"首尾相连"_s, false}}, Has(kFore, {kTop, kRight, kBottom}) && Has(kGround, {{20, 80}})}});
}

TEST_F(ShapeControls, ThePanelFills) {
    const Entry solid{u"填充方式"_s, u"单色填充"_s};
    const auto kind = [](const QString& name) { return Entry{u"渐变方式"_s, name}; };
    // The places tell the kinds apart. The first has square rings, so (80, 80) is as far along as
    // (80, 60). The round one reaches its end in the corner, 56.6 from the middle, so (88, 60) at
    // 28 is half way. The linear one runs upwards from 100 to 20, which puts y 40 at 75 percent.
    Expect(kToolRectShape, OnPanel, {BeforeDrawing, AfterDrawing},
           {{{solid, {u"填充颜色"_s, QColor(kGreen)}}, Has(kGreen, {kMiddle}) && Has(kFore, {kTop})},
            {{solid, {u"填充方式"_s, u"无填充"_s}}, Has(kGround, {kMiddle})},
            {{kGraded}, Graded(50, {{80, 60}, {80, 80}, {60, 40}})},
            {{kGraded, kind(u"角度圆锥渐变"_s)}, Graded(50, {{70, 60}, {95, 60}, {60, 25}})},
            {{kGraded, kind(u"圆形渐变"_s)}, Graded(50, {{88, 60}, {80, 80}})},
            {{kGraded, kind(u"多边形渐变"_s)}, Graded(50, {{70, 60}, {70, 70}})},
            {{kGraded, kLinear}, Graded(50, {{25, 60}, {95, 60}}) && Graded(75, {{60, 40}})}});
    // With the centre unmoved, 79 would be nearly half way along, as 19 of 40. Finding the start
    // colour there shows that the centre has followed the entry.
    Expect(kToolRectShape, OnPanel, {AfterDrawing},
           {{{kGraded, {u"中心左右"_s, 20}}, Graded(0, {{79, 60}})},
            {{kGraded, {u"中心上下"_s, 20}}, Graded(0, {{60, 79}})}});
}

TEST_F(ShapeControls, NodesAreSeenInTheirColourOrNotAtAll) {
    frame.setUpdatesEnabled(true);
    const auto look = [&](const Entries& entries) {
        Begin(kToolRectShape, Plain());
        Drag(way);
        Enter(Panel(), entries);
        // A patch of the view around the square's first corner, where a node sits. This is what
        // the user sees before any merge.
        return View().viewport()->grab(QRect(At(kFrom) - QPoint(10, 10), QSize(20, 20))).toImage();
    };
    const auto hasGreen = [](const QImage& made) {
        return MeanOf(ToPicture(made), [](QRgb c) { return c == kGreen; }) > 0;
    };
    const Entry green{u"节点颜色"_s, QColor(kGreen)};
    ExpectTrials(look, {{{green}, That("a green node", hasGreen)},
                        {{green, {u"显示节点"_s, false}}, That("no node", std::not_fn(hasGreen))}});
}

TEST_F(ShapeControls, TheGradientDialogTurnsALinearGradient) {
    // Untouched, a linear gradient runs upwards. After the turn it has one tone down the whole
    // column x 60, and x 80 is 60 of 80 along, so 75 percent.
    const Shows runsRight = Graded(50, {{60, 25}, {60, 95}}) && Graded(75, {{80, 60}});
    const Use type = [](QDialog& dialog) { Set(dialog, u"角度"_s, 90); };
    const Use turn = [](QDialog& dialog) {
        // Two page steps on the dial must turn the gradient just as far as typing 90.
        for (int i = 0; i < 2; ++i) hand::Key(dialog.findChild<CRadialCtrl*>(), Qt::Key_PageUp);
    };
    for (const Use& use : {type, turn})
        EXPECT_TRUE(runsRight(WithDialog({kGraded, kLinear}, u"填充渐变"_s, use)));
}

TEST_F(ShapeControls, EachGradientDialogColoursItsOwnPart) {
    const Use allGreen = [](QDialog& dialog) {
        auto* strip = dialog.findChild<CGradientCtrl*>();
        // The gradient is changed in place through a reference, so the strip's signal has to be
        // sent by hand for the dialog to notice.
        CGradient& gradient = strip->GetGradient();
        gradient.SetStartPeg(kGreen, gradient.GetMethod());
        gradient.SetEndPeg(kGreen, gradient.GetMethod());
        emit strip->Changed();
    };
    const Entries both{kGraded, {u"轮廓颜色"_s, u"渐变色"_s}};
    // Both parts carry a gradient, and only the one whose dialog was used may turn green. The next
    // line proves the same the other way round.
    EXPECT_TRUE((Has(kGreen, {{80, 60}}) && Graded(50, {kRight}))(WithDialog(both, u"填充渐变"_s, allGreen)));
    EXPECT_TRUE((Has(kGreen, {kRight}) && Graded(50, {{80, 60}}))(WithDialog(both, u"轮廓渐变"_s, allGreen)));
}

TEST_F(ShapeControls, TheGradientStripTakesNewStopsAndColours) {
    const auto along = [](QWidget& strip, int percent, int y) {
        // The scale begins 5 pixels from the left and is 11 shorter than the strip: in a strip 211
        // wide, 50 percent lies at 105.
        return QPointF(5 + (strip.width() - 11) * percent / 100.0, y);
    };
    const Use addStop = [&](QDialog& dialog) {
        auto* strip = dialog.findChild<CGradientCtrl*>();
        hand::DoubleClick(strip, along(*strip, 50, strip->height() - 10));
        // The new stop is selected at once, as the first inner one.
        EXPECT_EQ(strip->GetSelIndex(), 0);
    };
    const Use recolour = [&](QDialog& dialog) {
        addStop(dialog);
        auto* strip = dialog.findChild<CGradientCtrl*>();
        // A right press on the stop just added opens the colour board, which pickGreen then
        // answers.
        hand::Mouse(strip, QEvent::MouseButtonPress, along(*strip, 50, 18), Qt::RightButton);
    };
    const Use pickGreen = [](QDialog& board) {
        static_cast<CColorBoardDlg&>(board).SetColor(kGreen);
        Accept(board);
    };
    const QString rows[] = {u"填充渐变"_s, u"轮廓渐变"_s};
    const QPoint middles[] = {{80, 60}, kRight};
    for (int i = 0; i < 2; ++i) {
        const Entries graded{i == 0 ? kGraded : Entry{u"轮廓颜色"_s, u"渐变色"_s}};
        // A new stop takes the colour that is already at its place, so the middle looks as before.
        // Only the recoloured stop changes it.
        EXPECT_TRUE(Graded(50, {middles[i]})(WithDialog(graded, rows[i], addStop)));
        EXPECT_TRUE(Has(kGreen, {middles[i]}, 10)(WithDialog(graded, rows[i], recolour, {pickGreen})));
    }
}

TEST_F(ShapeControls, ADeletedShapeLeavesNothing) {
    Begin(kToolRectShape, Plain());
    Drag(way);
    Push(Panel(), u"删除形状"_s);
    EXPECT_EQ(Document().Shapes().Count(), 0);
    // Deleting must neither paint the shape into the layer nor leave it behind as a selection.
    EXPECT_EQ(Layer().picture, Plain());
    EXPECT_FALSE(Layer().selection.IsValid());
}

}  // namespace
