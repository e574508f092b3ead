// Each control of the brush panel, followed to the stroke.

#include <set>

#include "core/base/folders.h"
#include "core/base/random.h"
#include "core/brush/brush_stroke.h"
#include "core/brush/brush_tip.h"
#include "core/brush/multi_tip.h"
#include "core/tools/tool_brush.h"
#include "ui/brush/brush_panel.h"
#include "ui/widgets/picture_list.h"
#include "ui/workbench.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QPoint kMiddle(60, 50);
const QString kSoftTip = u"brush/01-soft.png"_s, kBricks = u"mask/08-brick.png"_s;

// The tabs, which a table presses like any other button.
const Entry kTexturePage{u"纹理"_s, true}, kMixPage{u"笔尖与图层结合方式"_s, true},
    kManyPage{u"多笔尖"_s, true}, kColorPage{u"动作更替"_s, true};
// Used where exact colours are compared: with it a dab lays down kFore itself, while the starting
// value stops half way, as PartWay(kGround, kFore, 50) does in the test of the soft tip.
const Entry kOpaque{u"最高透明度"_s, 100};

QImage Plain() {
    return NewPicture(120, 100, kGround);
}

// One dab in the middle, as the core lays it at the start opacity.
Shows DabOf(const BrushSettings& brush) {
    // The core renders straight into a picture, past panel and mouse, so a trial that equals it
    // shows that its control reached the matching field of the settings. Random is separate from
    // the program's own, so settings that scatter are judged by a property with That instead.
    QImage picture = Plain();
    TipSources sources;
    Random random;
    RenderBrushStroke({picture, Plain()}, BuildBrushTip(brush, sources, random), brush,
                      {{.center = kMiddle, .color = kFore, .bias = 127}}, 127);
    return Equals(picture);
}

// A test fills in tool, picked and always, then hands Expect a table of trials. The three fields
// hold until the test changes them, so one test can run several tables in a row.
struct BrushControls : testing::Test, Workbench {
    CRBrushProperty& Panel() { return *frame.Panel(u"BrushPanel"_s)->findChild<CRBrushProperty*>(); }

    // Chooses a tip or a texture from its list.
    void Pick(const QString& file) {
        // All lists of the panel are searched, whichever page they are on, so tips and textures
        // are chosen by the same call.
        for (auto* list : Panel().findChildren<PictureList*>())
            if (const int row = list->Files().indexOf(DataPath(file)); row >= 0) {
                // Setting the row that is already current would send no signal, so the choice is
                // cleared first.
                list->setCurrentIndex({});
                return list->setCurrentIndex(list->model()->index(row, 0));
            }
        ADD_FAILURE() << "no picture " << file.toStdString();
    }
    void Prepare(const QImage& picture, const Entries& entries) {
        // The order matters: tool and picture, then the panel on its shape page as a known start,
        // then the tip or texture, and the trial's entries last. So a trial can override always,
        // as a maximum opacity of 80 does after kOpaque. A tab entry turns the page for the
        // entries after it.
        Begin(tool, picture);
        frame.ShowPanel(u"BrushPanel"_s, CRBrushProperty::Shape);
        if (!picked.isEmpty()) Pick(picked);
        Enter(Panel(), always);
        Enter(Panel(), entries);
    }
    void Expect(const QImage& picture, const std::vector<QPoint>& way, const std::vector<Trial>& trials) {
        const auto paint = [&](const Entries& entries) {
            Prepare(picture, entries);
            Drag(way);
            return Layer().picture;
        };
        ExpectTrials(paint, trials);
    }

    // What all trials of a table begin with.
    ToolId tool = kToolBrush;
    QString picked;
    Entries always;
};

TEST_F(BrushControls, SizeAndFormOfTheTipHoldForEveryKindOfTool) {
    for (const ToolId each : {kToolBrush, kToolEraser}) {
        tool = each;
        // A disc of size 21 spans 19 pixels. Roundness 40 flattens the height alone, to 45 by 19,
        // and 90 degrees swaps the two. As y grows downwards, paint at (10, -10) and bare ground
        // at (10, 10) mean that the tip leans up to the right.
        Expect(Plain(), {kMiddle},
               {{{{u"大小"_s, 21}}, Spans(Plain(), 19, 19)},
                {{{u"圆度"_s, 40}}, Spans(Plain(), 45, 19)},
                {{{u"圆度"_s, 40}, {u"角度"_s, 90}}, Spans(Plain(), 19, 45)},
                {{{u"圆度"_s, 20}, {u"角度"_s, 45}},
                 Has(kGround, {kMiddle + QPoint(10, 10), kMiddle + QPoint(15, 0)}, 0) &&
                     That("rises to the right", [](const QImage& made) {
                         return made.pixel(kMiddle + QPoint(10, -10)) != kGround;
                     })}});
    }
}

TEST_F(BrushControls, TheGrainOfASoftTip) {
    picked = kSoftTip;
    const QRgb half = PartWay(kGround, kFore, 50);
    // Full catalysis doubles the distance of a channel from 128 and cuts it off at the ends: 100
    // becomes 72, and 200 becomes 255.
    const auto doubled = [](int v) { return std::clamp(2 * v - 128, 0, 255); };
    Expect(Plain(), {kMiddle},
           {{{}, DabOf({.tipPath = DataPath(kSoftTip)})},
            {{{u"硬度"_s, 50}}, DabOf({.tipPath = DataPath(kSoftTip), .hardness = 50})},
            {{{u"硬度"_s, 100}}, Has(half, {kMiddle, kMiddle + QPoint(16, 0)})},
            {{{u"催化"_s, 100}},
             Has(qRgb(doubled(qRed(half)), doubled(qGreen(half)), doubled(qBlue(half))), {kMiddle}, 6)},
            {{{u"映射"_s, 60}}, DabOf({.tipPath = DataPath(kSoftTip), .mapping = 60})},
            {{{u"抖动"_s, 30}}, That("scatters: no row is like the next", [](const QImage& made) {
                 int peaks = 0;
                 // Over these twenty rows, a sum above 100 means more than five peaks a row on
                 // average.
                 for (int y = 40; y < 60; ++y) peaks += Peaks(Along(made, {35, y}, {85, y}, qBlue), 25);
                 return peaks > 100;
             })}});
}

TEST_F(BrushControls, Texture) {
    picked = kBricks;
    always = {kTexturePage};
    using B = BrushSettings;
    const QString path = DataPath(kBricks);
    const auto as = [](const QString& item) { return Entry{u"表现方式"_s, item}; };
    const auto in = [&](int mode) { return DabOf({.texturePath = path, .textureMode = mode}); };
    // The value of textureBlend that belongs to 正片叠底; the expected dab is built from settings and
    // not from labels.
    constexpr int kMultiplyRow = 3;
    // Choosing 禁止 after 全色 must lead back to the plain dab, though the bricks are still picked.
    // Scattering at 100 depends on chance, so that trial only asks for a picture unlike the
    // unscattered one.
    Expect(Plain(), {kMiddle},
           {{{as(u"轮廓"_s)}, in(B::Outline)},
            {{as(u"饱和度"_s)}, in(B::Saturation)},
            {{as(u"亮度"_s)}, in(B::Brightness)},
            {{as(u"饱和+亮度"_s)}, in(B::SaturationAndBrightness)},
            {{as(u"全色"_s)}, in(B::FullColor)},
            {{as(u"全色"_s), as(u"禁止"_s)}, DabOf({})},
            {{as(u"全色"_s), {u"色彩模式"_s, u"正片叠底"_s}},
             DabOf({.texturePath = path, .textureMode = B::FullColor, .textureBlend = kMultiplyRow})},
            {{as(u"全色"_s), {u"映射"_s, 60}},
             DabOf({.texturePath = path, .textureMode = B::FullColor, .textureMapping = 60})},
            {{as(u"全色"_s), {u"漫射"_s, 100}},
             That("scatters the bricks", [&](const QImage& made) { return !in(B::FullColor)(made); })},
            // So little of it scatters nothing, and lets the tip show through the outline.
            {{as(u"轮廓"_s), {u"漫射"_s, 10}},
             DabOf({.texturePath = path, .textureMode = B::Outline, .diffuse = 10})}});
    // The stamp gets no entry for the mode, yet must paint the bricks in full colour; picked and
    // always still hold from above.
    tool = kToolPatternStamp;
    Expect(Plain(), {kMiddle}, {{{}, in(B::FullColor)}});
}

TEST_F(BrushControls, WaysOfWriting) {
    always = {kMixPage, kOpaque};
    const Entry intoColor{u"仅结合到颜色"_s, true}, byMode{u"仅应用模式"_s, true};
    const Entry pressed{u"颜色来源"_s, u"鼠标指定色_左键"_s}, background{u"颜色来源"_s, u"背景色"_s};
    const Entry brightness{u"比较"_s, u"亮度"_s};
    // Touches has one mark for each stripe, x where the stroke changed it. The pressed colour
    // comes from stripe 2, and that stripe stays as it is in all the trials with pressed. A range
    // of 70 lets one more stripe in, from ---x- to ---xx. With 仅应用到通道 entered last, the background
    // colour gives way to kFore again.
    Expect(Stripes(), {kOnSample},
           {{{{u"最高透明度"_s, 80}}, Has(PartWay(StripeColor(2), kFore, 80), {kOnSample})},
            {{{u"通道"_s, u"R"_s}}, Touches("x-x--")},
            {{{u"通道"_s, u"G"_s}}, Touches("---x-")},
            {{{u"通道"_s, u"B"_s}}, Touches("-x--x")},
            {{intoColor, background}, Has(kBack, {kOnSample})},
            {{intoColor, background, {u"仅应用到通道"_s, true}}, Has(kFore, {kOnSample})},
            {{intoColor, pressed}, Touches("-----")},
            {{intoColor, pressed, {u"比较"_s, u"色相"_s}}, Touches("x----")},
            {{intoColor, pressed, {u"比较"_s, u"饱和度"_s}}, Touches("-x---")},
            {{intoColor, pressed, brightness}, Touches("---x-")},
            {{intoColor, pressed, brightness, {u"颜色范围"_s, 70}}, Touches("---xx")}});
    Expect(Plain(), {kMiddle}, {{{byMode, {u"模式"_s, u"变暗"_s}}, Has(qRgb(40, 100, 50), {kMiddle})}});

    // A small dab on every other stripe.
    always = {{u"大小"_s, 5}, kColorPage, {u"间距"_s, 16},     kMixPage,
              intoColor,      pressed,    {u"颜色范围"_s, 255}};
    // Dabs fall at x 4, 20 and 36. The pressed colour stays that of the first stripe, so the first
    // dab leaves no mark and the other two do. With the colour under the moving mouse, each dab
    // meets the colour it was given and changes nothing.
    Expect(Stripes(), {{4, 4}, {36, 4}},
           {{{}, Touches("--x-x")}, {{{u"颜色来源"_s, u"鼠标移动当前色"_s}}, Touches("-----")}});
}

TEST_F(BrushControls, ARowOfTips) {
    always = {{u"大小"_s, 11}, kManyPage};
    const Entry row{u"排列"_s, true};
    // Five tips of 9 pixels side by side make 45, and three make 27. A gap of 10 puts 8 bare
    // pixels between neighbours: 5 * 9 + 4 * 8 = 77. At 90 degrees the row stands upright, so
    // width and height swap.
    Expect(Plain(), {kMiddle},
           {{{row}, Spans(Plain(), 45, 9)},
            {{row, {u"数量"_s, 3}}, Spans(Plain(), 27, 9)},
            {{row, {u"间距"_s, 10}}, Spans(Plain(), 77, 9)},
            {{row, {u"角度"_s, 90}}, Spans(Plain(), 9, 45)}});
}

// A can sprays ten dabs a second at places of chance, so its dabs are asked for and not waited for.
TEST_F(BrushControls, TheSprayCan) {
    always = {kManyPage, {u"喷壶"_s, true}};
    const Entry flatTips{u"最大圆度"_s, 50};
    // Each text names its findings in the order in which the loop writes them; an empty one means
    // that nothing changes with the distance and the tips stay round.
    const std::pair<Entries, std::string> cases[] = {
        {{}, ""},
        {{{u"渐隐方式"_s, u"渐消失"_s}}, "opacity rises; "},
        {{{u"渐隐方式"_s, u"渐清晰"_s}}, "opacity falls; "},
        {{{u"催化方式"_s, u"渐艳"_s}}, "catalysis rises; "},
        {{{u"催化方式"_s, u"渐淡"_s}}, "catalysis falls; "},
        {{flatTips}, "round below 50, turned below 10"},
        {{flatTips, {u"最大角度"_s, 90}}, "round below 50, turned below 90"},
        {{flatTips, {u"抖动方式"_s, u"渐抖动"_s}}, "jitter rises; round below 50, turned below 10"},
        {{flatTips, {u"抖动方式"_s, u"渐正常"_s}}, "jitter falls; round below 50, turned below 10"}};
    for (const auto& [entries, fromTheMouseOutwards] : cases) {
        Prepare(Plain(), entries);
        // A local copy, because NextSprayDab leaves the jitter, catalysis, roundness and angle of
        // each dab in the brush it is given, and the loop reads them there.
        BrushSettings brush = BrushOf(tool, Options());
        EXPECT_TRUE(brush.spray);
        Random random;
        std::map<int, std::array<int, 3>> byDistance;
        int roundest = 0, mostTurned = 0;
        for (int i = 0; i < 2000; ++i) {
            const SprayDab dab = NextSprayDab({}, {50, 50}, 127, brush, random);
            byDistance[dab.place.manhattanLength()] = {dab.opacity, brush.jitter, brush.catalysis};
            roundest = std::max(roundest, brush.roundness);
            mostTurned = std::max(mostTurned, brush.angle);
        }
        // The map is sorted by distance, so these are the first dabs at or beyond 30 and 150. Just
        // the direction between them is compared, not the amount.
        const auto near = byDistance.lower_bound(30)->second, far = byDistance.lower_bound(150)->second;
        std::string seen;
        const std::string names[] = {"opacity", "jitter", "catalysis"};
        for (int i = 0; i < 3; ++i)
            if (near[i] != far[i]) seen += names[i] + (near[i] < far[i] ? " rises; " : " falls; ");
        // Adding 1 turns the largest value seen into the bound that it stays below: 49 gives
        // "below 50", and 9 gives "below 10".
        if (roundest < 100)
            seen += "round below " + std::to_string(roundest + 1) + ", turned below " +
                    std::to_string(mostTurned + 1);
        EXPECT_EQ(seen, fromTheMouseOutwards);
    }
}

TEST_F(BrushControls, TheSprayCanPaintsWithItsFlatTips) {
    const auto firstDab = [&](const Entries& entries) {
        always = {{u"大小"_s, 21}, kManyPage, {u"喷壶"_s, true}};
        Prepare(Plain(), entries);
        Send(QEvent::MouseButtonPress, kMiddle, Qt::LeftButton);
        // The can paints in its own time, so the button is held until the picture has changed.
        EXPECT_TRUE(QTest::qWaitFor([&] { return Layer().picture != Plain(); }));
        Send(QEvent::MouseButtonRelease, kMiddle, Qt::NoButton);
        return Layer().picture;
    };
    // A round dab of size 21 spans 19 pixels and covers about 283 of them (3.14 * 9.5 * 9.5), so
    // fewer than 250 means that it was flattened.
    const Shows isThin =
        That("is thin", [](const QImage& made) { return Difference(Plain(), made).count < 250; });
    ExpectTrials(firstDab, {{{{u"最大圆度"_s, 10}}, isThin}});
}

TEST_F(BrushControls, ChangesAlongTheStroke) {
    // Dabs of 21 that do not touch one another.
    always = {{u"大小"_s, 21}, kMixPage, kOpaque, kColorPage, {u"间距"_s, 25}};
    const QImage strip = NewPicture(130, 30, kGround);
    const std::vector<QPoint> way{{15, 15}, {115, 15}};
    // Cuts out the 25 columns from x - 12 to x + 12. With dabs at 15, 40, 65, 90 and 115, each cut
    // holds one of them. The inner lambda captures by value because it outlives this call.
    const auto dabAt = [&](int x, int width, int height) -> Shows {
        const QRect around(x - 12, 0, 25, 30);
        return
            [=](const QImage& made) { return Spans(strip.copy(around), width, height)(made.copy(around)); };
    };
    const Entry anyColor{u"任意颜色"_s, true};
    // Spacing 50 skips every second dab, so 40 and 90 stay bare. A turn shows only on a flat tip,
    // so that trial visits the shape page for roundness 40 and then comes back.
    Expect(strip, way,
           {{{{u"间距"_s, 50}}, Has(kFore, {{15, 15}, {65, 15}}) && Has(kGround, {{40, 15}, {90, 15}})},
            {{{u"渐变大小"_s, true}}, dabAt(15, 19, 19) && dabAt(90, 7, 7)},
            {{{u"渐变圆度"_s, true}}, dabAt(15, 19, 19) && dabAt(90, 19, 8)},
            {{{u"形状"_s, true}, {u"圆度"_s, 40}, kColorPage, {u"渐变旋转"_s, true}},
             dabAt(15, 19, 8) && dabAt(40, 9, 19)},
            {{{u"渐变颜色"_s, true}},
             That("greys from dark to light",
                  [](const QImage& made) {
                      const QRgb first = made.pixel(15, 15), last = made.pixel(115, 15);
                      return qIsGray(first) && qIsGray(last) && qGray(first) + 150 < qGray(last);
                  })},
            {{anyColor},
             That("many colours",
                  [](const QImage& made) {
                      std::set<QRgb> colors;
                      // Looks at the centres of the five dabs. Grey ones do not count, and three
                      // colours are enough, so chance may repeat one.
                      for (int x = 15; x <= 115; x += 25)
                          if (!qIsGray(made.pixel(x, 15))) colors.insert(made.pixel(x, 15));
                      return colors.size() >= 3;
                  })},
            {{anyColor, {u"单一颜色"_s, true}}, Has(kFore, {{15, 15}, {115, 15}})}});

    // The gradient that the palette begins with runs from red to blue.
    Prepare(strip, {});
    Answer({Reject}, [this] { Push(Panel(), u"渐变色板"_s); });
    Drag(way);
    EXPECT_GT(qRed(Pixel(15, 15)), 200);
    EXPECT_LT(qGreen(Pixel(15, 15)), 50);

    // Without kOpaque a dab covers half. The dabs overlap at kMiddle: with 与图单结合 they must stay at
    // that half, and with 与图复合 added they build up to kFore.
    always = {kColorPage};
    const Entry alone{u"与图单结合"_s, true};
    Expect(Plain(), {{40, 50}, {80, 50}},
           {{{alone}, Has(PartWay(kGround, kFore, 50), {kMiddle})},
            {{alone, {u"与图复合"_s, true}}, Has(kFore, {kMiddle})}});
}

}  // namespace
