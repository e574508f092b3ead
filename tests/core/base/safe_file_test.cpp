/*
 * These tests save files in a temporary folder and look at what is on disk during and after each
 * save. A save hands its callback a temporary file in the target's folder, which takes the
 * target's place once the callback succeeds. Real links, a second process and real permissions are
 * used, as the rules concern what other programs see.
 */
#include "core/base/safe_file.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <QDir>
#include <QTemporaryDir>

using namespace Qt::Literals::StringLiterals;

TEST(SafeFile, LinksAreWrittenThroughToTheirEnd) {
    const QTemporaryDir folder;
    const auto path = [&](const char* name) { return folder.filePath(QString::fromLatin1(name)); };
    ASSERT_TRUE(QDir(folder.path()).mkpath(u"deep/er"_s));
    // The last link is relative to deep/er, where it really lies, so it ends at deep/real.
    // Shortening "short/../real" as text would wrongly give "real" in the top folder.
    ASSERT_TRUE(QFile::link(u"deep/er"_s, path("short")) && QFile::link(u"short/middle"_s, path("first")) &&
                QFile::link(u"../real"_s, path("deep/er/middle")));
    // The first round creates the file behind the links, the second replaces it.
    for (const QByteArray& bytes : {QByteArray("new"), QByteArray("replaced")}) {
        ASSERT_TRUE(WriteSafely(path("first"), bytes));
        const auto real = ReadWhole(path("deep/real"));
        EXPECT_TRUE(real && *real == bytes);
        EXPECT_TRUE(QFileInfo(path("first")).isSymLink() && QFileInfo(path("deep/er/middle")).isSymLink());
    }
    ASSERT_TRUE(QFile::link(u"circle"_s, path("circle")));
    EXPECT_FALSE(WriteSafely(path("circle"), QByteArray("lost")));
}

TEST(SafeFile, WhatAKilledSaveLeftGoesAndWhatIsBeingWrittenStays) {
    const QTemporaryDir folder;
    const auto names = [&] { return QDir(folder.path()).entryList(QDir::Files | QDir::Hidden, QDir::Name); };
    const auto begin = [](const QString& temporary) {
        QFile file(temporary);
        return file.open(QFile::WriteOnly) && file.write("half") == 4;
    };
    ASSERT_TRUE(begin(folder.filePath(u".vemo-notes.txt"_s)));
    const pid_t writer = fork();
    ASSERT_GE(writer, 0);
    if (writer == 0) {
        (void)WriteSafely(folder.filePath(u"killed.png"_s), [&](const QString& temporary) {
            // The child stops in the middle of its save, so its temporary file is half written
            // while its process still lives.
            if (begin(temporary)) raise(SIGSTOP);
            return Status();
        });
        // Leaving this way skips the destructors, which would remove the folder that the parent
        // still uses.
        _exit(EXIT_FAILURE);
    }
    // WUNTRACED makes this return when the child stops, not only when it ends.
    waitpid(writer, nullptr, WUNTRACED);
    EXPECT_TRUE(WriteSafely(folder.filePath(u"a"_s), QByteArray("a")));
    // The three are the notes, "a" and the child's temporary file.
    EXPECT_EQ(names().size(), 3) << "the other process still writes";
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);

    // Another save of this process comes in between, before and after the first byte.
    EXPECT_TRUE(WriteSafely(folder.filePath(u"b"_s), [&](const QString& temporary) {
        for (int i = 0; i < 2; ++i) {
            EXPECT_TRUE(WriteSafely(folder.filePath(u"a"_s), QByteArray("a")));
            EXPECT_TRUE(QFile::exists(temporary) && begin(temporary));
        }
        return Status();
    }));
    // The dead child's file is gone, but the notes stay although their name begins with a dot.
    EXPECT_EQ(names(), (QStringList{u".vemo-notes.txt"_s, u"a"_s, u"b"_s}));
}

TEST(SafeFile, NobodyElseReadsAPrivateFileWhileItIsWritten) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"private"_s);
    ASSERT_TRUE(WriteSafely(path, QByteArray("old")));
    ASSERT_TRUE(QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup));
    const QFile::Permissions before = QFile::permissions(path);
    EXPECT_TRUE(WriteSafely(path, [&](const QString& temporary) {
        EXPECT_TRUE(QFile(temporary).open(QFile::WriteOnly));
        // No permission may be set that the old file lacked, even before the first byte.
        EXPECT_FALSE(QFile::permissions(temporary) & ~before);
        return Status();
    }));
    EXPECT_EQ(QFile::permissions(path), before);
}
