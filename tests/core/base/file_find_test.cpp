/*
 * Builds a small tree of files and checks which ones CFileFindExt finds and in what order.
 */
#include "core/base/file_find.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

using namespace Qt::Literals::StringLiterals;

namespace {

TEST(FileFind, WalksTheTreeLevelByLevel) {
    QTemporaryDir folder;
    QDir(folder.path()).mkpath(u"a/deep"_s);
    QDir(folder.path()).mkpath(u"b"_s);
    for (const QString& name :
         {u"a/deep/4.icc"_s, u"b/3.ICC"_s, u"a/2.icc"_s, u"10.icc"_s, u"9.icc"_s, u"x.txt"_s}) {
        QFile file(folder.filePath(name));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
    }
    ASSERT_TRUE(QFile::link(folder.path(), folder.filePath(u"b/back"_s)));  // a way in circles

    // Within a folder 9 comes before 10, as numbers and not as text, and ICC counts as icc.
    const QStringList profiles{u"9.icc"_s, u"10.icc"_s, u"a/2.icc"_s, u"b/3.ICC"_s, u"a/deep/4.icc"_s};
    for (const QString& extension : {u"icc"_s, u"*.icc"_s, u"*.ICC"_s}) {
        CFileFindExt found;
        found.FindFiles(folder.path() + u'/', extension);
        EXPECT_EQ(found.Files(), profiles);
    }
    CFileFindExt all;
    all.FindFiles(folder.path(), u"*.*"_s);
    EXPECT_EQ(all.Files().size(), 6);
    all.FindFiles(folder.filePath(u"missing"_s), u"*.*"_s);
    // From b the link leads up to the root and so to all five profiles; b itself, met again there,
    // is not searched a second time.
    all.FindFiles(folder.filePath(u"b"_s), u"icc"_s);
    EXPECT_EQ(all.Files().size(), 6 + 5) << "the earlier finds stay";
}

}  // namespace
