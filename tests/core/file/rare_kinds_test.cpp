/*
 * Opens seldom met kinds of files and checks pixels, orientation, resolution, profile and the
 * messages shown to the user. The files come from convert, tiffcp, tiffset and JxrEncApp, or are
 * put together or patched byte by byte where a field needs an exact value. Opened loads a file
 * that has to succeed, while tests of refusals and notices call the loaders themselves. Write
 * returns the name it was given, so that writing and opening fit into one expression. Names such
 * as a.tif and want.miff are used again and again, so each comparison must come before the next
 * file is made.
 */
#include <QFile>
#include <QTransform>
#include <QtEndian>

#include "core/base/safe_file.h"
#include "core/file/load_picture.h"
#include "core/file/other_program.h"
#include "core/file/tiff_directory.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Fixture that leaves opaque.png and alpha.png in the folder and offers helpers to open, write and
// encode.
struct RareKinds : WithOtherProgram {
    // An odd width, and no side that is a multiple of a block's.
    RareKinds() {
        QImage picture = Photo(51, 38);
        picture.convertToFormat(QImage::Format_RGB32).save(Path(u"opaque.png"_s));
        // Alpha runs from 100 in the top row to 248 in the bottom one, so each row has its own and
        // none is clear or opaque.
        for (int y = 0; y < 38; ++y)
            for (int x = 0; x < 51; ++x)
                picture.setPixel(x, y, (picture.pixel(x, y) & RGB_MASK) | (100u + y * 4) << 24);
        picture.save(Path(u"alpha.png"_s));
    }

    QImage Opened(const QString& name) const {
        const auto loaded = LoadPicture(Path(name));
        EXPECT_TRUE(loaded) << loaded.Reason().toStdString();
        return loaded ? loaded->picture : QImage();
    }

    QString Write(const QString& name, const QByteArray& bytes) const {
        EXPECT_TRUE(WriteSafely(Path(name), bytes));
        return name;
    }

    // `kind` is the encoder's number for the pixels.
    void MakeJxr(const QString& how, int kind) const {
        // Floats are written only packed, and the encoder takes nothing packed.
        Convert(how + u" -compress zip packed.tif"_s);
        // tiffcp unpacks packed.tif into source.tif. execute waits for the end and returns the
        // exit code, so the encoder finds a finished file.
        ASSERT_EQ(QProcess::execute(u"tiffcp"_s,
                                    {u"-c"_s, u"none"_s, Path(u"packed.tif"_s), Path(u"source.tif"_s)}),
                  0);
        QProcess encoder;
        encoder.start(u"JxrEncApp"_s, {u"-i"_s, Path(u"source.tif"_s), u"-o"_s, Path(u"a.jxr"_s), u"-c"_s,
                                       QString::number(kind)});
        // A failed ASSERT leaves only MakeJxr; the calling test runs on.
        ASSERT_TRUE(encoder.waitForFinished() && encoder.exitCode() == 0);
    }
};

}  // namespace

TEST_F(RareKinds, OpenAsThePictureThatWentIn) {
    // `picture` makes the pixels, `how` says how they are stored, and `most` is the gap allowed in
    // any channel.
    struct Case {
        QString picture, how, name;
        int most = 0;
    };
    const QString opaque = u"opaque.png"_s, alpha = u"alpha.png"_s,
                  grey = u"alpha.png -colorspace gray -depth 8"_s;
    const QString floats = u"-compress zip -define quantum:format=floating-point "_s;
    const Case cases[] = {{opaque, u"-depth 12"_s, u"a.jp2"_s, 1},
                          {alpha, u"-depth 10"_s, u"a.j2k"_s, 1},
                          {grey, {}, u"a.jp2"_s},
                          {alpha + u" -modulate 100,40"_s, u"-colorspace lab -depth 16"_s, u"a.tif"_s, 2},
                          {u"-size 4x4 xc:#8b4a18"_s, u"-colorspace lab -depth 8"_s, u"a.tif"_s, 2},
                          {alpha, u"-depth 32"_s, u"a.tif"_s},
                          {alpha, floats + u"-depth 16"_s, u"a.tif"_s, 1},
                          {grey, floats + u"-depth 64"_s, u"a.tif"_s},
                          {grey, u"-compress none"_s, u"a.psd"_s},
                          {grey, u"-compress rle -depth 16"_s, u"a.psd"_s},
                          {alpha, u"-colorspace cmyk"_s, u"a.psd"_s, 2},
                          {alpha, {}, u"a.ras"_s},
                          {opaque, {}, u"a.ras"_s},
                          {u"-size 8x4 xc:none xc:red -append"_s, {}, u"a.xpm"_s}};
    for (const Case& c : cases) {
        // want.miff is written between `picture` and `how`, so it holds the pixels before any
        // change of depth or colour space. The result is thus measured against what went in, and
        // `most` has to cover the loss of the way out and back. An empty `how` does no harm,
        // because Convert skips empty words.
        Convert(u"%1 -write want.miff %2 %3"_s.arg(c.picture, c.how, c.name));
        EXPECT_LE(Distance(Opened(c.name), Seen(u"want.miff"_s)), c.most)
            << (c.picture + u' ' + c.how + u' ' + c.name).toStdString();
    }
}

TEST_F(RareKinds, AProfileHoldsNoMoreForWhatIsToneMapped) {
    const QString profile = DefaultColorSettings().m_strRgbProfile;
    // A smaller scale stores larger floats. With 65535 white is stored as 1 and nothing is tone
    // mapped. With 30000 it is about 2.2, which lies beyond white; the colours are then mapped and
    // the profile no longer describes them.
    for (const auto& [scale, keeps] : {std::pair(u"65535"_s, true), {u"30000"_s, false}}) {
        // Convert splits its words at spaces, so the path of the profile must not contain one.
        Convert(
            u"opaque.png -profile %1 -depth 32 -define quantum:format=floating-point "
            "-define quantum:scale=%2 a.tif"_s.arg(profile, scale));
        EXPECT_EQ(!LoadPicture(Path(u"a.tif"_s))->iccProfile.isEmpty(), keeps) << scale.toStdString();
    }
}

TEST_F(RareKinds, JpegXrOpensInEveryDepth) {
    struct Case {
        QString picture, how;
        int kind, most = 0;
    };
    const QString opaque = u"opaque.png"_s, alpha = u"alpha.png"_s;
    // Linear light, as floating-point numbers.
    const QString light = u"-colorspace rgb -define quantum:format=floating-point "_s;
    const Case cases[] = {{opaque, {}, 9},
                          {opaque + u" -colorspace gray -depth 8"_s, {}, 2},
                          {opaque + u" -monochrome"_s, u"-depth 1"_s, 1},
                          {alpha, u"-colorspace cmyk"_s, 32, 2},
                          {alpha, light + u"-depth 16"_s, 25, 1},
                          {alpha, light + u"-depth 32"_s, 28, 1},
                          {alpha, u"-depth 16"_s, 23}};
    for (const Case& c : cases) {
        // As above, want.miff keeps the picture before `how` changes it for the encoder.
        MakeJxr(c.picture + u" -write want.miff "_s + c.how, c.kind);
        EXPECT_LE(Distance(Opened(u"a.jxr"_s), Seen(u"want.miff"_s)), c.most) << c.kind;
        const QByteArray whole = *ReadWhole(Path(u"a.jxr"_s));
        // A file that lacks its last 20 bytes must be refused, not opened in part.
        EXPECT_FALSE(LoadPicture(Path(Write(u"part.jxr"_s, whole.chopped(20))))) << c.kind;
    }
}

TEST_F(RareKinds, AJpegXrIsTurnedAsItSays) {
    MakeJxr(u"opaque.png"_s, 9);
    QByteArray file = *ReadWhole(Path(u"a.jxr"_s));
    // The start of a directory entry, little-endian: tag 0xbc02, type 4, count 1. The value comes
    // after these 8 bytes.
    const qsizetype field = file.indexOf(QByteArray::fromHex("02bc 0400 01000000"));
    // indexOf gives -1 if the entry is not there, and the loop would then write into some other
    // place.
    ASSERT_GT(field, 0);
    for (int turn = 0; turn < 8; ++turn) {
        // Only the lowest byte of the value changes, which is enough for 0 to 7.
        file[field + 8] = char(turn);
        // Bit 4 is a quarter turn clockwise and comes first; bit 2 then mirrors left to right and
        // bit 1 top to bottom. For 5 the picture is turned and then flipped upside down. Mirroring
        // before the turn would give another result.
        const QImage turned = Seen(u"opaque.png"_s).transformed(QTransform().rotate(turn & 4 ? 90 : 0));
        EXPECT_EQ(Distance(Opened(Write(u"a.wdp"_s, file)), turned.mirrored(turn & 2, turn & 1)), 0) << turn;
    }
}

TEST_F(RareKinds, APhotoCdStandsUpright) {
    // One picture lies and one stands, so a turn that is left out or made needlessly shows in the
    // size.
    for (const QSize size : {QSize(768, 512), QSize(512, 768)}) {
        Convert(u"-size %1x%2 xc:black -fill white -region 99x99+0+0 -colorize 100 +region a.pcd"_s
                    .arg(size.width())
                    .arg(size.height()));
        const QImage picture = Opened(u"a.pcd"_s);
        ASSERT_EQ(picture.size(), size);
        // The white square covers the 99 x 99 pixels at the top left and the rest is black, so a
        // picture turned the other way fails here although its size is right.
        EXPECT_GT(qGray(picture.pixel(20, 20)), 200) << size.width();
    }
}

TEST_F(RareKinds, SignedGreyRunsFromTheLowestNumberAndStaysOpaque) {
    using enum TiffTree::Tag;
    constexpr auto kSampleFormat = TiffTree::Tag(339);
    // Pairs of grey and alpha. Grey is signed: 0x80 is -128 and becomes black, 0 becomes 0x80, and
    // 0x7f becomes white. Alpha does not start at the lowest number: 0 is clear, while both 0x7f
    // and 0xff must come out opaque. The second row says the same in 16 bits, low byte first.
    const std::pair<quint32, const char*> cases[] = {{8, "807f 007f 7fff 7f00"},
                                                     {16, "0080ff7f 0000ff7f ff7fffff ff7f0000"}};
    for (const auto& [bits, hex] : cases) {
        const QByteArray pixels = QByteArray::fromHex(hex);
        TiffDirectoryWriter directory(8 + pixels.size());
        // Listed by rising tag number, as TIFF demands; nothing here sorts them.
        const std::pair<TiffTree::Tag, quint32> fields[] = {{Width, 4},
                                                            {Height, 1},
                                                            {BitsPerSample, bits},
                                                            {Photometric, 1},
                                                            {StripOffsets, 8},
                                                            {SamplesPerPixel, 2},
                                                            {StripByteCounts, pixels.size()},
                                                            {ExtraSamples, 2},
                                                            {kSampleFormat, 2}};
        for (const auto& [tag, value] : fields) directory.Shorts(tag, {value});
        QByteArray head("II*\0", 4);
        TiffDirectoryWriter::Append(head, 8 + pixels.size(), 4);
        const QImage picture = Opened(Write(u"a.tif"_s, head + pixels + directory.Bytes()));
        for (int x = 0; const QRgb color : {0xff000000u, 0xff808080u, 0xffffffffu, 0x00ffffffu})
            EXPECT_EQ(picture.pixel(x++, 0), color) << bits;
    }
}

TEST_F(RareKinds, OneGreyOfAPngIsClearAtEveryDepth) {
    // White in each depth, and the check sum of its piece.
    const std::pair<int, QByteArray> cases[] = {
        {1, "0001 0194fdae"}, {2, "0003 ef9a9c82"}, {4, "000f e62cd0a9"}, {8, "00ff 5b9122b5"}};
    for (const auto& [bits, white] : cases) {
        // White above black makes 8 x 8 pixels, with row 0 white and row 7 black.
        QByteArray file = Convert(
            u"-size 8x4 xc:white xc:black -append -define png:color-type=0 -define png:bit-depth=%1 png:-"_s
                .arg(bits));
        // The depth stands behind 8 bytes of signature, 8 of length and type, and 8 of width and
        // height. This makes sure that convert kept the depth, since the white below is given for
        // that depth.
        ASSERT_EQ(file.at(24), bits);
        // The header piece ends at byte 33: 8 of signature and 25 of its own. The new piece must
        // come before the pixels; it has 2 bytes and names the grey that is clear.
        file.insert(33, QByteArray::fromHex("00000002 74524e53" + white));
        const QImage picture = Opened(Write(u"a.png"_s, file));
        EXPECT_EQ(qAlpha(picture.pixel(0, 0)), 0) << bits;
        EXPECT_EQ(picture.pixel(0, 7), qRgb(0, 0, 0)) << bits;
    }
}

TEST_F(RareKinds, ASunRasterHasItsPaletteOrIsBlackOnWhite) {
    QByteArray palette(768, 0);
    // The palette holds 256 reds, then the greens, then the blues. Colour 128 is therefore (10,
    // 20, 0) and colour 255 is (0, 0, 30).
    palette[128] = 10, palette[256 + 128] = 20, palette[512 + 255] = 30;
    // Eight big-endian numbers: mark, width 4, height 1, depth 8, 5 bytes of data, packed, with a
    // palette, of 768 bytes. In the data 80 00 stands for a single 0x80 and 80 02 ff for three
    // times 0xff, which makes the four pixels 80 ff ff ff.
    const QByteArray packed =
        QByteArray::fromHex("59a66a95 00000004 00000001 00000008 00000005 00000002 00000001 00000300") +
        palette + QByteArray::fromHex("8000 8002ff");
    const QImage picture = Opened(Write(u"a.ras"_s, packed));
    EXPECT_EQ(picture.pixel(0, 0), qRgb(10, 20, 0));
    EXPECT_EQ(picture.pixel(3, 0), qRgb(0, 0, 30));
    // Without the last 3 bytes the run is gone and only one of the four pixels is left.
    EXPECT_FALSE(LoadPicture(Path(Write(u"a.ras"_s, packed.chopped(3)))));

    // Two pixels of one bit and no palette: the set bit is black and the other white.
    const QImage bits = Opened(Write(
        u"a.ras"_s,
        QByteArray::fromHex("59a66a95 00000002 00000001 00000001 00000002 00000001 00000000 00000000 8000")));
    EXPECT_EQ(bits.pixel(0, 0), qRgb(0, 0, 0));
    EXPECT_EQ(bits.pixel(1, 0), qRgb(255, 255, 255));
}

TEST_F(RareKinds, TheExifResolutionCountsWhereTheJpegNamesNone) {
    // 300 × 150 an inch, and the orientation in the first field.
    QByteArray exif = QByteArray::fromHex(
        "ffe1 004a 457869660000 4d4d002a 00000008 0003 0112 0003 00000001 00010000 011a 0005 00000001 "
        "00000032"
        "011b 0005 00000001 0000003a 00000000 00000258 00000002 00000096 00000001");
    Convert(u"opaque.png -units PixelsPerInch -density 96 a.jpg"_s);
    // The JPEG begins with a 2-byte mark and an 18-byte JFIF piece. `rest` starts behind both, so
    // start + exif + rest is a file without JFIF.
    const QByteArray named = *ReadWhole(Path(u"a.jpg"_s)), start = named.left(2), rest = named.mid(20);
    const auto dots = [&](const QByteArray& file) {
        const QImage picture = Opened(Write(u"b.jpg"_s, file));
        // Back from dots per metre to dots per inch.
        return QPoint(qRound(picture.dotsPerMeterX() * 0.0254), qRound(picture.dotsPerMeterY() * 0.0254));
    };
    EXPECT_EQ(dots(start + exif + rest), QPoint(300, 150));
    // Byte 13 is the unit of the JFIF resolution. With 0 its numbers are only a proportion, so the
    // Exif fields count.
    EXPECT_EQ(dots(named.left(20).replace(13, 1, "\0", 1) + exif + rest), QPoint(300, 150));
    // Here JFIF names 96 an inch, and that wins over Exif.
    EXPECT_EQ(dots(named.left(20) + exif + rest), QPoint(96, 96));
    // The low byte of the orientation. 6 means a quarter turn, so the two resolutions change
    // places with the sides.
    exif[29] = 6;
    EXPECT_EQ(dots(start + exif + rest), QPoint(150, 300));
}

TEST_F(RareKinds, AnAnimationOpensWithItsFirstPicture) {
    Convert(u"opaque.png ( +clone -negate ) -define webp:lossless=true a.webp"_s);
    const QByteArray file = *ReadWhole(Path(u"a.webp"_s));
    // The other program writes more than it announces, which the image library refuses.
    const auto announced = 8 + qFromLittleEndian<quint32>(file.constData() + 4);
    EXPECT_EQ(Opened(Write(u"b.webp"_s, file.left(announced))), Opened(u"opaque.png"_s));
}

TEST_F(RareKinds, ATiffOfSeveralPagesSaysThatOnlyTheFirstIsOpen) {
    // Loads the file, which must give the first page at its full size, and tells whether the
    // notice speaks of a first page.
    const auto isTold = [&](const QString& name) {
        QString notice;
        const auto loaded = LoadPictureInColors(Path(name), DefaultColorSettings(), notice);
        EXPECT_TRUE(loaded && loaded->picture.size() == QSize(51, 38)) << loaded.Reason().toStdString();
        return notice.contains(u"第一页"_s);
    };
    Convert(u"opaque.png one.tif"_s);
    Convert(u"opaque.png alpha.png two.tif"_s);
    Convert(u"opaque.png ( opaque.png -resize 12x9! ) small.tif"_s);
    EXPECT_FALSE(isTold(u"one.tif"_s));
    EXPECT_TRUE(isTold(u"two.tif"_s));
    EXPECT_FALSE(isTold(u"small.tif"_s)) << "a camera's thumbnail without a mark";
    // tiffset counts directories from 0, so this marks the second one. 1 is a reduced copy, 2 a
    // page and 4 a mask; only a page is worth a notice, even though the sizes are equal.
    for (const auto& [kind, isPage] : {std::pair{u"1"_s, false}, {u"2"_s, true}, {u"4"_s, false}}) {
        // Written anew in each round, so that the mark of the last one is gone.
        Convert(u"opaque.png alpha.png marked.tif"_s);
        ASSERT_EQ(QProcess::execute(u"tiffset"_s,
                                    {u"-d"_s, u"1"_s, u"-s"_s, u"254"_s, kind, Path(u"marked.tif"_s)}),
                  0);
        EXPECT_EQ(isTold(u"marked.tif"_s), isPage) << kind.toStdString();
    }
    // The place of the next page lies behind the fields of the first one.
    QByteArray bytes = *ReadWhole(Path(u"one.tif"_s));
    const auto first = qFromLittleEndian<quint32>(bytes.constData() + 4);
    // A directory is a count of 2 bytes, 12 bytes for each field, and then the place of the next
    // directory.
    const int next = int(first) + 2 + 12 * qFromLittleEndian<quint16>(bytes.constData() + first);
    // A chain that leads back to the first page, to the end of the file, beyond it, or into the
    // header. None is another page, and the first must still open.
    for (const quint32 place : {first, quint32(bytes.size()), quint32(bytes.size() + 99), 3u}) {
        qToLittleEndian(place, bytes.data() + next);
        EXPECT_FALSE(isTold(Write(u"chain.tif"_s, bytes))) << place;
    }
}

TEST_F(RareKinds, WhatCannotBeReadIsNamedAndNotCalledDamaged) {
    const std::pair<QString, QString> cases[] = {{u"opaque.png -depth 16 a.sgi"_s, u"16位的SGI"_s},
                                                 {u"alpha.png a.pcx"_s, u"透明的PCX"_s},
                                                 {u"opaque.png ( +clone -negate ) a.webp"_s, u"WebP动画"_s}};
    for (const auto& [how, kind] : cases) {
        Convert(how);
        // The last word of the command is the file that it wrote.
        const QString reason = LoadPicture(Path(how.section(u' ', -1))).Reason();
        // The message must name the kind and must not contain the word for damaged.
        EXPECT_TRUE(reason.contains(kind) && !reason.contains(u"损坏"_s)) << reason.toStdString();
    }
}
