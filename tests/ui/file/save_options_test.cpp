// Each choice of the save dialog and of the formats' own dialogs, followed to the file.

#include <QTemporaryDir>

#include "core/base/safe_file.h"
#include "core/file/load_picture.h"
#include "core/file/save_picture.h"
#include "core/promises.h"
#include "ui/controls.h"
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Compares two ways to the same file: Saved goes through the frame and its dialogs, Written calls
// the core with the options that those answers should mean. Equal bytes show that a choice reached
// the file.
struct SaveChoices : testing::Test, Program {
    SaveChoices() {
        frame.setUpdatesEnabled(false);
        Add(picture);
    }

    // The file that is saved with these answers.
    QByteArray Saved(const std::vector<Use>& answers) {
        // Without a path Save has to ask for one, so the first answer goes to the file dialog.
        Document().SetPath({});
        Answer(answers, [&] { EXPECT_EQ(frame.Save(Document()), SaveResult::Saved); });
        return Contents(Document().Path());
    }
    // The file that the core writes with these options.
    QByteArray Written(const SaveOptions& options) {
        const QString path = NewName();
        EXPECT_TRUE(SavePicture(picture, path, options));
        return Contents(path);
    }
    // An unreadable file gives an empty array and no failure, so a test that needs the content has
    // to check for it.
    static QByteArray Contents(const QString& path) {
        const auto bytes = ReadWhole(path);
        return bytes ? *bytes : QByteArray();
    }
    static QByteArray WideProfile() {
        return Contents(QFileInfo(DefaultColorSettings().m_strRgbProfile).path() + u"/AdobeRGB1998.icc"_s);
    }
    // Counts up, so a name is not used twice in a test. It has no ending, so the format has to
    // come from the options or from the dialog.
    QString NewName() { return folder.filePath(QString::number(++files)); }

    // Integer steps keep the channels below 256: at x = 47, y = 47 red is 11 * 20 = 220, green 235
    // and blue 7 * 30 = 210. The 12 reds and 48 greens make at least 576 colours, more than a
    // palette of 8 bits can hold, so lower depths have to lose some.
    const QImage picture =
        Painted(48, 48, [](int x, int y) { return qRgb(x / 4 * 20, y * 5, x * y / 300 * 30); });
    QTemporaryDir folder;
    int files = 0;
};

Use Ticks(const QStringList& buttons) {
    // Copies the list, since the Use runs after the caller's temporary is gone. The ticks are set
    // in the order given, so the depth comes before the RLE that goes with it.
    return [=](QDialog& dialog) {
        for (const QString& button : buttons) Set(dialog, button, true);
        Accept(dialog);
    };
}

Use Quality(int level) {
    return [=](QDialog& dialog) {
        Set(dialog, u"品质"_s, level);
        Accept(dialog);
    };
}

Use Grade(const QString& name) {
    return [=](QDialog& dialog) {
        Set(dialog, QString(), name);
        Accept(dialog);
    };
}

TEST_F(SaveChoices, EachOptionReachesTheFile) {
    using enum SaveFormat;
    const auto tiff = [](TiffPacking packing) { return SaveOptions{.format = Tiff, .tiff = {packing}}; };
    // Accept alone checks the defaults, 24 bits for BMP and quality 8 for JPEG. The named grades
    // stand for the levels 3, 6 and 12.
    const std::pair<Use, SaveOptions> cases[] = {
        {Accept, {.format = Bmp, .bmp = {24}}},
        {Ticks({u"四位"_s}), {.format = Bmp, .bmp = {4}}},
        {Ticks({u"八位"_s}), {.format = Bmp, .bmp = {8}}},
        {Ticks({u"八位"_s, u"RLE压缩"_s}), {.format = Bmp, .bmp = {8, true}}},
        {Ticks({u"十六位"_s}), {.format = Bmp, .bmp = {16}}},
        {Ticks({u"三十二位"_s}), {.format = Bmp, .bmp = {32}}},
        {Accept, {.format = Jpeg, .jpeg = {8}}},
        {Quality(1), {.format = Jpeg, .jpeg = {1}}},
        {Grade(u"低"_s), {.format = Jpeg, .jpeg = {3}}},
        {Grade(u"中"_s), {.format = Jpeg, .jpeg = {6}}},
        {Grade(u"最佳"_s), {.format = Jpeg, .jpeg = {12}}},
        {Ticks({u"无压缩"_s}), tiff(TiffPacking::None)},
        {Ticks({u"PACKBITS压缩"_s}), tiff(TiffPacking::PackBits)},
        {Ticks({u"DEFLATE压缩"_s}), tiff(TiffPacking::Deflate)},
        {Ticks({u"ADOBE DEFLATE压缩"_s}), tiff(TiffPacking::AdobeDeflate)},
        {Ticks({u"LZW压缩"_s}), tiff(TiffPacking::Lzw)},
        {Ticks({u"JPEG压缩"_s}), tiff(TiffPacking::Jpeg)},
        {Accept, {.format = Png}},
        {Ticks({u"消除Gamma修正"_s}), {.format = Png, .png = {.fast = true}}}};
    QList<QByteArray> earlier;
    for (const auto& [use, options] : cases) {
        SCOPED_TRACE(testing::Message() << "case " << earlier.size());
        const QByteArray saved = Saved({ChooseFile(NewName(), static_cast<int>(options.format)), use});
        EXPECT_TRUE(saved == Written(options));
        // An option that dialog and core both ignored would still pass the comparison above; it is
        // caught here, because its file repeats an earlier one.
        EXPECT_FALSE(earlier.contains(saved)) << "another choice gives the same file";
        earlier << saved;
    }
}

TEST_F(SaveChoices, EachKindWithoutOptionsIsWrittenInItsFormat) {
    // Explicit lengths keep the zero bytes, at which a plain C string would end.
    const std::tuple<SaveFormat, QString, QByteArray> cases[] = {
        {SaveFormat::Ico, u"ico"_s, QByteArray("\0\0\1\0", 4)},
        {SaveFormat::Exr, u"exr"_s, "v/1\1"},
        {SaveFormat::Hdr, u"hdr"_s, "#?"},
        {SaveFormat::J2k, u"j2k"_s, "\xff\x4f"},
        {SaveFormat::Jp2, u"jp2"_s, QByteArray("\0\0\0\x0cjP", 6)},
        {SaveFormat::Pnm, u"pnm"_s, "P"},
        {SaveFormat::Tga, u"tga"_s, QByteArray("\0\0", 2)}};
    for (const auto& [format, ending, start] : cases) {
        // One answer is enough, as these kinds ask nothing after the file dialog.
        EXPECT_TRUE(Saved({ChooseFile(NewName(), static_cast<int>(format))}).startsWith(start))
            << ending.toStdString();
        EXPECT_EQ(QFileInfo(Document().Path()).suffix(), ending);
    }
}

TEST_F(SaveChoices, APictureKeepsItsOwnProfileUnasked) {
    const QByteArray own = WideProfile();
    const QByteArray inks = Contents(DefaultColorSettings().m_strCmykProfile);
    // If the profiles could not be read, the rows below would compare empty with empty.
    ASSERT_FALSE(own.isEmpty() || inks.isEmpty());
    // The picture is RGB, so an RGB profile of its own is kept, a CMYK one is dropped, and none
    // stays none.
    for (const auto& [profile, kept] : {std::pair(own, own), {inks, QByteArray()}, {{}, {}}}) {
        Document().iccProfile = profile;
        Saved({ChooseFile(NewName(), static_cast<int>(SaveFormat::Png)), Accept});
        EXPECT_TRUE(LoadPicture(Document().Path())->iccProfile == kept) << profile.size();
    }
}

TEST_F(SaveChoices, AProfileIsEmbeddedWhenItIsAskedFor) {
    // The box is set against its starting state both times: first no profile and ticked, then a
    // profile and unticked.
    for (const bool wanted : {true, false}) {
        if (!wanted) Document().iccProfile = WideProfile();  // so that the box starts ticked
        const Use choose = [&](QDialog& dialog) {
            auto* kinds = dialog.findChild<QComboBox*>(u"fileTypeCombo"_s);
            QTest::keyClick(kinds, Qt::Key_Home);
            QTest::keyClick(kinds, Qt::Key_Down);  // JPEG, which has room for one
            Set(dialog, u"嵌入ICC配置文件"_s, wanted);
            ChooseFile(NewName())(dialog);
        };
        Saved({choose, Accept});
        EXPECT_EQ(!LoadPicture(Document().Path())->iccProfile.isEmpty(), wanted);
    }
}

}  // namespace
