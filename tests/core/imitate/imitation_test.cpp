#include "core/imitate/imitation.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>

#include "core/pictures.h"

namespace {

using Aspect = AspectOptions ImitationOptions::*;
using O = ImitationOptions;

QRgb Grey(int level) {
    return qRgb(level, level, level);
}

QImage Flat(QRgb color) {
    return NewPicture(40, 30, color);
}

// The first pixel is the one that a case looks at.
QImage FlatWith(QRgb color, QRgb first) {
    QImage picture = Flat(color);
    picture.setPixel(0, 0, first);
    return picture;
}

QImage Imitated(QImage picture, const QImage& reference, Aspect aspect, int mode, int tendency = 0) {
    ImitationOptions options;
    options.*aspect = {true, mode, tendency};
    ImitatePicture(picture, ImitationReference(reference), options);
    return picture;
}

const std::pair<Aspect, int> kModeCounts[] = {{&O::hue, 5},  {&O::saturation, 3}, {&O::value, 3},
                                              {&O::grey, 4}, {&O::step, 4},       {&O::light, 5}};

}  // namespace

TEST(ImitationStats, ListLevelsOfThreePixelsOrMore) {
    std::array<int, 256> counts{};
    counts[10] = 2;
    counts[40] = 30000;
    counts[200] = counts[220] = 20000;
    const ListedLevels levels(counts);
    EXPECT_EQ(levels.mostFrequent, 40);
    EXPECT_EQ(levels.leastFrequent, 200);
    EXPECT_EQ(std::pair(levels.lowest, levels.highest), std::pair(40, 220));
    for (const auto& [level, floor] : {std::pair(-1, 40), {199, 40}, {200, 200}, {219, 200}, {361, 220}})
        EXPECT_EQ(levels.Floor(level), floor) << level;
    EXPECT_TRUE(ImitationStats::Of(Flat(0)).greys.IsEmpty());
}

TEST(Imitation, ChangesAPixelAsItsModeSays) {
    const QRgb red = qRgb(200, 40, 40), blue = qRgb(40, 40, 200);
    const struct {
        Aspect aspect;
        int mode, tendency;
        QImage target, reference;
        QRgb first;
    } cases[] = {
        {&O::hue, 0, 0, Flat(red), Flat(blue), blue},
        {&O::hue, 0, 0, Flat(Grey(90)), Flat(blue), Grey(90)},
        {&O::hue, 1, 0, Flat(red), Flat(blue), blue},
        {&O::hue, 2, 0, Flat(red), Flat(blue), red},
        // Hue 0 moves by -20: to a pink, by the weight 182.
        {&O::hue, 4, 0, FlatWith(qRgb(255, 86, 0), qRgb(255, 0, 0)), Flat(qRgb(255, 0, 0)), qRgb(255, 0, 60)},
        {&O::saturation, 0, 0, Flat(qRgb(200, 100, 100)), Flat(qRgb(90, 0, 0)), qRgb(200, 0, 0)},
        {&O::saturation, 1, 0, Flat(red), Flat(Grey(90)), red},
        {&O::value, 0, 0, FlatWith(Grey(100), Grey(110)), GrayRamp(3), Grey(110)},
        {&O::value, 0, 0, Flat(Grey(100)), Flat(Grey(200)), Grey(178)},
        {&O::value, 0, 3, Flat(Grey(70)), Flat(Grey(200)), Grey(171)},
        {&O::value, 0, 1, Flat(Grey(199)), Flat(Grey(20)), Grey(199)},
        {&O::value, 2, 2, Flat(Grey(170)), Flat(Grey(20)), Grey(52)},
        {&O::grey, 1, 0, FlatWith(Grey(100), qRgb(60, 50, 30)), Flat(Grey(200)), qRgb(120, 100, 60)},
        {&O::grey, 1, 0, Flat(Grey(100)), Flat(Grey(200)), Grey(100)},
        {&O::grey, 2, 0, Flat(Grey(100)), Flat(Grey(200)), Grey(139)},
        {&O::grey, 2, 3, Flat(Grey(70)), Flat(Grey(200)), Grey(84)},
        {&O::grey, 3, 0, Flat(Grey(100)), Flat(Grey(200)), Grey(50)},
        {&O::step, 2, 0, Flat(Grey(50)), Flat(qRgb(255, 0, 0)), qRgb(118, 33, 33)},
        {&O::light, 3, 0, Flat(red), Flat(blue), qRgb(200, 120, 120)},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Imitated(c.target, c.reference, c.aspect, c.mode, c.tendency).pixel(0, 0), c.first)
            << "case " << &c - cases;
}

TEST(Imitation, ADarkPictureKeepsItsDetailBesideABrightOne) {
    const auto stripes = [](int darkest, int apart) {
        QImage picture = Flat(0);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x) picture.setPixel(x, y, Grey(darkest + x % 4 * apart));
        return picture;
    };
    const QImage result = Imitated(stripes(40, 10), stripes(165, 30), &O::value, 0);
    // Each stripe moves towards the reference's stripe of its rank, by that stripe's value as the weight.
    for (const auto& [x, grey] : {std::pair(0, 120), {1, 160}, {2, 205}, {3, 255}})
        EXPECT_EQ(result.pixel(x, 0), Grey(grey));
}

TEST(Imitation, EdgesAreLitAndSharpened) {
    QImage edge = Flat(Grey(100));
    for (int y = 0; y < 30; ++y)
        for (int x = 20; x < 40; ++x) edge.setPixel(x, y, Grey(110));
    const auto beside = [&](Aspect aspect, int mode) {
        return qRed(Imitated(edge, Flat(Grey(255)), aspect, mode).pixel(20, 15));
    };
    EXPECT_EQ(beside(&O::light, 2), 126);
    EXPECT_EQ(beside(&O::light, 1), 123);
    EXPECT_EQ(beside(&O::step, 3), 110);
    EXPECT_LT(beside(&O::step, 1), 106);
}

TEST(Imitation, AnEvenPictureGetsNoFrame) {
    for (const auto& [aspect, count] : kModeCounts)
        for (int mode = 0; mode < count; ++mode) {
            const QImage after = Imitated(Flat(qRgba(200, 200, 200, 99)), GrayRamp(3), aspect, mode);
            EXPECT_EQ(after, Flat(after.pixel(20, 15))) << mode;
            EXPECT_EQ(qAlpha(after.pixel(20, 15)), 99);
        }
    EXPECT_EQ(Imitated(Flat(Grey(200)), Flat(Grey(9)), &O::light, 2), Flat(Grey(200)));
}

TEST(Imitation, EmptyListsAndBlackPicturesDoNoHarm) {
    const QImage varied =
        PictureOf({qRgb(9, 1, 1), qRgb(20, 90, 20), qRgb(99, 99, 200), qRgb(250, 250, 0)}, 2);
    const QImage photo = FlatWith(qRgb(200, 90, 40), Grey(3)), black = Flat(Grey(0)), dot = GraysOf({7});
    for (const auto& [aspect, count] : kModeCounts)
        for (int mode = 0; mode < count; ++mode) {
            const bool needsLists = aspect != &O::light && !(aspect == &O::hue && mode == 1);
            EXPECT_TRUE(!needsLists || Imitated(photo, varied, aspect, mode) == photo) << mode;
            for (const QImage& target : {varied, black, dot, photo})
                for (const QImage& reference : {varied, black, photo})
                    EXPECT_EQ(Imitated(target, reference, aspect, mode, mode % 4).size(), target.size());
        }
}

TEST(ReferenceReader, FollowsTheFile) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("a.bmp"));
    ReferenceReader reader;
    EXPECT_FALSE(reader.Read({}));
    ASSERT_TRUE(NewPicture(1, 100, Grey(9)).save(path));
    EXPECT_FALSE(reader.Read(path));

    ASSERT_TRUE(NewPicture(2, 2, Grey(9)).save(path));
    const auto first = reader.Read(path);
    ASSERT_TRUE(first);
    EXPECT_EQ(*reader.Read(path), *first);

    ASSERT_TRUE(Flat(Grey(77)).save(path));
    EXPECT_EQ((*reader.Read(path))->stats.greys.highest, 77);
    QFile::remove(path);
    EXPECT_FALSE(reader.Read(path));
}
