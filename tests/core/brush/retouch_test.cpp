/*
 * Checks the retouching tools: those that work dab by dab, and those that change a region at once,
 * such as red eye, patch and fill. A Sheet holds the picture; Stroke() saves its state as before
 * and returns a target made of both, which the Render functions take together with a Stencil made
 * from a tip. A test that needs several dabs in one stroke keeps the target and reuses it, since
 * calling Stroke() again would make the painted result the new starting state. Expected values are
 * read at single pixels, mainly in row 50, through the middle of the sheet.
 */
#include <gtest/gtest.h>

#include <functional>

#include "core/base/random.h"
#include "core/brush/brush_tip.h"
#include "core/brush/clone.h"
#include "core/brush/eraser.h"
#include "core/brush/focus.h"
#include "core/brush/glass_pen.h"
#include "core/brush/history_brush.h"
#include "core/brush/patch.h"
#include "core/brush/plain_tip.h"
#include "core/brush/red_eye.h"
#include "core/brush/region_fill.h"
#include "core/brush/spot_healing.h"
#include "core/brush/toning.h"
#include "core/color/color_match.h"

namespace {

constexpr QRgb kWhite = 0xffffffff, kBlack = 0xff000000, kOrange = qRgb(200, 100, 50);
constexpr QPoint kMiddle(50, 50);

constexpr QRgb Grey(int level) {
    return qRgb(level, level, level);
}

// A sheet of 100 by 100 pixels with what a tool needs beside it. The target from Stroke() paints
// into this object's picture, so the sheet must outlive it.
struct Sheet {
    explicit Sheet(QRgb color) : picture(NewPicture(100, 100, color)) {}
    // QRect::bottom() and right() name the last row and column inside, hence <=. Returning the
    // sheet lets calls be chained up to Stroke().
    Sheet& Fill(const QRect& rect, QRgb color) {
        for (int y = rect.top(); y <= rect.bottom(); ++y)
            for (int x = rect.left(); x <= rect.right(); ++x) picture.setPixel(x, y, color);
        return *this;
    }
    // Writes opaque noise over the whole sheet, so the colour given to the constructor no longer
    // matters. Tools that do nothing on an even ground have something to change here.
    Sheet& Speckle() {
        Random random;
        for (int i = 0; i < 100 * 100; ++i)
            picture.setPixel(i % 100, i / 100, qRgb(60 + random.Below(120), 100 + random.Below(60), 90));
        return *this;
    }
    // Begins a stroke.
    StrokeTarget Stroke() {
        before = picture;
        return {picture, before};
    }
    QRgb At(int x, int y = 50) const { return picture.pixel(x, y); }

    QImage picture;
    QImage before;
    CObjSelect selection;
};

using T = const StrokeTarget&;
using I = const QImage&;
// Built once, on first use, and then shared: white on even columns, black on odd ones. Dabs near
// the far edges of the sheet reach places for which this state has no pixels.
const Snapshot& Stripes() {
    static const Snapshot stripes = [] {
        Sheet sheet(kBlack);
        for (int x = 0; x < 100; x += 2) sheet.Fill({x, 0, 1, 100}, kWhite);
        return Snapshot{sheet.picture.copy(0, 0, 70, 70), {}};  // smaller than the layer
    }();
    return stripes;
}
// Brings the dab tools to one signature, target, tip and position in and changed rectangle out, so
// that the two EveryDab tests can run through them. A tool added here gets both checks.
const std::pair<const char*, std::function<QRect(T, I, QPoint)>> kAllDabs[] = {
    {"eraser", [](T t, I tip, QPoint p) { return RenderEraser(t, Stencil(tip), p, 255, {}); }},
    {"background",
     [](T t, I tip, QPoint p) {
         return RenderBackgroundEraser(t, Stencil(tip, kBackgroundEraserStencil), p, 0, 9,
                                       EraserLimit::LikeCenter);
     }},
    {"blur", [](T t, I tip, QPoint p) { return RenderBlur(t, Stencil(tip), p, 100, 0); }},
    {"sharpen", [](T t, I tip, QPoint p) { return RenderSharpen(t, Stencil(tip), p, 100, 0); }},
    {"smudge",
     [](T t, I tip, QPoint p) {
         // Picks up one pixel to the left. Colours taken at p itself would be those already lying
         // there, and the smudge might change nothing.
         SmudgeColors carried = PickUpSmudge(t.before, Stencil(tip), p - QPoint(1, 0));
         return RenderSmudge(t, Stencil(tip), p, carried, 50, 0);
     }},
    {"dodge", [](T t, I tip, QPoint p) { return RenderDodge(t, Stencil(tip), p, ToneRange::Shadows, 255); }},
    {"burn", [](T t, I tip, QPoint p) { return RenderBurn(t, Stencil(tip), p, ToneRange::Midtones, 255); }},
    {"sponge",
     [](T t, I tip, QPoint p) { return RenderSponge(t, Stencil(tip), p, SpongeMode::Desaturate, 99); }},
    {"clone",
     [](T t, I tip, QPoint p) {
         return RenderCloneStamp(t, Stencil(tip, kCloneStencil), p, {9, 0}, 100, 0);
     }},
    {"healing",
     [](T t, I tip, QPoint p) {
         return RenderHealingBrush(t, Stencil(tip, kCloneStencil), p, {0, 9}, true, 0);
     }},
    {"history",
     [](T t, I tip, QPoint p) {
         return RenderHistoryBrush(t, Stencil(tip, kHistoryStencil), p, Stripes(), 255, 0, 127);
     }},
    {"art", [](T t, I tip, QPoint p) { return RenderArtHistoryBrush(t, Stencil(tip), p, Stripes(), {}); }},
    {"glass",
     [](T t, I tip, QPoint p) { return RenderGlassPen(t, Stencil(tip, kRayStencil), p, t.picture, 254); }},
    {"spot color",
     [](T t, I tip, QPoint p) {
         return RenderSpotHealing(t, Stencil(tip, kRayStencil), p, SpotHealing::BaseColor, 0);
     }},
    {"spot texture",
     [](T t, I tip, QPoint p) {
         return RenderSpotHealing(t, Stencil(tip, kRayStencil), p, SpotHealing::Texture, 0);
     }},
};

TEST(EveryDab, WorksAtEverySmallSize) {
    for (const auto& [name, dab] : kAllDabs)
        for (int size = 1; size <= 9; ++size) {
            Sheet sheet(0);
            dab(sheet.Speckle().Stroke(), Tip(size), kMiddle);
            // A tip of size 1 is one pixel, so a tool that loses it to rounding or to a soft rim
            // fails here.
            EXPECT_NE(sheet.picture, sheet.before) << name << size;
        }
}

TEST(EveryDab, StaysInWhatItReports) {
    // The middle, two corners, a point just outside and one so far off that the dab cannot touch
    // the sheet.
    for (const auto& [name, dab] : kAllDabs)
        for (const QPoint at : {kMiddle, QPoint(0, 0), QPoint(99, 99), QPoint(-8, 99), QPoint(40, -300)}) {
            Sheet sheet(0);
            const QRect allowed = dab(sheet.Speckle().Stroke(), Tip(30), at);
            int strays = 0;
            for (int i = 0; i < 100 * 100; ++i) {
                const QPoint p(i % 100, i / 100);
                // Counts pixels that changed although they lie outside the reported rectangle. A
                // caller that refreshes or saves just that rectangle would miss them.
                strays += !allowed.contains(p) && sheet.picture.pixel(p) != sheet.before.pixel(p);
            }
            EXPECT_EQ(strays, 0) << name << at.x();
        }
}

TEST(Eraser, LowersAlphaOrPaintsByTheSameWeight) {
    Sheet sheet(kOrange), empty(0);
    const Stencil stencil(Tip(21));
    // An empty last argument lowers alpha, while a colour paints. Both use the same weight: three
    // pixels from the middle it is 170, which leaves 255 - 170 = 85 here and gives 170 on the
    // empty sheet below.
    RenderEraser(sheet.Stroke(), stencil, kMiddle, 255, {});
    EXPECT_EQ(sheet.At(50), qRgba(200, 100, 50, 0));
    EXPECT_EQ(sheet.At(53), qRgba(200, 100, 50, 85));
    EXPECT_EQ(sheet.At(59), kOrange);
    RenderEraser(empty.Stroke(), stencil, kMiddle, 255, kOrange);
    EXPECT_EQ(empty.At(53), qRgba(200, 100, 50, 170));
}

TEST(BackgroundEraser, Limits) {
    const std::tuple<EraserLimit, int, int, int> cases[] = {{EraserLimit::Everything, 0, 0, 0},
                                                            {EraserLimit::LikeSample, 255, 255, 0},
                                                            {EraserLimit::LikeCenter, 0, 0, 255}};
    for (const auto& [limit, center, near, far] : cases) {
        Sheet sheet(Grey(100));
        // The sample is 163 and the tolerance 32. Grey 131 is 32 from the sample but 31 from the
        // centre's 100; grey 132 is 31 from the sample but 32 from the centre. The two limits thus
        // give opposite results, and a difference of exactly 32 no longer counts as alike.
        sheet.Fill({52, 50, 1, 1}, Grey(131)).Fill({59, 50, 1, 1}, Grey(132));
        RenderBackgroundEraser(sheet.Stroke(), Stencil(Tip(21), kBackgroundEraserStencil), kMiddle, Grey(163),
                               32, limit);
        EXPECT_EQ(qAlpha(sheet.At(50)), center);
        EXPECT_EQ(qAlpha(sheet.At(52)), near);
        EXPECT_EQ(qAlpha(sheet.At(59)), far);
    }
}

TEST(Toning, RangesAndSponge) {
    const Stencil stencil(Tip(21));
    // Burning takes one level more than dodging adds: 40 against 41 in the shadows, 4 against 5 in
    // the midtones, 9 against 10 in the highlights.
    const std::tuple<ToneRange, int, int> cases[] = {
        {ToneRange::Shadows, 90, 9}, {ToneRange::Midtones, 54, 45}, {ToneRange::Highlights, 59, 40}};
    for (const auto& [range, lighter, darker] : cases) {
        Sheet dodged(Grey(50)), burnt(Grey(50));
        RenderDodge(dodged.Stroke(), stencil, kMiddle, range, 255);
        RenderBurn(burnt.Stroke(), stencil, kMiddle, range, 255);
        EXPECT_EQ(dodged.At(50), Grey(lighter));
        EXPECT_EQ(burnt.At(50), Grey(darker));
    }
    Sheet less(kOrange), more(kOrange);
    RenderSponge(less.Stroke(), stencil, kMiddle, SpongeMode::Desaturate, 100);
    RenderSponge(more.Stroke(), stencil, kMiddle, SpongeMode::Saturate, 100);
    // Without saturation the grey lies midway between the largest and the smallest channel: (200 +
    // 50) / 2 = 125.
    EXPECT_EQ(less.At(50), Grey(125));
    EXPECT_EQ(more.At(50), qRgb(255, 74, 0));
}

TEST(Toning, AStrokeHasNoHardRim) {
    Sheet sheet(Grey(128));
    // One target for the whole stroke, so that the seven overlapping dabs share the same state
    // before it.
    const StrokeTarget stroke = sheet.Stroke();
    for (int x = 26; x < 80; x += 8)
        RenderDodge(stroke, Stencil(Tip(41)), {x, 50}, ToneRange::Highlights, 255);
    EXPECT_EQ(sheet.At(50), Grey(191));
    // From 128 to 191 are 63 levels. With at most 8 from row to row, the rim has to spread over at
    // least 8 rows.
    for (int y = 20; y < 80; ++y) EXPECT_NEAR(qRed(sheet.At(50, y)), qRed(sheet.At(50, y + 1)), 8) << y;
}

TEST(Focus, SharpenComparesWithTheRightNeighbour) {
    Sheet sheet(Grey(100));
    RenderSharpen(sheet.Fill({51, 0, 49, 100}, Grey(200)).Stroke(), Stencil(Tip(21)), kMiddle, 100, 0);
    // Column 50 has a brighter neighbour on its right and is pushed away from it. Column 51 has
    // its equal there and stays, although its left neighbour differs.
    EXPECT_EQ(sheet.At(50), Grey(92));
    EXPECT_EQ(sheet.At(51), Grey(200));
}

TEST(Focus, BlurTakesNothingFromBeyondTheEdgeOrFromEmptyPlaces) {
    Sheet sheet(kOrange), dot(kBlack);
    // The tip hangs over the corner and also covers a transparent hole. If either counted as
    // black, the even orange would darken.
    RenderBlur(sheet.Fill({5, 0, 3, 9}, 0).Stroke(), Stencil(Tip(21)), {2, 2}, 100, 0);
    EXPECT_EQ(sheet.picture, sheet.before);
    // A tip of one pixel changes the white dot alone, whose eight black neighbours bring the mean
    // down to 255 / 9.
    RenderBlur(dot.Fill({50, 50, 1, 1}, kWhite).Stroke(), Stencil(Tip(1)), kMiddle, 49, 0);
    EXPECT_EQ(dot.At(50), Grey(166));  // 100/255 of the way to 255/9
}

TEST(Rubbing, DoesNotDarken) {
    const Stencil stencil(Tip(40));
    // Mean green of the 20 by 20 block from (40, 40) on, which the strokes pass over.
    const auto green = [](const QImage& picture) {
        int sum = 0;
        for (int i = 0; i < 400; ++i) sum += qGreen(picture.pixel(40 + i % 20, 40 + i / 20));
        return sum / 400.0;
    };
    Sheet blurred(0), smudged(0), drawn(0);
    const StrokeTarget blur = blurred.Speckle().Stroke(), smudge = smudged.Speckle().Stroke(),
                       draw = drawn.Speckle().Stroke();
    const Stencil drop(Tip(40), kRayStencil);
    SmudgeColors carried = PickUpSmudge(smudged.picture, stencil, {30, 50});
    // Forty dabs, one pixel apart. Rounding down at each would add up and pull the mean below that
    // of the sheet's own noise before the stroke.
    for (int x = 30; x < 70; ++x) {
        RenderBlur(blur, stencil, {x, 50}, 100, 0);
        RenderSmudge(smudge, stencil, {x, 50}, carried, 50, 0);
        RenderGlassPen(draw, drop, {x, 50}, draw.before, 20);
    }
    EXPECT_NEAR(green(blurred.picture), green(blurred.before), 2);
    EXPECT_NEAR(green(smudged.picture), green(smudged.before), 2.2);
    EXPECT_NEAR(green(drawn.picture), green(drawn.before), 2.2);
}

// However strongly it is smudged: over whole levels alone, the last ones would go on for ever.
TEST(Focus, WhatIsSmudgedFades) {
    enum { kNormal = 0, kLighten = 8 };
    const Stencil stencil(Tip(5));
    for (const int mode : {kNormal, kLighten})
        for (const int strength : {60, 80}) {
            Sheet sheet(Grey(40));
            const StrokeTarget stroke = sheet.Fill({0, 0, 10, 100}, kOrange).Stroke();
            // Picked up once and kept outside the loop, so the colour travels on from dab to dab.
            SmudgeColors carried = PickUpSmudge(sheet.picture, stencil, {5, 50});
            for (int x = 6; x < 95; ++x) RenderSmudge(stroke, stencil, {x, 50}, carried, strength, mode);
            EXPECT_NE(sheet.At(12), Grey(40));
            // Each channel of the orange is above 40, so in the lighten mode even one level left
            // over would show here.
            EXPECT_EQ(sheet.At(85), Grey(40)) << mode << ", " << strength;
        }
}

TEST(Focus, AFaintSmudgeInAModeLeavesNoSteps) {
    // Multiplying a grey with itself darkens it. At a strength of 2 a dab moves the colour by very
    // little, so rounding could send neighbouring greys to quite different ends.
    constexpr int kMultiply = 3;
    const Stencil stencil(Tip(40));
    int last = -1;
    for (int grey = 215; grey < 240; ++grey) {
        Sheet sheet(Grey(grey));
        const StrokeTarget stroke = sheet.Stroke();
        SmudgeColors carried = PickUpSmudge(sheet.picture, stencil, {20, 50});
        for (int x = 21; x < 90; ++x) RenderSmudge(stroke, stencil, {x, 50}, carried, 2, kMultiply);
        EXPECT_LT(qRed(sheet.At(60)), grey - 10);
        // More than 10 levels darker: the faint strength must not be rounded away altogether.
        if (last >= 0) {
            // Starting greys one level apart may end at most 4 apart. In the first round last is
            // -1 and there is nothing to compare with.
            EXPECT_NEAR(qRed(sheet.At(60)), last, 4) << grey;
        }
        last = qRed(sheet.At(60));
    }
}

TEST(HistoryBrush, FadesAndBringsErasedPlacesBack) {
    const Snapshot white{NewPicture(100, 100, kWhite), {}};
    const Stencil stencil(Tip(21), kHistoryStencil);
    Sheet sheet(kBlack), erased(0), untouched(kOrange);
    RenderHistoryBrush(sheet.Stroke(), stencil, kMiddle, white, 255, 0, 127);
    EXPECT_EQ(sheet.At(50), kWhite);
    EXPECT_EQ(sheet.At(53), Grey(170));
    EXPECT_EQ(sheet.At(59), kBlack);
    RenderHistoryBrush(erased.Stroke(), stencil, kMiddle, white, 255, 0, 127);
    // On an erased place the colour returns whole and the weight of 170 goes into alpha, where on
    // black it gave grey 170.
    EXPECT_EQ(erased.At(53), qRgba(255, 255, 255, 170));
    // Opacity 0 must leave the picture as it was.
    RenderHistoryBrush(untouched.Stroke(), stencil, kMiddle, white, 0, 0, 127);
    EXPECT_EQ(untouched.picture, untouched.before);
}

TEST(HistoryBrush, AFaintOneBringsBackTheVeryColour) {
    constexpr QRgb kSkin = qRgb(225, 180, 160);
    const Snapshot skin{NewPicture(100, 100, kSkin), {}};
    const Stencil stencil(Tip(21), kHistoryStencil);
    for (const QRgb ground : {kWhite, qRgb(60, 120, 40), 0u, qRgba(40, 60, 90, 130)})
        for (const int opacity : {5, 12, 25}) {
            Sheet sheet(ground);
            const StrokeTarget stroke = sheet.Stroke();
            const auto rub = [&](int dabs) {
                for (int i = 0; i < dabs; ++i)
                    RenderHistoryBrush(stroke, stencil, kMiddle, skin, opacity, 0, i * 158 % 255);
            };
            // The number of dabs that covers half the way: at opacity 12, 255 * ln 2 / 12 gives
            // 15, and (243 / 255)^15 is about 0.49.
            rub(qRound(255 * std::log(2) / opacity));
            if (qAlpha(ground) == 255) {
                EXPECT_LE(ColorStep(sheet.At(50), MixColors(ground, kSkin, 128)), 4) << opacity;
            } else {
                // Alpha too is half-way to 255: from 130 it should be near (130 + 255) / 2 = 192.
                EXPECT_NEAR(qAlpha(sheet.At(50)), (qAlpha(ground) + 255) / 2, 7) << opacity;
            }
            // Starts the bias at 0 again and runs through 20 full rounds of its 255 values, after
            // which the colour has to match exactly.
            rub(255 * 20);
            EXPECT_EQ(sheet.At(50), kSkin) << opacity;
        }
}

TEST(ArtHistoryBrush, StampsTheBrighterColorOnEdges) {
    const Snapshot edge{Sheet(kBlack).Fill({50, 0, 50, 100}, kOrange).picture, {}};
    Sheet sheet(Grey(100));
    // Around x = 20 the earlier state is all black, so there is no edge to stamp and the returned
    // rectangle is empty.
    EXPECT_TRUE(RenderArtHistoryBrush(sheet.Stroke(), Stencil(Tip(21)), {20, 50}, edge, {}).isEmpty());
    RenderArtHistoryBrush(sheet.Stroke(), Stencil(Tip(21)), kMiddle, edge, {.style = ArtStyle::Flat});
    // Column 44 is on the black side of the edge at 50, yet it gets the orange of the brighter
    // side. Column 39 is 11 from the middle, beyond the tip.
    EXPECT_EQ(sheet.At(44), kOrange);
    EXPECT_EQ(sheet.At(39), Grey(100));
}

TEST(Clone, BuildsUpAndSkipsWhatLiesOutside) {
    Sheet sheet(kBlack);
    const StrokeTarget stroke = sheet.Fill({0, 0, 20, 100}, kWhite).Stroke();
    // A dab covers the same share of the way that is left: 63 of 255 first, then 63 + 192 * 63 /
    // 255 = 110.
    for (const int level : {63, 110}) {
        RenderCloneStamp(stroke, Stencil(Tip(21), kCloneStencil), kMiddle, {-48, 0}, 100, 0);
        EXPECT_EQ(sheet.At(50), Grey(level));
    }
    // The source would be at 47 - 48 = -1, outside the sheet, so this column stays though the tip
    // covers it.
    EXPECT_EQ(sheet.At(47), kBlack);
}

TEST(Clone, WhatIsRubbedLongEnoughIsGone) {
    const Stencil stencil(Tip(21), kCloneStencil);
    // Rubs 300 dabs at the middle, whose source at 50 - 48 = 2 lies in the strip filled with the
    // given colour.
    const auto rubbed = [&](QRgb ground, QRgb source) {
        Sheet sheet(ground);
        const StrokeTarget stroke = sheet.Fill({0, 0, 20, 100}, source).Stroke();
        for (int i = 0; i < 300; ++i) RenderCloneStamp(stroke, stencil, kMiddle, {-48, 0}, 30, 0);
        return sheet.At(50);
    };
    EXPECT_EQ(rubbed(kBlack, qRgb(200, 100, 255)), qRgb(200, 100, 255));
    EXPECT_EQ(rubbed(kWhite, Grey(100)), Grey(100));
    // A half-transparent ground must end opaque as well.
    EXPECT_EQ(rubbed(qRgba(9, 9, 9, 90), kOrange), kOrange);
    EXPECT_EQ(rubbed(kWhite, qRgba(0, 0, 0, 9)), kWhite) << "a faint shadow makes no grey area";
}

TEST(HealingBrush, DrawsNoHalo) {
    Sheet sheet(Grey(100));
    const StrokeTarget stroke = sheet.Fill({0, 0, 30, 100}, Grey(200)).Stroke();
    for (int i = 0; i < 13; ++i)
        RenderHealingBrush(stroke, Stencil(Tip(30), kCloneStencil), kMiddle, {-36, 0}, false, 0);
    EXPECT_EQ(sheet.At(50), Grey(200));
    // The ground is 100 and the source 200, so a value below 100 could come just from a dark ring
    // around the healed place.
    for (int x = 30; x < 70; ++x) EXPECT_GE(qRed(sheet.At(x)), 100) << x;
}

TEST(HealingBrush, HealsMoreThanALineAtSmallSizes) {
    for (const int size : {4, 5, 6}) {
        Sheet sheet(Grey(100));
        const StrokeTarget stroke = sheet.Fill({0, 0, 30, 100}, Grey(200)).Stroke();
        RenderHealingBrush(stroke, Stencil(Tip(size), kCloneStencil), kMiddle, {-36, 0}, false, 0);
        // Above 140 is more than 40 of the 100 levels from ground to source, after a single dab
        // and on the pixels beside the middle too.
        for (int x = 49; x <= 51; ++x) EXPECT_GT(qRed(sheet.At(x)), 140) << size << " at " << x;
    }
}

TEST(HealingBrush, APatternLeavesGreyGrey) {
    Sheet sheet(Grey(100));
    // The orange picture stands in the tip's place as the pattern. Source and ground are the same
    // grey, so the change comes from the pattern, which may lighten but not tint.
    RenderHealingBrush(sheet.Stroke(), Stencil(NewPicture(21, 21, kOrange), kCloneStencil), kMiddle, {-30, 0},
                       true, 0);
    EXPECT_EQ(sheet.At(50), Grey(110));
}

TEST(SpotHealing, CoversASpotWithWhatSurroundsIt) {
    for (const auto type : {SpotHealing::BaseColor, SpotHealing::Texture, SpotHealing::Original}) {
        Sheet sheet(kOrange);
        // The black spot spans columns 49 to 51, well inside the tip, so its surroundings are
        // there to take the colour from.
        RenderSpotHealing(sheet.Fill({49, 49, 3, 3}, kBlack).Stroke(), Stencil(Tip(50), kRayStencil), kMiddle,
                          type, 0);
        EXPECT_LE(ColorStep(sheet.At(50), kOrange), 2);
        // The repair must not spread the black across the rest of the tip either.
        for (int x = 25; x < 75; ++x) EXPECT_LE(ColorStep(sheet.At(x), kOrange), 30) << x;
    }
}

TEST(SpotHealing, KeepsTheColorAlongAStroke) {
    constexpr QRgb kSky = qRgb(113, 187, 205);
    Sheet sheet(kSky);
    const StrokeTarget stroke = sheet.Stroke();
    // Three passes over ten positions on an even colour: a small error in a channel would grow
    // with each dab.
    for (int i = 0; i < 30; ++i)
        RenderSpotHealing(stroke, Stencil(Tip(30), kRayStencil), {45 + i % 10, 50}, SpotHealing::Texture, 0);
    EXPECT_LE(ColorStep(sheet.At(50), kSky), 3);
}

TEST(GlassPen, DrawsTheRimInwards) {
    Sheet sheet(kOrange);
    const StrokeTarget stroke = sheet.Fill({45, 45, 10, 10}, kBlack).Stroke();
    RenderGlassPen(stroke, Stencil(Tip(30), kRayStencil), kMiddle, sheet.before, 254);
    // Comparing the whole picture shows that the black square is gone, corners included, and that
    // nothing around it has changed.
    EXPECT_EQ(sheet.picture, Sheet(kOrange).picture);
}

TEST(RedEye, DarkensMostAtTheCenter) {
    Sheet sheet(Grey(200));
    DarkenPupil(sheet.picture, sheet.selection, {30, 40, 40, 20}, 50, 100);
    // The level grows by 40 per pixel from the middle and is back at 200 after 5. That radius is
    // 50 percent of half the shorter side: 20 / 2 * 0.5 = 5.
    for (const auto& [x, level] : {std::pair(50, 0), {52, 80}, {54, 160}, {55, 200}})
        EXPECT_EQ(sheet.At(x), Grey(level)) << x;
}

TEST(RedEye, TakesTheRedOutOfThePupilAndLeavesSkinItsColor) {
    constexpr QRgb kFlash = qRgb(220, 40, 40), kSkin = qRgb(220, 170, 140);
    Sheet sheet(kFlash);
    sheet.Fill({0, 0, 50, 100}, kSkin);
    // The box is 40 high here, so the radius is 40 / 2 * 0.5 = 10. It reaches over flash red on
    // the right and skin on the left; column 60 is just outside.
    DarkenPupil(sheet.picture, sheet.selection, {30, 30, 40, 40}, 50, 5);
    EXPECT_EQ(qRed(sheet.At(57)), qGreen(sheet.At(57)));
    EXPECT_NEAR(qRed(sheet.At(59)), 150, 20) << "less towards the rim";
    EXPECT_EQ(sheet.At(60), kFlash);
    EXPECT_NEAR(qRed(sheet.At(41)), qRed(kSkin), 2);
}

TEST(RedEye, ABrownIrisKeepsItsHue) {
    // Red leads in these browns as well, but by about twice the green, where the flash red above
    // has more than five times as much.
    for (const QRgb brown : {qRgb(120, 60, 30), qRgb(70, 35, 25)}) {
        Sheet sheet(brown);
        DarkenPupil(sheet.picture, sheet.selection, {30, 30, 40, 40}, 50, 5);
        EXPECT_LE(ColorStep(sheet.At(55), brown), 4);
    }
}

TEST(Patch, PastedOnAnEmptyPlaceItShows) {
    Sheet sheet(0);
    sheet.Fill({0, 0, 40, 40}, kOrange)
        .selection.SelectRect({55, 30, 40, 40}, Combine::New, sheet.picture.rect());
    Patch patch;
    // The soft copy fades from the outline inwards over 13 pixels. Column 75 is 20 inside the
    // selection's left edge and gets full weight, column 58 is 3 inside and gets part of it.
    patch.shape = patch.soft = sheet.selection;
    patch.soft.BoxBlurInward(13);
    patch.mendsOutline = false;
    ApplyPatch(sheet.picture, patch);
    EXPECT_GE(qAlpha(sheet.At(75)), 254);
    EXPECT_NEAR(qAlpha(sheet.At(58)), 140, 30);
    // Setting the alpha bits to 255 compares the colour alone: the fade must lower alpha and leave
    // the orange unmixed.
    EXPECT_EQ(sheet.At(58) | kBlack, kOrange);
}

TEST(Patch, PastedAtTheDropItFadesOut) {
    Sheet sheet(kBlack);
    sheet.Fill({0, 0, 40, 40}, kOrange)
        .selection.SelectRect({55, 30, 40, 40}, Combine::New, sheet.picture.rect());
    Patch patch;
    patch.shape = patch.soft = sheet.selection;
    patch.soft.BoxBlurInward(13);
    patch.mendsOutline = false;
    ApplyPatch(sheet.picture, patch);
    EXPECT_EQ(sheet.At(75), kOrange);
    // The same weight as on the empty layer, now mixed into black: 200 * 140 / 255 = 110.
    EXPECT_NEAR(qRed(sheet.At(58)), 110, 30);
    // Two edges meet in this corner, so the fade leaves nothing of the patch.
    EXPECT_EQ(sheet.At(55, 30), kBlack);
}

TEST(Region, FilledAndErasedByTheOpacity) {
    Sheet sheet(kBlack);
    sheet.Fill({60, 0, 1, 100}, kOrange);
    BucketFill fill;
    fill.color = kOrange;
    fill.opacity = 127;
    // Column 100 is one past the last, so there is nothing to fill and the answer is false.
    EXPECT_FALSE(FillRegion(sheet.picture, sheet.selection, {100, 0}, 32, fill));
    EXPECT_TRUE(FillRegion(sheet.picture, sheet.selection, kMiddle, 32, fill));
    // The opacity of 127 rounds down: 200 * 127 / 255 = 99.6 becomes 99, and likewise 49 and 24.
    EXPECT_EQ(sheet.At(0, 0), qRgb(99, 49, 24));
    EXPECT_EQ(sheet.At(61), kBlack);
    // Starts on the orange line, which differs from both sides by more than 32, so this column
    // alone loses alpha: 255 - 127 = 128.
    EraseRegion(sheet.picture, sheet.selection, {60, 0}, 32, 127);
    EXPECT_EQ(sheet.At(60), qRgba(200, 100, 50, 128));
}

TEST(Region, BlackLinesHoldTheFillOnAnEmptyLayer) {
    Sheet sheet(0);
    // The line and the empty ground have the same black channels and differ just in alpha, so
    // comparing colours alone would let the fill through. The strip is the reverse case: its blue
    // is invisible and must not stop the fill on its way to column 0.
    sheet.Fill({60, 0, 1, 100}, kBlack).Fill({10, 0, 5, 100}, qRgba(0, 90, 250, 0));
    BucketFill fill;
    fill.color = kOrange;
    fill.mode = 3;  // multiplies, where there is something
    FillRegion(sheet.picture, sheet.selection, kMiddle, 32, fill);
    EXPECT_EQ(sheet.At(0), kOrange);
    EXPECT_EQ(sheet.At(60), kBlack);
    EXPECT_EQ(sheet.At(61), 0u);
}

// What is laid is the upper colour, and the layer the lower one.
TEST(Modes, MeanTheSameInToolsThatCopy) {
    constexpr int kDarken = 2, kColorBurn = 4, kLinearDodge = 11;
    // Colour burn with 200 gives 255 - (255 - 100) * 255 / 200 = 57. With the two layers swapped
    // it would be 255 - 55 * 255 / 100 = 115, so the case tells them apart.
    const struct {
        int mode, laid, result;
    } cases[] = {{kDarken, 200, 100}, {kColorBurn, 255, 100}, {kColorBurn, 200, 57}, {kLinearDodge, 0, 100}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mode);
        const QImage laid = NewPicture(100, 100, Grey(c.laid));
        Sheet cloned(Grey(100)), healed(Grey(100)), recalled(Grey(100)), filled(Grey(100));
        const StrokeTarget clone = cloned.Fill({0, 0, 20, 100}, Grey(c.laid)).Stroke(),
                           heal = healed.Fill({0, 0, 20, 100}, Grey(c.laid)).Stroke(),
                           recall = recalled.Stroke();
        // Cloning covers about a quarter of what is left per dab, so 20 dabs bring it close to the
        // full result, within the tolerance below.
        for (int dab = 0; dab < 20; ++dab) {
            RenderCloneStamp(clone, Stencil(Tip(21), kCloneStencil), kMiddle, {-40, 0}, 100, c.mode);
            RenderHealingBrush(heal, Stencil(Tip(21), kCloneStencil), kMiddle, {-40, 0}, false, c.mode);
            RenderHistoryBrush(recall, Stencil(Tip(21), kHistoryStencil), kMiddle, {laid, {}}, 255, c.mode,
                               127);
        }
        BucketFill fill;
        fill.pattern = laid;
        fill.mode = c.mode;
        FillRegion(filled.picture, filled.selection, kMiddle, 32, fill);
        for (const Sheet* sheet : {&cloned, &healed, &recalled, &filled})
            EXPECT_NEAR(qRed(sheet->At(50)), c.result, 4);
    }
}

TEST(Region, PatternsAreTiledWhole) {
    Sheet sheet(kBlack);
    BucketFill fill;
    fill.pattern = Sheet(0).Speckle().picture.copy(0, 0, 10, 10);
    FillRegion(sheet.picture, sheet.selection, kMiddle, 32, fill);
    // Both 30 and 20 are multiples of the pattern's 10 pixels, so this block has to be one whole
    // tile, not shifted or mixed with the black.
    EXPECT_EQ(sheet.picture.copy(30, 20, 10, 10), fill.pattern);
}

}  // namespace
