// Each control on the bars of the selection tools, followed to the selection.

#include "ui/workbench.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The square covers x 40 to 99 and the earlier rectangle x 10 to 69, so (20, 50) lies in the
// earlier one alone, (60, 50) in both and (85, 50) in the square alone. All three are at half the
// square's height, so they hold for the circle in it too.
constexpr QRect kSquare(40, 20, 60, 60), kEarlier(10, 40, 60, 20);
constexpr QPoint kInEarlier(20, 50), kInBoth(60, 50), kInSquare(85, 50);

struct SelectionBars : testing::Test, Workbench {
    // The picture shows the same square that the other tools draw, so the tools that go by colour
    // find that very shape.
    void Begin(ToolId tool) { Workbench::Begin(tool, With(NewPicture(140, 100, kWhite), kSquare, kFore)); }

    // As each tool selects the square, or the circle in it.
    void SelectSquare() {
        // The first corner is repeated to close the round. The marquees need just the diagonal,
        // and the polygon lasso leaves the closing to Return.
        const std::vector<QPoint> corners{{40, 20}, {100, 20}, {100, 80}, {40, 80}, {40, 20}};
        switch (frame.Tools().Current()) {
            case kToolRectMarquee:
            case kToolEllipseMarquee:
                return Drag({corners[0], corners[2]});
            case kToolMagicWand:
                return Click(kInSquare);
            case kToolQuickSelect:
                return Drag({kInBoth, {65, 50}, {75, 50}, kInSquare});
            case kToolPolygonLasso:
                for (int i = 0; i < 4; ++i) Click(corners[i]);
                return QTest::keyClick(&View(), Qt::Key_Return);
            default:
                return Drag(Through(corners));
        }
    }
    // Twelve points an edge, 5 pixels apart on a side of 60. The last corner itself is left out,
    // so the closed round ends at (40, 25) and the tool has to close the gap.
    static std::vector<QPoint> Through(const std::vector<QPoint>& corners) {
        std::vector<QPoint> way;
        for (size_t i = 0; i + 1 < corners.size(); ++i)
            for (int k = 0; k < 12; ++k) way.push_back(corners[i] + (corners[i + 1] - corners[i]) * k / 12);
        return way;
    }
    // White where it selects.
    static QImage Seen(const CObjSelect& selection) {
        return Painted(140, 100,
                       [&](int x, int y) { return Grey(selection.IsValid() ? selection.ValueAt(x, y) : 0); });
    }
    QImage Selected() { return Seen(Layer().selection); }
};

constexpr ToolId kTools[] = {kToolRectMarquee,  kToolEllipseMarquee, kToolFreehandMarquee, kToolLasso,
                             kToolPolygonLasso, kToolMagneticLasso,  kToolMagicWand,       kToolQuickSelect};

TEST_F(SelectionBars, EachToolCombinesByItsOwnList) {
    const auto way = [](const QString& item) { return Entry{u"选取方式"_s, item}; };
    std::vector<ToolId> tools(std::begin(kTools), std::end(kTools));
    tools.push_back(kToolPatch);
    for (const ToolId tool : tools) {
        SCOPED_TRACE(tool);
        const Entry add = way(u"添加到选区"_s), subtract = way(u"从选区中减去"_s);
        std::vector<Trial> trials{
            {{subtract}, Has(kWhite, {kInEarlier}) && Has(kBlack, {kInBoth, kInSquare})},
            {{subtract, add}, Has(kWhite, {kInEarlier, kInBoth, kInSquare})},
            {{add, way(u"新选择"_s)}, Has(kWhite, {kInBoth, kInSquare}) && Has(kBlack, {kInEarlier})}};
        // Quick select gets no trial for intersecting and excluding. The item's full text is read
        // from the bar, so Begin has to come first.
        if (tool != kToolQuickSelect) {
            Begin(tool);
            const QString exclude = PartOf<QComboBox>(ControlOf(Bar(), u"选取方式"_s))->itemText(4);
            EXPECT_TRUE(exclude.startsWith(u"异或"_s));
            trials.push_back(
                {{way(u"相交选区"_s)}, Has(kWhite, {kInBoth}) && Has(kBlack, {kInEarlier, kInSquare})});
            trials.push_back(
                {{way(exclude)}, Has(kWhite, {kInEarlier, kInSquare}) && Has(kBlack, {kInBoth})});
        }
        // The earlier selection is put in directly as a new one, so the mode entered after it
        // affects only the drawing of the square.
        const auto select = [&](const Entries& entries) {
            Begin(tool);
            Layer().selection.SelectRect(kEarlier, Combine::New, Layer().Bounds());
            Enter(Bar(), entries);
            SelectSquare();
            return Selected();
        };
        ExpectTrials(select, trials);
    }
}

TEST_F(SelectionBars, EachToolSoftensTheSelectionThatIsThereAndTheNext) {
    for (const ToolId tool : kTools) {
        SCOPED_TRACE(tool);
        Begin(tool);
        SelectSquare();
        // The hard selection is copied into the lambda and again into soft, so each radius starts
        // from the unfeathered edge.
        const auto feathered = [hard = Layer().selection](int radius) {
            CObjSelect soft = hard;
            EXPECT_TRUE(soft.Feather(radius));
            return Equals(Seen(soft));
        };
        for (const bool setFirst : {false, true}) {
            if (setFirst && tool == kToolQuickSelect) continue;  // its strokes stay hard
            const auto select = [&](const Entries& entries) {
                Begin(tool);
                if (setFirst) Enter(Bar(), entries);
                SelectSquare();
                if (!setFirst) Enter(Bar(), entries);
                return Selected();
            };
            // Smoothing must look just like a feather of radius 3.
            ExpectTrials(select, {{{{u"羽化"_s, 9}}, feathered(9)}, {{{u"消除锯齿"_s, true}}, feathered(3)}});
        }
    }
}

TEST_F(SelectionBars, ASoftenedBackgroundReachesTheEdgesOfTheLayer) {
    for (const Entry& soft : {Entry{u"羽化"_s, 9}, Entry{u"消除锯齿"_s, true}})
        for (const bool setFirst : {false, true}) {
            Begin(kToolMagicWand);
            if (setFirst) Enter(Bar(), {soft});
            // The point lies on the white ground left of the square, so the selection reaches all
            // four corners of the layer. Softening must fade it at x = 39, beside the square, and
            // leave those corners at full strength.
            Click(kInEarlier);
            if (!setFirst) Enter(Bar(), {soft});
            EXPECT_LT(Layer().selection.ValueAt(kSquare.left() - 1, 50), 255) << "it is soft";
            EXPECT_TRUE(Has(kWhite, {{0, 0}, {139, 0}, {0, 99}, {139, 99}})(Selected()));
        }
}

TEST_F(SelectionBars, TheFreehandMarqueeTakesASize) {
    const auto select = [&](const Entries& entries) {
        Begin(kToolFreehandMarquee);
        SelectSquare();
        Enter(Bar(), entries);
        return Selected();
    };
    const QImage nothing = Seen({});
    const Entry keptRatio{u"调整模式"_s, u"约束长宽比"_s};
    // From 60 x 60 one side goes to 30 and the other stays; with the ratio kept, a height of 30
    // brings the width to 30 as well.
    ExpectTrials(select, {{{{u"宽度"_s, 30}}, Spans(nothing, 30, 60)},
                          {{{u"高度"_s, 30}}, Spans(nothing, 60, 30)},
                          {{keptRatio, {u"高度"_s, 30}}, Spans(nothing, 30, 30)}});
    Set(Bar(), u"调整模式"_s, u"固定大小"_s);
    for (const QString& side : {u"宽度"_s, u"高度"_s}) EXPECT_FALSE(ControlOf(Bar(), side)->isEnabled());
}

TEST_F(SelectionBars, TheMagneticLassoClingsToEdgesThatAreNearAndStrongEnough) {
    // It is drawn down 15 pixels beside a step of 60 levels.
    const auto select = [&](const Entries& entries) {
        Workbench::Begin(kToolMagneticLasso, With(NewPicture(140, 100, Grey(60)), {120, 0, 20, 100}, kBlack));
        Enter(Bar(), entries);
        Drag(Through({{105, 10}, {105, 90}, {20, 90}, {20, 10}}));
        return Selected();
    };
    // The pointer runs at x = 105 and the step is at 120. With a width of 10 the 15 pixels are too
    // far, and with a contrast of 70 the 60 levels are too weak, so the line stays at 105: 100 is
    // inside, 110 outside.
    const Shows staysAtTheMouse = Has(kWhite, {{100, 50}}) && Has(kBlack, {{110, 50}});
    ExpectTrials(select, {{{}, Has(kWhite, {{118, 50}})},
                          {{{u"宽度"_s, 10}}, staysAtTheMouse},
                          {{{u"边对比度"_s, 70}}, staysAtTheMouse}});
}

}  // namespace
