/*
 * Checks gradients from the blend of two colours up to the file that holds them. The blend methods
 * are called directly first; then the tables and single positions of a CGradient are compared with
 * expected colours. A gradient has a start, an end and a sorted list of stops between them, whose
 * indices shift as stops are added or moved. The file tests write gradients, read them back, and
 * put foreign bytes at known offsets to see them refused or held to their ranges.
 */
#include "core/base/gradient.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>
#include <cmath>
#include <limits>

#include "core/base/gradient_file.h"

namespace {

constexpr QRgb kBlack = qRgb(0, 0, 0), kWhite = qRgb(255, 255, 255), kRed = qRgb(255, 0, 0),
               kGreen = qRgb(0, 255, 0), kBlue = qRgb(0, 0, 255), kMagenta = qRgb(255, 0, 255),
               kCyan = qRgb(0, 255, 255);

// As hex text a failing colour shows its alpha and channels, where a plain number would not.
std::string Text(QRgb color) {
    return QString::number(color, 16).toStdString();
}

}  // namespace

TEST(GradientMethods, GiveTheColourBetweenTwoStops) {
    const QRgb clear = qRgba(200, 100, 50, 0);
    struct Case {
        int method;
        QRgb a, b;
        float t;
        QRgb expected;
    };
    // Method 0 is linear and cuts fractions: 255 × 0.25 = 63.75 gives alpha 63. Methods 1 and 3
    // hold the first and the second colour, and 2 their mean, whatever t is. Method 4 eases in and
    // out by a cosine: (1 - cos 45°) / 2 × 255 = 37. Methods 5 to 8 go round the hues, and 9 runs
    // linearly from the second colour to the first.
    const Case cases[] = {
        {0, kBlack, kWhite, 0.5f, qRgb(127, 127, 127)},
        {0, clear, kWhite, 0.0f, clear},
        {0, clear, kWhite, 1.0f, kWhite},
        {0, qRgba(0, 0, 0, 0), kBlack, 0.25f, qRgba(0, 0, 0, 63)},
        {1, kRed, kBlue, 0.9f, kRed},
        {2, qRgba(255, 0, 9, 0), qRgba(0, 0, 4, 255), 0.1f, qRgba(127, 0, 6, 127)},
        {3, kRed, kBlue, 0.1f, kBlue},
        {4, kBlack, kWhite, 0.25f, qRgb(37, 37, 37)},
        {5, kRed, kBlue, 0.5f, kGreen},
        {6, kRed, kBlue, 0.5f, qRgb(255, 0, 254)},
        {7, kRed, kBlue, 0.5f, qRgb(255, 0, 254)},
        {8, kRed, kBlue, 0.5f, kGreen},
        {5, kRed, kRed, 0.5f, kRed},
        {8, kRed, kRed, 0.5f, kCyan},                   // equal hues make a full turn
        {5, kWhite, kBlue, 0.5f, qRgb(159, 223, 159)},  // greys sweep from red
        {7, qRgba(255, 0, 0, 40), qRgba(255, 0, 0, 240), 0.5f, qRgba(255, 0, 0, 140)},
        {9, kBlack, kWhite, 0.0f, kWhite},
        {9, kBlack, kWhite, 0.75f, qRgb(63, 63, 63)},
    };
    for (const Case& c : cases) {
        const QRgb got = GradientMethods()[c.method].proc(c.a, c.b, c.t, 0, 1);
        EXPECT_EQ(Text(got), Text(c.expected)) << "method " << c.method << " at " << c.t;
    }
    // Start and end are both 0.5 here. Such an empty span must give the first colour with each
    // method, even those that otherwise show the second, as there is no length to divide by.
    for (int method = 0; method < kGradientMethods; ++method)
        EXPECT_EQ(Text(GradientMethods()[method].proc(clear, kBlue, 0.5f, 0.5f, 0.5f)), Text(clear))
            << method;
}

// A hue a hair below a full turn once fell out of the colour circle and came out black.
TEST(GradientMethods, KeepPureHuesBrightAllTheWay) {
    CGradient gradient;
    for (int method = 5; method <= 8; ++method) {
        gradient.SetMethod(method);
        for (QRgb from : {kRed, kMagenta, qRgb(255, 0, 1), qRgb(255, 1, 0)})
            for (QRgb to : {kRed, kBlue, qRgb(255, 0, 2)}) {
                gradient.SetStartPeg(from, 0);
                gradient.SetEndPeg(to, 0);
                // So many entries come close to each border between hues, where a narrow fault
                // would slip through a short table. A pure hue has one channel full; 253 leaves 2
                // for lost fractions.
                for (QRgb color : gradient.BuildColourTable(20011))
                    ASSERT_GE(std::max({qRed(color), qGreen(color), qBlue(color)}), 253) << method;
            }
    }
}

TEST(Gradient, BuildsItsTables) {
    CGradient gradient;
    const auto fresh = gradient.BuildColourTable256();
    // A new gradient runs from black to white along the cosine, with t = entry / 256: 64 is a
    // quarter and gives 37. The last entry lies just short of 1 and stays at 254.
    const std::pair<int, int> greys[] = {{0, 0}, {64, 37}, {128, 127}, {192, 217}, {255, 254}};
    for (const auto& [entry, grey] : greys)
        EXPECT_EQ(Text(fresh[entry]), Text(qRgb(grey, grey, grey))) << entry;

    gradient.SetStartPeg(kBlack, 0);
    gradient.SetEndPeg(kWhite, 0);
    gradient.AddPeg(kBlue, 0.75f, 0);
    gradient.AddPeg(kRed, 0.25f, 0);
    auto table = gradient.BuildColourTable(256);
    // Entry 32 lies at 0.125, halfway from black to the red at 0.25, although blue was added
    // first.
    EXPECT_EQ(Text(table[32]), Text(qRgb(127, 0, 0)));
    EXPECT_EQ(Text(table[128]), Text(qRgb(127, 0, 127)));
    EXPECT_EQ(Text(table[224]), Text(qRgb(127, 127, 255)));
    // The table blends by the methods of the stops, a single position by that of the gradient. A
    // quarter of the way to red the cosine gives 37, where the stops' linear method would give 63.
    EXPECT_EQ(Text(gradient.ColourFromPosition(0.0625f)), Text(qRgb(37, 0, 0))) << "by the gradient's method";
    gradient.SetMethod(0);
    for (int entry : {0, 32, 64, 100, 224})
        EXPECT_EQ(Text(gradient.ColourFromPosition(entry / 256.0f)), Text(table[entry])) << entry;

    gradient.SetBackgroundPeg(kGreen, 0);
    gradient.SetUseBackground(true);
    const QRgb second = table[1];
    // The background takes the place of the first entry and leaves the others alone.
    table = gradient.BuildColourTable(256);
    EXPECT_EQ(Text(table[0]), Text(kGreen));
    EXPECT_EQ(Text(table[1]), Text(second));
    EXPECT_TRUE(gradient.BuildColourTable(0).empty());
}

TEST(Gradient, AStopAtTheVeryStartShowsThere) {
    CGradient gradient;
    gradient.SetStartPeg(kRed, 0);
    gradient.AddPeg(kBlue, 0.5f, 0);
    const auto before = gradient.BuildColourTable256();
    EXPECT_EQ(Text(before[0]), Text(kRed));
    gradient.AddPeg(kRed, 0, 0);
    // The red stop at 0 covers the start, so its new white must not show in the table.
    gradient.SetStartPeg(kWhite, 0);
    EXPECT_EQ(gradient.BuildColourTable256(), before);
    gradient.AddPeg(kGreen, 0, 0);
    EXPECT_EQ(Text(gradient.BuildColourTable256()[0]), Text(kGreen)) << "the last one counts";
    EXPECT_EQ(Text(gradient.ColourFromPosition(0)), Text(kGreen));
}

TEST(Gradient, ShowsStepsFromTheirMiddle) {
    CGradient gradient;
    gradient.SetMethod(0);
    gradient.SetQuantization(2);
    // With two steps, entries 0 to 127 all show the colour at 0.25, and the others that at 0.75.
    const auto table = gradient.BuildColourTable256();
    EXPECT_EQ(qRed(table[0]), 63);
    EXPECT_EQ(qRed(table[127]), 63);
    EXPECT_EQ(qRed(table[128]), 191);
    EXPECT_EQ(qRed(gradient.ColourFromPosition(1)), 191);  // not beyond the last step
    gradient.SetQuantization(0);
    EXPECT_EQ(gradient.GetQuantization(), 1);
}

TEST(Gradient, KeepsItsStopsInOrder) {
    CGradient gradient;
    EXPECT_EQ(gradient.AddPeg(kBlue, 7, 0), 0);  // held to 1
    // Held to 0, red goes in front of blue and takes over index 0.
    EXPECT_EQ(gradient.AddPeg(kRed, -1, 0), 0);
    EXPECT_EQ(gradient.AddPeg(kGreen, 0.5f, 0), 1);
    EXPECT_EQ(gradient.AddPeg(kCyan, 0.5f, 0), 2);  // equal places keep their order
    const int id = gradient.GetPeg(0).GetId();
    // Moving red from 0 to 0.75 carries it past green and cyan, so its index changes from 0 to 2.
    // Only the id still finds it afterwards.
    EXPECT_EQ(gradient.SetPeg(0, kRed, 0.75f, 3), 2);
    EXPECT_EQ(gradient.IndexFromId(id), 2);
    EXPECT_EQ(gradient.GetPeg(2).method, 3);
    // No stop lies at or before 0.25, so the answer is the start.
    EXPECT_EQ(gradient.IndexFromPos(0.25f), CGradient::kStartPeg);
    EXPECT_EQ(gradient.IndexFromPos(0.8f), 2);

    EXPECT_EQ(gradient.SetPeg(CGradient::kStartPeg, kMagenta, 0.5f, 0), CGradient::kNoPeg);
    // The start cannot be moved: the 0.5 asked for above is not taken over.
    EXPECT_EQ(gradient.GetPeg(CGradient::kStartPeg).position, 0);

    // Nothing is selected: nothing changes.
    const QByteArray before = SerializeGradient(gradient);
    gradient.SetPegMethodAndAlpha(CGradient::kNoPeg, 5, 0);
    gradient.RemovePeg(CGradient::kNoPeg);
    EXPECT_EQ(SerializeGradient(gradient), before);
}

TEST(Gradient, SplitsWhereItIsTold) {
    CGradient gradient;
    gradient.SetStartPeg(kBlack, 1);
    gradient.AddPeg(kRed, 0.25f, 2);
    gradient.AddPeg(kBlue, 0.75f, 3);
    gradient.SetEndPeg(kWhite, 4);
    // The new stop takes the method that rules at its place. Behind the last stop that is the
    // end's method 4, not the 3 of the blue stop, which would give white at 0.875 instead of a
    // mixture.
    const struct {
        float position;
        int index, method;
        QRgb color;
    } cases[] = {{0, 0, 1, kBlack},
                 {0.125f, 0, 1, kBlack},
                 {0.5f, 1, 2, qRgb(127, 0, 127)},
                 {0.875f, 2, 4, qRgb(127, 127, 255)},
                 {1, 2, 4, qRgb(254, 254, 255)}};
    for (const auto& [position, index, method, color] : cases) {
        // Each split works on a copy, so the index does not depend on the cases before.
        CGradient split = gradient;
        EXPECT_EQ(split.Split(position), index) << position;
        EXPECT_EQ(split.GetPegCount(), 3);
        EXPECT_EQ(split.GetPeg(index).method, method) << position;
        EXPECT_EQ(Text(split.GetPeg(index).color), Text(color)) << position;
    }
}

TEST(GradientFile, HoldsTwelveBytesAStop) {
    CGradient gradient;
    gradient.AddPeg(qRgb(10, 20, 30), 0.5f, 7);
    const QByteArray bytes = SerializeGradient(gradient);
    // A head of 40 bytes is followed by the one stop.
    EXPECT_EQ(bytes.size(), 52);
    // The colour is stored as red, blue, green, alpha. Then come the place, 0.5 as a little-endian
    // float, and the method in four bytes.
    EXPECT_EQ(bytes.right(12).toHex(' ').toUpper(), "0A 1E 14 FF 00 00 00 3F 07 00 00 00");

    gradient.AddPeg(qRgba(1, 2, 3, 4), 0.25f, 9);
    gradient.AddPeg(kGreen, 1, 0);
    gradient.SetStartPeg(qRgba(11, 12, 13, 14), 5);
    gradient.SetBackgroundPeg(kCyan, 6);
    gradient.SetUseBackground(true);
    gradient.SetQuantization(12);
    const QTemporaryDir folder;
    const QString path = folder.filePath("a.cip");
    ASSERT_TRUE(SaveGradient(path, gradient).Ok());
    EXPECT_EQ(QFile(path).size(), 76);
    const Result<CGradient> loaded = LoadGradient(path);
    ASSERT_TRUE(loaded.Ok());
    EXPECT_EQ(SerializeGradient(*loaded), SerializeGradient(gradient));
    EXPECT_EQ(loaded->BuildColourTable(300), gradient.BuildColourTable(300));
    // The folder is not there, and saving has to report that.
    EXPECT_FALSE(SaveGradient(folder.filePath("none/a.cip"), gradient).Ok());
}

TEST(GradientFile, RefusesWhatDoesNotFit) {
    CGradient gradient;
    gradient.AddPeg(kRed, 0.5f, 0);
    const QByteArray good = SerializeGradient(gradient);
    QByteArray huge = good;
    // The number of stops stands at offset 36. Times 12 bytes this one makes 24,000,000,000, which
    // overflows 32 bits, so a check of the length must not be fooled by a wrapped product.
    huge.replace(36, 4, QByteArray::fromHex("00943577"));  // 2,000,000,000 stops
    QByteArray negative = good;
    negative.replace(36, 4, QByteArray::fromHex("ffffffff"));
    for (const QByteArray& bytes :
         {QByteArray(), good.left(39), good.left(51), good + '\0', huge, negative}) {
        const Result<CGradient> read = DeserializeGradient(bytes);
        EXPECT_FALSE(read.Ok()) << bytes.size();
        EXPECT_FALSE(read.Reason().isEmpty());
    }
}

TEST(GradientFile, HoldsForeignValuesToTheirRanges) {
    CGradient gradient;
    for (int i = 0; i < 3; ++i) gradient.AddPeg(kRed, 0.5f, 0);
    QByteArray bytes = SerializeGradient(gradient);
    const auto put = [&bytes](int offset, auto value) {
        // The type of the value decides how many bytes are overwritten, so a place has to be
        // passed as a float, not a double.
        memcpy(bytes.data() + offset, &value, sizeof value);
    };
    put(28, 100000);  // steps
    put(32, -7);      // method
    // Stops begin at 40 and take 12 bytes each, with the place 4 and the method 8 bytes in. So 44
    // and 56 are the first two places, and 72 = 40 + 24 + 8 is the third method.
    put(44, 5.0f);    // places of the three stops
    put(56, std::numeric_limits<float>::quiet_NaN());
    put(72, 4711);  // method of the last
    const Result<CGradient> read = DeserializeGradient(bytes);
    ASSERT_TRUE(read.Ok());
    EXPECT_EQ(read->GetQuantization(), CGradient::kMostSteps);
    EXPECT_EQ(read->GetMethod(), 0);
    // 5 is held to 1 and NaN to 0, and the stops are put in order again: the second now comes
    // first, the third follows at 0.5, and the first is last.
    EXPECT_EQ(read->GetPeg(0).position, 0);
    EXPECT_EQ(read->GetPeg(1).method, kGradientMethods - 1);
    EXPECT_EQ(read->GetPeg(2).position, 1);
}
