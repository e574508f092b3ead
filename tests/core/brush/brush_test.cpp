/*
 * Checks how brush tips are built, how strokes of dabs change a picture, and where dabs fall along
 * a path. The tip tests call BuildBrushTip and measure its levels, a white pixel being full
 * coverage. The stroke tests give RenderBrushStroke a picture to paint into, a picture of the
 * state before the stroke, a tip, settings and a list of dabs, and then compare single pixels with
 * expected values. Where both pictures are the same one, as in Canvas::Dab, a dab builds on what
 * earlier ones left. The last two tests look at positions and settings and paint nothing.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

#include "core/base/random.h"
#include "core/brush/brush_stroke.h"
#include "core/brush/brush_tip.h"
#include "core/brush/multi_tip.h"
#include "core/brush/plain_tip.h"
#include "core/promises.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Canvas {
    explicit Canvas(QRgb color, int width = 200, int height = 200)
        : picture(NewPicture(width, height, color)) {}
    // The picture is both the target and the earlier state, so each call is a stroke of its own on
    // top of what is there. The dab gets no bias and keeps the default one.
    QRect Dab(QPoint at, QRgb color, int opacity, int size = 50) {
        return RenderBrushStroke({picture, picture}, Tip(size), settings, {{at, color}}, opacity);
    }
    QImage picture;
    BrushSettings settings;
};

TEST(BrushTip, EverySizeHasOne) {
    for (int size = 1; size <= 100; ++size) {
        const QImage tip = Tip(size);
        ASSERT_FALSE(tip.isNull()) << size;
        EXPECT_EQ(tip.pixel(tip.width() / 2, tip.height() / 2), 0xffffffff) << size;
    }
    EXPECT_EQ(Tip(1).size(), QSize(1, 1));
    // The width is odd, so width / 2 = 24 is the exact middle pixel.
    EXPECT_EQ(Tip(50).size(), QSize(49, 49));
    EXPECT_EQ(qRed(Tip(50).pixel(0, 0)), 0);
}

TEST(BrushTip, ASoftOnePaintsAtEverySizeAndALargerOneNeverLess) {
    BrushSettings settings;
    settings.tipPath = u"soft"_s;
    TipSources sources{.tipPath = settings.tipPath,
                       .tip = Painted(99, 99, [](int x, int y) {
                           // The level falls by 5 per pixel from (49, 49): 255 in the middle, 255
                           // - 5 * 49 = 10 at the middle of an edge.
                           return Grey(ClampToByte(255 - 5 * std::hypot(x - 49, y - 49)));
                       })};
    Random random;
    for (settings.roundness = 20; settings.roundness <= 100; settings.roundness += 40) {
        // Starting at 255 asks even the smallest tip for levels that add up to one fully white
        // pixel.
        int most = 255;
        for (settings.size = 1; settings.size <= 100; ++settings.size) {
            const QImage tip = BuildBrushTip(settings, sources, random);
            EXPECT_GT(LevelAt(tip, tip.width() / 2, tip.height() / 2), 127) << settings.size;
            // Reading width * height pixels from row 0 on relies on rows without gaps, which holds
            // for pixels of 32 bits.
            const QRgb* pixels = ReadRows(tip)[0];
            const int all = std::accumulate(pixels, pixels + tip.width() * tip.height(), 0,
                                            [](int sum, QRgb pixel) { return sum + qRed(pixel); });
            EXPECT_GE(all, most) << settings.size << " at " << settings.roundness;
            most = all;
        }
    }
}

TEST(BrushTip, NoneIsEmptyAndALargerOneNeverCoversLess) {
    TipSources sources;
    Random random;
    BrushSettings settings;
    for (const auto& [roundness, angle] : {std::pair(0, 0), {4, 45}, {30, 0}, {30, 70}, {99, 0}, {100, 0}}) {
        settings.roundness = roundness;
        settings.angle = angle;
        // Starting at 1 demands a fully white pixel even at size 1 and roundness 0. Partly covered
        // rims do not help, because the count below takes exact white.
        qsizetype most = 1;
        for (settings.size = 1; settings.size <= 100; ++settings.size) {
            const QImage tip = BuildBrushTip(settings, sources, random);
            const QRgb* levels = ReadRows(tip)[0];
            const qsizetype covered = std::count(levels, levels + tip.width() * tip.height(), 0xffffffff);
            EXPECT_GE(covered, most) << settings.size << " at " << roundness;
            most = std::max(most, covered);
        }
        EXPECT_GT(most, 60);
    }
}

TEST(BrushTip, HardensByDegrees) {
    BrushSettings settings{.size = 51};
    Random random;
    // Measures the middle row in units of full pixels: the levels are summed and divided by 255,
    // so two pixels of 128 count as about one. The source is a cone that loses 10 per pixel and
    // reaches 0 after 25.5.
    const auto covered = [&](int hardness) {
        settings.hardness = hardness;
        TipSources sources{.tip = Painted(50, 50, [](int x, int y) {
                               return Grey(ClampToByte(255 - 10 * std::hypot(x - 25, y - 25)));
                           })};
        const QImage tip = BuildBrushTip(settings, sources, random);
        int sum = 0;
        for (int x = 0; x < tip.width(); ++x) sum += LevelAt(tip, x, tip.height() / 2);
        return sum / 255.0;
    };
    // Hardness has to set in gently, without a jump between none and the lowest degree.
    EXPECT_NEAR(covered(1), covered(0), 0.5);
    for (int hardness = 0; hardness < 90; hardness += 10)
        EXPECT_LT(covered(hardness), covered(hardness + 10)) << hardness;
    EXPECT_EQ(covered(100), 49);
}

// On opaque ground and on an empty layer.
TEST(BrushStroke, AFaintOneEndsInItsVeryColour) {
    const QRgb skin = qRgb(225, 180, 160);
    for (const QRgb ground : {skin, 0u, qRgba(0, 0, 255, 3)})
        for (const int opacity : {2, 5, 10, 20}) {
            Canvas canvas(ground, 60, 60);
            // The bias runs 0, 158, 61, 219 and so on. As 158 and 255 share no factor, 255 dabs
            // take each value from 0 to 254 once, so rounding does not lean the same way at each
            // dab.
            const auto rub = [&](int dabs) {
                std::vector<BrushDab> way;
                for (int i = 0; i < dabs; ++i)
                    way.push_back({.center = {30, 30}, .color = qRgb(120, 60, 200), .bias = i * 158 % 255});
                RenderBrushStroke({canvas.picture, canvas.picture}, Tip(21), canvas.settings, way, opacity);
                return canvas.picture.pixel(30, 30);
            };
            // Half of the way, in all channels alike.
            const QRgb half = rub(qRound(255 * std::log(2) / opacity));
            // A dab leaves 1 - opacity / 255 of the ground. At opacity 5, 255 * ln 2 / 5 gives 35
            // dabs, and (250 / 255)^35 is about 0.5, so red stands midway between 225 and 120.
            if (ground == skin) {
                EXPECT_NEAR(qRed(half), 172, 3) << opacity;
                EXPECT_NEAR(qGreen(half), 120, 3) << opacity;
                EXPECT_NEAR(qBlue(half), 180, 3) << opacity;
            } else {
                EXPECT_NEAR(qAlpha(half), 128, 7) << opacity;
            }
            // Goes on from the half-way picture with 20 full rounds of the bias. The match must be
            // exact: a change rounded away near the end would leave the colour a few levels short.
            EXPECT_EQ(rub(255 * 20), qRgb(120, 60, 200)) << opacity;
        }
}

// On skin the eye sees a rib of one level. Each line of the stroke is even, whatever the tip.
TEST(BrushStroke, AFaintSoftOneHasNoRibs) {
    const QImage tip = Painted(
        61, 61, [](int x, int y) { return Grey(ClampToByte(255 - 255 * std::hypot(x - 30, y - 30) / 30)); });
    for (const int opacity : {5, 7}) {
        Canvas canvas(qRgb(225, 180, 160), 400, 80);
        std::vector<BrushDab> way;
        for (int i = 0; i < 107; ++i)
            way.push_back({.center = {40 + 3 * i, 40}, .color = qRgb(120, 60, 200), .bias = i * 158 % 255});
        RenderBrushStroke({canvas.picture, canvas.picture}, tip, canvas.settings, way, opacity);
        for (const int slant : {0, -1, 1}) {
            double least = 255, most = 0;
            // A slant shifts x by up to 25, so the columns read run from 75 to 324. With a tip
            // radius of 30 they need dabs from 45 to 354, and the stroke runs from 40 to 358, so
            // its ends do not disturb the measurement.
            for (int x = 100; x < 300; ++x) {
                double mean = 0;
                for (int y = -25; y <= 25; ++y)
                    mean += qGreen(canvas.picture.pixel(x + slant * y, 40 + y)) / 51.0;
                least = std::min(least, mean);
                most = std::max(most, mean);
            }
            EXPECT_LT(most - least, 0.9) << opacity << ", " << slant;
        }
    }
}

TEST(BrushStroke, MixesByCoverage) {
    Canvas canvas(0xffffffff);
    // Black at 127 of 255 leaves 255 - 127 = 128 of the white. The pixel 30 to the right lies
    // beyond the tip's half width of 24.
    canvas.Dab({100, 100}, qRgb(0, 0, 0), 127);
    EXPECT_EQ(canvas.picture.pixel(100, 100), qRgb(128, 128, 128));
    EXPECT_EQ(canvas.picture.pixel(130, 100), qRgb(255, 255, 255));
    canvas.Dab({100, 100}, qRgb(0, 0, 0), 9);  // without a way to round, this would not add up
    EXPECT_EQ(canvas.picture.pixel(100, 100), qRgb(128, 128, 128));
}

TEST(BrushStroke, IsCutOffAtAllFourSides) {
    // One point on the outermost row or column of each side, so that about half the tip hangs
    // over.
    for (const QPoint at : {QPoint(0, 50), QPoint(99, 50), QPoint(50, 0), QPoint(50, 99)}) {
        Canvas canvas(0xffffffff, 100, 100);
        const QRect changed = canvas.Dab(at, qRgb(0, 0, 0), 255, 21);
        EXPECT_TRUE(canvas.picture.rect().contains(changed));
        // A corner of the overhang, pushed onto the edge, would paint beside the disc.
        const QPoint beside = at + (at.y() == 50 ? QPoint(0, 10) : QPoint(10, 0));
        EXPECT_EQ(canvas.picture.pixel(beside), 0xffffffff) << at.x() << "," << at.y();
        EXPECT_EQ(canvas.picture.pixel(at), 0xff000000);
    }
}

TEST(BrushStroke, ShowsOnAnEmptyPlaceInItsOwnColor) {
    // Alpha is 0 but the channels are white: this invisible white must not mix into the dab's
    // colour.
    Canvas canvas(0x00ffffff);
    canvas.Dab({100, 100}, qRgb(200, 10, 20), 127);
    EXPECT_EQ(canvas.picture.pixel(100, 100), qRgba(200, 10, 20, 127));
}

TEST(BrushStroke, WaysOfWriting) {
    Canvas canvas(qRgb(100, 100, 100));
    canvas.settings.channelOnly = false;
    canvas.settings.colorOnly = true;
    canvas.settings.colorSource = BrushSettings::PickedAtPress;
    canvas.settings.colorRange = 10;
    // Red differs by 111 - 100 = 11, one more than the range allows.
    canvas.Dab({100, 100}, qRgb(111, 100, 100), 255);  // too far from what is there
    EXPECT_EQ(canvas.picture.pixel(100, 100), qRgb(100, 100, 100));
    // Fresh settings drop the colour range, which would otherwise block the dabs below as well.
    canvas.settings = BrushSettings();
    canvas.settings.channel = 1;
    canvas.Dab({100, 100}, qRgb(255, 0, 0), 255);  // red does not lead in a grey
    EXPECT_EQ(canvas.picture.pixel(100, 100), qRgb(100, 100, 100));
    canvas.settings.channel = 0;
    canvas.settings.catalysis = 100;
    canvas.Dab({100, 100}, qRgb(200, 100, 128), 255);
    EXPECT_EQ(canvas.picture.pixel(100, 100), qRgb(255, 72, 128));
}

TEST(BrushStroke, BlendModesMixThePaintWithThePicture) {
    constexpr int kMultiply = 3, kScreen = 9;
    constexpr QRgb kOpaque = qRgb(100, 100, 100), kHalf = qRgba(100, 100, 100, 128),
                   kEmpty = qRgba(100, 100, 100, 0);
    // Multiply gives 100 * 128 / 255 = 50. Screen with 255 at opacity 127 ends at 100 + 155 * 127
    // / 255 = 177. On a half-transparent ground the mode counts by the ground's alpha: 78 * 128 /
    // 255 + 200 * 127 / 255 = 139. On an empty ground the paint stays 200.
    const struct {
        int mode;
        QRgb under;
        int paint, opacity, result;
    } cases[] = {{kMultiply, kOpaque, 255, 255, 100}, {kMultiply, kOpaque, 128, 255, 50},
                 {kMultiply, kOpaque, 0, 255, 0},     {kScreen, kOpaque, 1, 255, 100},
                 {kMultiply, kOpaque, 0, 127, 50},    {kScreen, kOpaque, 255, 127, 177},
                 {kMultiply, kHalf, 200, 255, 139},   {kMultiply, kEmpty, 200, 255, 200}};
    for (const auto& c : cases) {
        Canvas canvas(c.under);
        canvas.settings.channelOnly = false;
        canvas.settings.modeOnly = true;
        canvas.settings.blendMode = c.mode;
        canvas.Dab({100, 100}, qRgb(c.paint, c.paint, c.paint), c.opacity);
        EXPECT_NEAR(qRed(canvas.picture.pixel(100, 100)), c.result, 1) << c.mode << " with " << c.paint;
    }
}

TEST(BrushStroke, AModeBlendsWithWhatTheStrokeFound) {
    constexpr int kMultiply = 3;
    Canvas canvas(qRgb(100, 100, 100));
    canvas.settings.channelOnly = false;
    canvas.settings.modeOnly = true;
    canvas.settings.blendMode = kMultiply;
    // The mode must blend with this copy. Multiplying the growing result again at each of the 20
    // dabs would end near black instead of at 100 * 128 / 255 = 50.
    const QImage before = canvas.picture.copy();
    RenderBrushStroke({canvas.picture, before}, Tip(50), canvas.settings,
                      std::vector<BrushDab>(20, {{100, 100}, qRgb(128, 128, 128)}), 127);
    EXPECT_NEAR(qRed(canvas.picture.pixel(100, 100)), 50, 2);
    // A texture that brings its brightness along makes no mode do the opposite.
    Canvas dark(qRgb(40, 40, 40));
    dark.settings = canvas.settings;
    dark.settings.textureMode = BrushSettings::Brightness;
    RenderBrushStroke({dark.picture, dark.picture}, NewPicture(21, 21, qRgb(190, 190, 190)), dark.settings,
                      {{{100, 100}, qRgb(128, 128, 128)}}, 255);
    EXPECT_LT(qRed(dark.picture.pixel(100, 100)), 40);
}

TEST(BrushStroke, ManyDabsAtOncePaintAsOneAfterTheOther) {
    Canvas one(0xffffffff), all(0xffffffff);
    std::vector<BrushDab> dabs;
    for (int i = 0; i < 60; ++i) dabs.push_back({{40 + 2 * i, 60 + i}, qRgb(4 * i, 90, 30)});
    // The dabs overlap and differ in colour, so their order matters. The size of 50 that Dab takes
    // by default has to match the tip of the single call below.
    for (const BrushDab& dab : dabs) one.Dab(dab.center, dab.color, 90);
    RenderBrushStroke({all.picture, all.picture}, Tip(50), all.settings, dabs, 90);
    EXPECT_EQ(one.picture, all.picture);
}

TEST(BrushPath, DabsFollowTheSpacing) {
    std::vector<QPoint> dabs;
    const auto collect = [&](QPoint p) { dabs.push_back(p); };
    EXPECT_FALSE(ForEachDab({0, 0}, {6, 3}, 10, collect));
    EXPECT_TRUE(ForEachDab({0, 0}, {19, 0}, 10, collect));
    // The short way of the first call added nothing. The second one sets its dab at the end it
    // reached, not at 10.
    EXPECT_EQ(dabs, std::vector<QPoint>({{19, 0}}));
    dabs.clear();
    ForEachDab({10, 10}, {13, 6}, 1, collect);
    // At a spacing of 1 the start gets a dab too.
    EXPECT_EQ(dabs, std::vector<QPoint>({{10, 10}, {10, 9}, {11, 9}, {11, 8}, {12, 8}, {12, 7}, {13, 6}}));
}

TEST(MultiTip, RowAndChangesAlongTheStroke) {
    BrushSettings settings;
    std::vector<int> xs;
    for (const QPoint& p : TipRow({100, 50}, settings, 20)) xs.push_back(p.x() - 100);
    EXPECT_EQ(xs, std::vector<int>({-49, -30, -11, 8, 27}));
    settings.count = 2;
    settings.gap = 20;
    const std::vector<QPoint> two = TipRow({100, 50}, settings, 20);
    EXPECT_EQ(two[1].x() - two[0].x(), 29) << "further apart than without a gap";
    settings.changeSize = settings.changeAngle = true;
    std::vector<int> sizes, angles;
    for (int i = 0; i < 10; ++i) sizes.push_back(AlongStroke(settings, i, 10).size);
    for (int i = 0; i < 4; ++i) angles.push_back(AlongStroke(settings, i, 4).angle);
    // Size shrinks in equal parts: dab 3 of 10 has 50 * (10 - 3) / 10 = 35.
    EXPECT_EQ(sizes, std::vector<int>({50, 45, 40, 35, 30, 25, 20, 15, 10, 5}));
    // The turn is 360 * i / 4, except that the first dab gets 1 and not 0.
    EXPECT_EQ(angles, std::vector<int>({1, 90, 180, 270}));
}

}  // namespace
