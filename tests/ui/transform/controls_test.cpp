/*
 * Works the controls of the picture dialogs one after another and checks the outcome against the
 * core functions that do the same work. Follow gets a command, a function that makes the expected
 * picture, and a list of turns; a turn names a control, what to set there and the variable that
 * takes the value. The expected pictures read these variables by reference, so the turns of a list
 * build on each other and their order counts.
 */
#include <QLineEdit>

#include "core/effect/apply_image.h"
#include "core/effect/color_adjustment.h"
#include "core/effect/two_colors.h"
#include "core/effect/vignette.h"
#include "core/transform/shape_adjustment.h"
#include "core/transform/trim.h"
#include "core/transform/turn.h"
#include "ui/dialog_turns.h"
#include "ui/transform/mesh_view.h"
#include "ui/widgets/hand.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using ImageControls = DialogTurns;

// Of a list that has no row with a label: the `nth` that offers this item.
Turn::Hand Picks(const QString& item, int nth = 0) {
    return [=](QWidget& page) {
        int left = nth;
        for (auto* list : page.findChildren<QComboBox*>()) {
            // Lists without the item don't use up the count, since that test comes first: with nth
            // = 1 the first list that offers it is passed over and the second is set.
            if (list->findText(item) < 0 || left-- > 0) continue;
            list->setCurrentText(item);
            // Qt emits activated when a user picks a row, not for setCurrentText, so it is sent
            // here for a dialog that listens to it.
            return emit list->activated(list->currentIndex());
        }
        ADD_FAILURE() << item.toStdString();
    };
}

TEST_F(ImageControls, FlipsAndTurns) {
    // The second argument is the number of rows: 1 2 over 3 4. A square keeps its size under a
    // quarter turn, so the same results hold with the whole picture selected. Each command is
    // judged from this picture, not from the result of the one before.
    picture = GraysOf({1, 2, 3, 4}, 2);
    const auto becomes = [](const std::vector<int>& greys) {
        return [=](QImage& p) { p = GraysOf(greys, 2); };
    };
    for (const bool selected : {false, true}) {
        if (selected) selection.SelectRect(picture.rect(), Combine::New, picture.rect());
        FollowCommands({{kFlipHorizontal, becomes({2, 1, 4, 3})},
                        {kFlipVertical, becomes({3, 4, 1, 2})},
                        {kRotateHalf, becomes({4, 3, 2, 1})},
                        {kRotateClockwise, becomes({3, 1, 4, 2})},
                        {kRotateAnticlockwise, becomes({2, 4, 1, 3})}});
    }
}

TEST_F(ImageControls, FreeRotation) {
    int angle = 0;
    bool inPlace = false;
    // The axis starts at the centre of a 64 by 48 picture. The position controls are percentages
    // of its sides: 25 for the start X is 16 of 64, and 75 for the axis X is 48.
    QPointF axis(32, 24), shift;
    Follow(kRotateFree,
           [&](QImage& p) { p = inPlace ? RotateInPlace(p, angle, axis, shift) : RotatePicture(p, angle); },
           {{u"角度"_s, 30, angle},
            {u"原轮廓内旋转"_s, true, inPlace},
            {u"起始点X"_s, Setting(25), shift.rx(), 16.0},
            {u"起始点Y"_s, Setting(50), shift.ry(), 24.0},
            {u"中心轴X"_s, Setting(75), axis.rx(), 48.0},
            {u"中心轴Y"_s, Setting(25), axis.ry(), 12.0}});
}

TEST_F(ImageControls, Trim) {
    // Margins of one colour at the top and the left, and of another at the bottom and the right.
    picture = Painted(8, 8, [](int x, int y) { return x < 1 || y < 2 ? Grey(10) : Grey(200); });
    picture.setPixel(4, 4, Grey(99));
    QRect kept(1, 2, 7, 6);
    const auto change = [&](QImage& p) { p = CopyRect(p, kept); };
    // By the top left colour, 10, two rows and a column go. By the bottom right colour, 200,
    // nothing does: the bottom row has a 10 at its left end and the right column two at its top.
    Follow(kImageTrim, change, {Choice(u"右下角像素颜色"_s, kept, picture.rect())});
    picture = picture.mirrored(true, true);
    kept = picture.rect();
    Follow(kImageTrim, change, {Choice(u"右下角像素颜色"_s, kept, QRect(0, 0, 7, 6))});

    picture = Painted(8, 8, [](int x, int y) { return x % 7 == 0 || y % 7 == 0 ? 0 : Grey(x * y); });
    kept = {1, 1, 6, 6};
    const auto spare = [&](const QString& side, const QRect& left) {
        return Turn(side, Setting(false), kept, left);
    };
    // The sides are switched off one by one and stay off: without the top the kept part begins at
    // y = 0, then without the left at x = 0 too, until the whole picture is kept.
    Follow(kImageTrim, change,
           {spare(u"顶"_s, {1, 0, 6, 7}), spare(u"左"_s, {0, 0, 7, 7}), spare(u"底"_s, {0, 0, 7, 8}),
            spare(u"右"_s, {0, 0, 8, 8})});

    picture = Painted(8, 8, [](int x, int y) { return y > 5 && x > 0 ? Grey(x) : y < 2 ? 0 : Grey(x * y); });
    picture = picture.mirrored();
    // The two lowest rows are now transparent and the left column above them is opaque black. That
    // column would pass for a margin of one colour if transparent pixels were taken for black, so
    // by colour nothing may go.
    kept = picture.rect();
    Follow(kImageTrim, change, {Choice(u"透明像素"_s, kept, QRect(0, 0, 8, 6))});
}

TEST_F(ImageControls, ImageSize) {
    // The order in which the dialog's line edits are found. Picks uses it as well: among the lists
    // that offer millimetres, number kWidth is the one for the width.
    enum { kHeight, kWidth, kResolution };
    const auto types = [](int field, const QString& text) -> Turn::Hand {
        return [=](QWidget& page) {
            QLineEdit* edit = page.findChildren<QLineEdit*>()[field];
            edit->selectAll();
            hand::Type(edit, text);
        };
    };
    const Turn::Hand untie = [](QWidget& page) { Set(page, u"约束比例"_s, false); };
    const struct {
        std::vector<Turn::Hand> hands;
        QSize size;
    } cases[] = {{{types(kWidth, u"32"_s)}, {32, 24}},
                 {{untie, types(kWidth, u"32"_s)}, {32, 48}},
                 {{untie, types(kHeight, u"32"_s)}, {64, 32}},
                 {{untie, Picks(u"毫米"_s, kWidth), types(kWidth, u"3"_s), types(kHeight, u"9"_s)}, {30, 9}},
                 {{types(kResolution, u"127"_s)}, {32, 24}},
                 {{Picks(u"像素/厘米"_s), types(kResolution, u"200"_s)}, {128, 96}}};
    // That is 10 pixels a millimetre, so a width of 3 mm becomes 30 pixels. A new resolution
    // rescales the picture: 127 an inch halves 64 by 48, and 200 a centimetre, twice the former
    // 100, doubles it.
    picture.setDotsPerMeterX(10000);  // 254 an inch
    for (const auto& c : cases) {
        const Use use = [&](QDialog& dialog) {
            for (const Turn::Hand& hand : c.hands) hand(dialog);
            Accept(dialog);
        };
        EXPECT_EQ(After([&] { Choose(program, kImageSize, {use}); }).size(), c.size) << &c - cases;
    }
}

TEST_F(ImageControls, TheDuplicateTakesTheTypedName) {
    program.Add(picture);
    Choose(program, kImageDuplicate, {[](QDialog& dialog) {
               dialog.findChild<QLineEdit*>()->selectAll();
               hand::Type(dialog.findChild<QLineEdit*>(), u"mine"_s);
               Accept(dialog);
           }});
    EXPECT_EQ(program.Document().Title(), u"复制0mine"_s);
}

TEST_F(ImageControls, TwoColors) {
    // One expression puts each colour into the program's options and into v before the dialog
    // opens, so both sides start from the same pair.
    TwoColorOptions v{program.Options().foreground = qRgb(200, 60, 20),
                      program.Options().background = qRgb(0, 90, 200)};
    Follow(kImageTwoColors, [&](QImage& p) { ComposeTwoColors(p, v); },
           {{u"变色均数"_s, 2, v.step},
            {u"像素模式"_s, Blend::Multiply, v.modeRow},
            {u"不透明度"_s, 80, v.opacity}});
}

TEST_F(ImageControls, ApplyImage) {
    const QImage lower = picture.mirrored(), upper = picture.mirrored(true, false);
    program.Add(lower, u"other"_s);
    program.Document().AddLayer(std::make_unique<CLayerImage>(upper, u"upper"_s), u"step"_s);
    const QString upperName = program.Layer().name;
    const QStringList channels = ChannelNames(ColorMode::Rgb);
    ApplyOperand source{lower}, merge{picture};
    Blend mode = Blend::None;
    int opacity = 100;
    const auto from = [](const QString& label, const QString& item, ApplyOperand& operand, const QImage& its,
                         int nth) { return Turn(label, Setting(item), operand.picture, its, nth); };
    // The upper layer belongs to the document "other". It is therefore picked as source before the
    // source moves to "test", and for the merge after that has moved to "other". Some labels occur
    // twice; the closing 0 or 1 tells the source's control from the merge's.
    Follow(kImageApply, [&](QImage& p) { ApplyImage(p, source, merge, mode, opacity); },
           {{u"混合"_s, Setting(u"正片叠底"_s), mode, Blend::Multiply},
            {u"不透明度"_s, 70, opacity},
            from(u"图层"_s, upperName, source, upper, 0),
            from(u"源图像"_s, u"test"_s, source, picture, 0),
            Item(u"通道"_s, channels[2], source.channel, 2),
            {u"反相"_s, true, source.invert},
            from(u"合并图像"_s, u"other"_s, merge, lower, 0),
            from(u"图层"_s, upperName, merge, upper, 1),
            Item(u"通道"_s, channels[1], merge.channel, 1, 1),
            {u"反相"_s, Setting(true), merge.invert, true, 1}});
}

TEST_F(ImageControls, UnifiedColors) {
    ColorAdjustment v;
    Follow(kImageUnifiedAdjust, [&](QImage& p) { AdjustColors(p, v); },
           {{u"红色相"_s, 105, v.red.hue},
            {u"红饱和"_s, 80, v.red.saturation},
            {u"红对比度"_s, 120, v.red.contrast},
            {u"绿色相"_s, 95, v.green.hue},
            {u"绿饱和"_s, 70, v.green.saturation},
            {u"绿对比度"_s, 80, v.green.contrast},
            {u"蓝色相"_s, 108, v.blue.hue},
            {u"蓝饱和"_s, 130, v.blue.saturation},
            {u"蓝对比度"_s, 70, v.blue.contrast},
            {u"全色色相"_s, 90, v.all.hue},
            {u"全色饱和"_s, 120, v.all.saturation},
            {u"全色对比"_s, 110, v.all.contrast}});
    // The next Follow opens a dialog with neutral values, so the expected side has to forget those
    // of the first.
    v = {};
    // Picking the group changes no pixel, hence the empty function; the + joins it to the first
    // control of that group as one turn.
    Follow(kImageUnifiedAdjust, [&](QImage& p) { AdjustColors(p, v); },
           {Turn(u"the group"_s, Picks(u"全面的亮度调整"_s), [] {}) + Turn(u"亮度"_s, 110, v.brightness),
            {u"明度"_s, 80, v.lightness},
            {u"白扩展"_s, 115, v.whiteStretch},
            {u"暗色扩展"_s, 120, v.shadows},
            {u"亮色扩展"_s, 85, v.highlights},
            {u"对比度"_s, 90, v.contrast},
            {u"灰度亮度"_s, 112, v.greyBrightness},
            {u"灰度对比"_s, 88, v.greyContrast},
            {u"灰阶扩展"_s, 118, v.greyStretch},
            {u"色调分离"_s, 190, v.toneLevels},
            {u"饱和分离"_s, 180, v.saturationLevels},
            {u"亮度分离"_s, 160, v.valueLevels}});
}

TEST_F(ImageControls, Vignette) {
    Vignette v;
    Follow(kImageUnifiedAdjust, [&](QImage& p) { DrawVignette(p, v); },
           {Turn(u"the group"_s, Picks(u"晕影"_s), [] {}) + Turn(u"晕影色阶"_s, 60, v.gain),
            {u"晕影宽"_s, 140, v.width},
            {u"晕影高"_s, 70, v.height},
            {u"晕影倾角"_s, 103, v.tilt},
            {u"左右位移"_s, 80, v.across},
            {u"上下位移"_s, 120, v.up},
            {u"去白"_s, 40, v.unwhiten},
            {u"晕影白场"_s, 170, v.white},
            {u"晕影黑场"_s, 20, v.black}});
}

TEST_F(ImageControls, UnifiedShape) {
    constexpr int kThumbnailHeight = 375;
    ShapeAdjustment v;
    const auto change = [&](QImage& p) {
        // The radial effects come first and the mesh bends their result. An untouched mesh is
        // skipped, so the first list below tests the radial effects alone.
        ApplyRadialEffects(p, v, kThumbnailHeight);
        if (!v.mesh.IsUntouched()) p = MeshWarp(p, v.mesh).picture;
    };
    Follow(kImageMeshWarp, change,
           {{u"鱼眼变形"_s, 40, v.fisheye},
            {u"漩涡变形"_s, -50, v.swirl},
            {u"径向缩放"_s, 30, v.zoom},
            {u"径向旋转"_s, 10, v.rotation}});

    // Pulled beyond a corner, the centre folds the cells over one another.
    const QPointF beyond(1.25, 1.125);
    const auto pull = [&](QWidget& page) {
        for (QWidget* child : page.findChildren<QWidget*>())
            if (auto* view = dynamic_cast<MeshView*>(child)) {
                // Places in the mesh are fractions of its width and height, which ToWidget turns
                // into widget coordinates.
                hand::Press(view, view->ToWidget({0.5, 0.5}));
                hand::Move(view, view->ToWidget(beyond));
                hand::Release(view, view->ToWidget(beyond));
            }
    };
    using enum Mesh::Front;
    const auto front = [&](const QString& item, Mesh::Front its) {
        return Turn(u"扭曲方向设置"_s, Setting(item), v.mesh.front, its);
    };
    v = {};
    // Which corner lies in front shows where cells overlap, so the centre has to be pulled before
    // the four choices of front are tried.
    Follow(kImageMeshWarp, change,
           {{u"the centre"_s, pull, [&] { v.mesh.MovePoint(Mesh::kCentre, beyond); }},
            {u"the edges"_s, Picks(u"曲线构成"_s), [&] { v.mesh.edges = Mesh::Edges::Curved; }},
            front(u"左上在前"_s, TopLeft),
            front(u"左下在前"_s, BottomLeft),
            front(u"右上在前"_s, TopRight),
            front(u"右下在前"_s, BottomRight)});
}

}  // namespace
