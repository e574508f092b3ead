/*
 * Exercises colour profiles from loading to use, and the taking of pictures from the clipboard. A
 * profile is built, read from a file or read from memory, then applied to a picture in place or
 * used to separate it into inks and bring it back. Missing or unfit profiles do not stop a
 * separation: it falls back on other means and says so in a notice. The print tests use the CMYK
 * profile named in the default settings, so that file has to exist on the machine. The clipboard
 * tests feed in their own QMimeData and need no real clipboard.
 */
#include <gtest/gtest.h>

#include <QBuffer>
#include <QDir>
#include <QFile>
#include <QMimeData>
#include <QTemporaryDir>
#include <cstdlib>

#include "core/color/icc_transform.h"
#include "core/color/print_gamut.h"
#include "core/color/profile_details.h"
#include "core/color/profiles.h"
#include "core/color/pun_color.h"
#include "core/file/clipboard_picture.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

IccProfile Print() {
    return IccProfile::FromFile(DefaultColorSettings().m_strCmykProfile);
}

// Wide primaries with the white of sRGB: colours that are the same need smaller numbers there.
IccProfile WideRgb() {
    // Red and blue are those of sRGB as well; only the green primary lies further out, so green is
    // the colour that shows whether the profile was applied.
    return IccProfile::Rgb({0.3127, 0.329}, {0.64, 0.33}, {0.21, 0.71}, {0.15, 0.06}, 2.2);
}

// In a separated picture a pixel's four bytes hold inks and no colour with alpha, so they must go
// through InksOf before they are compared.
InkAmounts InksAt(const QImage& picture, int x, int y) {
    return InksOf(ReadRows(picture)[y][x]);
}

// The tolerance is for the colours only; alpha must match exactly. A failure is recorded without
// ending the test, so the remaining pixels are still compared.
void ExpectNear(QRgb a, QRgb b, int most) {
    const auto far = [most](int p, int q) { return std::abs(p - q) > most; };
    if (far(qRed(a), qRed(b)) || far(qGreen(a), qGreen(b)) || far(qBlue(a), qBlue(b)) ||
        qAlpha(a) != qAlpha(b))
        ADD_FAILURE() << std::hex << a << " is not near " << b;
}

}  // namespace

TEST(Icc, AProfileIsTheSameFromFileAndMemory) {
    QTemporaryDir folder;
    const QString path = folder.filePath(u"广色域.icc"_s);
    QFile file(path);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write(WideRgb().Bytes());
    // Closing writes out what is still buffered; without it FromFile below could read a shortened
    // profile.
    file.close();
    for (const IccProfile& wide :
         {WideRgb(), IccProfile::FromMemory(WideRgb().Bytes()), IccProfile::FromFile(path)}) {
        EXPECT_EQ(wide.ColorSpace(), u"RGB"_s);
        // The picture has many rows so that the first and the last can both be looked at, in the
        // last column.
        QImage picture = NewPicture(5, 70, qRgba(0, 255, 0, 9));
        ASSERT_TRUE(ApplyProfile(picture, wide, 1));
        // Green of sRGB needs some red beside a purer green; the alpha stays in every row.
        for (const int y : {0, 69}) ExpectNear(ReadRows(picture)[y][4], qRgba(144, 255, 60, 9), 4);
    }
    EXPECT_EQ(ReadProfileColorSpace(path), u"RGB"_s);
}

TEST(Icc, SrgbToSrgbLeavesColoursAlone) {
    QImage picture = NewPicture(256, 32);
    const Rows rows = WriteRows(picture);
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 256; ++x) rows[y][x] = qRgba(x, 255 - x, y * 8, x);
    const QImage before = picture;
    ASSERT_TRUE(ApplyProfile(picture, IccProfile::Srgb(), 0));
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 256; ++x) ExpectNear(ReadRows(picture)[y][x], ReadRows(before)[y][x], 1);
}

TEST(Icc, WhatIsNoFittingProfileChangesNothingAndSaysSo) {
    const QImage before = NewPicture(4, 4, qRgba(1, 200, 3, 4));
    // The unfit ones are an empty profile, a missing file, plain junk, a profile cut off after 200
    // bytes, and a sound one for CMYK, which does not fit an RGB picture. Loading them reports
    // nothing here; the failure comes out when they are applied.
    for (const IccProfile& unfit : {IccProfile(), IccProfile::FromFile(u"/nowhere/无.icc"_s),
                                    IccProfile::FromMemory(QByteArray(4000, 'x')),
                                    IccProfile::FromMemory(WideRgb().Bytes().first(200)), Print()}) {
        QImage picture = before;
        const Status status = ApplyProfile(picture, unfit, 0);
        EXPECT_FALSE(status);
        EXPECT_FALSE(status.Reason().isEmpty());
        EXPECT_EQ(picture, before);
    }
}

TEST(Icc, ASeparationTakesTheLargerInksAndTheSmallerBlack) {
    QImage picture = NewPicture(4, 1, qRgb(60, 90, 40));
    const Rows rows = WriteRows(picture);
    rows[0][1] = qRgb(255, 255, 255);
    // Black in colour but fully transparent: the alpha has to be heeded before the inks are worked
    // out, or this would print as black.
    rows[0][2] = qRgba(0, 0, 0, 0);
    rows[0][3] = qRgba(0, 0, 0, 128);
    const ConvertedPicture made = ConvertToCmykImage(picture, IccProfile::Srgb(), Print(), 1);
    EXPECT_TRUE(made.notice.isEmpty()) << made.notice.toStdString();

    QImage pixel = NewPicture(1, 1, qRgb(60, 90, 40));
    // Runs the bare profile conversion on one pixel, which ApplyTo turns from RGB into inks in
    // place, to have one of the two parts of the expected mix.
    CIccTransform::Create(IccProfile::Srgb(), Print(), 1)->ApplyTo(pixel);
    const InkAmounts icc = InksAt(pixel, 0, 0);
    const InkAmounts own = LookupPunColor(60, 90, 40);
    // If both ways gave the same inks, the larger and the smaller would be equal and the next
    // check would prove nothing.
    ASSERT_FALSE(icc == own);
    // With a cyan of 150 and 140 the separation takes 150, with a black of 60 and 100 it takes 60.
    EXPECT_EQ(InksAt(made.picture, 0, 0), (InkAmounts{std::max(icc.c, own.c), std::max(icc.m, own.m),
                                                      std::max(icc.y, own.y), std::min(icc.k, own.k)}));
    EXPECT_EQ(InksAt(made.picture, 1, 0), InkAmounts{});
    EXPECT_EQ(InksAt(made.picture, 2, 0), InkAmounts{}) << "a transparent place is paper";
    EXPECT_LT(InksAt(made.picture, 3, 0).k, 60) << "half a black is a grey";
}

TEST(Icc, ASeparationWithoutUsableProfilesStillSeparates) {
    const QImage picture = NewPicture(2, 2, qRgb(200, 100, 50));
    const struct {
        const char* what;
        IccProfile input, output;
    } cases[] = {{"no print profile", IccProfile::Srgb(), {}},
                 {"RGB for print", IccProfile::Srgb(), IccProfile::Srgb()},
                 {"nothing", {}, {}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const ConvertedPicture made = ConvertToCmykImage(picture, c.input, c.output, 0);
        EXPECT_FALSE(made.notice.isEmpty());
        // Without a usable pair of profiles the inks are those of LookupPunColor alone, with
        // nothing mixed in.
        EXPECT_EQ(InksAt(made.picture, 1, 1), LookupPunColor(200, 100, 50));
    }
    // Here only the input is unfit, as a CMYK profile cannot describe an RGB picture. sRGB takes
    // its place, so the inks equal those of the sRGB call, and the notice tells of the exchange.
    const ConvertedPicture own = ConvertToCmykImage(picture, Print(), Print(), 0);
    EXPECT_FALSE(own.notice.isEmpty());
    EXPECT_EQ(InksAt(own.picture, 0, 0),
              InksAt(ConvertToCmykImage(picture, IccProfile::Srgb(), Print(), 0).picture, 0, 0));
}

TEST(Icc, PrintColoursComeBackNearlyAsTheyWere) {
    for (const QRgb color :
         {qRgb(255, 255, 255), qRgb(200, 100, 50), qRgb(128, 128, 128), qRgb(90, 120, 160)}) {
        const QImage inks =
            ConvertToCmykImage(NewPicture(3, 3, color), IccProfile::Srgb(), Print(), 1).picture;
        const ConvertedPicture back = ConvertFromCmykImage(inks, Print(), 1);
        EXPECT_TRUE(back.notice.isEmpty());
        // Some loss is expected, since the separation mixes two sets of inks and only the profile
        // leads back; 12 is the most a channel may stray.
        ExpectNear(ReadRows(back.picture)[2][2], color, 12);
        EXPECT_FALSE(ConvertFromCmykImage(inks, IccProfile(), 1).notice.isEmpty());
    }
}

TEST(Icc, TheListsHoldWhatCanBeChosen) {
    const ColorSettings settings = DefaultColorSettings();
    const QList<ProfileEntry> rgb = ListProfiles(u"RGB"_s);
    const QList<ProfileEntry> cmyk = ListProfiles(u"CMYK"_s);
    ASSERT_GT(rgb.size(), 5);
    // Must hold before first() is called, which needs a list that is not empty.
    ASSERT_FALSE(cmyk.isEmpty());
    // The default profile has to lead its list.
    EXPECT_EQ(rgb.first().path, settings.m_strRgbProfile);
    EXPECT_EQ(cmyk.first().path, settings.m_strCmykProfile);
    for (const ProfileEntry& entry : rgb) EXPECT_EQ(ReadProfileColorSpace(entry.path), u"RGB"_s);
}

TEST(Icc, AUsersProfileJoinsTheListOnce) {
    QTemporaryDir home, source;
    const QByteArray before = qgetenv("XDG_DATA_HOME");
    // Sends the user's data folder to a temporary one, so added profiles do not land among real
    // ones. It is put back at the end because the variable holds for the whole process.
    qputenv("XDG_DATA_HOME", home.path().toUtf8());
    // Each call overwrites the same file, so the name stays while the content changes. The file is
    // closed when the lambda returns, before the caller reads it.
    const auto write = [&](const QByteArray& bytes) {
        QFile file(source.filePath(u"我的.icc"_s));
        EXPECT_TRUE(file.open(QFile::WriteOnly));
        file.write(bytes);
        return file.fileName();
    };
    // The number of installed profiles differs between machines, so later checks count from here.
    const qsizetype listed = ListProfiles(u"RGB"_s).size();
    const auto first = AddUserProfile(write(WideRgb().Bytes()));
    ASSERT_TRUE(first) << first.Reason().toStdString();
    EXPECT_TRUE(first->path.startsWith(home.path()));
    // Must run before the next write, while the source still holds the same bytes: same name and
    // same content have to give the copy already there.
    EXPECT_EQ(AddUserProfile(source.filePath(u"我的.icc"_s))->path, first->path);
    EXPECT_EQ(ListProfiles(u"RGB"_s).size(), listed + 1);
    const auto other = AddUserProfile(write(IccProfile::Srgb().Bytes()));
    EXPECT_NE(other->path, first->path) << "another profile of the same name replaced the first";
    EXPECT_FALSE(AddUserProfile(write("no profile")));
    // Two were added; neither the repeated profile nor the refused text may raise the count.
    EXPECT_EQ(ListProfiles(u"RGB"_s).size(), listed + 2);

    // The capital letters of the ending are part of the check: such a file has to be found too.
    const QString below = QFileInfo(first->path).path() + u"/我的相机/室内.ICM"_s;
    ASSERT_TRUE(QDir().mkpath(QFileInfo(below).path()) && QFile::copy(first->path, below));
    EXPECT_EQ(ListProfiles(u"RGB"_s).last().path, below) << "folders below are looked into";
    qputenv("XDG_DATA_HOME", before);
}

TEST(Icc, HeaderAndTagsCanBeRead) {
    const auto details = ReadProfileDetails(DefaultColorSettings().m_strCmykProfile);
    ASSERT_TRUE(details);
    // Fields are found by their displayed name, so a changed wording breaks these checks. A
    // missing field gives a text that matches no expected value.
    const auto valueOf = [](const QList<ProfileField>& fields, const QString& name) {
        for (const ProfileField& field : fields)
            if (field.name == name) return field.value;
        return u"(none)"_s;
    };
    EXPECT_EQ(valueOf(details->header, u"颜色空间"_s), u"CMYK"_s);
    EXPECT_EQ(valueOf(details->header, u"类别"_s), u"输出设备"_s);
    EXPECT_EQ(valueOf(details->tags, u"设备到连接空间（可感知）"_s), u"查找表，4 → 3 通道"_s);
    EXPECT_FALSE(ReadProfileDetails(u"/nowhere.icc"_s));
}

TEST(Icc, PrintCanShowSkinButNoScreenGreen) {
    for (const QRgb inside :
         {qRgb(255, 255, 255), qRgb(0, 0, 0), qRgb(128, 128, 128), qRgb(220, 180, 160), qRgb(120, 60, 40)})
        EXPECT_TRUE(IsInsideCmykGamut(inside)) << std::hex << inside;
    // Pure screen colours are too strong for print inks, even cyan and magenta, which share their
    // names with inks.
    for (const QRgb outside : {qRgb(0, 255, 0), qRgb(0, 0, 255), qRgb(0, 255, 255), qRgb(255, 0, 255)})
        EXPECT_FALSE(IsInsideCmykGamut(outside)) << std::hex << outside;
}

// The toolkit unpacks what another program has put there when it is asked for.
TEST(ClipboardPicture, MayBeLargerThanTheToolkitExpects) {
    // Decodes the file only when the data is asked for, so any limit on image size takes effect
    // inside ClipboardPicture's own call.
    struct Packed : QMimeData {
        QByteArray file;
        QStringList formats() const override { return {QStringLiteral("image/png")}; }
        QVariant retrieveData(const QString&, QMetaType) const override { return QImage::fromData(file); }
    } data;
    QBuffer file(&data.file);
    // One bit a pixel keeps this image small, but its 36 million pixels come to 144 million bytes
    // at four bytes each, the measure by which Qt's image reading limits its allocations.
    QImage large(6000, 6000, QImage::Format_Mono);
    large.fill(1);
    ASSERT_TRUE(large.save(&file, "PNG"));
    EXPECT_EQ(ClipboardPicture(data).size(), large.size());
}

TEST(ClipboardPicture, AsksAProgramThatHangsNoFurther) {
    // Offers no formats and counts the requests for data; the counter is mutable because
    // retrieveData is const.
    struct Hanging : QMimeData {
        mutable int asked = 0;
        QStringList formats() const override { return {}; }
        QVariant retrieveData(const QString&, QMetaType) const override { return ++asked, QVariant(); }
    } data;
    EXPECT_TRUE(ClipboardPicture(data).isNull());
    // With no format on offer not even one request may follow, as each could mean another wait for
    // the program.
    EXPECT_EQ(data.asked, 0);
}

TEST(ClipboardPicture, PixelsWithoutAnyAlphaAreOpaque) {
    const auto pasted = [](const QImage& image) {
        QMimeData data;
        data.setImageData(image);
        return ClipboardPicture(data);
    };
    // Alpha is 0 throughout while the colours are filled in, so taking it at its word would paste
    // an invisible picture.
    QImage picture = NewPicture(40, 40, qRgba(10, 20, 30, 0));
    EXPECT_EQ(pasted(picture), NewPicture(40, 40, qRgb(10, 20, 30)));
    // One pixel with an alpha of 1 is enough to make the alpha count for the whole picture. It
    // sits in the last corner, so a search that stops early would miss it.
    WriteRows(picture)[39][39] = qRgba(1, 2, 3, 1);
    EXPECT_EQ(pasted(picture), picture);
    // A picture without an alpha channel has to arrive in the 32-bit format too.
    EXPECT_EQ(pasted(picture.convertToFormat(QImage::Format_RGB888)).format(), QImage::Format_ARGB32);
    EXPECT_TRUE(ClipboardPicture(QMimeData()).isNull());
}
