/*
 * Checks the hint that the view shows when a tool is used beside the current layer. The fixture
 * puts a layer of 100 by 40 at (20, 20) on a picture of 600 by 400, so it covers x 20 to 119 and y
 * 20 to 59. The tests drag or click in the picture's coordinates and compare the view's hint with
 * the expected sentence. They cover which tools answer, which layer is named, what counts as
 * reaching the layer, and when the hint is gone again.
 */
#include <gtest/gtest.h>

#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A small layer at the upper left, and a photograph behind it that reaches further.
struct Beside : Program {
    explicit Beside(ToolId tool) {
        Add(NewPicture(600, 400, ~0u));
        View().SetZoom(1);
        AddLayer(u"标题"_s, {20, 20});
        frame.Tools().Choose(tool);
        Settle();
    }
    void AddLayer(const QString& name, QPoint place) {
        Document()
            .AddLayer(std::make_unique<CLayerImage>(NewPicture(100, 40, 0xff0000ff), name), u"+"_s)
            .offset = place;
    }
    QString HintAfter(const std::vector<QPoint>& way, Qt::KeyboardModifiers keys = {}) {
        Drag(way, keys);
        return View().Hint();
    }
};

QString Naming(const QString& layer) {
    return u"这里在当前图层之外；请先在图层面板中选择%1，再试一次"_s.arg(layer);
}

const std::vector<QPoint> kBeside{{300, 200}, {320, 230}, {350, 220}, {340, 260}, {330, 250},
                                  {310, 240}, {305, 230}, {302, 210}, {301, 205}};

TEST(WorkBesideTheLayer, IsAnsweredByEveryToolThatWorksOnIt) {
    for (const ToolId tool : {kToolBrush,       kToolPencil,       kToolColorReplace,   kToolPatternStamp,
                              kToolGlassPen,    kToolHistoryBrush, kToolEraser,         kToolBackgroundEraser,
                              kToolSpotHealing, kToolBlur,         kToolSharpen,        kToolSmudge,
                              kToolDodge,       kToolBurn,         kToolSponge,         kToolRedEye,
                              kToolPatch,       kToolPaintBucket,  kToolMagicEraser,    kToolMagicWand,
                              kToolQuickSelect, kToolRectMarquee,  kToolEllipseMarquee, kToolFreehandMarquee,
                              kToolLasso,       kToolCustomShape}) {
        Beside p(tool);
        EXPECT_EQ(p.HintAfter(kBeside), Naming(u"“背景”"_s)) << tool;
        // The layer begins with one step; finding still one shows that the attempt recorded
        // nothing.
        EXPECT_EQ(p.Layer().steps.size(), 1u) << tool;
        // This way stays within the layer, 40 to 80 by 30 to 50, so the hint of the drag before
        // must be gone.
        EXPECT_EQ(p.HintAfter({{40, 30}, {80, 30}, {80, 50}, {40, 50}}), QString()) << tool;
    }
    for (const ToolId tool : {kToolGradient, kToolMove, kToolEyedropper, kToolHand}) {
        Beside p(tool);
        p.Send(QEvent::MouseButtonPress, {300, 200}, Qt::LeftButton);
        EXPECT_EQ(p.View().Hint(), QString()) << tool;
        p.View().CancelTool();
    }
}

TEST(WorkBesideTheLayer, NamesALayerOnlyWhenOneAloneIsThere) {
    Beside p(kToolEraser);
    p.AddLayer(u"一个很长很长的图层名称，长得在提示里放不下的那一种名称"_s, {300, 190});
    // The third layer covers (300, 190) to (399, 229), where the way begins. Hidden, it does not
    // count and the background alone is named; visible, it makes two candidates, and the hint
    // names neither.
    p.Document().Layer(2).visible = false;
    p.Document().SetCurrentLayer(1);
    EXPECT_EQ(p.HintAfter(kBeside), Naming(u"“背景”"_s));
    p.Document().Layer(2).visible = true;
    EXPECT_EQ(p.HintAfter(kBeside), Naming(u"要改的图层"_s));
    p.Document().SetCurrentLayer(0);
    p.Document().Layer(0).offset = {-1000, -1000};
    // Offsets of upper layers count from the bottom one: 1300 - 1000 = 300 and 1190 - 1000 = 190,
    // so this layer stays where it was while the other two leave the pointer.
    p.Document().Layer(2).offset = {1300, 1190};
    const QString hint = p.HintAfter({{310, 200}});
    EXPECT_TRUE(hint.contains(u"“一个"_s) && hint.contains(u"…"_s) && hint.contains(u"名称”"_s))
        << hint.toStdString();
}

TEST(WorkBesideTheLayer, CountsTheWayOfAStrokeAndTheBoxOfASelection) {
    // A way round the layer that never enters it, although its bounding box holds the whole layer.
    const std::vector<QPoint> around{{5, 5}, {140, 5}, {140, 80}, {5, 80}, {5, 6}};
    Beside p(kToolPencil);
    EXPECT_EQ(p.HintAfter(around), Naming(u"“背景”"_s));
    // Both ends lie outside, but at x = 60 the line is at about y = 33, within the layer.
    EXPECT_EQ(p.HintAfter({{5, 10}, {200, 90}}), QString()) << "it crossed the layer";
    p.frame.Tools().Choose(kToolRectMarquee);
    EXPECT_EQ(p.HintAfter({{5, 5}, {140, 80}}), QString());
    EXPECT_TRUE(p.Layer().selection.IsValid());
}

TEST(WorkBesideTheLayer, IsNotAnsweredWhereSomethingElseWasMeant) {
    Beside p(kToolRectMarquee);
    p.Drag({{30, 30}, {60, 50}});
    EXPECT_EQ(p.HintAfter({{300, 200}}), QString()) << "a click removes the selection";
    EXPECT_FALSE(p.Layer().selection.IsValid());
    EXPECT_EQ(p.HintAfter({{150, 30}, {190, 50}}), Naming(u"“背景”"_s)) << "it lies beside the layer";
    EXPECT_EQ(p.HintAfter({{160, 40}, {170, 45}}, Qt::ControlModifier), QString()) << "it was carried";

    p.frame.Tools().Choose(kToolCloneStamp);
    EXPECT_EQ(p.HintAfter({{300, 200}}, Qt::AltModifier), QString()) << "it picked the source";

    p.frame.Tools().Choose(kToolPolygonLasso);
    // The first click is answered with the hint; the same click repeated below is not, and the
    // outline goes on from there. That is why (300, 200) comes twice further down as well.
    EXPECT_EQ(p.HintAfter({{5, 5}}), Naming(u"“背景”"_s)) << "no corner yet";
    for (const QPoint corner : {QPoint(5, 5), {200, 5}, {200, 100}, {5, 100}})
        EXPECT_EQ(p.HintAfter({corner}), QString());
    p.DoubleClick({5, 5});
    EXPECT_TRUE(p.Layer().Meets(p.Layer().selection));
    EXPECT_EQ(p.View().Hint(), QString()) << "it holds the layer";

    for (const QPoint corner : {QPoint(300, 200), {300, 200}, {350, 200}, {350, 250}}) p.Click(corner);
    QTest::keyClick(&p.View(), Qt::Key_Return);
    EXPECT_EQ(p.View().Hint(), Naming(u"“背景”"_s));

    p.Document().CurrentLayer().selection.SelectRect({10, 10, 20, 20}, Combine::New, {0, 0, 100, 40});
    p.frame.Tools().Choose(kToolQuickSelect);
    p.DoubleClick({300, 200});
    EXPECT_FALSE(p.Layer().selection.IsValid());
    EXPECT_EQ(p.View().Hint(), QString()) << "it removed the selection";
}

TEST(WorkBesideTheLayer, TheAnswerGoesWithTheNextThingThatIsDone) {
    Beside p(kToolBrush);
    const std::pair<const char*, std::function<void()>> next[] = {
        {"another layer", [&] { p.Document().SetCurrentLayer(1 - p.Document().CurrentIndex()); }},
        {"another tool", [&] { p.frame.Tools().Choose(kToolEraser); }},
        {"a lent tool", [&] { Choose(p, kImageQuickCrop); }},
        {"a press",
         [&] {
             QTest::mousePress(p.View().viewport(), Qt::MiddleButton, {}, {5, 5});
         }},
    };
    for (const auto& [name, act] : next) {
        p.View().GiveToolBack();
        p.Document().SetCurrentLayer(1);
        // Without a hint at this point the check after the act would prove nothing.
        EXPECT_NE(p.HintAfter(kBeside), QString()) << name;
        act();
        EXPECT_EQ(p.View().Hint(), QString()) << name;
    }
}

}  // namespace
