/*
 * These tests run the ini class against a real file in a temporary folder and compare both the
 * values read and the raw bytes left behind. The fixture puts bytes straight into the file, so
 * that reading is tested apart from the class's own writing. Between them they fix which encoding
 * is taken, how sloppy lines are read, and that a write changes its own line alone.
 */
#include "core/base/ini_file.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "core/base/safe_file.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct IniFile : ::testing::Test {
    void Put(const QByteArray& bytes) { ASSERT_TRUE(WriteSafely(path, bytes)); }
    QByteArray Bytes() { return *ReadWhole(path); }

    QTemporaryDir folder;
    // Members are initialised in the order they are declared: the path needs the folder, and the
    // file object needs the path.
    const QString path = folder.filePath(u"设置.ini"_s);
    CIniFile file{path};
};

TEST_F(IniFile, TheFirstValueWrittenIsGbk) {
    ASSERT_TRUE(file.WriteInt(u"自定总况"_s, u"总数"_s, 1));
    EXPECT_EQ(Bytes().toHex(' ').toUpper(), "5B D7 D4 B6 A8 D7 DC BF F6 5D 0D 0A D7 DC CA FD 3D 31 0D 0A");
    EXPECT_EQ(file.GetInt(u"自定总况"_s, u"总数"_s), 1);
}

TEST_F(IniFile, ReadsWhatPeopleWrite) {
    // The first of two equal keys wins, and so does the first of two equal sections, so "late" is
    // not found. A semicolon starts no comment, and after the unclosed header "lost" belongs to
    // the section with the empty name.
    Put("early=1\n"
        "\n"
        "  [ one ] rest\r\n"
        "; note=odd\n"
        " key \t=  a = b \n"
        "key=second\n"
        "empty=\n"
        "digits=12px\n"
        "minus=-7\n"
        "huge=99999999999999999999\n"
        "[broken\n"
        "lost=1\n"
        "[one]\n"
        "late=1\n");
    const struct {
        const char *section, *key, *value;
    } cases[] = {
        {"one", "key", "a = b"}, {"one", "empty", ""},      {"one", "; note", "odd"}, {"one", "Key", "none"},
        {"one", "late", "none"}, {"one", "early", "none"},  {"one", "lost", "none"},  {"", "lost", "1"},
        {"two", "key", "none"},  {"one", "digits", "12px"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(file.GetString(QLatin1StringView(c.section), QLatin1StringView(c.key), u"none"_s),
                  QLatin1StringView(c.value))
            << c.section << '/' << c.key;
    EXPECT_EQ(file.GetInt(u"one"_s, u"digits"_s, 5), 12);
    EXPECT_EQ(file.GetInt(u"one"_s, u"minus"_s, 5), -7);
    // A key that is there but empty counts as 0; the default is for missing keys and files.
    EXPECT_EQ(file.GetInt(u"one"_s, u"empty"_s, 5), 0);
    EXPECT_EQ(file.GetInt(u"one"_s, u"huge"_s, 5), INT_MAX);
    EXPECT_EQ(file.GetInt(u"one"_s, u"missing"_s, 666), 666);
    EXPECT_EQ(CIniFile(folder.filePath(u"none.ini"_s)).GetInt(u"one"_s, u"key"_s, 666), 666);
}

TEST_F(IniFile, ChangesOneLineAndKeepsTheOthers) {
    Put("[a]\r\nx = 1\r\nodd line\r\n[b]\r\ny=2\r\n");
    // Another object that has read nothing: the file must survive it.
    const CIniFile other(path);
    ASSERT_TRUE(other.WriteInt(u"a"_s, u"x"_s, 3));
    // A new key goes to the end of its section and a new section to the end of the file. The line
    // break inside the value becomes two spaces, or its "[b]" would be read back as a header.
    ASSERT_TRUE(file.Write(
        {{u"a"_s, u"new"_s, u"4"_s}, {u"b"_s, u"z"_s, u"5"_s}, {u"c"_s, u"w"_s, u"two\r\n[b]"_s}}));
    EXPECT_EQ(Bytes(), "[a]\r\nx=3\r\nodd line\r\nnew=4\r\n[b]\r\ny=2\r\nz=5\r\n[c]\r\nw=two  [b]\r\n");
}

TEST_F(IniFile, KeepsEveryLetterInBothEncodings) {
    const QString name = u"长城 ß € 😀 한국"_s;
    ASSERT_TRUE(file.WriteString(u"名称"_s, u"键"_s, name));
    EXPECT_EQ(file.GetString(u"名称"_s, u"键"_s), name);

    for (const QByteArray& mark : {QByteArray(), QByteArray("\xef\xbb\xbf")}) {
        // The file is UTF-8 now, with and without a mark. Adding a key must leave the old one
        // readable, so the whole file has to stay in one encoding.
        Put(mark + u"[名称]\n键=旧\n"_s.toUtf8());
        EXPECT_EQ(file.GetString(u"名称"_s, u"键"_s), u"旧"_s);
        ASSERT_TRUE(file.WriteString(u"名称"_s, u"新"_s, name));
        EXPECT_EQ(file.GetString(u"名称"_s, u"键"_s), u"旧"_s);
        EXPECT_EQ(file.GetString(u"名称"_s, u"新"_s), name);
    }

    // Letters whose two bytes are also two bytes of UTF-8.
    Put("[s]\nk=\xc5\xa3\xc4\xb8\n");
    // C5 A3 C4 B8 is valid UTF-8 for two Latin letters, yet it must be read as GBK.
    EXPECT_EQ(file.GetString(u"s"_s, u"k"_s), u"牛母"_s);
}

TEST_F(IniFile, SaysWhenItCannotWrite) {
    EXPECT_FALSE(CIniFile(folder.filePath(u"no/such/folder.ini"_s)).WriteInt(u"a"_s, u"b"_s, 1));
    EXPECT_FALSE(CIniFile().WriteInt(u"a"_s, u"b"_s, 1));
    // A folder can't be read as a file; it is no empty file either.
    EXPECT_FALSE(CIniFile(folder.path()).WriteInt(u"a"_s, u"b"_s, 1));
}

}  // namespace
