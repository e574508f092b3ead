/*
 * Walks through the controls of the layer dialogs and checks that each one reaches the picture as
 * the core functions would have it. A test keeps its own copy of the options, gives Follow a way
 * to open the dialog and a function that computes the wanted picture, and lists turns that set a
 * control and change those options alike. The options must start with the values the dialog opens
 * with, or the comparisons begin apart. Gradient dialogs come up after an outline or a drag, so
 * they need openers of their own.
 */
#include <QLineEdit>

#include "core/effect/outline.h"
#include "core/layer/gradient_layer.h"
#include "core/layer/lay_rows.h"
#include "core/layer/new_layer.h"
#include "core/layer/pattern.h"
#include "ui/dialog_turns.h"
#include "ui/widgets/gradient_template_dialog.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// An uneven outline of five corners; its corners reach from 4 to 58 across and from 4 to 44 down.
const std::vector<QPoint> kOutline = {{4, 6}, {50, 4}, {58, 30}, {30, 44}, {8, 36}};

// Keeps a reference to mode, which therefore has to outlive the list of turns.
Turn Multiplies(const QString& label, Blend& mode) {
    return Turn(label, Setting(u"正片叠底"_s), mode, Blend::Multiply);
}

struct LayerControls : DialogTurns {
    // Chooses the command and clicks the outline that it asks for.
    std::function<void(const Use&)> Outlined(int command) {
        // The returned function runs after Outlined has ended, so it copies command. The command
        // comes first, as the clicks are meant for it; the right click closes the outline and
        // opens the dialog, so it is made inside UseNextDialog.
        return [=, this](const Use& use) {
            Choose(program, command);
            for (const QPoint corner : kOutline) program.Click(corner);
            UseNextDialog([this] { QTest::mouseClick(program.View().viewport(), Qt::RightButton); }, use);
        };
    }

    // What the dialog 渐变填充 has for all its uses.
    std::vector<Turn> GradientTurns(const std::vector<Turn>& more) {
        const auto style = [this](const QString& item, int its) {
            return Item(u"样式"_s, item, fill.style, its);
        };
        // Choosing a base colour also sets the mix to 50, which shows where the mix began at 0.
        // The linear style comes last of the styles, so the turns in more work on a linear
        // gradient.
        std::vector<Turn> turns = {
            {u"基本色"_s, [](QWidget& page) { Set(page, u"基本色"_s, QColor(200, 60, 20)); },
             [this] { fill.baseColor = qRgb(200, 60, 20), fill.colorMix = 50; }},
            {u"颜色混合透明度"_s, 30, fill.colorMix},
            Multiplies(u"模式"_s, mode),
            {u"反向"_s, true, fill.reverse},
            {u"横向"_s, 30, fill.centreX},
            {u"纵向"_s, 60, fill.centreY},
            style(u"矩形渐变"_s, fill.Rectangle),
            style(u"三角形渐变"_s, fill.Triangle),
            style(u"圆形渐变"_s, fill.Circle),
            style(u"圆形四叶花渐变"_s, fill.Flower),
            style(u"线性渐变"_s, fill.Linear)};
        turns.insert(turns.end(), more.begin(), more.end());
        // Accepting the template dialog untouched replaces the gradient by GradientTemplate(), so
        // this comes after all other turns.
        turns.push_back(Asked(u"渐变模板"_s, Accept, [this] { fill.gradient = GradientTemplate(); }));
        return turns;
    }

    GradientFill fill{.colorMix = 50, .outline = kOutline};
    const QRect region = OutlineBox(kOutline);
    Blend mode = Blend::Normal;
    int opacity = 50;
};

TEST_F(LayerControls, NewLayer) {
    QRgb color = Grey(255);
    bool ofCurrent = false;
    int stays = 127;
    const auto change = [&](QImage& p) {
        // When the layer is filled from the current one, p keeps the picture it came with;
        // otherwise the colour covers it before the blending.
        if (!ofCurrent) p.fill(color);
        BlendWithItself(p, mode, stays);
    };
    // In the last turn, stays is the share that the opacity leaves over: 90 leaves 10 percent of
    // 255, which is 25.5 and is cut to 25. Likewise 127 stands for the 50 at the start.
    Follow(kLayerNew, change,
           {{u"图层颜色"_s, qRgb(200, 60, 20), color},
            {u"使用前一指定图层填充"_s, true, ofCurrent},
            Multiplies(u"模式"_s, mode),
            {u"不透明度"_s, Setting(90), stays, 25}});
}

TEST_F(LayerControls, NameModeAndOpacityStayWithTheLayer) {
    const auto check = [this](const std::function<void(const Use&)>& open, const QString& opacityLabel) {
        program.Add(picture);
        open([&](QDialog& dialog) {
            // The suggested name is selected first, so that the typed one replaces it and is not
            // added to it.
            auto* name = ControlOf(dialog, u"名称"_s)->findChild<QLineEdit*>();
            name->selectAll();
            QTest::keyClicks(name, u"mine"_s);
            Set(dialog, u"模式"_s, u"正片叠底"_s);
            Set(dialog, opacityLabel, 30);
            Accept(dialog);
        });
        EXPECT_EQ(program.Layer().name, u"mine"_s);
        EXPECT_EQ(ModeAt(ModeList::WithDissolve, program.Layer().blendMode), Blend::Multiply);
        // 30 percent of 255 is 76.5, cut to 76. Both dialogs must arrive at it, though they label
        // the control differently.
        EXPECT_EQ(program.Layer().opacity, 76);
    };
    check([this](const Use& use) { Choose(program, kLayerNew, {use}); }, u"不透明度"_s);
    check(Outlined(kLayerNewGradient), u"图像混合透明度"_s);
}

TEST_F(LayerControls, PatternLayer) {
    const QImage pattern = Patchwork(20, 16);
    PatternLayout v{pattern.size()};
    const auto change = [&](QImage& p) {
        p = TilePattern(pattern, v, p.size());
        BlendWithItself(p, mode, 128);
    };
    // The pattern's file is made once, in the capture, and serves however often the dialog is
    // opened. A zoom of 150 turns the tile of 20 by 16 into 30 by 24.
    Follow(
        [&, file = FileOf(pattern)](const Use& use) {
            Choose(program, kLayerNewPattern, {file, use});
        },
        change,
        {{u"缩放"_s, Setting(150), v.tile, QSize(30, 24)},
         {u"横间隔"_s, 3, v.gapX},
         {u"纵间隔"_s, 5, v.gapY},
         {u"横向移动量"_s, 20, v.offsetX},
         {u"纵向移动量"_s, 40, v.offsetY},
         Multiplies(u"模式"_s, mode)});
}

TEST_F(LayerControls, ToColor) {
    QRgb color = qRgb(255, 255, 0);
    Laying v{.way = Laying::Tint, .opacity = 127};
    Follow(kLayerToColor, [&](QImage& p) { LayRows(p, p.rect(), selection, v, ColorRows(color)); },
           {{u"图层颜色"_s, qRgb(200, 60, 20), color},
            Multiplies(u"模式"_s, v.mode),
            {u"透明度"_s, Setting(30), v.opacity, 76}});
}

TEST_F(LayerControls, RetouchOutline) {
    OutlineRetouch v{.strength = 127};
    // The sliders do not start at zero: 220 for the hue means 220 - 180 = 40, and 20 and 70 for
    // the next two mean -30 and 20, counted from 50. The strength is 30 percent of 255, cut to 76.
    Follow(kLayerRetouchOutline, [&](QImage& p) { RetouchOutline(p, v); },
           {{u"色相"_s, Setting(220), v.hue, 40},
            {u"饱和度"_s, Setting(20), v.saturation, -30},
            {u"明度"_s, Setting(70), v.value, 20},
            {u"反色"_s, true, v.invert},
            Multiplies(u"混合模式"_s, v.mode),
            {u"混合浓度"_s, Setting(30), v.strength, 76}});
}

TEST_F(LayerControls, ThePreviewOfAGradientLayerMindsTheMode) {
    program.Add(picture);
    QImage shown;
    Outlined(kLayerNewGradient)([&](QDialog& dialog) {
        const auto look = [&] { return dialog.findChild<PictureView*>()->Picture(); };
        const QImage before = look();
        Set(dialog, u"模式"_s, u"正片叠底"_s);
        // Waits until the preview has really changed; otherwise the picture from before the mode
        // was set could be taken as the one shown.
        EXPECT_TRUE(QTest::qWaitFor([&] { return look() != before; }));
        shown = look();
        Accept(dialog);
    });
    EXPECT_EQ(shown, program.Layer().picture);
}

TEST_F(LayerControls, GradientLayer) {
    const auto change = [this](QImage& p) {
        // The wanted picture has the size of the outline's box, not that of the layer below. The
        // mix is a percentage and is brought to 255 steps: 50 gives 127 and 30 gives 76.
        p = TurnedGradient(region.size(), fill);
        BlendWithItself(p, mode, fill.colorMix * 255 / 100);
    };
    Follow(Outlined(kLayerNewGradient), change, GradientTurns({{u"旋转角度"_s, 200, fill.angle}}));
}

TEST_F(LayerControls, ToGradient) {
    fill.family = GradientFill::Change;
    // This dialog opens with no base colour mixed in, so the fixture's 50 has to be taken back
    // before the first comparison.
    fill.colorMix = 0;
    Follow(
        Outlined(kLayerToGradient),
        [this](QImage& p) { ChangeToGradient(p, selection, region.size(), fill, mode, opacity); },
        GradientTurns({{u"图像混合透明度"_s, 80, opacity}}));
}

TEST_F(LayerControls, TheGradientToolBeginsWithItsOptions) {
    // The options of the tool and the expected values are set together, since the dialog must open
    // with what the tool has. Entry 3 of the mode list corresponds to Blend::Darken.
    program.Options().m_nGradientType = fill.style = GradientFill::Circle;
    program.Options().m_nGradientOpacity = opacity = 70;
    program.Options().m_nGradientMode = 3;
    mode = Blend::Darken;
    // Here the dialog follows from a drag with the tool and not from a menu command, so the tool
    // is chosen again at each opening.
    const auto drag = [this](const Use& use) {
        program.frame.Tools().Choose(kToolGradient);
        UseNextDialog([this] { program.Drag(kOutline); }, use);
    };
    Follow(
        drag, [this](QImage& p) { PaintGradientIntoLayer(p, selection, region, fill, mode, opacity); },
        {Multiplies(u"模式"_s, mode), {u"图像混合透明度"_s, 40, opacity}, {u"旋转角度"_s, 200, fill.angle}});
}

}  // namespace
