/*
 * Checks the lookup that turns a screen colour into amounts of four inks: first with tables made
 * up here, then with one of them spoiled, then with the tables the program itself uses. The
 * made-up ones go to a temporary folder, one file for each red, and must be written before a
 * PunColorTables is built on that folder.
 */
#include "core/color/pun_color.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Tables whose entry for a colour is known: every byte is the low byte of its own offset plus the red.
void WriteTables(const QString& folder) {
    for (int red = 0; red < 256; ++red) {
        QByteArray bytes(PunColorTables::kFileSize, '\0');
        for (int i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<char>(i + red);
        QFile file(folder + u"/%1.pun"_s.arg(red));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(bytes);
    }
}

}  // namespace

TEST(PunColor, EntriesAreFoundWhereTheFilesKeepThem) {
    QTemporaryDir folder;
    WriteTables(folder.path());
    const PunColorTables tables(folder.path());
    ASSERT_TRUE(tables.GetStatus());
    // A green has a row of 1025 bytes and a blue has 4 bytes in it. Greens 1 and 2 share row 1;
    // from 2 on the row is the green less one. For 9, 3, 5 the offset is 2 * 1025 + 5 * 4 = 2070,
    // and with the red added the low bytes are 31 to 34.
    const struct {
        int r, g, b, offset;
    } cases[] = {{0, 0, 0, 0},
                 {0, 0, 255, 1020},
                 {0, 1, 0, 1025},
                 {0, 2, 0, 1025},
                 {9, 3, 5, 2 * 1025 + 20},
                 {255, 255, 255, 254 * 1025 + 1020},
                 {128, 100, 3, 99 * 1025 + 12}};
    for (const auto& c : cases) {
        const auto byte = [&](int i) { return static_cast<uint8_t>(c.offset + i + c.r); };
        EXPECT_EQ(tables.At(c.r, c.g, c.b), (InkAmounts{byte(0), byte(1), byte(2), byte(3)}))
            << c.r << ' ' << c.g << ' ' << c.b;
    }
}

TEST(PunColor, AMissingOrShortFileIsNamedAndTheFormulaStandsIn) {
    const struct {
        const char* what;
        bool (*spoil)(QFile&);
    } cases[] = {{"missing", [](QFile& file) { return file.remove(); }},
                 {"short", [](QFile& file) { return file.resize(PunColorTables::kFileSize - 1); }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        QTemporaryDir folder;
        WriteTables(folder.path());
        QFile file(folder.filePath(u"17.pun"_s));
        ASSERT_TRUE(c.spoil(file));
        const PunColorTables tables(folder.path());
        EXPECT_FALSE(tables.GetStatus());
        EXPECT_TRUE(tables.GetStatus().Reason().contains(u"17.pun"_s));
        EXPECT_EQ(tables.At(17, 0, 0), (InkAmounts{0, 17, 17, 238}));
        // The file for red 200 is whole and would give 243 as its first byte, so the 0 shows that
        // one bad file sets all tables aside. By the formula black is 255 - 200 = 55 and yellow
        // 255 - 50 - 55 = 150.
        EXPECT_EQ(tables.At(200, 100, 50), (InkAmounts{0, 100, 150, 55}));
        EXPECT_EQ(tables.At(255, 255, 255), InkAmounts{});
        EXPECT_EQ(tables.At(0, 0, 0), (InkAmounts{0, 0, 0, 255}));
    }
}

// The tables of the build: real ink for real colours.
TEST(PunColor, TheBuildsTablesPrintColoursAsAPressWould) {
    // The formula would pass the checks below as well, so it is the status that proves the tables
    // were read.
    ASSERT_TRUE(PunColorTables::OfThisProgram().GetStatus())
        << PunColorTables::OfThisProgram().GetStatus().Reason().toStdString();
    EXPECT_EQ(LookupPunColor(255, 255, 255), InkAmounts{});
    const InkAmounts red = LookupPunColor(255, 0, 0);
    EXPECT_LT(red.c, 20);
    EXPECT_GT(red.m, 220);
    EXPECT_GT(red.y, 220);
    const InkAmounts cyan = LookupPunColor(0, 255, 255);
    EXPECT_GT(cyan.c, 100);
    EXPECT_LT(cyan.m, 20);
    EXPECT_GT(LookupPunColor(0, 0, 0).k, 200);
}

TEST(PunColor, APictureBecomesItsInks) {
    QImage picture = NewPicture(3, 40, qRgba(200, 100, 50, 3));
    const InkAmounts ink = LookupPunColor(200, 100, 50);
    // The copy shares its pixels until one of the two is written to, so it shows whether the
    // conversion detaches first.
    const QImage before = picture;
    ApplyPunColorToImage(picture);
    // Yellow lies in the red byte and cyan in the blue one; black takes the place of the alpha,
    // whose old 3 is lost.
    EXPECT_EQ(ReadRows(picture)[39][2], qRgba(ink.y, ink.m, ink.c, ink.k));
    EXPECT_EQ(ReadRows(before)[0][0], qRgba(200, 100, 50, 3));
}
