/*
 * Checks that contour files are written in a fixed byte layout, read back to the same curve and
 * refused with a reason when malformed.
 */
#include "core/style/contour.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "core/base/safe_file.h"

TEST(ContourFile, HoldsThePoints) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("a.cpt");
    ASSERT_TRUE(SaveCurveFile(path, {}).Ok());
    // Little-endian 32-bit numbers: the point count 3, the selected index -1, then the coordinates
    // of (0, 0), (128, 128) and (255, 255).
    EXPECT_EQ(*ReadWhole(path),
              QByteArray::fromHex("03000000 ffffffff 00000000 00000000 80000000 80000000 ff000000 ff000000"));
    for (int level = 0; level < 256; ++level) ASSERT_EQ((*LoadCurveFile(path))(level), level);

    ASSERT_TRUE(SaveCurveFile(path, {ControlCurve({{0, 0}, {200, 64}, {260, 260}}), 1}).Ok());
    const Result<Contour> bent = LoadCurveFile(path);
    ASSERT_TRUE(bent.Ok());
    EXPECT_EQ(bent->curve.Points().back(), QPoint(260, 260));
    EXPECT_EQ(bent->selected, 1);
    // A point holds the output in x and the level in y, so {200, 64} maps 64 to about 200.
    EXPECT_NEAR((*bent)(64), 200, 1);
    EXPECT_NEAR((*bent)(128), 233, 3);
}

TEST(ContourFile, IsNotTrusted) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("a.cpt");
    const auto load = [&](const QByteArray& hex) {
        EXPECT_TRUE(WriteSafely(path, QByteArray::fromHex(hex)).Ok());
        return LoadCurveFile(path);
    };
    const QByteArray point = "10000000 10000000";
    // Among these are counts of 1, -1 and 257, a byte too many, and the coordinates 277 and -17,
    // whereas 260 passed above.
    for (const QByteArray& bad : std::vector<QByteArray>{
             "", "01000000 ffffffff" + point, "ffffff7f ffffffff" + point + point, "ffffffff ffffffff",
             "02000000 ffffffff" + point + point + "00", "02000000 ffffffff" + point + "15010000 00000000",
             "02000000 ffffffff" + point + "00000000 efffffff", "01010000 ffffffff" + point.repeated(257)}) {
        const Result<Contour> loaded = load(bad);
        EXPECT_FALSE(loaded.Ok()) << bad.toStdString();
        EXPECT_FALSE(loaded.Reason().isEmpty());
    }
    // A selected index of 1 with two equal points is no error, but it is read as -1.
    const Result<Contour> odd = load("02000000 01000000" + point + point);
    ASSERT_TRUE(odd.Ok());
    EXPECT_EQ(odd->selected, -1);
}
