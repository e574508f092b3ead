#include "core/base/safe_file.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

using namespace Qt::Literals::StringLiterals;

TEST(SafeFile, LinksAreWrittenThroughToTheirEnd) {
    const QTemporaryDir folder;
    const auto path = [&](const char* name) { return folder.filePath(QString::fromLatin1(name)); };
    ASSERT_TRUE(QDir(folder.path()).mkpath(u"deep/er"_s));
    ASSERT_TRUE(QFile::link(u"deep/er"_s, path("short")) && QFile::link(u"short/middle"_s, path("first")) &&
                QFile::link(u"../real"_s, path("deep/er/middle")));
    for (const QByteArray& bytes : {QByteArray("new"), QByteArray("replaced")}) {
        ASSERT_TRUE(WriteSafely(path("first"), bytes));
        const auto real = ReadWhole(path("deep/real"));
        EXPECT_TRUE(real && *real == bytes);
        EXPECT_TRUE(QFileInfo(path("first")).isSymLink() && QFileInfo(path("deep/er/middle")).isSymLink());
    }
    ASSERT_TRUE(QFile::link(u"circle"_s, path("circle")));
    EXPECT_FALSE(WriteSafely(path("circle"), QByteArray("lost")));
}

TEST(SafeFile, NobodyElseReadsAPrivateFileWhileItIsWritten) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"private"_s);
    ASSERT_TRUE(WriteSafely(path, QByteArray("old")));
    ASSERT_TRUE(QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup));
    const QFile::Permissions before = QFile::permissions(path);
    EXPECT_TRUE(WriteSafely(path, [&](const QString& temporary) {
        EXPECT_TRUE(QFile(temporary).open(QFile::WriteOnly));
        EXPECT_FALSE(QFile::permissions(temporary) & ~before);
        return Status();
    }));
    EXPECT_EQ(QFile::permissions(path), before);
}
