// Each control on the bars of the painting and retouching tools, followed to the picture.

#include <QTemporaryDir>

#include "core/base/random.h"
#include "core/brush/brush_tip.h"
#include "core/brush/dab_rays.h"
#include "core/brush/focus.h"
#include "core/brush/history_brush.h"
#include "core/brush/spot_healing.h"
#include "ui/workbench.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The centre of the 80 by 60 pictures. In Halves it lies on kGround, five columns right of the
// last kFore column at x = 35.
constexpr QPoint kMiddle(40, 30);
constexpr QRgb kDarker = qRgb(40, 100, 50);  // of kFore and kGround, channel by channel
// The number by which the core's renderers know the mode that kDarken picks on a bar. Expected
// pictures are rendered with this number and the tool's with the entry, so the two must stay in
// step.
constexpr int kDarkenRow = 2;
const Entry kDarken{u"模式"_s, u"变暗"_s};

QImage Plain(QRgb color = kGround) {
    return NewPicture(80, 60, color);
}

// kFore on the left, kGround from the middle on.
QImage Halves() {
    return With(Plain(), {0, 0, 36, 60}, kFore);
}

// Neighbours differ strongly in red and green while blue climbs slowly, so an effect that needs
// contrast has something to work on everywhere. The remainders keep red within 60 to 199 and green
// within 40 to 129, so no channel overflows.
QImage Rough() {
    return Painted(80, 60, [](int x, int y) { return qRgb(60 + x * 37 % 140, 40 + y * 53 % 90, 20 + x); });
}

// Steps of 20 and of 40 levels, to the right of kMiddle.
QImage Steps() {
    // Measured from the 100 under kMiddle, the other flats lie 20 and 60 levels away and begin at
    // x = 46 and x = 54. The last column that a tool changes therefore tells how far its tolerance
    // went.
    return Painted(80, 60, [](int x, int) { return Grey(x < 46 ? 100 : x < 54 ? 120 : 160); });
}

// One dab in the middle, as the core lays it with the start tip.
QImage Dabbed(const QImage& before, const std::function<void(const StrokeTarget&, const Stencil&)>& dab,
              const StencilRule& rule = {}) {
    // The dab changes this copy, while the target also gets the untouched picture to read from. No
    // bar and no opacity take part, so a trial compared with the result must set the tool to full
    // strength.
    QImage picture = before;
    TipSources sources;
    Random random;
    dab({picture, before}, Stencil(BuildBrushTip({}, sources, random), rule));
    return picture;
}

// Fixture for the whole chain from an entry on the bar to the finished picture. The pattern is
// saved once per test in a folder that goes away with the fixture; PNG keeps kPattern exact.
struct PaintBars : testing::Test, Workbench {
    PaintBars() { EXPECT_TRUE(NewPicture(8, 8, kPattern).save(folder.filePath(u"pattern.png"_s))); }

    void Expect(ToolId tool, const QImage& picture, const std::function<void()>& work,
                const std::vector<Trial>& trials) {
        SCOPED_TRACE(testing::Message() << "tool " << tool);
        // Each run begins the tool anew on the given picture, so no trial inherits entries or
        // paint from the one before. The entries must be made before the work, since they are what
        // the stroke is to obey.
        const auto make = [&](const Entries& entries) {
            Begin(tool, picture);
            Options().brush.texturePath = folder.filePath(u"pattern.png"_s);
            Enter(Bar(), entries);
            work();
            return Layer().picture;
        };
        ExpectTrials(make, trials);
    }
    std::function<void()> Stroke(const std::vector<QPoint>& way = {kMiddle}) {
        // The way is copied into the function, which may therefore be run again for each trial
        // without depending on the argument.
        return [=, this] { Drag(way); };
    }
    // A dab after a step that has covered the whole picture.
    std::function<void()> DabOver(QRgb color) {
        // The picture is swapped directly and then recorded as a step, so the opening picture
        // remains in the history for the brush to bring back. Without the recorded step the cover
        // would not be part of that history.
        return [=, this] {
            Layer().picture = Plain(color);
            Document().AddHistoryStep(u"cover"_s);
            Click(kMiddle);
        };
    }

    static constexpr QRgb kPattern = qRgb(100, 200, 100);
    QTemporaryDir folder;
};

TEST_F(PaintBars, BrushPencilAndGlassPen) {
    // The trial without entries pins what the bar starts with, here 50 percent. The mode is tried
    // at 100 percent, so that the pixel is the darkened colour itself and not a blend with the
    // ground.
    Expect(kToolBrush, Plain(), Stroke(),
           {{{}, Has(PartWay(kGround, kFore, 50), {kMiddle})},
            {{{u"透明度"_s, 80}}, Has(PartWay(kGround, kFore, 80), {kMiddle})},
            {{{u"大小"_s, 21}}, Spans(Plain(), 20, 20)},
            {{{u"透明度"_s, 100}, kDarken}, Has(kDarker, {kMiddle})},
            {{{u"喷壶"_s, true}}, Equals(Plain())}});  // a can needs time
    Expect(kToolPencil, Plain(), Stroke(),
           {{{}, Has(PartWay(kGround, kFore, 30), {kMiddle})},
            {{{u"不透明度"_s, 80}}, Has(PartWay(kGround, kFore, 80), {kMiddle})},
            {{{u"不透明度"_s, 100}, kDarken}, Has(kDarker, {kMiddle})}});
    // The spot covers x 24 to 56 and y 24 to 36, with kMiddle at its centre. The pixel looked at,
    // (55, 33), is just inside it and can turn to kGround only if the pen brings colour in from
    // outside.
    const QImage spotted = With(Plain(), {24, 24, 33, 13}, kFore);
    Expect(kToolGlassPen, spotted, Stroke(),
           {{{{u"透明度"_s, 100}}, Has(kGround, {kMiddle + QPoint(15, 3)})}});
    Expect(kToolGlassPen, Rough(), Stroke(), {{{{u"大小"_s, 21}}, Spans(Rough(), 17, 17)}});
}

TEST_F(PaintBars, ColorReplacement) {
    // The background takes the colour of the last stripe, so sampling from the background swatch
    // must single out that stripe, "----x", wherever the click falls.
    const auto dab = [this] {
        frame.Tools().SetBackground(StripeColor(4));
        Click(kOnSample);
    };
    Expect(kToolColorReplace, Stripes(), dab,
           {{{}, Touches("--x--")},
            {{{u"模式"_s, u"色相"_s}}, Touches("x-x--")},
            {{{u"模式"_s, u"饱和度"_s}}, Touches("-xx--")},
            {{{u"模式"_s, u"亮度"_s}}, Touches("--xx-")},
            {{{u"模式"_s, u"亮度"_s}, {u"容差"_s, 70}}, Touches("--xxx")},
            {{{u"采样"_s, u"前景色板"_s}}, Touches("xxxxx")},
            {{{u"采样"_s, u"背景色板"_s}}, Touches("----x")}});
    // The stroke runs on into the next stripe. The starting choice keeps to the stripe of the
    // press, while continuous sampling takes up the new colour as well.
    Expect(kToolColorReplace, Stripes(), Stroke({kOnSample, {30, 4}}),
           {{{}, Touches("--x--")}, {{{u"采样"_s, u"连续"_s}}, Touches("--xx-")}});
}

TEST_F(PaintBars, ToolsThatCopy) {
    const auto copy = [this] {
        // The press at x = 30 is tied to the source at x = 5, so the dab at x = 40 reads from x =
        // 15, well inside the kFore half. It lands on kGround, where the copy shows.
        Drag({{5, 30}}, Qt::AltModifier);
        Drag({{30, 30}, kMiddle});  // the press lays no dab
    };
    // One dab of the stamp goes a quarter of the way.
    Expect(kToolCloneStamp, Halves(), copy,
           {{{}, Has(PartWay(kGround, kFore, 25), {kMiddle})},
            {{{u"不透明度"_s, 40}}, Has(PartWay(kGround, kFore, 10), {kMiddle})},
            {{kDarken}, Has(PartWay(kGround, kDarker, 25), {kMiddle})}});
    // The pattern's channels run from 100 to 200, a saturation of (200 - 100) / 200, or 127 of
    // 255. Only the saturation is compared, with some room for rounding.
    const Shows asPaleAsThePattern = That("half saturated", [](const QImage& made) {
        return IsNear(made.pixelColor(kMiddle).hsvSaturation(), 127, 3);
    });
    Expect(kToolHealingBrush, Halves(), copy,
           {{{kDarken}, Has(kDarker, {kMiddle})},
            {{{u"图案"_s, true}}, asPaleAsThePattern},
            {{{u"图案"_s, true}, {u"取样"_s, true}}, Has(kFore, {kMiddle})}});
}

TEST_F(PaintBars, HistoryBrushes) {
    // The opening picture is kFore and the cover kGround, so 80 percent means that much of the way
    // back to the opening picture.
    Expect(kToolHistoryBrush, Plain(kFore), DabOver(kGround),
           {{{{u"不透明度"_s, 80}}, Has(PartWay(kGround, kFore, 80), {kMiddle})},
            {{{u"不透明度"_s, 100}, kDarken}, Has(kDarker, {kMiddle})}});

    // Four colours meet at x = 36, 50 and 74, at different distances from kMiddle, so that style,
    // area and tolerance have edges to respond to.
    const QImage edges = With(With(Halves(), {50, 0, 30, 60}, qRgb(170, 100, 50)), {74, 0, 6, 60}, kBack);
    // The expected picture comes from the core's renderer, with edges as its source and black as
    // its ground, just as DabOver(kBlack) leaves them. Fields of ArtHistory that a trial does not
    // name keep their defaults, which must agree with what the bar starts with.
    const auto stamped = [&](const ArtHistory& art) {
        return Equals(Dabbed(Plain(kBlack), [&](auto& target, auto& stencil) {
            RenderArtHistoryBrush(target, stencil, kMiddle, {edges, {}}, art);
        }));
    };
    const Entry opaque{u"不透明度"_s, 100};
    Expect(kToolArtHistoryBrush, edges, DabOver(kBlack),
           {{{opaque}, stamped({.style = ArtStyle::Soft})},
            {{opaque, {u"样式"_s, u"坚硬"_s}}, stamped({.style = ArtStyle::Hard})},
            {{opaque, {u"样式"_s, u"凹反射"_s}}, stamped({.style = ArtStyle::Hollow})},
            {{opaque, {u"样式"_s, u"平面"_s}}, stamped({.style = ArtStyle::Flat})},
            {{opaque, {u"样式"_s, u"块化"_s}}, stamped({.style = ArtStyle::Blocks})},
            {{opaque, {u"区域"_s, 76}}, stamped({.area = 76})},
            {{opaque, {u"容差"_s, 90}}, stamped({.tolerance = 90})},
            {{opaque, kDarken}, stamped({.mode = kDarkenRow})}});
}

TEST_F(PaintBars, Erasers) {
    // kGround with its alpha cleared and its colour bits kept, which is how erasing to
    // transparency leaves a pixel.
    constexpr QRgb kGone = kGround & 0xffffff;
    Expect(kToolEraser, Plain(), Stroke(),
           {{{}, Has(kFore, {kMiddle})},
            {{{u"模式"_s, u"背景色"_s}}, Has(kBack, {kMiddle})},
            {{{u"模式"_s, u"去掉所有颜色"_s}}, Has(kGone, {kMiddle})},
            {{{u"不透明度"_s, 40}}, Has(PartWay(kGround, kFore, 40), {kMiddle})}});

    const auto intoTheNextStripe = [this] {
        frame.Tools().SetBackground(StripeColor(4));
        Drag({kOnSample, {30, 4}});
    };
    Expect(kToolBackgroundEraser, Stripes(), intoTheNextStripe,
           {{{}, Touches("--x--")},
            {{{u"取样"_s, u"背景色板"_s}}, Touches("----x")},
            {{{u"限制"_s, u"连续"_s}}, Touches("xxxxx")},
            {{{u"取样"_s, u"背景色板"_s}, {u"限制"_s, u"查找边缘"_s}}, Touches("--xx-")}});
    // The second dab lies wholly on the other colour.
    Expect(kToolBackgroundEraser, Halves(), Stroke({{20, 30}, {60, 30}}),
           {{{{u"取样"_s, u"连续"_s}}, Has(kGone, {{60, 30}})}});

    // Looks at both sides of the border on row 30: column last must have changed and the next one
    // must not. A tool that changes nothing fails as surely as one that runs over.
    const auto reaches = [](int last) {
        return That("reaches so far and no further", [last](const QImage& made) {
            return made.pixel(last, 30) != Steps().pixel(last, 30) &&
                   made.pixel(last + 1, 30) == Steps().pixel(last + 1, 30);
        });
    };
    // The three tools share this trial because they start with a tolerance that admits the 20
    // levels up to x = 53 but not the 60 beyond. With 10, even the first step stops them, at x =
    // 45.
    for (const ToolId tool : {kToolBackgroundEraser, kToolMagicEraser, kToolPaintBucket})
        Expect(tool, Steps(), Stroke(), {{{}, reaches(53)}, {{{u"容差"_s, 10}}, reaches(45)}});
    // Both ends have the same colour and differ in alpha alone, so 80 percent leaves a fifth of
    // the opacity.
    Expect(kToolMagicEraser, Plain(), Stroke(),
           {{{{u"不透明度"_s, 80}}, Has(PartWay(kGround, kGone, 80), {kMiddle})}});
}

TEST_F(PaintBars, BucketAndGradient) {
    const Entry opaque{u"不透明度"_s, 100};
    Expect(kToolPaintBucket, Plain(), Stroke(),
           {{{{u"不透明度"_s, 80}}, Has(PartWay(kGround, kFore, 80), {kMiddle})},
            {{opaque, kDarken}, Has(kDarker, {kMiddle})},
            {{opaque, {u"设置填充区域的源"_s, u"图案"_s}}, Has(kPattern, {kMiddle})}});

    // The dialog begins with what stands on the bar.
    const auto drag = [this](const Entries& inDialog) {
        // The drag opens the dialog, so the answer has to be prepared before it starts. Entries
        // made in the dialog come after those on the bar and would override them.
        return [=, this] {
            Answer({[&](QDialog& dialog) {
                       Enter(dialog, inDialog);
                       Accept(dialog);
                   }},
                   [this] {
                       Drag({{10, 10}, {70, 10}, {70, 50}});
                   });
        };
    };
    // Makes the expected picture with the bar left alone and the entry made in the dialog. It runs
    // while the list of trials is being built, before Expect begins its own runs on the same
    // workbench.
    const auto asWith = [&](const Entry& inDialog) {
        Begin(kToolGradient, Plain());
        drag({inDialog})();
        return Equals(Layer().picture);
    };
    // The dialog is accepted unchanged here, so a setting can reach the picture only from the bar.
    // The opacity has a different label in each place.
    Expect(kToolGradient, Plain(), drag({}),
           {{{{u"选择渐变的方式"_s, u"圆形渐变"_s}}, asWith({u"样式"_s, u"圆形渐变"_s})},
            {{kDarken}, asWith(kDarken)},
            {{{u"不透明度"_s, 80}}, asWith({u"图像混合透明度"_s, 80})}});
}

TEST_F(PaintBars, BlurSharpenAndSmudge) {
    for (const auto& [tool, render] : {std::pair{kToolBlur, &RenderBlur}, {kToolSharpen, &RenderSharpen}}) {
        // The structured binding is captured through a variable of its own, since C++17 does not
        // allow capturing it directly.
        const auto dabbed = [render = render](int strength, int mode) {
            return Equals(Dabbed(Rough(), [&](auto& target, auto& stencil) {
                render(target, stencil, kMiddle, strength, mode);
            }));
        };
        // The second trial leaves the strength alone and expects 100, so it also pins the strength
        // the bar starts with.
        Expect(tool, Rough(), Stroke(),
               {{{{u"强度"_s, 40}}, dabbed(40, 0)}, {{kDarken}, dabbed(100, kDarkenRow)}});
    }
    // One pixel of movement crosses the edge of Halves, from the last kFore column at 35 to the
    // first kGround column at 36. What is carried over is therefore pure kFore, and the share that
    // arrives equals the strength.
    Expect(kToolSmudge, Halves(), Stroke({{35, 30}, {36, 30}}),
           {{{{u"强度"_s, 80}}, Has(PartWay(kGround, kFore, 80), {{36, 30}})},
            {{{u"强度"_s, 100}, kDarken}, Has(kDarker, {{36, 30}})}});
}

TEST_F(PaintBars, DodgeBurnAndSponge) {
    // They move a colour towards its double, or that less 255. The shadows go by how far the strongest
    // channel lies below white, the midtones by half of that channel, the highlights by the mean.
    const QRgb color = qRgb(204, 153, 102);
    // Doubling gives 408, 306 and 204, held at 255; taking 255 off leaves 153, 51 and -51, held at
    // 0.
    for (const auto& [tool, goal] :
         {std::pair{kToolDodge, qRgb(255, 255, 204)}, {kToolBurn, qRgb(153, 51, 0)}}) {
        const auto moved = [&, goal = goal](int percent) {
            return Has(PartWay(color, goal, percent), {kMiddle});
        };
        // The shares of 255 are 51 for the shadows, 102 for the midtones and 153 for the
        // highlights: 20, 40 and 60 percent. The starting exposure halves the first to 10, but
        // leaves the other two whole.
        Expect(tool, Plain(color), Stroke(),
               {{{}, moved(10)},
                {{{u"爆光度"_s, 100}}, moved(20)},
                {{{u"范围"_s, u"中间调"_s}}, moved(40)},
                {{{u"范围"_s, u"高光"_s}}, moved(60)}});
    }
    // Green lies midway between red and blue and stays at 100, while the others stand 40 away from
    // it. That distance grows to 60 at the start and to 80 at full strength, and shrinks to 20
    // when colour is taken away.
    Expect(kToolSponge, Plain(qRgb(140, 100, 60)), Stroke(),
           {{{}, Has(qRgb(160, 100, 40), {kMiddle})},
            {{{u"力度"_s, 100}}, Has(qRgb(180, 100, 20), {kMiddle})},
            {{{u"范围"_s, u"减色"_s}}, Has(qRgb(120, 100, 80), {kMiddle})}});
}

TEST_F(PaintBars, SpotHealingAndRedEye) {
    // This tool's dabs are cut with kRayStencil instead of the default rule, so the expected dab
    // has to use it too.
    const auto healed = [](SpotHealing type, int mode = 0) {
        const auto dab = [&](auto& target, auto& stencil) {
            RenderSpotHealing(target, stencil, kMiddle, type, mode);
        };
        return Equals(Dabbed(Rough(), dab, kRayStencil));
    };
    // Texture is what the bar starts with, as the last trial shows. The third trial therefore
    // switches to another type first, so that choosing the texture has something to change.
    Expect(kToolSpotHealing, Rough(), Stroke(),
           {{{{u"配置底色"_s, true}}, healed(SpotHealing::BaseColor)},
            {{{u"配置原图"_s, true}}, healed(SpotHealing::Original)},
            {{{u"配置原图"_s, true}, {u"配置纹理"_s, true}}, healed(SpotHealing::Texture)},
            {{kDarken}, healed(SpotHealing::Texture, kDarkenRow)}});

    const QImage grey = Plain(Grey(200));
    // The drag spans a box of 50 around kMiddle. A pupil of 80 percent gives 40 across, and the
    // starting half gives 24. Darkening works likewise: half of 200 leaves 100, and 80 percent
    // leaves 40.
    Expect(kToolRedEye, grey, Stroke({{15, 5}, {65, 55}}),
           {{{{u"瞳孔大小"_s, 80}}, Spans(grey, 40, 40) && Has(Grey(100), {kMiddle})},
            {{{u"变暗量"_s, 80}}, Spans(grey, 24, 24) && Has(Grey(40), {kMiddle})}});
}

TEST_F(PaintBars, Patch) {
    // The move is 80 to the right, so the outlined square from 10 to 70 lands on 90 to 150. The
    // rim point at 92 is two pixels inside, where the fading shows.
    constexpr QPoint kOutlined(40, 40), kDropped(120, 40), kRimOfDropped(92, 40);
    // The first drag draws the outline and the second, begun inside it, moves the patch. The empty
    // list of answers means that no dialog is answered.
    const auto patch = [&] {
        Drag({{10, 10}, {70, 10}, {70, 70}, {10, 70}});
        Answer({}, [&] { Drag({kOutlined, kDropped}); });
    };
    // The fading is checked by a range of blue and not by an exact colour; the value found is
    // added to the result so that a failure shows it.
    const auto blueAtTheRim = [&](int least, int most) {
        return [=](const QImage& made) {
            const int blue = qBlue(made.pixel(kRimOfDropped));
            return testing::AssertionResult(least <= blue && blue <= most) << blue;
        };
    };
    const Entry destination{u"目标"_s, true};
    // With the destination chosen, the outlined kFore is laid where the patch is dropped; with the
    // source, the outlined place takes kGround from there. The second trial goes by way of the
    // destination, so that choosing the source is a real change.
    Expect(kToolPatch, With(NewPicture(160, 80, kGround), {0, 0, 80, 80}, kFore), patch,
           {{{destination}, Has(kFore, {kOutlined, kDropped}) && blueAtTheRim(50, 110)},
            {{destination, {u"源"_s, true}}, Has(kGround, {kOutlined, kDropped})},
            // The fading towards the rim then counts by the brush's opacity alone.
            {{destination, {u"透明"_s, true}}, blueAtTheRim(140, 180)},
            {{{u"使用图案"_s, true}}, Has(PartWay(kGround, kPattern, 25), {kOutlined})}});
}

}  // namespace
