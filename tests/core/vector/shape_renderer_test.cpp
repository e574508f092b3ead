/*
 * Draws shapes into pictures and checks them by counting pixels of an exact colour or by reading
 * single levels. Box makes the usual shape, Merged rasterizes it onto a ground of one colour, and
 * each test changes the look in between. The last test asks instead whether shapes would hide a
 * painted layer, which depends on the share of its pixels that visibly change.
 */
#include "core/vector/shape_renderer.h"

#include <gtest/gtest.h>

#include "core/base/gradient.h"
#include "core/blend/modes.h"
#include "core/pictures.h"
#include "core/select/obj_select.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kRed = 0xffff0000, kBlue = 0xff0000ff;
constexpr int kLinearMethod = 0;

CShape Box(const QRectF& rect, int fill) {
    CShape shape;
    shape.look = {.outlined = false, .fill = fill, .outlineColor = kRed, .fillColor = kBlue};
    // Fill and outline share this one ramp, and so do copies of the shape. It starts black, so a
    // level read from a result tells how far along the ramp a pixel lies.
    auto ramp = std::make_shared<CGradient>();
    ramp->SetMethod(kLinearMethod);
    ramp->SetStartPeg(qRgb(0, 0, 0), kLinearMethod);
    shape.look.fillGradient = shape.look.outlineGradient = ramp;
    shape.BuildRectangle(rect);
    return shape;
}

QImage Merged(const CShape& shape, QRgb ground = 0, QSize size = {200, 200}) {
    QImage picture = NewPicture(size.width(), size.height(), ground);
    Rasterize(shape, picture, {}, CObjSelect());
    return picture;
}

qsizetype CountOf(const QImage& picture, QRgb color) {
    return std::ranges::count(PixelsOf(picture), color);
}

TEST(ShapeMerge, TheOutlineLiesOverTheFillAndHasItsWidth) {
    CShape shape = Box({20, 30, 1100, 100}, ShapeLook::SolidFill);  // over several tiles
    const QSize size(1200, 200);
    EXPECT_EQ(CountOf(Merged(shape, 0, size), kBlue), 1100 * 100);
    shape.look.outlined = true;
    // Each case gives width, scale and the pen that must result, in pixels. The pen lies half
    // inside and half outside the edge: with 5, the fill keeps 1095 * 95 and the frame is 1105 *
    // 105 less that, 12000 or 2 * 1200 * 5.
    for (const auto& [width, scale, pen] : {std::tuple{1, 1.0, 1}, {2, 1.0, 5}, {2, 2.0, 9}}) {
        shape.look.outlineWidth = width;
        shape.scale = scale;
        const QImage picture = Merged(shape, 0, size);
        EXPECT_EQ(CountOf(picture, kBlue), (1100 - pen) * (100 - pen));
        EXPECT_EQ(CountOf(picture, kRed), 2 * (1100 + 100) * pen);
        EXPECT_EQ(picture.pixel(20 - pen / 2, 30 - pen / 2), kRed);
    }
}

TEST(ShapeMerge, AThinLineHasNoGapsAndAGradientRunsOnceRound) {
    CShape line;
    line.BuildLine({10, 10}, {150, 57});
    const QImage thin = Merged(line);
    // The line is flatter than 45 degrees, so each column it crosses must hold at least one fully
    // black pixel.
    for (int x = 10; x <= 150; ++x) EXPECT_GT(CountOf(thin.copy(x, 0, 1, 200), qRgb(0, 0, 0)), 0) << x;

    CShape shape = Box({50, 50, 100, 100}, ShapeLook::NoFill);
    shape.look.outlined = true;
    shape.look.outlineSource = ShapeLook::OutlineGradient;
    const QImage picture = Merged(shape);
    // These levels fit a run clockwise from halfway up the left side: the middle of the top is a
    // quarter of the way round, 64, and the middle of the bottom three quarters, 191.
    EXPECT_NEAR(qGreen(picture.pixel(100, 50)), 64, 2);
    EXPECT_NEAR(qGreen(picture.pixel(100, 150)), 191, 2);
    shape.look.closed = false;
    // Left open, the outline lacks its left side.
    EXPECT_EQ(Merged(shape).pixel(50, 125), 0u);
}

TEST(ShapeMerge, GradientsOfEveryKind) {
    using enum ShapeLook::Kind;
    const struct {
        int kind, angle;
        QPoint offset, at;
        // The expected green. A square gradient goes by the larger distance: (150, 120) is 50 of
        // 100 from the middle, so 128. A circle ends at the corners: 99 of 141 gives 179. Linear
        // rises from bottom to top, so y = 150 is a quarter, 63; moved by 50 it is complete at y =
        // 100 and stays at its end above.
        int level;
    } cases[] = {{Square, 0, {}, {100, 100}, 0},     {Square, 0, {}, {150, 120}, 128},
                 {Square, 0, {}, {90, 0}, 253},      {Square, 0, {50, 0}, {75, 100}, 127},
                 {Cone, 0, {}, {75, 50}, 64},        {Cone, 0, {}, {150, 75}, 64},
                 {Cone, 0, {}, {125, 150}, 64},      {Cone, 0, {}, {50, 75}, 191},
                 {Circle, 0, {}, {199, 100}, 179},   {Polygon, 0, {}, {125, 100}, 128},
                 {Polygon, 0, {}, {74, 74}, 128},    {Polygon, 0, {}, {100, 40}, 254},
                 {Linear, 0, {}, {30, 0}, 254},      {Linear, 0, {}, {170, 150}, 63},
                 {Linear, 90, {}, {50, 60}, 191},    {Linear, 45, {}, {0, 0}, 254},
                 {Linear, 45, {}, {60, 139}, 128},   {Linear, 0, {0, 50}, {60, 150}, 127},
                 {Linear, 0, {0, 50}, {60, 0}, 254}, {Linear, 0, {0, 50}, {60, 175}, 63}};
    for (const auto& c : cases) {
        CShape shape = Box({0, 0, 200, 200}, ShapeLook::GradientFill);
        shape.look.gradientKind = c.kind;
        shape.look.gradientAngle = c.angle;
        shape.look.gradientOffset = c.offset;
        const QImage picture = Merged(shape);
        EXPECT_NEAR(qGreen(picture.pixel(c.at)), c.level, 4) << c.kind << ' ' << c.at.x() << ' ' << c.at.y();
        // The gradient must reach the whole box, even past its own end, without leaving an empty
        // pixel.
        EXPECT_EQ(CountOf(picture, 0), 0);
    }
}

TEST(ShapeMerge, ModesAndOpacity) {
    const auto merged = [](const QString& mode, int opacity, QRgb ground) {
        CShape shape = Box({0, 0, 200, 200}, ShapeLook::SolidFill);
        // Modes are found by label, so the test does not depend on their numbers. The limit of 30
        // ends the search for an unknown label.
        while (shape.look.mode < 30 && BlendLabel(ModeList::Shape, shape.look.mode) != mode)
            ++shape.look.mode;
        shape.look.opacity = opacity;
        return Merged(shape, ground);
    };
    // Normal at 40 leaves 0.6 * 255 = 153 of red and adds 102 of blue. Clearing at 40 leaves an
    // alpha of 153, 0x99. The last case fits brightness taken as the largest channel: blue counts
    // as 255 and lifts the dark red to full.
    const std::tuple<QString, int, QRgb, QRgb> cases[] = {{u"正常"_s, 40, kRed, qRgb(153, 0, 102)},
                                                          {u"背后"_s, 100, kRed, kRed},
                                                          {u"背后"_s, 100, 0, kBlue},
                                                          {u"清除"_s, 40, kRed, 0x99ff0000},
                                                          {u"变亮"_s, 100, kRed, 0xffff00ff},
                                                          {u"正片叠底"_s, 100, 0, kBlue},
                                                          {u"颜色"_s, 100, 0xff646464, 0xff000064},
                                                          {u"亮度"_s, 100, 0xff640000, kRed}};
    for (const auto& [mode, opacity, ground, wanted] : cases)
        EXPECT_EQ(merged(mode, opacity, ground).pixel(9, 9), wanted) << mode.toStdString();
    // Dissolving keeps whole pixels instead of mixing: about a quarter of 40000 are pure blue.
    EXPECT_NEAR(CountOf(merged(u"溶解"_s, 25, kRed), kBlue), 10000, 600);
}

TEST(ShapeOrder, ATwentiethOfWhatIsPaintedMayBeHidden) {
    // The letters cover 1000 pixels. A box 5 wide hides 5 * 10 = 50 of them, exactly a twentieth
    // and still allowed, while 6 wide hides 60.
    const QImage letters = NewPicture(100, 10, kRed);
    const auto box = [](double width, QRgb color) {
        CShape shape = Box({40, 0, width, 100}, ShapeLook::SolidFill);
        shape.look.fillColor = color;
        return shape;
    };
    const auto covers = [&](std::vector<CShape> shapes) { return WouldBeHidden(letters, {40, 50}, shapes); };
    EXPECT_FALSE(covers({}));
    EXPECT_FALSE(covers({box(5, kBlue)}));
    EXPECT_TRUE(covers({box(6, kBlue)}));
    EXPECT_FALSE(covers({box(100, qRgb(250, 0, 0))})) << "nobody can tell";
    EXPECT_TRUE(covers({box(100, kRed), box(6, kBlue)}));
    CShape pale = box(100, kBlue), frame = box(100, kBlue);
    pale.look.opacity = 20;
    pale.look.mode = 3;  // 清除: the window shows it all the same
    EXPECT_TRUE(covers({pale}));
    frame.look.fill = ShapeLook::NoFill;
    frame.look.outlined = true;
    // Without a fill just the thin outline crosses the letters, far less than a twentieth of them.
    EXPECT_FALSE(covers({frame}));
    EXPECT_TRUE(WouldBeHidden(Merged(frame), {}, std::vector{box(100, kBlue)})) << "an outline on a box";
}

}  // namespace
