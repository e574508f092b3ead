/*
 * Passes picture files between this code and ImageMagick in both directions and compares what each
 * side makes of them. Tests on Foreign let convert write a file, or build one from bytes, and hold
 * what LoadPicture returns against what convert sees or against known pixels. Tests on Written
 * save a picture and let convert read back its pixels, profile and resolution. Both sides meet in
 * the fixture's temporary folder, where many cases reuse one file name, so a file has to be
 * checked before the next case overwrites it.
 */
#include "core/file/other_program.h"

#include <FreeImage.h>

#include <map>
#include <vector>

#include "core/base/safe_file.h"
#include "core/file/free_image.h"
#include "core/file/load_picture.h"
#include "core/file/save_picture.h"
#include "core/file/tiff_directory.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Dots per metre: 300 / 0.0254 is 11811.02, and QImage takes whole numbers.
constexpr int k300Dpi = 11811;

// Fixture for files that come from elsewhere. Its constructor puts opaque.png and alpha.png into
// the folder, and the convert commands of the tests start from these two.
struct Foreign : WithOtherProgram {
    // Neither side is a multiple of a tile's.
    Foreign() {
        QImage picture = Photo(50, 38);
        // RGB32 has no alpha, so this file is written without an alpha channel.
        picture.convertToFormat(QImage::Format_RGB32).save(Path(u"opaque.png"_s));
        // Alpha grows by 4 with each row, from 100 in row 0 to 248 in row 37. No pixel is fully
        // clear or fully opaque, so an alpha that is dropped or turned upside down shows.
        for (int i = 0; i < 50 * 38; ++i)
            picture.setPixel(i % 50, i / 50,
                             (picture.pixel(i % 50, i / 50) & RGB_MASK) | (100u + i / 50 * 4) << 24);
        picture.save(Path(u"alpha.png"_s));
    }

    // A failed load is recorded and yields a null image. Its size differs from that of a real
    // picture, so Distance answers 256 and the caller's comparison fails too.
    QImage Opened(const QString& name) const {
        const auto loaded = LoadPicture(Path(name));
        EXPECT_TRUE(loaded) << loaded.Reason().toStdString();
        return loaded ? loaded->picture : QImage();
    }

    // Two pixels in one strip that begins at byte 8.
    void WriteTiff(const QString& name, const QByteArray& pixels,
                   const std::map<int, std::vector<quint32>>& more) {
        using enum TiffTree::Tag;
        std::map<int, std::vector<quint32>> fields = more;
        // insert leaves keys that are already there, so the caller's fields win over these
        // defaults. Photometric, SamplesPerPixel and ExtraSamples have no default here: a test
        // that does not name them gets a file without them.
        fields.insert({{Width, {2}},
                       {Height, {1}},
                       {BitsPerSample, {8}},
                       {Compression, {1}},
                       {StripOffsets, {8}},
                       {StripByteCounts, {quint32(pixels.size())}}});
        // The directory follows the pixels: with two grey pixels it starts at byte 10. The writer
        // and the header below must be given the same number.
        TiffDirectoryWriter directory(8 + pixels.size());
        // The map yields its keys in rising order, which is the order that TIFF demands of
        // directory entries.
        for (const auto& [tag, values] : fields) directory.Shorts(TiffTree::Tag(tag), values);
        // The length is given because the mark ends in a zero byte, at which a plain C string
        // would stop.
        QByteArray file("II*\0", 4);
        TiffDirectoryWriter::Append(file, 8 + pixels.size(), 4);
        ASSERT_TRUE(WriteSafely(Path(name), file + pixels + directory.Bytes()));
    }
};

using Written = WithOtherProgram;

}  // namespace

// The yardstick is convert's own reading of the file, not the source picture, so whatever fewer
// colours or lossy packing took away is missing on both sides. `most` is the largest gap allowed
// in any channel, 0 unless a case names another.
TEST_F(Foreign, FilesOpenAsTheirWriterSeesThem) {
    struct Case {
        QString how;
        QString name = u"a.tif"_s;
        int most = 0;
    };
    // The 50 x 38 picture needs 4 x 3 such tiles; the last column holds 2 pixels of it and the
    // last row 6.
    const QString tiles = u" -define tiff:tile-geometry=16x16"_s;
    const Case cases[] = {
        {u"opaque.png -define tiff:rows-per-strip=7 -compress lzw"_s},
        {u"opaque.png -interlace plane"_s},
        {u"opaque.png -colorspace gray -depth 4"_s},
        {u"opaque.png -monochrome -compress group4"_s},
        {u"opaque.png -colors 16 -type palette"_s, u"a.tif"_s, 1},
        {u"opaque.png -colorspace cmyk"_s + tiles, u"a.tif"_s, 2},
        {u"opaque.png -colorspace cmyk -depth 16 -interlace plane"_s, u"a.tif"_s, 2},
        {u"opaque.png -colorspace ycbcr -compress jpeg"_s, u"a.tif"_s, 2},
        {u"opaque.png -define quantum:format=floating-point -depth 32 -compress zip -orient right-top"_s},
        {u"alpha.png -depth 16 -endian msb"_s + tiles},
        {u"alpha.png -colorspace gray"_s},
        {u"alpha.png -define tiff:alpha=associated"_s, u"a.tif"_s, 2},
        {u"alpha.png"_s, u"a.bmp"_s},
        {u"opaque.png -define bmp:subtype=RGB565"_s, u"a.bmp"_s, 2},
        {u"opaque.png"_s, u"a.dib"_s},
        {u"opaque.png -alpha on"_s, u"a.dib"_s},
        {u"opaque.png -colors 16 -compress none"_s, u"a.dib"_s},
        {u"opaque.png"_s, u"a.pfm"_s},
        {u"opaque.png"_s, u"a.dds"_s, 8}};
    for (const Case& c : cases) {
        Convert(c.how + u' ' + c.name);
        EXPECT_LE(Distance(Opened(c.name), Seen(c.name)), c.most)
            << c.how.toStdString() << ' ' << c.name.toStdString();
    }
}

TEST_F(Foreign, AFaxHasTheLinesThatWereSent) {
    // page.png is written from the same black and white page just before the fax, so it shows what
    // was sent without going through a fax decoder. The exclamation mark forces 1728 x 30 whatever
    // the proportions.
    Convert(u"opaque.png -resize 1728x30! -monochrome -write page.png a.g3"_s);
    EXPECT_EQ(Distance(Opened(u"a.g3"_s), Seen(u"page.png"_s)), 0);
}

TEST_F(Foreign, ATiffStandsUprightHoweverItIsStored) {
    for (const QString& way :
         u"top-right bottom-right bottom-left left-top right-top right-bottom left-bottom"_s.split(u' ')) {
        // -orient only sets the field and leaves the stored pixels alone, so each way gives
        // another upright picture, which Seen finds with -auto-orient.
        Convert(u"opaque.png -orient %1 a.tif"_s.arg(way));
        const QImage upright = Seen(u"a.tif"_s);
        EXPECT_EQ(Distance(Opened(u"a.tif"_s), upright), 0) << way.toStdString();
        // The kinds of colour that the library converts take another way.
        Convert(u"opaque.png -colorspace ycbcr -compress jpeg -orient %1 b.tif"_s.arg(way));
        // Measured against the upright picture of a.tif, which has the same orientation and no
        // JPEG loss; the 16 is for that loss.
        EXPECT_LE(Distance(Opened(u"b.tif"_s), upright), 16) << way.toStdString();
    }
}

TEST_F(Foreign, FieldsThatAreLeftOutHaveTheirUsualValues) {
    using enum TiffTree::Tag;
    constexpr int kColorMap = 320;
    // A TIFF palette lists all reds, then all greens, then all blues, in 16 bits each. i * 257
    // repeats the byte: 128 becomes 0x8080. Greens and blues stay 0, so index 128 must come out as
    // pure red 0x80.
    std::vector<quint32> reds(3 * 256);
    for (quint32 i = 0; i < 256; ++i) reds[i] = i * 257;
    struct Case {
        QString name;
        QByteArray pixels;
        std::map<int, std::vector<quint32>> fields;
        QRgb second;
    };
    // Two pixels of four samples, the second being 40 20 10 80. The tests below look only at that
    // second pixel.
    const QByteArray four = QByteArray::fromHex("00000000 40201080");
    // A fourth sample without ExtraSamples counts as alpha, but not in a .dng. ExtraSamples 0
    // makes it no alpha, so the pixel is opaque. With 1 the colours are already multiplied by
    // alpha and must be divided again: 0x40 * 255 / 0x80 gives 0x80, 0x20 gives 0x40 and 0x10
    // gives 0x20.
    const Case cases[] = {
        {u"grey.tif"_s, "\x10\x80", {{Photometric, {1}}}, 0xff808080},
        {u"palette.tif"_s, "\x10\x80", {{Photometric, {3}}, {kColorMap, reds}}, 0xff800000},
        {u"alpha.tif"_s, four, {{Photometric, {2}}, {SamplesPerPixel, {4}}}, 0x80402010},
        {u"mask.tif"_s, four, {{Photometric, {2}}, {SamplesPerPixel, {4}}, {ExtraSamples, {0}}}, 0xff402010},
        {u"times.tif"_s, four, {{Photometric, {2}}, {SamplesPerPixel, {4}}, {ExtraSamples, {1}}}, 0x80804020},
        {u"camera.dng"_s, four, {{Photometric, {2}}, {SamplesPerPixel, {4}}}, 0xff402010}};
    for (const Case& c : cases) {
        WriteTiff(c.name, c.pixels, c.fields);
        EXPECT_EQ(Opened(c.name).pixel(1, 0), c.second) << c.name.toStdString();
    }
}

TEST_F(Foreign, TheMasksOfABitmapSayWhereItsColoursLie) {
    // 14 bytes of file header and 40 of bitmap header. Three masks of 4 bytes follow, so the pixel
    // lies at byte 66 (0x42) and the file has 70 (0x46).
    const QByteArray head =
        QByteArray::fromHex("424d 46000000 00000000 42000000 28000000 01000000 01000000 0100 2000 03000000") +
        QByteArray(20, 0);
    // Red, green and blue mask, then the pixel, all little-endian. The last case has ten bits a
    // colour: the pixel is 0x3233c4a1, its red 0x323 or 802, and 802 * 255 / 1023 rounds to 200.
    for (const char* masksAndPixel :
         {"ff000000 00ff0000 0000ff00 c83c2800", "000000ff 0000ff00 00ff0000 00283cc8",
          "0000f03f 00fc0f00 ff030000 a1c43332"}) {
        ASSERT_TRUE(WriteSafely(Path(u"a.bmp"_s), head + QByteArray::fromHex(masksAndPixel)));
        EXPECT_EQ(Opened(u"a.bmp"_s).pixel(0, 0), qRgb(200, 60, 40)) << masksAndPixel;
    }
}

TEST_F(Foreign, OnlyLightBeyondWhiteIsToneMappedAndAlphaStays) {
    // Writes three pixels in a row: a quarter grey with a quarter alpha, white, and one as bright
    // as asked.
    const auto opened = [&](float brightest) {
        const FreeBitmap bitmap(FreeImage_AllocateT(FIT_RGBAF, 3, 1));
        const FIRGBAF pixels[] = {
            {0.25, 0.25, 0.25, 0.25}, {1, 1, 1, 1}, {brightest, brightest, brightest, 1}};
        std::copy_n(pixels, 3, reinterpret_cast<FIRGBAF*>(FreeImage_GetBits(bitmap.get())));
        EXPECT_TRUE(WriteFreeBitmap(bitmap.get(), Path(u"a.exr"_s), FIF_EXR, 0));
        return Opened(u"a.exr"_s);
    };
    // With nothing above 1 the values are only scaled: 0.25 * 255 rounds to 64, or 0x40, in colour
    // and alpha alike.
    EXPECT_EQ(opened(1).pixel(0, 0), 0x40404040u);
    const QImage mapped = opened(50);
    EXPECT_EQ(qAlpha(mapped.pixel(0, 0)), 64);
    // Mere clipping would make both pixels 255; tone mapping has to keep white visibly darker than
    // the light at 50.
    EXPECT_LT(qRed(mapped.pixel(1, 0)), qRed(mapped.pixel(2, 0)) - 20);
}

TEST_F(Written, AnotherProgramReadsEveryFormatAndOption) {
    struct Case {
        QString name;
        SaveOptions options;
        int most = 0;
    };
    using enum SaveFormat;
    std::vector<Case> cases = {{u"a.jpg"_s, {.format = Jpeg, .jpeg = {12}}, 8},
                               {u"a.jpg"_s, {.format = Jpeg, .jpeg = {0}}, 48},
                               {u"a.png"_s, {Png}},
                               {u"a.png"_s, {.format = Png, .png = {true}}},
                               {u"a.ico"_s, {Ico}},
                               {u"a.j2k"_s, {J2k}, 24},
                               {u"a.jp2"_s, {Jp2}, 24},
                               {u"a.pnm"_s, {Pnm}},
                               {u"a.tga"_s, {Tga}},
                               {u"a.hdr"_s, {Hdr}, 2}};
    for (const BmpOptions bmp : {BmpOptions{4}, {8}, {8, true}, {16}, {24}, {32}})
        cases.push_back({u"a.bmp"_s, {Bmp, bmp}, bmp.bits == 4 ? 80 : bmp.bits <= 16 ? 32 : 0});
    // Counts through the packings up to Jpeg, so one that is numbered after Jpeg would not be
    // tried.
    for (int packing = 0; packing <= int(TiffPacking::Jpeg); ++packing)
        cases.push_back({u"a.tif"_s,
                         {.format = Tiff, .tiff = {TiffPacking(packing)}},
                         packing == int(TiffPacking::Jpeg) ? 12 : 0});
    QImage picture = Photo();
    picture.setDotsPerMeterX(k300Dpi);
    // Half as many dots downwards, about 150 an inch, so that swapped axes are noticed.
    picture.setDotsPerMeterY(k300Dpi / 2);
    const QByteArray profile = *ReadWhole(DefaultColorSettings().m_strRgbProfile);

    for (Case& c : cases) {
        // Several cases share a name, so the trace adds the index of the case.
        SCOPED_TRACE(c.name.toStdString() + ' ' + std::to_string(&c - cases.data()));
        c.options.iccProfile = profile;
        ASSERT_TRUE(SavePicture(picture, Path(c.name), c.options));
        // The numbers of an HDR file are compared, not the light that they stand for.
        EXPECT_LE(
            Distance(Seen(c.name + (c.options.format == Hdr ? u" -set colorspace sRGB"_s : u""_s)), picture),
            c.most);
        if (HoldsProfile(c.options.format)) {
            // The profile must come back byte for byte.
            EXPECT_EQ(Convert(c.name + u" icc:-"_s), profile);
        }
        if (HoldsProfile(c.options.format) || c.options.format == Bmp) {
            const QByteArrayList dots =
                Convert(c.name + u" -units PixelsPerInch -format %x,%y info:"_s).split(',');
            EXPECT_NEAR(dots.first().toDouble(), 300, 0.5);
            EXPECT_NEAR(dots.last().toDouble(), 150, 0.5);
        }
    }
}

TEST_F(Written, InksKeepTheirResolution) {
    QImage picture = Photo();
    picture.setDotsPerMeterX(k300Dpi);
    picture.setDotsPerMeterY(k300Dpi);
    for (const auto& [name, format] :
         {std::pair(u"a.tif"_s, SaveFormat::Tiff), {u"a.jpg"_s, SaveFormat::Jpeg}}) {
        // The `true` asks for inks; the empty braces say that the picture brought no profile of
        // its own.
        ASSERT_TRUE(SavePictureInColors(picture, Path(name), {format}, {DefaultColorSettings(), {}, true}));
        EXPECT_EQ(Convert(name + u" -units PixelsPerInch -format %[colorspace],%x,%y info:"_s),
                  "CMYK,300,300");
        EXPECT_NEAR(LoadPicture(Path(name))->picture.dotsPerMeterX(), k300Dpi, 1) << name.toStdString();
    }
    // With no embedded profile, the file gets the CMYK profile of the settings.
    EXPECT_EQ(Convert(u"a.tif icc:-"_s), *ReadWhole(DefaultColorSettings().m_strCmykProfile));
    EXPECT_LE(Distance(Seen(u"a.jpg"_s), picture), 16);
}
