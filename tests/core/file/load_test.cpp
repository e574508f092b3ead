/*
 * Loads files of many formats and checks the pixels, the sizes, the profile, and the reason or
 * notice given when something is wrong. Most tests save a known picture or build a file in memory,
 * then cut or change its bytes and load the result. The fixture's temporary folder holds these
 * files and is also the user's data folder, so kept profiles land there. The last test calls the
 * raw decoder directly, in this process.
 */
#include <gtest/gtest.h>

#include <QBuffer>
#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <random>

#include "core/base/folders.h"
#include "core/base/safe_file.h"
#include "core/color/icc_transform.h"
#include "core/file/file_types.h"
#include "core/file/jpeg_errors.h"
#include "core/file/jpeg_writer.h"
#include "core/file/load_picture.h"
#include "core/file/raw_file.h"
#include "core/file/raw_preview.h"
#include "core/file/save_picture.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Members are built before the constructor's body runs, so the folder exists when its path is put
// into the environment. Each test starts with an empty one.
struct Load : ::testing::Test {
    // The profiles of opened pictures are kept in the user's folder.
    Load() { qputenv("XDG_DATA_HOME", folder.path().toUtf8()); }

    // Opening for writing empties an older file of the same name, so loops can use one name again.
    // The file is closed on return, and the bytes can then be read by path.
    QString File(const QString& name, const QByteArray& bytes) {
        const QString path = folder.filePath(name);
        QFile file(path);
        EXPECT_TRUE(file.open(QFile::WriteOnly));
        file.write(bytes);
        return path;
    }
    QTemporaryDir folder;
};

// Noise, so that no packing makes a file small.
QImage Noise(int width = 64, int height = 64) {
    QImage picture = NewPicture(width, height);
    // The fixed seed gives the same noise in every run, so that a failure can be repeated.
    std::minstd_rand random(1);
    // Fills row by row: in a picture 64 wide, number 65 falls on (1, 1). The upper byte is forced
    // to ff to make each pixel opaque.
    for (int i = 0; i < width * height; ++i) picture.setPixel(i % width, i / width, 0xff000000 | random());
    return picture;
}

// Packs with libjpeg directly, so that a test can choose how the file is built through its
// settings.
QByteArray JpegOf(const QImage& picture, void (*choose)(j_compress_ptr)) {
    jpeg_error_mgr errors;
    // The error handler must be in place before the compressor is created, since that step can
    // already report errors.
    jpeg_compress_struct jpeg{.err = jpeg_std_error(&errors)};
    jpeg_create_compress(&jpeg);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    // libjpeg allocates the buffer and may replace it as it grows, so pointer and size hold only
    // after the finish. The buffer is then the caller's to free, once it has been copied.
    jpeg_mem_dest(&jpeg, &bytes, &size);
    jpeg.image_width = picture.width();
    jpeg.image_height = picture.height();
    jpeg.input_components = 4;
    // Four bytes a pixel in the order blue, green, red and one ignored, as a 32-bit QImage lies in
    // memory on a little-endian machine.
    jpeg.in_color_space = JCS_EXT_BGRX;
    jpeg_set_defaults(&jpeg);
    // Has to come after the defaults, which would overwrite the choice, and before the start,
    // which writes it into the file.
    choose(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    for (int y = 0; y < picture.height(); ++y) {
        // The interface asks for a writable row, though compressing only reads from it.
        auto* row = const_cast<JSAMPROW>(picture.constScanLine(y));
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    const QByteArray file(reinterpret_cast<const char*>(bytes), qsizetype(size));
    std::free(bytes);
    return file;
}

}  // namespace

TEST_F(Load, DamagedAndUnknownFilesGiveAReason) {
    struct Case {
        QString name;
        QByteArray bytes;
    };
    QList<Case> cases{
        {u"empty.png"_s, {}},    {u"text.jpg"_s, "no picture at all"}, {u"text.cr2"_s, "no picture at all"},
        {u"note.txt"_s, "text"}, {u"noextension"_s, "text"},           {u"dot."_s, "text"}};
    const std::pair<SaveFormat, QString> formats[] = {
        {SaveFormat::Bmp, u"bmp"_s}, {SaveFormat::Jpeg, u"jpg"_s}, {SaveFormat::Tiff, u"tif"_s},
        {SaveFormat::Png, u"png"_s}, {SaveFormat::Exr, u"exr"_s},  {SaveFormat::Jp2, u"jp2"_s},
        {SaveFormat::Pnm, u"ppm"_s}, {SaveFormat::Tga, u"tga"_s},  {SaveFormat::Ico, u"ico"_s},
        {SaveFormat::Hdr, u"hdr"_s}};
    for (const auto& [format, extension] : formats) {
        const QString path = folder.filePath(u"whole."_s + extension);
        ASSERT_TRUE(SavePicture(Noise(), path, {.format = format}));
        const QByteArray whole = *ReadWhole(path);
        EXPECT_TRUE(LoadPicture(path));
        // At 1 percent little more than a header can be left; at 50 the header is whole and the
        // pixels run out.
        for (const int percent : {1, 50})
            cases << Case{u"part."_s + extension, whole.left(whole.size() * percent / 100)};
    }
    // The longer header of newer programs.
    QByteArray bitmap = *ReadWhole(folder.filePath(u"whole.bmp"_s));
    // 14 bytes of file header and 40 of picture header end at 54. With 84 more, the picture header
    // has 124 bytes and the pixels begin at 138. Both numbers fit into the lowest byte of their
    // fields, so one byte each is enough to change.
    bitmap.insert(54, QByteArray(84, 0));
    bitmap[10] = char(54 + 84);
    bitmap[14] = char(40 + 84);
    EXPECT_TRUE(LoadPicture(File(u"newer.bmp"_s, bitmap)));
    cases << Case{u"part.bmp"_s, bitmap.left(bitmap.size() / 2)};

    for (const Case& c : cases) {
        const auto loaded = LoadPicture(File(c.name, c.bytes));
        EXPECT_FALSE(loaded) << c.name.toStdString() << ' ' << c.bytes.size();
        EXPECT_FALSE(loaded.Reason().isEmpty());
    }
    // Neither a missing file nor a folder can be read as a picture.
    EXPECT_FALSE(LoadPicture(folder.filePath(u"missing.png"_s)));
    EXPECT_FALSE(LoadPicture(folder.path()));
}

TEST_F(Load, WhatIsLeftOfAJpegOpensAsADocument) {
    // Plain at its end, like something that lies on white paper.
    QImage picture = Noise();
    // Whitens rows 32 to 63. A plain area packs into few bytes, so what is cut from the end
    // belongs to it and not to the noise above.
    for (int i = 32 * 64; i < 64 * 64; ++i) picture.setPixel(i % 64, i / 64, 0xffffffff);
    const QString lost = u"文件的末尾已经丢失，图像不完整。"_s;
    // Returns only the top eight rows, which the loss must not touch. LoadPicture has no way to
    // pass on a notice, so it must refuse each file for which one is expected.
    const auto opens = [&](const QByteArray& bytes, const QString& expected) {
        const QString path = File(u"a.jpg"_s, bytes);
        QString notice;
        const auto loaded = LoadPictureInColors(path, DefaultColorSettings(), notice);
        EXPECT_EQ(notice.toStdString(), expected.toStdString());
        EXPECT_EQ(LoadPicture(path).Ok(), expected.isEmpty()) << "it could tell nobody";
        return loaded ? loaded->picture.copy(0, 0, 64, 8) : QImage();
    };
    // Three scans with one plane each, and all 64 coefficients in each of them. Being static, the
    // table can be used by a lambda without captures, as a plain function pointer requires.
    static constexpr jpeg_scan_info kPlanes[] = {{1, {0}, 0, 63}, {1, {1}, 0, 63}, {1, {2}, 0, 63}};
    struct Kind {
        const char* name;
        void (*choose)(j_compress_ptr);
        // The notice expected when only the mark at the end is missing; empty where the data show
        // that they are complete.
        QString withoutMark = {};
    };
    const Kind kinds[] = {
        {"usual", [](j_compress_ptr) {}},
        {"with restart marks", [](j_compress_ptr jpeg) { jpeg->restart_in_rows = 1; }},
        {"progressive", jpeg_simple_progression},
        {"plane by plane", [](j_compress_ptr jpeg) { jpeg->scan_info = kPlanes, jpeg->num_scans = 3; }},
        // Such codes never run out, so nobody knows that nothing else is missing.
        {"arithmetic", [](j_compress_ptr jpeg) { jpeg->arith_code = TRUE; }, lost}};
    for (const auto& [name, choose, withoutMark] : kinds) {
        SCOPED_TRACE(name);
        const QByteArray file = JpegOf(picture, choose);
        const QImage whole = opens(file, {});
        // The last two bytes are the end mark alone; the 30 bytes of the next check take packed
        // data with them.
        EXPECT_TRUE(opens(file.chopped(2), withoutMark) == whole);
        EXPECT_TRUE(opens(file.chopped(30), lost) == whole);
        // Between two scans libjpeg misses nothing.
        const qsizetype lastScan = file.lastIndexOf("\xff\xda");
        // Only files with several scans have a last one that differs from the first. Whole planes
        // or refinements are then missing, so the notice is checked and the pixels are not.
        if (lastScan > file.indexOf("\xff\xda")) opens(file.left(lastScan), lost);
    }

    ASSERT_TRUE(SaveJpeg(picture, folder.filePath(u"inks.jpg"_s), 90));
    EXPECT_FALSE(opens(ReadWhole(folder.filePath(u"inks.jpg"_s))->chopped(30), lost).isNull());
    QByteArray profile = IccProfile::Srgb().Bytes();
    profile[profile.indexOf("rXYZ")] = 'x';
    ASSERT_TRUE(SaveRgbJpeg(picture, folder.filePath(u"profile.jpg"_s), 90, profile));
    // Both troubles have to be told in one notice, the lost end first.
    opens(ReadWhole(folder.filePath(u"profile.jpg"_s))->chopped(30),
          lost + u"图像中的配置文件已损坏，打开时没有使用它。"_s);
}

TEST_F(Load, RowsThatAreTooLongAreRefused) {
    // A picture of layers, 60 × 2 in one grey, with each row packed as one repeated byte.
    const auto file = [](char repeats, int rows) {
        // A count byte below zero, n, repeats the next byte 1 - n times: for 60 it is -59. 'M' is
        // 77, the grey expected below.
        const QByteArray row = QByteArray(1, char(1 - repeats)) + 'M';
        // The lengths are given because the texts contain zero bytes, at which they would
        // otherwise end.
        return QByteArray("8BPS\0\1\0\0\0\0\0\0\0\1\0\0\0\2\0\0\0\x3c\0\x8\0\1", 26) + QByteArray(12, 0) +
               QByteArray("\0\1\0\2\0\2", 6) + row.repeated(rows);
    };
    // The sound file has to open first, or the two refusals would prove nothing: one has rows of
    // 100 in a width of 60, the other lacks its second row.
    const auto whole = LoadPicture(File(u"a.psd"_s, file(60, 2)));
    ASSERT_TRUE(whole) << whole.Reason().toStdString();
    EXPECT_EQ(whole->picture.pixel(59, 1), qRgb(77, 77, 77));
    EXPECT_FALSE(LoadPicture(File(u"a.psd"_s, file(100, 2))));
    EXPECT_FALSE(LoadPicture(File(u"a.psd"_s, file(60, 1))));
}

TEST_F(Load, TheContentCountsAndTheCaseOfTheNameDoesNot) {
    const QString path = folder.filePath(u"photo.png"_s);
    ASSERT_TRUE(SavePicture(Noise(), path, {.format = SaveFormat::Png}));
    // The bytes are a PNG under a JPEG's name, so going by the extension would fail.
    EXPECT_TRUE(LoadPicture(File(u"photo.JPG"_s, *ReadWhole(path))));
    for (const QString& name : {u"a.TIF"_s, u"a.tiff"_s, u"a.Cr2"_s, u"a.wbm"_s})
        EXPECT_TRUE(IsPictureFile(name));
    EXPECT_FALSE(IsPictureFile(u"a.txt"_s));
}

TEST_F(Load, SixteenBitsBecomeEightWithoutAnotherTone) {
    for (const QImage::Format format :
         {QImage::Format_Grayscale16, QImage::Format_RGBX64, QImage::Format_RGBA64}) {
        QImage deep(20, 20, format);
        // 128 × 257 is 0x8080, the exact 16-bit counterpart of the 8-bit 128, so the result must
        // be 0x80 with no rounding allowed for.
        deep.fill(QColor::fromRgba64(qRgba64(128 * 257, 128 * 257, 128 * 257, 0xffff)));
        const QString path = folder.filePath(u"deep.png"_s);
        ASSERT_TRUE(deep.save(path));
        const auto loaded = LoadPicture(path);
        ASSERT_TRUE(loaded) << loaded.Reason().toStdString();
        EXPECT_EQ(loaded->picture.pixel(5, 5), 0xff808080) << format;
        EXPECT_GE(loaded->bitsPerPixel, 16);
    }
}

TEST_F(Load, AReducedPictureFitsAndKnowsItsFile) {
    const QString path = folder.filePath(u"wide.jpg"_s);
    ASSERT_TRUE(SavePicture(Noise(400, 100), path, {.format = SaveFormat::Jpeg}));
    // The width decides: 400 to 120 is a factor of 0.3, which turns the height of 100 into 30. The
    // size and depth of the file are still reported as they were.
    const auto loaded = LoadReducedPicture(path, {120, 120});
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->picture.size(), QSize(120, 30));
    EXPECT_EQ(loaded->fileSize, QSize(400, 100));
    EXPECT_EQ(loaded->bitsPerPixel, 24);
}

TEST_F(Load, TheColourSettingsDecideOnAnEmbeddedProfile) {
    ColorSettings settings = DefaultColorSettings();
    const QByteArray wide = *ReadWhole(QFileInfo(settings.m_strRgbProfile).path() + u"/AdobeRGB1998.icc"_s);
    const QImage green = NewPicture(20, 20, qRgb(100, 200, 100));
    for (const QString& name : {u"photo.png"_s, u"other.png"_s})
        ASSERT_TRUE(
            SavePicture(green, folder.filePath(name), {.format = SaveFormat::Png, .iccProfile = wide}));
    // Reads the settings by reference, so each change below holds for the calls after it.
    const auto open = [&](const QString& name) {
        QString notice;
        const auto loaded = LoadPictureInColors(folder.filePath(name), settings, notice);
        EXPECT_TRUE(loaded && notice.isEmpty()) << notice.toStdString();
        return *loaded;
    };
    const QDir kept(QFileInfo(UserPath(u"My色彩文件/x"_s)).path());

    // The profile still comes with the picture, but nothing is written to the folder of kept
    // profiles.
    settings.m_bSaveProfileSeparately = false;
    EXPECT_EQ(open(u"photo.png"_s).iccProfile, wide);
    EXPECT_TRUE(kept.entryList(QDir::Files).isEmpty());

    settings.m_bSaveProfileSeparately = true;
    settings.m_nRgbPolicy = kPolicyKeepEmbedded;
    EXPECT_EQ(open(u"photo.png"_s).picture.pixel(3, 3), green.pixel(3, 3));
    open(u"other.png"_s);
    EXPECT_EQ(kept.entryList(QDir::Files), QStringList{u"photo.png.icc"_s})
        << "the same profile is kept once";
    EXPECT_EQ(*ReadWhole(kept.filePath(u"photo.png.icc"_s)), wide);

    const QByteArray usual = *ReadWhole(settings.m_strRgbProfile);
    ASSERT_TRUE(QDir(folder.path()).mkdir(u"more"_s));
    // The same file name in another folder, with another profile: it must get a name of its own
    // and not replace the first.
    ASSERT_TRUE(SavePicture(green, folder.filePath(u"more/photo.png"_s), {.iccProfile = usual}));
    open(u"more/photo.png"_s);
    EXPECT_EQ(*ReadWhole(kept.filePath(u"photo.png.icc"_s)), wide) << "another of the same name stays";
    EXPECT_EQ(*ReadWhole(kept.filePath(u"photo.png (2).icc"_s)), usual);

    // The same light needs less red and more green in the smaller space.
    settings.m_nRgbPolicy = kPolicyConvertToWorking;
    const LoadedPicture converted = open(u"photo.png"_s);
    // Unconverted, red would still be 100.
    EXPECT_LT(qRed(converted.picture.pixel(3, 3)), 60);
    EXPECT_TRUE(converted.iccProfile.isEmpty()) << "it is true of the picture no longer";
}

TEST_F(Load, ARawFileOpensAsItsLargestPreview) {
    const QByteArray raw = RawFile({160, 120}, {640, 480});
    const auto loaded = LoadPicture(File(u"IMG_0001.CR2"_s, raw));
    ASSERT_TRUE(loaded) << loaded.Reason().toStdString();
    EXPECT_EQ(loaded->picture.size(), QSize(640, 480));
    // Orientation 6 is a quarter turn, so width and height change places.
    EXPECT_EQ(LoadPicture(File(u"turned.nef"_s, RawFile({160, 120}, {640, 480}, 6)))->picture.size(),
              QSize(480, 640));
    // A maker's format that is no tree of directories.
    EXPECT_EQ(LoadPicture(File(u"a.raf"_s, "FUJI" + raw.mid(8)))->picture.size(), QSize(640, 480));
}

TEST_F(Load, HoweverTheCameraWasHeldThePictureStandsUpright) {
    // Where the white quarter goes, by the number that the camera wrote.
    const QPoint corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}, {0, 0}, {1, 0}, {1, 1}, {0, 1}};
    // Numbers 1 and 5 share a corner, as do 2 and 6, 3 and 7, 4 and 8; only the size tells these
    // pairs apart, because the sides are swapped from 5 on.
    for (int orientation = 1; orientation <= 8; ++orientation) {
        const auto loaded = LoadPicture(File(u"a.nef"_s, RawFile({16, 12}, {64, 48}, orientation)));
        ASSERT_TRUE(loaded);
        const QImage& picture = loaded->picture;
        EXPECT_EQ(picture.size(), orientation < 5 ? QSize(64, 48) : QSize(48, 64)) << orientation;
        EXPECT_EQ(loaded->fileSize, picture.size()) << orientation;
        // All four corners are tested, so white in a second place fails too. The threshold leaves
        // room for small changes of tone.
        for (const QPoint corner : {QPoint(0, 0), {1, 0}, {0, 1}, {1, 1}})
            EXPECT_EQ(qRed(picture.pixel(corner.x() * (picture.width() - 1),
                                         corner.y() * (picture.height() - 1))) > 128,
                      corner == corners[orientation - 1])
                << orientation;
    }
}

TEST_F(Load, HostileRawFilesDoNoHarm) {
    const QByteArray raw = RawFile({16, 12}, {64, 48});
    const qsizetype directories = RawDirectories(raw);
    std::minstd_rand random(7);
    // Not through the helper, which would hide a crash.
    const auto open = [&](QByteArray bytes) {
        QBuffer file(&bytes);
        file.open(QBuffer::ReadOnly);
        const auto preview = DecodeRawFile(file);
        // Either a preview that is not empty or a refusal with a reason; an empty success and a
        // silent failure both count as errors.
        EXPECT_FALSE(preview ? preview->file.isEmpty() : preview.Reason().isEmpty());
    };
    for (qsizetype length = 0; length < directories; length += 3) open(raw.left(length));
    // Every field in turn: counts without end, offsets into nowhere, directories that point to themselves.
    for (qsizetype at = 4; at + 4 <= directories; at += 2)
        for (const quint32 value : {0u, 8u, 0x7fffffffu, 0xffffffffu}) {
            // Starts again from the sound file, so that each try has one changed field. The steps
            // of two reach places not aligned for a 32-bit number, hence memcpy.
            QByteArray bytes = raw;
            std::memcpy(bytes.data() + at, &value, 4);
            open(bytes);
        }
    // Millions of beginnings.
    open(QByteArray("\xff\xd8\xff\xe0\0\2", 6).repeated(1 << 20));
    for (int i = 0; i < 300; ++i) {
        QByteArray bytes = raw;
        // Changes up to eight bytes anywhere in the file, the previews included. The fixed seed
        // lets a failing round be repeated.
        for (int k = 0; k < 8; ++k) bytes[random() % bytes.size()] = char(random());
        open(bytes);
    }
}
