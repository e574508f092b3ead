/*
 * Saves pictures with SavePicture, SavePictureInColors and SavePackedTiff and checks the result
 * twice: in the bytes of the file, where headers and tags must say what was chosen, and through
 * LoadPicture, where the pixels must come back within a set distance. Failure is tested as closely
 * as success: a save that is refused or runs out of space has to give a reason, keep the old file
 * and leave nothing beside it. The tests on SaveInColors follow profile, ink and policy into the
 * file and back. Each test works in a temporary folder of its own.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QTemporaryDir>
#include <cstdlib>

#include "core/base/safe_file.h"
#include "core/color/icc_transform.h"
#include "core/file/load_picture.h"
#include "core/file/other_program.h"
#include "core/file/packed_tiff.h"
#include "core/file/save_picture.h"
#include "core/file/tiff_tree.h"
#include "core/picture/picture.h"
#include "core/picture/picture_memory.h"
#include "core/process_memory.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Saves and returns the whole file. A failed save is recorded with its reason, but the test goes
// on.
QByteArray Saved(const QImage& picture, const QString& path, const SaveOptions& options) {
    const Status status = SavePicture(picture, path, options);
    EXPECT_TRUE(status) << status.Reason().toStdString();
    return *ReadWhole(path);
}

// Reads `count` bytes from `at`, lowest first: 46 00 00 00 gives 70. With four bytes the result is
// an int, so it suits values below 2^31.
int Little(const QByteArray& bytes, int at, int count) {
    int value = 0;
    for (int i = 0; i < count; ++i) value |= uchar(bytes[at + i]) << (8 * i);
    return value;
}

// The value of a tag in the first directory, or 0 if the file has none.
quint32 TiffNumber(const QString& path, int tag) {
    QFile file(path);
    EXPECT_TRUE(file.open(QFile::ReadOnly));
    const TiffTree tree(file);
    return tree.Directories().isEmpty() ? 0 : tree.Directories().first().Number(tag);
}

constexpr int kTiffCompression = 259;
constexpr int kTiffPhotometric = 262;

}  // namespace

TEST(Save, BitmapHeadersSayWhatWasChosen) {
    const QTemporaryDir folder;
    for (const BmpOptions& options : {BmpOptions{4}, BmpOptions{8}, BmpOptions{16}, BmpOptions{24},
                                      BmpOptions{32}, BmpOptions{8, true}}) {
        const QByteArray file =
            Saved(Photo(), folder.filePath(u"a.bmp"_s), {.format = SaveFormat::Bmp, .bmp = options});
        // Fixed places in a BMP: 2 holds the file size, 10 the start of the pixels, 28 the bits
        // per pixel, 30 the compression and 34 the size of the pixel data. The last must equal
        // what follows the start of the pixels.
        EXPECT_EQ(Little(file, 28, 2), options.bits);
        EXPECT_EQ(Little(file, 2, 4), file.size());
        EXPECT_EQ(Little(file, 34, 4), file.size() - Little(file, 10, 4));
        // 1 is the run-length packing of 8-bit pixels and 0 is none. The field is not checked for
        // 16 bits.
        if (options.bits != 16) {
            EXPECT_EQ(Little(file, 30, 4), options.rle ? 1 : 0) << options.bits;
        }
        // Sixteen colours are few; what is packed must come back as what was not.
        const auto loaded = LoadPicture(folder.filePath(u"a.bmp"_s));
        ASSERT_TRUE(loaded) << options.bits << loaded.Reason().toStdString();
        EXPECT_LE(Distance(loaded->picture, Photo()), options.bits == 4    ? 80
                                                      : options.bits <= 16 ? 32
                                                                           : 0)
            << options.bits << options.rle;
    }
}

TEST(Save, JpegLevelsAreTheirQuantisers) {
    const QTemporaryDir folder;
    // Level, and the first number of the first quantiser table: the higher the level, the finer
    // the steps, down to 1 at level 12.
    const std::pair<int, int> cases[] = {{2, 80}, {4, 32}, {6, 16}, {8, 8}, {12, 1}};
    for (const auto& [level, quantiser] : cases) {
        const QByteArray file =
            Saved(Photo(), folder.filePath(u"a.jpg"_s), {.format = SaveFormat::Jpeg, .jpeg = {level}});
        const qsizetype table = file.indexOf("\xff\xdb");
        ASSERT_GT(table, 0);
        // The table starts after the 2-byte marker, 2 bytes of length and 1 byte that names the
        // table, hence + 5.
        EXPECT_EQ(uchar(file[table + 5]), quantiser) << level;
    }
}

TEST(Save, TiffPackingsAreTheirNumbers) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"a.tif"_s);
    // The right-hand numbers are the values of the Compression tag. Default has to give the same
    // one as Lzw.
    const std::pair<TiffPacking, quint32> cases[] = {
        {TiffPacking::Default, 5},     {TiffPacking::None, 1},         {TiffPacking::PackBits, 32773},
        {TiffPacking::Deflate, 32946}, {TiffPacking::AdobeDeflate, 8}, {TiffPacking::Lzw, 5},
        {TiffPacking::Jpeg, 7}};
    for (const auto& [packing, number] : cases) {
        Saved(Photo(), path, {.format = SaveFormat::Tiff, .tiff = {packing}});
        EXPECT_EQ(TiffNumber(path, kTiffCompression), number);
        // All packings but JPEG must return the very same pixels.
        EXPECT_LE(Distance(LoadPicture(path)->picture, Photo()), packing == TiffPacking::Jpeg ? 12 : 0)
            << number;
    }
}

TEST(Save, JpegInATiffIsRefusedForWhatItCannotHold) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"a.tif"_s);
    const SaveOptions options{.format = SaveFormat::Tiff, .tiff = {TiffPacking::Jpeg}};
    QImage picture = Photo();
    // The `true` asks for inks, which a JPEG inside a TIFF is not to hold; the reason must say so.
    EXPECT_TRUE(SavePictureInColors(picture, path, options, {DefaultColorSettings(), {}, true})
                    .Reason()
                    .contains(u"CMYK"_s));
    // One pixel with alpha 254, in the last corner, is enough to count as transparent. A check
    // that stops early or rounds would miss it.
    picture.setPixel(63, 63, 0xfe000000);
    EXPECT_TRUE(SavePicture(picture, path, options).Reason().contains(u"透明"_s));
    // Both refusals must come without creating a file.
    EXPECT_FALSE(QFile::exists(path));
}

TEST(Save, EveryFormatComesBack) {
    const QTemporaryDir folder;
    struct Case {
        SaveFormat format;
        QString extension;
        int most;  // how far a colour may be off
        bool keepsAlpha;
    };
    // Formats that keep no alpha are compared with the picture on white, the others with the one
    // whose clear pixels are 0.
    const Case cases[] = {{SaveFormat::Bmp, u"bmp"_s, 0, false},  {SaveFormat::Jpeg, u"jpeg"_s, 40, false},
                          {SaveFormat::Tiff, u"tif"_s, 0, true},  {SaveFormat::Png, u"png"_s, 0, true},
                          {SaveFormat::Ico, u"ico"_s, 0, true},   {SaveFormat::Exr, u"exr"_s, 0, false},
                          {SaveFormat::Hdr, u"hdr"_s, 1, false},  {SaveFormat::J2k, u"j2k"_s, 24, false},
                          {SaveFormat::Jp2, u"jp2"_s, 24, false}, {SaveFormat::Pnm, u"pnm"_s, 0, false},
                          {SaveFormat::Tga, u"tga"_s, 0, true}};
    // The 16 columns on the left are clear but still carry a colour. That colour must not turn up
    // in any file: it becomes white where alpha is lost and 0 where alpha is kept.
    QImage picture = Photo();
    for (int i = 0; i < 64 * 64; ++i)
        if (i % 64 < 16) picture.setPixel(i % 64, i / 64, qRgba(200, 40, 10, 0));
    QImage onWhite = Photo();
    for (int i = 0; i < 64 * 64; ++i)
        if (i % 64 < 16) onWhite.setPixel(i % 64, i / 64, 0xffffffff);
    QImage shown = onWhite;  // nobody else reads what was rubbed out
    for (int i = 0; i < 64 * 64; ++i)
        if (i % 64 < 16) shown.setPixel(i % 64, i / 64, 0);
    picture.setDotsPerMeterX(11811);
    picture.setDotsPerMeterY(11811);

    for (const Case& c : cases) {
        const QString path = folder.filePath(u"a."_s + c.extension);
        Saved(picture, path, {.format = c.format});
        const auto loaded = LoadPicture(path);
        ASSERT_TRUE(loaded) << c.extension.toStdString() << loaded.Reason().toStdString();
        EXPECT_LE(Distance(loaded->picture, c.keepsAlpha ? shown : onWhite), c.most)
            << c.extension.toStdString();
        EXPECT_EQ(loaded->fileSize, picture.size());
        if (c.format == SaveFormat::Jpeg || c.format == SaveFormat::Png || c.format == SaveFormat::Tiff) {
            // 60 dots per metre are about 1.5 an inch, which leaves room for formats that store
            // whole dots per inch or centimetre.
            EXPECT_NEAR(loaded->picture.dotsPerMeterX(), 11811, 60) << c.extension.toStdString();
        }
    }
    // Each case has an extension of its own, so there must be as many files as cases. Hidden
    // entries are counted too, which would reveal a temporary file left behind.
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden).size(), qsizetype(std::size(cases)))
        << "nothing is left beside the files";
}

TEST(Save, OneCopyOfThePictureIsEnough) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizer brings a memory of its own";
#endif
    const QTemporaryDir folder;
    // 8000 x 2500 pixels of 4 bytes.
    QImage picture = NewPicture(8000, 2500, ~0u);  // 80 MB
    // One clear pixel, so that the picture is not wholly opaque.
    picture.setPixel(9, 9, qRgba(200, 40, 10, 0));
    DropSpareImages();
    // The picture is made and spare images are dropped before the limit begins; the limit then
    // lasts until the end of the test and so covers the whole save.
    const AddressLimit tight(140);
    const Status saved = SavePicture(picture, folder.filePath(u"a.tif"_s), {.format = SaveFormat::Tiff});
    EXPECT_TRUE(saved) << saved.Reason().toStdString();
}

TEST(Save, SizesThatAFormatCannotHoldAreRefusedWithAReason) {
    const QTemporaryDir folder;
    struct Case {
        SaveFormat format;
        QSize size;
        bool fits;
    };
    // For an icon the sides 16 and 128 still fit, while 15 and 129 do not. 32 x 64 is refused
    // although both sides lie in between. For JPEG 2000, 32 x 32 fits and 32 x 31 does not.
    const Case cases[] = {{SaveFormat::Ico, {16, 16}, true},   {SaveFormat::Ico, {128, 128}, true},
                          {SaveFormat::Ico, {15, 15}, false},  {SaveFormat::Ico, {129, 129}, false},
                          {SaveFormat::Ico, {40, 200}, false}, {SaveFormat::Ico, {32, 64}, false},
                          {SaveFormat::J2k, {32, 32}, true},   {SaveFormat::Jp2, {32, 31}, false},
                          {SaveFormat::Png, {1, 1}, true}};
    for (const Case& c : cases) {
        const QString path = folder.filePath(u"old"_s);
        // An old file is put there first, so that a refusal can be seen to leave it alone.
        ASSERT_TRUE(WriteSafely(path, QByteArray("what was there")));
        const Status status = SavePicture(Photo(c.size.width(), c.size.height()), path, {.format = c.format});
        EXPECT_EQ(status.Ok(), c.fits) << int(c.format) << ' ' << c.size.width();
        // A save that fits has replaced the old text, so the checks below are for refusals only.
        if (c.fits) continue;
        EXPECT_FALSE(status.Reason().isEmpty());
        EXPECT_EQ(*ReadWhole(path), "what was there");
    }
}

TEST(Save, AFailedWriteLeavesTheOldFile) {
    const QTemporaryDir folder;
    EXPECT_FALSE(SavePicture(Photo(), folder.filePath(u"no such folder/a.png"_s), {}));

    // As on a full disk: every file ends after 500 bytes.
    QImage noise = NewPicture(64, 64);
    // The product wraps round in 32 bits and scatters the colours, so that packing cannot squeeze
    // the picture below the 500 bytes. The upper byte is set to keep every pixel opaque.
    for (int i = 0; i < 64 * 64; ++i) noise.setPixel(i % 64, i / 64, 0xff000000 | i * i * 2654435761u);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Writing past the limit raises this signal, which would end the process. When it is ignored,
    // the write fails with an error that the save can report.
    signal(SIGXFSZ, SIG_IGN);
    std::vector<std::function<Status(const QString&)>> saves;
    // Runs through the numbers of the formats from 0 to Tga. At 64 x 64 the picture meets the size
    // rules of icons and JPEG 2000, so the failure comes from writing.
    for (int format = 0; format <= int(SaveFormat::Tga); ++format)
        saves.push_back(
            [&, format](const QString& path) { return SavePicture(noise, path, {SaveFormat(format)}); });
    for (const SaveFormat format : {SaveFormat::Tiff, SaveFormat::Jpeg})
        saves.push_back([&, format](const QString& path) {
            // GetStatus drops the value, so that these saves fit the same list as the others.
            return SavePictureInColors(noise, path, {format}, {DefaultColorSettings(), {}, true}).GetStatus();
        });
    // Written to another name beside `path`; the count at the end shows that it leaves no file
    // either.
    saves.push_back([&](const QString& path) { return SavePackedTiff(noise, path + u"-history"_s); });
    const QString path = folder.filePath(u"old"_s);
    ASSERT_TRUE(WriteSafely(path, QByteArray("what was there")));
    for (const auto& save : saves) {
        // Only the soft limit is lowered. The hard one stays as it was, or the limit could not be
        // raised again.
        const rlimit little{500, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &little);
        const Status status = save(path);
        // Put back before anything is checked: the limit holds for the whole process, including a
        // test log that goes to a file, and the next round needs it gone.
        setrlimit(RLIMIT_FSIZE, &before);
        // The reason must say that the disk is full, in the words that the user reads.
        EXPECT_TRUE(status.Reason().contains(u"磁盘已满"_s))
            << &save - saves.data() << status.Reason().toStdString();
        EXPECT_EQ(*ReadWhole(path), "what was there");
    }
    // Only the old file remains, with no temporary one, hidden or not.
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden).size(), 1);
}

TEST(SaveInColors, InksReadBackAsTheColoursTheyWere) {
    const QTemporaryDir folder;
    const QImage red = NewPicture(64, 64, 0xffff0000);
    // The CMYK policy must not matter here: under each of them the file holds inks and a profile.
    for (const int policy : {kPolicyOff, kPolicyKeepEmbedded, kPolicyConvertToWorking}) {
        SaveColors colors{DefaultColorSettings(), {}, true};
        colors.settings.m_nCmykPolicy = policy;
        const QString path = folder.filePath(u"a.tif"_s);
        ASSERT_TRUE(SavePictureInColors(red, path, {.format = SaveFormat::Tiff}, colors));
        // 5 stands for separated colours, that is, inks.
        EXPECT_EQ(TiffNumber(path, kTiffPhotometric), 5u);
        const auto loaded = LoadPicture(path);
        ASSERT_TRUE(loaded);
        EXPECT_TRUE(loaded->isCmyk);
        EXPECT_FALSE(loaded->iccProfile.isEmpty());
        const QRgb back = loaded->picture.pixel(30, 30);
        // The bounds are wide because inks cannot print a full RGB red; it only has to be plainly
        // red.
        EXPECT_TRUE(qRed(back) > 180 && qGreen(back) < 90 && qBlue(back) < 90) << std::hex << back;
    }

    const SaveColors colors{DefaultColorSettings(), {}, true};
    const QString path = folder.filePath(u"a.jpg"_s);
    QImage half = NewPicture(64, 64, 0xffc86432);
    // The upper 32 rows are clear and the lower 32 keep the colour.
    for (int i = 0; i < 64 * 32; ++i) half.setPixel(i % 64, i / 64, 0);
    for (const auto& [picture, color] : {std::pair(red, 0xffff0000), std::pair(half, 0xffc86432)}) {
        ASSERT_TRUE(SavePictureInColors(picture, path, {.format = SaveFormat::Jpeg, .jpeg = {12}}, colors));
        const QByteArray file = *ReadWhole(path);
        const qsizetype frame = file.indexOf("\xff\xc0");
        ASSERT_GT(frame, 0);
        // Behind the marker come 2 bytes of length, 1 of precision, 2 of height and 2 of width,
        // then the number of components: four inks.
        EXPECT_EQ(file[frame + 9], 4) << "components";
        const auto loaded = LoadPicture(path);
        ASSERT_TRUE(loaded);
        EXPECT_TRUE(loaded->isCmyk);
        // Row 60 lies in the coloured half of `half`, so one place serves both pictures.
        EXPECT_LE(Distance(loaded->picture.pixel(30, 60), color), 2);
    }
    // The loop ended with `half`, so that is what the file holds. Row 4 was clear there and must
    // read as white, with no ink.
    EXPECT_LE(Distance(LoadPicture(path)->picture.pixel(30, 4), 0xffffffff), 2) << "nothing is paper";
    // PNG has no inks, so the save must fail and not quietly turn to RGB.
    EXPECT_FALSE(SavePictureInColors(red, folder.filePath(u"a.png"_s), {.format = SaveFormat::Png}, colors));
}

TEST(SaveInColors, ThePolicyDecidesOnProfileAndColours) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"a.png"_s);
    // The other profiles are looked for in the folder of the default one.
    const QString wide = QFileInfo(DefaultColorSettings().m_strRgbProfile).path() + u"/WideGamutRGB.icc"_s;
    const QByteArray own = *ReadWhole(QFileInfo(wide).path() + u"/AdobeRGB1998.icc"_s);
    ASSERT_FALSE(own.isEmpty());
    const QImage green = NewPicture(40, 40, 0xff00ff00);
    const QByteArray working = *ReadWhole(wide);
    struct Case {
        ProfilePolicy policy;
        bool embed;
        QByteArray embedded;  // in the file that the picture came from
        QByteArray profile;   // found in the new one
        bool sameColors;
    };
    // With the policy off or set to keep, the picture's own profile is embedded if that is asked
    // for, and the working profile takes its place if there is none. Converting changes the
    // colours and writes the working profile even where `embed` is false, since the new numbers
    // mean nothing without it.
    const Case cases[] = {{kPolicyOff, false, own, {}, true},
                          {kPolicyOff, true, own, own, true},
                          {kPolicyOff, true, {}, working, true},
                          {kPolicyKeepEmbedded, true, own, own, true},
                          {kPolicyConvertToWorking, true, own, working, false},
                          {kPolicyConvertToWorking, false, own, working, false}};
    for (const Case& c : cases) {
        // In order: settings, embedded profile, inks, and whether to embed a profile.
        SaveColors colors{DefaultColorSettings(), c.embedded, false, c.embed};
        colors.settings.m_strRgbProfile = wide;
        colors.settings.m_nRgbPolicy = c.policy;
        const auto saved = SavePictureInColors(green, path, {.format = SaveFormat::Png}, colors);
        // The value of a successful save is a notice for the user; empty means that there is
        // nothing to tell.
        ASSERT_TRUE(saved && saved->isEmpty());
        const auto loaded = LoadPicture(path);
        EXPECT_EQ(loaded->iccProfile, c.profile) << c.policy;
        // Both sides are truth values: the pixel has to stay the same in some cases and has to
        // change in the others.
        EXPECT_EQ(loaded->picture.pixel(3, 3) == green.pixel(3, 3), c.sameColors) << c.policy;
    }

    // A working profile that is gone does not stop a save, but the user hears of it.
    SaveColors colors{DefaultColorSettings()};
    colors.settings.m_strRgbProfile = u"/gone.icc"_s;
    colors.settings.m_nRgbPolicy = kPolicyConvertToWorking;
    const auto saved = SavePictureInColors(green, path, {.format = SaveFormat::Png}, colors);
    ASSERT_TRUE(saved);
    EXPECT_FALSE(saved->isEmpty());
    // Without a profile to convert to, the numbers must be saved as they were.
    EXPECT_EQ(LoadPicture(path)->picture.pixel(3, 3), green.pixel(3, 3));
}

TEST(SaveInColors, AProfileThatAFileCannotHoldStopsNoSave) {
    const QTemporaryDir folder;
    const QImage green = NewPicture(40, 40, 0xff00ff00);
    const QByteArray sound = *ReadWhole(DefaultColorSettings().m_strRgbProfile);
    // Where the header of an ICC profile keeps its white, the first of three numbers of 4 bytes.
    constexpr int kWhiteAt = 68;
    // Replaces that first number in a copy: 0xf351 / 65536 is about 0.9505, where a usual profile
    // has 0.9642. PNG must turn this profile down, while TIFF and JPEG take it.
    const QByteArray otherWhite = QByteArray(sound).replace(kWhiteAt, 4, QByteArray::fromHex("0000f351"));
    // 17 MiB of zeros. A JPEG splits a profile into at most 255 pieces of 65519 bytes, about 16.7
    // million in all, so this one does not fit.
    const QByteArray large = sound + QByteArray(17 << 20, 0);
    struct Case {
        SaveFormat format;
        QString name;
        QByteArray profile;
        bool fits;
    };
    const Case cases[] = {{SaveFormat::Png, u"a.png"_s, sound, true},
                          {SaveFormat::Png, u"a.png"_s, otherWhite, false},
                          {SaveFormat::Tiff, u"a.tif"_s, otherWhite, true},
                          {SaveFormat::Jpeg, u"a.jpg"_s, otherWhite, true},
                          {SaveFormat::Jpeg, u"a.jpg"_s, large, false}};
    for (const Case& c : cases) {
        const QString path = folder.filePath(c.name);
        SCOPED_TRACE(testing::Message() << c.name.toStdString() << ' ' << c.profile.size());
        const auto saved = SavePictureInColors(green, path, {.format = c.format},
                                               {DefaultColorSettings(), c.profile, false, true});
        ASSERT_TRUE(saved) << saved.Reason().toStdString();
        // The save succeeds either way; a notice appears just when the profile had to be left out.
        EXPECT_EQ(saved->isEmpty(), c.fits);
        // Compared as a truth value, so that a failure does not print the bytes of a profile.
        EXPECT_TRUE(LoadPicture(path)->iccProfile == (c.fits ? c.profile : QByteArray()));
    }

    // Without the profile that they would be converted to, the colours stay.
    const QString working = folder.filePath(u"working.icc"_s), path = folder.filePath(u"b.png"_s);
    const QString wide = QFileInfo(DefaultColorSettings().m_strRgbProfile).path() + u"/WideGamutRGB.icc"_s;
    // The working profile gets the same altered white, so a PNG cannot hold it. Converting the
    // colours and then leaving out the profile would make them look different, so neither may
    // happen.
    ASSERT_TRUE(WriteSafely(working, ReadWhole(wide)->replace(kWhiteAt, 4, QByteArray::fromHex("0000f351"))));
    SaveColors colors{DefaultColorSettings()};
    colors.settings.m_strRgbProfile = working;
    colors.settings.m_nRgbPolicy = kPolicyConvertToWorking;
    const auto saved = SavePictureInColors(green, path, {.format = SaveFormat::Png}, colors);
    ASSERT_TRUE(saved) << saved.Reason().toStdString();
    EXPECT_FALSE(saved->isEmpty());
    EXPECT_EQ(LoadPicture(path)->picture.pixel(3, 3), green.pixel(3, 3));
}

TEST(SaveInColors, ColoursDoNotDrainFromSaveToSave) {
    const QTemporaryDir folder;
    SaveColors colors{DefaultColorSettings()};
    colors.settings.m_strRgbProfile =
        QFileInfo(colors.settings.m_strRgbProfile).path() + u"/WideGamutRGB.icc"_s;
    colors.settings.m_nRgbPolicy = kPolicyConvertToWorking;
    colors.settings.m_bSaveProfileSeparately = false;
    for (const auto& [name, format] : {std::pair(u"a.png"_s, SaveFormat::Png),
                                       {u"a.tif"_s, SaveFormat::Tiff},
                                       {u"a.jpg"_s, SaveFormat::Jpeg},
                                       {u"a.bmp"_s, SaveFormat::Bmp},
                                       {u"a.hdr"_s, SaveFormat::Hdr}}) {
        QImage picture = NewPicture(40, 40, qRgb(200, 60, 40));
        // Each round saves what the last one loaded, so small losses add up. The 3 allowed below
        // is for all four rounds together, not for each.
        for (int round = 0; round < 4; ++round) {
            ASSERT_TRUE(SavePictureInColors(picture, folder.filePath(name), {.format = format, .jpeg = {12}},
                                            colors));
            QString notice;
            // Loaded with the same settings as it was saved, so that the way back undoes the
            // conversion to the working profile.
            picture = LoadPictureInColors(folder.filePath(name), colors.settings, notice)->picture;
        }
        EXPECT_LE(Distance(picture.pixel(9, 9), qRgb(200, 60, 40)), 3) << name.toStdString();
    }
}
