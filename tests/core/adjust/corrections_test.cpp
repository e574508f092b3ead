/*
 * Checks the colour corrections on pictures of a few pixels whose results can be worked out by
 * hand. Most tests list cases for Check, which runs a correction bound by With on a row of colours
 * and compares the pixels exactly. Where exact values would say too little, tests sweep over many
 * inputs and bound the spread between channels or the step between neighbours.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>
#include <functional>

#include "core/adjust/auto_color.h"
#include "core/adjust/channel_mixer.h"
#include "core/adjust/exposure.h"
#include "core/adjust/gradient_map.h"
#include "core/adjust/levels.h"
#include "core/adjust/match_color.h"
#include "core/adjust/photo_filter.h"
#include "core/adjust/replace_color.h"
#include "core/adjust/selective_color.h"
#include "core/base/ini_file.h"
#include "core/picture/mix_colors.h"
#include "core/pictures.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using Change = std::function<void(QImage&)>;
using Colors = std::vector<QRgb>;

// kHidden has a colour although it is fully transparent, so a case can show that a correction
// leaves such pixels untouched.
constexpr QRgb kBlack = qRgb(0, 0, 0), kWhite = qRgb(255, 255, 255), kRed = qRgb(255, 0, 0),
               kCyan = qRgb(0, 255, 255), kOrange = qRgb(200, 100, 50), kBluish = qRgb(64, 128, 192),
               kHidden = qRgba(100, 50, 60, 0);

constexpr QRgb Gray(int level) {
    return qRgb(level, level, level);
}

struct Case {
    Change change;
    Colors from;
    Colors to;
};

// EXPECT lets the remaining cases run after a failure, and the index tells which one it was.
void Check(const std::vector<Case>& cases) {
    for (size_t i = 0; i < cases.size(); ++i) {
        QImage picture = PictureOf(cases[i].from);
        cases[i].change(picture);
        EXPECT_EQ(PixelsOf(picture), cases[i].to) << "case " << i;
    }
}

template <class Function, class... Arguments>
Change With(Function function, Arguments... arguments) {
    // The arguments are captured by copy, since the change runs later, when temporaries such as an
    // options object are gone.
    return [=](QImage& picture) { function(picture, arguments...); };
}

CGradient Ramp(int alpha) {
    CGradient gradient;
    gradient.AddPeg(qRgba(0, 0, 0, alpha), 0, 0);
    gradient.AddPeg(qRgba(255, 255, 255, alpha), 1, 0);
    return gradient;
}

// Black 51 and white 204 leave a span of 153, so 128 becomes (128 - 51) * 255 / 153 = 128, while
// 51 and 204 reach the ends.
TEST(Corrections, Levels) {
    const auto levels = [](const LevelsSettings& settings) { return With(ApplyLevels, settings.Options()); };
    // A picked grey scales each channel to its middle one: (64, 128, 192) gives the factors 2, 1
    // and 2/3, so Gray(90) becomes (180, 90, 60). The sliders cut after that: with (60, 50, 40)
    // picked, (120, 100, 80) is first Gray(100), and black 40 makes it 60 * 255 / 215 = 71.
    Check({
        {levels({.black = 51, .white = 204}), {qRgb(51, 128, 204)}, {qRgb(0, 128, 255)}},
        {levels({.channel = LevelsSettings::kGreen, .black = 100}), {Gray(100)}, {qRgb(100, 0, 100)}},
        {levels({.midpoint = 0.6}), {qRgb(25, 140, 255)}, {qRgb(0, 127, 255)}},
        {levels({.picked = {.grey = kBluish}}), {kBluish, Gray(90)}, {Gray(128), qRgb(180, 90, 60)}},
        {levels({.picked = {.grey = kBlack}}), {kOrange}, {kOrange}},
        // The white point has taken the cast out already.
        {levels({.picked = {.grey = qRgb(80, 40, 20), .white = kOrange}}), {qRgb(80, 40, 20)}, {Gray(102)}},
        // All that has the picked cast becomes grey, however little the points leave of it.
        {levels({.black = 40, .picked = {.grey = qRgb(60, 50, 40)}}),
         {qRgb(60, 50, 40), qRgb(120, 100, 80), qRgb(30, 25, 20)},
         {Gray(11), Gray(71), kBlack}},
        {levels({.black = 70, .picked = {.grey = qRgb(60, 50, 40)}}), {qRgb(180, 150, 120)}, {Gray(110)}},
        // The points have cut the grey off: no channel goes out for it.
        {levels({.black = 90, .picked = {.grey = qRgb(80, 70, 75), .white = qRgb(255, 190, 90)}}),
         {kBlack, kWhite},
         {kBlack, kWhite}},
        // A black that was picked before stays black, and what lies between the two becomes grey.
        {levels({.picked = {.black = qRgb(51, 0, 0), .grey = qRgb(131, 60, 80)}}),
         {qRgb(51, 0, 0), qRgb(91, 30, 40), qRgb(131, 60, 80)},
         {kBlack, qRgb(38, 39, 39), qRgb(78, 79, 79)}},
        {levels({.picked = {.black = qRgb(10, 20, 30)}}), {qRgb(10, 20, 30)}, {kBlack}},
        {levels({.picked = {.white = kOrange}}), {kOrange}, {kWhite}},
        // The sliders cut all channels alike, also past a picked grey.
        {levels({.black = 85, .picked = {.white = qRgb(240, 180, 120)}}), {qRgb(160, 120, 80)}, {Gray(127)}},
        {levels({.black = 85, .picked = {.grey = Gray(45), .white = qRgb(240, 180, 120)}}),
         {Gray(45), Gray(120)},
         {kBlack, Gray(127)}},
    });
}

// Greys under a warm light, of which a white and a grey or a black and a grey are picked.
TEST(Corrections, AGreyPointTakesTheCastOutOfAllGreys) {
    // The light adds an offset as well as a slope: level 0 is (20, 15, 10) and level 255 is (224,
    // 185, 137), 87 apart between the strongest and the weakest channel.
    const auto warm = [](int level) { return qRgb(20 + level * 4 / 5, 15 + level * 2 / 3, 10 + level / 2); };
    for (const int black : {0, 30, 50})
        for (const LevelsSettings& picked :
             {LevelsSettings{.picked = {.grey = warm(30), .white = warm(255)}},
              LevelsSettings{.picked = {.black = warm(0), .grey = warm(200)}}}) {
            LevelsSettings settings = picked;
            settings.black = black;
            Colors seen;
            for (int level = 0; level < 256; ++level) seen.push_back(warm(level));
            QImage greys = PictureOf(seen);
            ApplyLevels(greys, settings.Options());
            for (const QRgb color : PixelsOf(greys))
                ASSERT_LE(StrongestChannel(color) - WeakestChannel(color), 20) << black;
        }
}

// Of a white and a black that were picked, or are so by themselves, the better hold stays what it is: the one
// that leaves the greys of the layer grey, which go from `dark` to `light`.
TEST(Corrections, AGreyPointLeavesTheBetterHoldAlone) {
    constexpr QRgb glow = qRgb(255, 190, 90);
    // `whiteStays` names the winner: if true, the white point comes out white and the black one
    // does not stay black; if false, it is the other way round.
    const struct {
        const char* name;
        QRgb black, grey, white;
        QRgb dark, light;
        bool whiteStays;
    } cases[] = {
        {"a sunset's glow", kBlack, qRgb(80, 70, 75), glow, kBlack, Gray(200), false},
        {"a dark stone before it", kBlack, qRgb(20, 19, 22), glow, kBlack, Gray(200), false},
        {"a faded print", kBlack, qRgb(90, 89, 92), qRgb(250, 225, 160), qRgb(50, 55, 75),
         qRgb(250, 225, 160), true},
        {"the same light on both", kBlack, qRgb(80, 60, 40), qRgb(240, 190, 130), kBlack, qRgb(240, 190, 130),
         true},
        {"a paler white", kBlack, qRgb(110, 70, 40), qRgb(250, 245, 235), qRgb(110, 70, 40),
         qRgb(250, 245, 235), true},
        {"a black in another light", qRgb(60, 10, 0), qRgb(80, 70, 75), glow, qRgb(80, 70, 75), glow, true},
    };
    for (const auto& c : cases) {
        Colors greys;
        for (int part = 0; part <= 255; part += 15) greys.push_back(MixColors(c.dark, c.light, part));
        // 18 greys become 72 pixels, three quarters of them black with an alpha of 2. They must
        // not sway the choice, though they outnumber the rest.
        greys.resize(4 * greys.size(), qRgba(0, 0, 0, 2));  // a shadow that nobody sees
        const PickedColors picked{c.black, c.grey, c.white, PictureOf(greys)};
        // The points themselves are the picture, at x = 0, 1 and 2. Levels and exposure must agree
        // on which one gives way.
        QImage byLevels = PictureOf({c.black, c.grey, c.white}), byExposure = byLevels.copy();
        ApplyLevels(byLevels, LevelsSettings{.picked = picked}.Options());
        ApplyExposure(byExposure, {.picked = picked});
        for (const QImage& picture : {byLevels, byExposure}) {
            const QRgb grey = picture.pixel(1, 0);
            EXPECT_LE(StrongestChannel(grey) - WeakestChannel(grey), 2) << c.name;
            EXPECT_EQ(picture.pixel(0, 0) == kBlack, !c.whiteStays) << c.name;
            // 254 leaves a step for rounding, and the weakest channel shows that none falls short.
            EXPECT_EQ(WeakestChannel(picture.pixel(2, 0)) >= 254, c.whiteStays) << c.name;
        }
    }
}

// On the way from greys that leave the white alone to greys that leave the black, the picture never leaps.
TEST(Corrections, NeighbouringGreyPointsGiveNeighbouringPictures) {
    // At a blue of 44 the grey has nearly the white's own cast, as three times (80, 65, 44) is
    // (240, 195, 132). Each further step takes it away from there.
    constexpr QRgb white = qRgb(240, 190, 130);
    // Starting at 255 makes the first picture prove that the white is still left alone.
    int before = 255;
    for (int blue = 44; blue <= 80; ++blue) {
        QImage picture = PictureOf({white});
        const LevelsSettings levels{.picked = {.grey = qRgb(80, 65, blue), .white = white}};
        ApplyLevels(picture, levels.Options());
        EXPECT_NEAR(qBlue(picture.pixel(0, 0)), before, 8) << blue;
        before = qBlue(picture.pixel(0, 0));
    }
    // Without this the test would also pass if the white never gave way at all.
    EXPECT_LT(before, 200);
}

// An offset of -0.2 cuts like a black of 51: with the grey (60, 50, 40) picked, (120, 100, 80) is
// first Gray(100) and then 49 * 255 / 204 = 61. In the last case black lies above white, and the
// full and empty channels stay as they are instead of trading places.
TEST(Corrections, Exposure) {
    const auto exposure = [](const ExposureOptions& options) { return With(ApplyExposure, options); };
    const QRgb steps = qRgb(0, 100, 200);
    Check({
        {exposure({.exposure = 10}), {steps, kHidden}, {qRgb(63, 113, 200), kHidden}},
        {exposure({.exposure = 20}), {steps}, {kWhite}},
        {exposure({.exposure = -20}), {steps}, {kBlack}},
        {exposure({.offset = 0.5}), {qRgb(0, 127, 200)}, {kCyan}},
        {exposure({.gamma = 0.25}), {steps}, {qRgb(0, 50, 100)}},
        {exposure({.gamma = 0.25, .picked = {.grey = kBluish}}), {kBluish}, {Gray(128)}},
        {exposure({.picked = {.grey = qRgb(80, 40, 20), .white = kOrange}}), {qRgb(80, 40, 20)}, {Gray(102)}},
        {exposure({.offset = -0.2, .picked = {.grey = qRgb(60, 50, 40)}}), {qRgb(120, 100, 80)}, {Gray(61)}},
        {exposure({.picked = {.black = qRgb(51, 0, 0), .grey = qRgb(131, 60, 80)}}),
         {qRgb(91, 30, 40)},
         {Gray(39)}},
        {exposure({.picked = {.black = Gray(50), .white = Gray(150)}}),
         {qRgb(50, 100, 150)},
         {qRgb(0, 128, 255)}},
        {exposure({.picked = {.black = Gray(150), .white = Gray(50)}}), {qRgb(0, 255, 255)}, {kCyan}},
    });
}

TEST(Corrections, Automatic) {
    using Options = AutoColorOptions;
    const auto correct = [](const Options& options) { return With(AutoColorCorrect, options); };
    const Colors dim{Gray(50), Gray(115), Gray(180)}, full{kBlack, Gray(127), kWhite};
    // Greys can't tell the methods apart, but this cast can. kDarkAndLight stretches each channel
    // by itself; kAllAlike uses 20 to 200 for all, so a blue of 90 becomes 70 * 255 / 180 = 99;
    // kStrongestChannel leaves the blue at 60 and 90.
    const Colors cast{qRgb(20, 40, 60), qRgb(200, 200, 90)};
    // In the case with a shadow clip of 20 and aligned midtones, the single black pixel of four is
    // passed over and the range starts at 25: 140 becomes 115 * 255 / 230 = 127.
    Check({
        {correct({.method = Options::kDarkAndLight}), dim, full},
        {correct({.method = Options::kAllAlike}), dim, full},
        {correct({.method = Options::kStrongestChannel}), dim, full},
        {correct({.method = Options::kDarkAndLight}), cast, {kBlack, kWhite}},
        {correct({.method = Options::kAllAlike}), cast, {qRgb(0, 28, 56), qRgb(255, 255, 99)}},
        {correct({.method = Options::kStrongestChannel}), cast, {qRgb(0, 0, 60), qRgb(255, 255, 90)}},
        {correct({}), {Gray(50), qRgb(200, 201, 200)}, {kBlack, kWhite}},
        // A dark red does not cost the others their red.
        {correct({}), {qRgb(60, 0, 0), qRgb(0, 40, 90), kWhite}, {qRgb(60, 0, 0), qRgb(0, 40, 90), kWhite}},
        // What can't be seen is not measured, and one colour has nothing to stretch.
        {correct({}), {0, Gray(50), Gray(100)}, {0, kBlack, kWhite}},
        {correct({.method = Options::kDarkAndLight}), {kOrange}, {kOrange}},
        {correct({.shadowClip = 30, .highlightClip = 70}), dim, dim},
        {correct({.shadowClip = 20, .highlightClip = 0}),
         {kBlack, Gray(25), Gray(140), kWhite},
         {kBlack, kBlack, Gray(127), kWhite}},
        {correct({.shadowClip = 20, .highlightClip = 0, .alignMidtones = false}),
         {kBlack, Gray(2), Gray(248), kWhite},
         {kBlack, kBlack, kWhite, kWhite}},
        {correct({.midtone = qRgb(255, 128, 0)}), full, {kBlack, qRgb(253, 127, 0), qRgb(255, 255, 0)}},
    });
}

TEST(Corrections, AutomaticLevelsLeaveOutSpecks) {
    // The large ones are sampled; the last shows only in rows that the sample passes over.
    for (const auto& [side, height] : {std::pair(100, 100), {1500, 1500}, {1500, 2}}) {
        QImage picture = NewPicture(side, side, 0);
        for (int y = side - height; y < side; ++y)
            for (int x = 0; x < side; ++x)
                picture.setPixel(x, y, x % 2 ? qRgb(150, 160, 170) : qRgb(30, 40, 50));
        // If these two pixels were measured, the range would be 0 to 255 already and the columns
        // around them would keep their colours.
        picture.setPixel(8, side - 1, kBlack);
        picture.setPixel(9, side - 1, kWhite);
        AutoColorCorrect(picture, {.method = AutoColorOptions::kDarkAndLight});
        EXPECT_EQ(picture.pixel(0, side - 1), kBlack) << side << ' ' << height;
        EXPECT_EQ(picture.pixel(1, side - 1), kWhite) << side << ' ' << height;
    }
}

TEST(Corrections, AutomaticOptionsAreKeptInAFile) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"options.ini"_s);
    // No file is there yet, so the first load shows the default.
    EXPECT_EQ(AutoColorOptions::LoadSettings(path).shadowClip, 10);
    const AutoColorOptions saved{
        .method = 2, .shadowClip = 20, .highlightClip = 30, .alignMidtones = false, .midtone = kOrange};
    ASSERT_TRUE(saved.SaveSettings(path));
    EXPECT_EQ(CIniFile(path).GetInt(u"1"_s, u"中间调RGBG"_s), 100);
    // 111 is refused on reading: the highlight clip comes back as 10, not as the 30 that was
    // saved, while the other values survive.
    ASSERT_TRUE(CIniFile(path).WriteInt(u"1"_s, u"高光裁剪率"_s, 111));
    const AutoColorOptions read = AutoColorOptions::LoadSettings(path);
    EXPECT_EQ(read.method, 2);
    EXPECT_EQ(read.shadowClip, 20);
    EXPECT_EQ(read.highlightClip, 10);
    EXPECT_FALSE(read.alignMidtones);
    EXPECT_EQ(read.midtone, kOrange);
}

TEST(Corrections, GradientMap) {
    using enum GradientMapping;
    // Orange has a grey of about 124 and lands at 123, or at 130 on the reversed ramp. With a ramp
    // alpha of 127 the result lies about half way to that grey: 200 becomes 162 and 50 becomes 86.
    // `Across` goes by place alone, so two equal reds differ.
    Check({
        {With(MapImage, Ramp(255), Grey, false), {kOrange, kWhite, kHidden}, {Gray(123), Gray(254), kHidden}},
        {With(MapImage, Ramp(255), Grey, true), {kOrange}, {Gray(130)}},
        {With(MapImage, Ramp(127), Grey, false), {kOrange}, {qRgb(162, 111, 86)}},
        {With(MapImage, Ramp(255), Red, false), {kOrange}, {Gray(199)}},
        {With(MapImage, Ramp(255), Blue, false), {kOrange}, {Gray(49)}},
        {With(MapImage, Ramp(255), Across, false), {kRed, kRed}, {kBlack, Gray(127)}},
        {With(MapImage, Ramp(255), Across, true), {kRed, kRed}, {Gray(127), kBlack}},
    });
    // Here the first pixel is the lighter one, the reverse of the same mapping in the cases above.
    QImage tall = PictureOf({kRed, kRed}, 2);
    MapImage(tall, Ramp(255), Across, false);
    EXPECT_EQ(PixelsOf(tall), (Colors{Gray(127), kBlack}));
}

TEST(Corrections, GradientAlongALineIsABandWithoutHoles) {
    QImage picture = NewPicture(100, 100, kRed);
    // The line starts and ends outside the picture, so the shade at i is (i + 20) / 140 of the
    // ramp, about 145 at 60.
    ApplyAlongLine(picture, Ramp(255), QLine(-20, -20, 120, 120), 10);
    // These limits keep i + aside and i - aside between 1 and 98, inside the picture.
    for (int i = 6; i < 94; ++i)
        for (int aside = -5; aside <= 5; ++aside) {
            const QRgb c = picture.pixel(i + aside, i - aside);
            // A pixel that the band missed would still be red, with 255 against 0.
            ASSERT_EQ(qRed(c), qGreen(c)) << i << ' ' << aside;
            ASSERT_NEAR(qRed(c), (i + 20) * 255 / 140, 6);
        }
    // This pixel is about 14 away from the line, while those tested above are at most 7 away.
    EXPECT_EQ(picture.pixel(60, 40), kRed);
}

TEST(Corrections, ChannelMixer) {
    const ChannelMix none;
    // In the first case red becomes 100 + 10 - 20 + 15 = 105, where the 20 is a fifth of 101
    // without its fraction, and blue gains half of 255: 50 + 127 = 177. The alpha of 9 stays.
    Check({
        {With(MixChannels, ChannelMix{10, -20, 30, 0}, ChannelMix{50, 0, 0, 10}, ChannelMix{0, 0, 0, 50}),
         {qRgba(100, 101, 50, 9)},
         {qRgba(105, 101, 177, 9)}},
        {With(MixChannels, none, ChannelMix{0, -50, 100, 0}, ChannelMix{10, 100, -100, 0}),
         {kOrange},
         {qRgb(200, 75, 30)}},
    });
    // The quick hundredth is exact for every value and share.
    for (int percent = -100; percent <= 100; ++percent) {
        QImage ramp = GrayRamp();
        MixChannels(ramp, none, {.green = percent}, none);
        // The share is cut towards zero before it is added: 99 at 50 percent gives 99 + 49 = 148,
        // and 255 at -1 percent gives 253.
        for (int v = 0; v < 256; ++v) ASSERT_EQ(qGreen(ramp.pixel(v, 0)), ClampToByte(v + v * percent / 100));
    }
}

TEST(Corrections, PhotoFilter) {
    const QRgb warm = qRgb(213, 137, 0), rose = qRgb(200, 100, 100);
    // At a density of 100 the filter counts for half: black turns into (106, 68, 0), half of
    // `warm`. With the last argument true, black stays black.
    Check({
        {With(ApplyPhotoFilter, warm, 100, false), {kBlack}, {qRgb(106, 68, 0)}},
        {With(ApplyPhotoFilter, warm, 100, true), {kBlack}, {kBlack}},
        {With(ApplyPhotoFilter, warm, 25, true), {Gray(128)}, {qRgb(133, 128, 120)}},
        {With(ApplyPhotoFilter, qRgb(0, 108, 255), 25, true), {rose}, {qRgb(193, 92, 102)}},
    });
}

TEST(Corrections, InksByRange) {
    using enum InkShift::Range;
    const auto adjust = [](const InkShift& shift) { return With(AdjustColor, shift); };
    const auto select = [](const InkShift& shift) { return With(SelectiveColor, shift); };
    // The two functions read a range differently: for kCyans, AdjustColor changes a red pixel and
    // SelectiveColor a cyan one. With the default range it is cyan for the first and red for the
    // second.
    Check({
        {adjust({.cyan = 100}), {kCyan, kRed}, {qRgb(0, 217, 245), kRed}},
        {adjust({.range = kCyans, .method = InkShift::kAbsolute, .cyan = 100}), {kRed}, {qRgb(155, 56, 81)}},
        {adjust({.range = kBlacks, .black = 100}), {Gray(128)}, {Gray(102)}},
        {adjust({.range = kWhites, .black = 100}), {kWhite, kRed}, {Gray(155), kRed}},
        {adjust({.cyan = 50, .magenta = 50}), {kOrange}, {qRgb(186, 95, 66)}},
        {select({.cyan = 50, .magenta = 50}), {kOrange}, {qRgb(175, 93, 82)}},
        {select({.cyan = 100}), {kRed, kCyan}, {qRgb(155, 62, 90), kCyan}},
        {select({.cyan = -100}), {kRed}, {kRed}},
        {select({.range = kCyans, .method = InkShift::kAbsolute, .yellow = 100}),
         {kCyan},
         {qRgb(88, 241, 165)}},
        {select({.range = kBlacks, .black = -100}), {Gray(100)}, {Gray(123)}},
        {select({.range = kWhites, .black = 50}), {kWhite}, {Gray(205)}},
    });
}

TEST(Corrections, MatchColor) {
    const auto match = [](const MatchColorOptions& options) { return With(MatchColor, options); };
    constexpr QRgb kDarkOrange = qRgb(100, 60, 20);
    // A luminance of 100 doubles the channels: (100, 60, 20) becomes (200, 120, 40), and (250,
    // 150, 50) would be (500, 300, 100) but is cut to (255, 255, 100).
    Check({
        {match({.source = PictureOf({qRgb(0, 255, 0)})}), {kOrange}, {qRgb(50, 200, 50)}},
        {match({.intensity = -100}), {kOrange}, {Gray(128)}},
        // Light orange grows yellow by the luminance, and takes no other hue of the source for it.
        {match({.luminance = 100, .source = PictureOf({kDarkOrange, kDarkOrange, kBluish})}),
         {kDarkOrange, kDarkOrange, qRgb(250, 150, 50)},
         {qRgb(200, 120, 40), qRgb(200, 120, 40), qRgb(255, 255, 100)}},
        {match({.neutralize = true, .tint = kRed, .fade = 100}), {kBlack}, {qRgb(100, 0, 0)}},
    });
}

TEST(Corrections, ReplaceColor) {
    // The channels differ by 20, 10 and 20, so a tolerance of 20 takes `near` in and 19 does not:
    // the largest difference counts, not the sum.
    const QRgb source = qRgb(100, 50, 60), near = qRgba(120, 40, 40, 99);
    const auto replace = [](const std::vector<ColorSample>& samples) {
        return With(ReplaceColor, samples, kRed);
    };
    // kHidden has the very channels of `source` and still isn't replaced, and an alpha of 99
    // survives. A sample marked true takes its colours out again, here `near`, which the first
    // sample had covered.
    Check({
        {replace({{source, 20}}), {near, kHidden}, {qRgba(255, 0, 0, 99), kHidden}},
        {replace({{source, 19}}), {near}, {near}},
        {replace({{source, 0}, {kCyan, 0}}), {source, kCyan, kWhite}, {kRed, kRed, kWhite}},
        {replace({{source, 30}, {near, 5, true}}), {source, near}, {kRed, near}},
        {With(BuildMask, std::vector<ColorSample>{{source, 20}}), {near, kHidden}, {kWhite, kBlack}},
    });
    // A hue shift of 0 with 100 and 100 changes nothing. Without saturation red becomes Gray(127),
    // half way between its strongest channel and its weakest.
    EXPECT_EQ(ShiftColor(source, 0, 100, 100), source);
    EXPECT_EQ(ShiftColor(kRed, -60, 100, 100), qRgb(255, 0, 255));
    EXPECT_EQ(ShiftColor(kRed, 0, 0, 100), Gray(127));
}

}  // namespace
