/*
 * Works the controls of the effect pages, the style dialog, the two content-scaling dialogs and
 * the contour editor, and compares what they show with pictures rendered directly by the core
 * functions. The expected values live in a second set, mostly `mine`; a Turn pairs an action on a
 * control with the change it should make there, and ExpectEachTurnShows works through a list of
 * them. Nothing resets that set between the turns of a list, so values pile up and a turn may rely
 * on earlier ones.
 */
#include <QTemporaryDir>
#include <QToolButton>

#include "core/style/content_scale.h"
#include "core/style/layer_blend.h"
#include "ui/adjust_hand.h"
#include "ui/control_turns.h"
#include "ui/style/contour_dialog.h"
#include "ui/style/effect_pages.h"
#include "ui/style/layer_style_dialog.h"
#include "ui/style/style_preview.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/gradient_template_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kTeal = qRgb(20, 150, 170), kGold = qRgb(250, 210, 60), kPlum = qRgb(60, 10, 70);

class StyleControls : public testing::Test, public Program {
  protected:
    StyleControls() {
        // The layer and the expected pictures start from the same pixels. The ellipse covers x 22
        // to 78 and y 20 to 64 of 100 by 84, which leaves at least 20 pixels on every side for
        // effects that lie outside it. The selection is set on the layer itself, so the document
        // has to be told.
        Add(picture);
        Layer().selection.SelectEllipse({22, 20, 56, 44}, Combine::New, Layer().Bounds());
        Document().TellSelectionChanged();
    }

    QImage Styled(const LayerStyles& styles) {
        return ApplyLayerStyles(picture, Layer().selection, styles, picture.rect());
    }
    // The page stands alone, since the dialog draws a seed for the noise that no test knows.
    template <class Page, class Effect>
    void ExpectTurnsOf(Effect LayerStyles::*effect, const std::vector<Turn>& turns) {
        // The page writes into `bound`, the turns into `mine`; a control that changes the wrong
        // field makes the two pictures differ. The effect must be on, or its values would leave no
        // trace in the picture.
        LayerStyles bound;
        (bound.*effect).on = true;
        Page page(bound);
        page.show();
        // Copied after the page is up, so whatever it changes in its values on opening counts as
        // expected. The turns were built earlier and refer to fields of `mine`; assignment keeps
        // those references good.
        mine = bound;
        QImage shown;
        // A control that changes `bound` but sends no Changed leaves the former picture in
        // `shown`, and so its turn fails.
        QObject::connect(&page, &BoundForm::Changed, [&] { shown = Styled(bound); });
        ExpectEachTurnShows(
            page, turns, [&] { return Styled(mine); }, [&](const QImage& wanted) { return shown == wanted; });
    }

    CLayerStyleDlg& Dialog() {
        // A closed dialog that waits for its deferred deletion is still a child of the frame and
        // could be found instead of the new one. The caller must have a dialog open, since
        // findChild gives null otherwise.
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        return *frame.findChild<CLayerStyleDlg*>();
    }
    bool Previews(const QImage& wanted) {
        // Takes a direct child, so that a PictureView deeper inside a page isn't mistaken for the
        // preview. While the view is working it may still hold the former picture.
        auto* view =
            dynamic_cast<StylePreview*>(Dialog().findChild<PictureView*>({}, Qt::FindDirectChildrenOnly));
        return Soon([view] { return !view->IsWorking(); }) && view->Picture() == wanted;
    }

    Turn ChoosesPattern(
        const QString& button, const std::function<void()>& besides = [] {}) {
        // The turn runs after this function has returned, hence the captures by value. PNG keeps
        // the pixels exactly, so the page reads the same image that `mine` gets. `besides` holds
        // what the click changes apart from the pattern.
        const QImage pattern = Patchwork(30, 20).mirrored();
        const QString path = folder.filePath(u"pattern.png"_s);
        EXPECT_TRUE(pattern.save(path));
        return {button, [=](QWidget& page) { Answer({ChooseFile(path)}, [&] { ClickOn(page, button); }); },
                [=, this] {
                    mine.pattern = pattern;
                    besides();
                }};
    }
    static Turn BendsContour(const QString& button, Contour& contour) {
        return Bends(button, [&contour](const CurveBox& box) { contour.table = box.Table(); });
    }
    // Cuts the gradient into steps, in the editor that the button opens.
    static Turn::Hand CutsGradient(int steps, const QString& button) {
        // The index is set in code and the signal then sent with it, so that the editor's controls
        // follow before they are looked at. The caller must give its own gradient the same number
        // of steps.
        const Use cut = [steps](QDialog& editor) {
            auto* bar = editor.findChild<CGradientCtrl*>();
            bar->SetSelIndex(1);
            emit bar->SelectionChanged(1);
            EXPECT_TRUE(ControlOf(editor, u"渐变方式"_s)->isEnabled());
            EXPECT_FALSE(ControlOf(editor, u"不透明度"_s)->isEnabled());  // no style reads it
            Set(editor, u"量化"_s, true);
            Set(editor, u"数量"_s, steps);
            editor.accept();
        };
        return [=](QWidget& page) { Answer({cut}, [&] { ClickOn(page, button); }); };
    }
    // A click into the lower left corner of the square.
    static Turn MovesPoint(QPointF& point, QPointF corner) {
        // `corner` is the value that this click should give in the units of the effect: (0, 1) for
        // the bevel, (-0.5, 1.5) for the satin. In both, y grows downwards.
        return {u"角度"_s,
                [](QWidget& page) {
                    QWidget* box = static_cast<FieldRow*>(ControlOf(page, u"角度"_s))->Field();
                    hand::Click(box, box->rect().bottomLeft());
                },
                [&point, corner] { point = corner; }};
    }

    static std::vector<Turn> ShadowTurns(Shadow& shadow, const QString& distance) {
        // One label may stand for two controls: the row of the blend mode is turned once with a
        // colour and once with a Blend. The label of the distance is handed in because the two
        // shadow pages name it differently.
        return {{distance, 12, shadow.distance},      {u"大小"_s, 9, shadow.size},
                {u"混合模式"_s, kTeal, shadow.color}, {u"混合模式"_s, Blend::Multiply, shadow.mode},
                {u"透明度"_s, 230, shadow.opacity},   {u"角度"_s, 110, shadow.angle},
                {u"衰减"_s, 85, shadow.decay},        BendsContour(u"等高线"_s, shadow.contour),
                {u"杂色"_s, 60, shadow.noise}};
    }
    static std::vector<Turn> GlowTurns(Glow& glow) {
        const auto swatchTakes = [](QWidget& page) {
            emit page.findChild<ColorSwatch*>()->ColorChanged(kTeal);
        };
        // The gradient turn switches useGradient on. The later click on the colour button switches
        // it off even though the colour dialog is cancelled, and the colour stays kTeal. Noise and
        // jitter are thus checked on a glow without a gradient.
        return {{u"混合模式"_s, Blend::Screen, glow.mode},
                {u"透明度"_s, 230, glow.opacity},
                {u"发光色"_s, swatchTakes, [&glow] { glow.color = kTeal; }},
                {u"衰减"_s, 90, glow.decay},
                {u"范围"_s, 70, glow.range},
                {u"居中"_s, false, glow.centred},
                BendsContour(u"等高线"_s, glow.contour),
                {u"渐变"_s, CutsGradient(3, u"渐变"_s),
                 [&glow] {
                     glow.useGradient = true;
                     glow.gradient.SetQuantization(3);
                 }},
                {u"发光色"_s, [=](QWidget& page) { Answer({Reject}, [&] { ClickOn(page, u"发光色"_s); }); },
                 [&glow] { glow.useGradient = false; }},
                {u"杂色"_s, 60, glow.noise},
                {u"抖动"_s, 40, glow.jitter}};
    }

    const QImage picture = Patchwork(100, 84);
    const QTemporaryDir folder;
    LayerStyles mine;
};

}  // namespace

TEST_F(StyleControls, OfTheShadows) {
    ExpectTurnsOf<CStyleDropShadowPage>(&LayerStyles::dropShadow, ShadowTurns(mine.dropShadow, u"位置"_s));
    ExpectTurnsOf<CStyleInnerShadowPage>(&LayerStyles::innerShadow, ShadowTurns(mine.innerShadow, u"距离"_s));
}

TEST_F(StyleControls, OfTheGlows) {
    ExpectTurnsOf<CStyleInnerGlowPage>(&LayerStyles::innerGlow, GlowTurns(mine.innerGlow));
    std::vector<Turn> outer = GlowTurns(mine.outerGlow);
    outer.push_back({u"大小"_s, 17, mine.outerGlow.size});
    ExpectTurnsOf<CStyleOuterGlowPage>(&LayerStyles::outerGlow, outer);
}

TEST_F(StyleControls, OfTheBevel) {
    Bevel& bevel = mine.bevel;
    // A closing 1 picks the second control with that label, counted from 0: 透明度 alone is the
    // highlight's, with 1 it is the shadow's. Choices are given as the text in the list and the
    // enum value it should store. Scale and depth of the texture come after the pattern, without
    // which they have nothing to act on.
    ExpectTurnsOf<CStyleBevelPage>(&LayerStyles::bevel,
                                   {{u"大小"_s, 18, bevel.size},
                                    {u"样式"_s, u"外斜面"_s, bevel.style, int(Bevel::Outer)},
                                    {u"样式"_s, u"浮雕效果"_s, bevel.style, int(Bevel::Emboss)},
                                    {u"样式"_s, u"内斜面"_s, bevel.style, int(Bevel::Inner)},
                                    {u"样式"_s, u"枕状浮雕"_s, bevel.style, int(Bevel::PillowEmboss)},
                                    {u"方法"_s, u"雕刻柔和"_s, bevel.technique, int(Bevel::ChiselSoft)},
                                    {u"方法"_s, u"平滑"_s, bevel.technique, int(Bevel::Smooth)},
                                    {u"方法"_s, u"雕刻清晰"_s, bevel.technique, int(Bevel::ChiselHard)},
                                    {u"方向"_s, qRgb(10, 90, 110), bevel.baseColor},
                                    {u"综合透明度"_s, 220, bevel.opacity},
                                    MovesPoint(bevel.light, {0, 1}),
                                    BendsContour(u"光泽等高线"_s, bevel.contour),
                                    {u"消除锯齿"_s, true, bevel.antiAlias},
                                    {u"高光模式"_s, kGold, bevel.highlightColor},
                                    {u"高光模式"_s, Blend::Screen, bevel.highlightMode},
                                    {u"透明度"_s, 200, bevel.highlightOpacity},
                                    {u"阴影模式"_s, kPlum, bevel.shadowColor},
                                    {u"阴影模式"_s, Blend::Multiply, bevel.shadowMode},
                                    {u"透明度"_s, 240, bevel.shadowOpacity, 1},
                                    {u"中心区加光度"_s, 90, bevel.centreLight},
                                    ChoosesPattern(u"纹理"_s, [&] { bevel.textured = true; }),
                                    {u"缩放"_s, 40, bevel.textureScale},
                                    {u"深度"_s, 30, bevel.textureDepth, 1},
                                    {u"纹理"_s, false, bevel.textured}});
}

TEST_F(StyleControls, OfTheSatin) {
    Satin& satin = mine.satin;
    ExpectTurnsOf<CStyleSatinPage>(&LayerStyles::satin, {{u"混合模式"_s, Blend::Screen, satin.mode},
                                                         {u"前景色"_s, kGold, satin.foreColor},
                                                         {u"背景色"_s, kTeal, satin.backColor},
                                                         {u"透明度"_s, 80, satin.opacity},
                                                         MovesPoint(satin.direction, {-0.5, 1.5}),
                                                         {u"距离"_s, 25, satin.distance},
                                                         {u"大小"_s, 4, satin.size},
                                                         {u"轮廓"_s, 6, satin.outline},
                                                         BendsContour(u"等高线"_s, satin.contour)});
}

TEST_F(StyleControls, OfTheColourOverlay) {
    ColorOverlay& overlay = mine.colorOverlay;
    ExpectTurnsOf<CStyleColorPage>(&LayerStyles::colorOverlay,
                                   {{u"混合模式"_s, kTeal, overlay.color},
                                    {u"混合模式"_s, Blend::Multiply, overlay.mode},
                                    {u"透明度"_s, 80, overlay.opacity}});
}

TEST_F(StyleControls, OfTheGradientOverlay) {
    GradientOverlay& overlay = mine.gradientOverlay;
    // The first 透明度 belongs to the gradient, the second to the base colour, which is chosen
    // beforehand so that its opacity has something to show.
    ExpectTurnsOf<CStyleGradPage>(
        &LayerStyles::gradientOverlay,
        {{u"模式"_s, Blend::Multiply, overlay.mode, ModeList::WithDissolve},
         {u"渐变模板"_s, CutsGradient(5, u"渐变模板"_s), [&] { overlay.gradient.SetQuantization(5); }},
         {u"样式"_s, u"矩形渐变"_s, overlay.shape, int(GradientOverlay::Box)},
         {u"样式"_s, u"圆形渐变"_s, overlay.shape, int(GradientOverlay::Circle)},
         {u"样式"_s, u"圆形四叶花渐变"_s, overlay.shape, int(GradientOverlay::Flower)},
         {u"反向"_s, true, overlay.reverse},
         {u"透明度"_s, 80, overlay.opacity},
         {u"基本色"_s, [](QWidget& page) { Set(page, u"基本色"_s, QColor(kGold)); },
          [&] {
              overlay.baseColor = kGold;
              overlay.baseColorSet = true;
          }},
         {u"透明度"_s, 20, overlay.baseOpacity, 1},
         {u"横向"_s, 30, overlay.centreX},
         {u"纵向"_s, 75, overlay.centreY}});
}

TEST_F(StyleControls, OfThePatternOverlay) {
    PatternOverlay& overlay = mine.patternOverlay;
    // Number and slider of the scale share a value but not a unit: 40 in the number means 40,
    // while the slider at 120 means 200.
    ExpectTurnsOf<CStylePicPage>(
        &LayerStyles::patternOverlay,
        {{u"混合模式"_s, Blend::Multiply, overlay.mode},
         {u"透明度"_s, 80, overlay.opacity},
         ChoosesPattern(u"选择图片..."_s),
         {u"缩放"_s, 40, overlay.scale},
         {u"缩放"_s, [](QWidget& page) { ControlOf(page, u"缩放"_s)->findChild<QSlider*>()->setValue(120); },
          [&] { overlay.scale = 200; }},
         {u"横向移动量"_s, 30, overlay.offsetX},
         {u"纵向移动量"_s, 65, overlay.offsetY}});
}

TEST_F(StyleControls, CommandBoxAndArrowLeadToTheEffectOfTheirName) {
    // What its page begins with.
    mine.gradientOverlay.gradient = GradientTemplate();
    const auto of = [](auto& effect) { return std::pair(&effect.on, &effect.opacity); };
    const struct {
        int command;
        QString name;
        std::pair<bool*, int*> values;
    } effects[] = {{kStyleDropShadow, u"外投影"_s, of(mine.dropShadow)},
                   {kStyleInnerShadow, u"内投影"_s, of(mine.innerShadow)},
                   {kStyleOuterGlow, u"外发光"_s, of(mine.outerGlow)},
                   {kStyleInnerGlow, u"内发光"_s, of(mine.innerGlow)},
                   {kStyleBevel, u"斜面和浮雕"_s, of(mine.bevel)},
                   {kStyleSatin, u"光泽"_s, of(mine.satin)},
                   {kStyleColorOverlay, u"颜色叠加"_s, of(mine.colorOverlay)},
                   {kStyleGradientOverlay, u"渐变叠加"_s, of(mine.gradientOverlay)},
                   {kStylePatternOverlay, u"图案叠加"_s, of(mine.patternOverlay)}};
    // Each command should show its effect alone, so `on` is set for the comparison and taken back
    // before the next one. The page must begin with the values that `mine` holds.
    for (const auto& [command, name, values] : effects) {
        Choose(*this, command);
        *values.first = true;
        EXPECT_TRUE(Previews(Styled(mine))) << name.toStdString();
        *values.first = false;
    }

    // The last command left its effect on, while all are off in `mine`. From here they are
    // switched on one after another and stay on together.
    Set(Dialog(), u"图案叠加"_s, false);
    std::vector<Turn> turns;
    for (const auto& [command, name, values] : effects) {
        turns.push_back({name, true, *values.first});
        // The opacity goes to the page that is shown, so this fails unless ticking the box has led
        // to the page of its effect. On the bevel's page 透明度 would be the opacity of the
        // highlight.
        turns.push_back({command == kStyleBevel ? u"综合透明度"_s : u"透明度"_s, 70, *values.second});
    }
    const auto backToShadow = [](QWidget& dialog) {
        for (auto* arrow : dialog.findChildren<QToolButton*>())
            if (arrow->toolTip().contains(u"外投影"_s)) arrow->click();
        Set(dialog, u"位置"_s, 12);
    };
    turns.push_back({u"the arrow of 外投影"_s, backToShadow, [&] { mine.dropShadow.distance = 12; }});
    turns.push_back({u"光泽"_s, false, mine.satin.on});
    ExpectEachTurnShows(
        Dialog(), turns, [&] { return Styled(mine); },
        [&](const QImage& wanted) { return Previews(wanted); });
}

TEST_F(StyleControls, OfBlendingLayers) {
    const QImage added = picture.mirrored(true, false), mask = picture.mirrored(false, true);
    Document().AddLayer(std::make_unique<CLayerImage>(added, u"添加"_s), u"新建"_s);
    Document().AddLayer(std::make_unique<CLayerImage>(mask, u"屏蔽"_s), u"新建"_s);
    // A new layer becomes the current one, so the first is made current again; it also has the
    // selection that `wanted` uses.
    Document().SetCurrentLayer(0);
    Choose(*this, kLayerStyle);
    LayerBlend blend{.added = picture};
    const auto wanted = [&] {
        QImage result = picture;
        RenderLayerBlend(result, Layer().selection, blend);
        return result;
    };
    // The three channel lists get different channels, so a list that feeds another's field is
    // noticed. The last turn removes the mask, which is then a null image.
    ExpectEachTurnShows(Dialog(),
                        {{u"添加层"_s, Document().Layer(1).name, blend.added, added},
                         {u"混合模式"_s, Blend::Multiply, blend.mode},
                         {u"混合比"_s, 180, blend.ratio},
                         {u"透明度"_s, 40, blend.transparency},
                         {u"参与混合的当前层通道"_s, u"R"_s, blend.currentChannel, int(LayerBlend::Red)},
                         {u"参与混合的添加层通道"_s, u"G"_s, blend.addedChannel, int(LayerBlend::Green)},
                         {u"用于屏蔽的图层"_s, Document().Layer(2).name, blend.mask, mask},
                         {u"用于屏蔽的图层通道"_s, u"B"_s, blend.maskChannel, int(LayerBlend::Blue)},
                         {u"用于屏蔽的图层"_s, u"不使用屏蔽功能"_s, blend.mask, QImage()}},
                        wanted, [&](const QImage& wanted) { return Previews(wanted); });
}

TEST_F(StyleControls, OfScalingTheContents) {
    const CObjSelect selection = Layer().selection;
    ContentScale scale;
    const auto follow = [&](int command, const std::vector<Turn>& turns, const auto& apply) {
        // Reset by assignment, because the turns already refer to the fields of this object. Both
        // dialogs are expected to open with these defaults.
        scale = {};
        frame.Commands().Run(command);
        const OpenDialog open(*this);
        const auto wanted = [&] {
            QImage result = picture;
            apply(result);
            return result;
        };
        // These dialogs preview in the layer itself, and the result may come late, so its picture
        // is awaited.
        ExpectEachTurnShows(*open.dialog, turns, wanted, [&](const QImage& wanted) {
            return Soon([&] { return Layer().picture == wanted; });
        });
        // Cancelling must give the layer its pixels back, since the next command is compared with
        // a result that starts from `picture` again.
        Reject(*open.dialog);
    };
    follow(kContentContract,
           {{u"过度"_s, 80, scale.hardness},
            {u"缩减尺寸"_s, 30, scale.size},
            {u"最大透明度"_s, 70, scale.opacity},
            {u"像素方式"_s, Blend::Multiply, scale.mode}},
           [&](QImage& result) { ApplyShrink(result, selection, scale); });

    Expansion expansion = Expansion::Whole;
    // Two boxes decide about one enum. From Whole, ticking 保留原图 leads to AroundSelection;
    // unticking 所有内容 while the first stays ticked leads to Edge.
    follow(kContentExpand,
           {{u"扩展"_s, 80, scale.hardness},
            {u"大小"_s, 30, scale.size},
            {u"最大透明度"_s, 70, scale.opacity},
            {u"像素方式"_s, Blend::Multiply, scale.mode},
            {u"保留原图"_s, true, expansion, Expansion::AroundSelection},
            {u"所有内容"_s, false, expansion, Expansion::Edge}},
           [&](QImage& result) { ApplyExpand(result, selection, scale, expansion); });
}

TEST(ContourControls, EachButtonGivesTheClickItsMeaning) {
    const struct {
        QString button;
        bool liftsBlack, lowersWhite, draws;
    } cases[] = {
        {u"黑场"_s, true, false, false}, {u"白场"_s, false, true, false}, {u"自由"_s, false, false, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.button.toStdString());
        Contour contour;
        CContourDlg editor(nullptr, {}, contour, [] {});
        editor.show();
        ClickOn(editor, c.button);
        auto* box = editor.findChild<CurveBox*>();
        // At half height the output is near 127. With the black button that lifts the start of the
        // curve above 50, with the white one it pulls the end below 200. Free drawing touches the
        // curve a fifth of the way along, and both ends stay within those limits.
        hand::Click(box, QPointF(box->width() * (c.lowersWhite ? 0.9 : 0.2), box->height() / 2.0));
        EXPECT_EQ(contour(0) > 50, c.liftsBlack);
        EXPECT_EQ(contour(255) < 200, c.lowersWhite);
        EXPECT_EQ(contour.drawn, c.draws);
        // Free drawing is left through the curve button. After a black or white click the hand
        // must be off Draw without any such help.
        if (c.draws) ClickOn(editor, u"曲线"_s);
        EXPECT_NE(box->GetHand(), CurveBox::Hand::Draw);
    }
}
