#include "core/file/decoder_process.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>

#include <QTemporaryDir>
#include <future>

#include "core/base/safe_file.h"
#include "core/base/work.h"
#include "core/file/damaged_files.h"
#include "core/file/save_picture.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Helper : ::testing::Test {
    ~Helper() override {
        qputenv("VEMO_DATA", data);
        EXPECT_EQ(waitpid(-1, nullptr, WNOHANG), -1) << "no helper is left";
    }

    // Puts a script in the helper's place. Its arguments are the numbers of file, pipe and shared memory.
    void Replace(const QByteArray& script) {
        const QString path = folder.filePath(u"vemo_decoder"_s);
        ASSERT_TRUE(WriteSafely(path, "#!/bin/bash\n" + script));
        QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        qputenv("VEMO_DATA", folder.path().toUtf8());
    }

    Result<LoadedPicture> Open(const QString& name = u"a.png"_s, const QByteArray& bytes = "anything") {
        EXPECT_TRUE(WriteSafely(folder.filePath(name), bytes));
        return LoadPicture(folder.filePath(name));
    }

    const QByteArray data = qgetenv("VEMO_DATA");
    QTemporaryDir folder;
};

}  // namespace

TEST_F(Helper, FilesThatBreakTheLibraryAreCalledDamaged) {
    const auto files = DamagedFiles();
    for (const QString& name : files.keys())
        EXPECT_TRUE(Open(name, files[name]).Reason().startsWith(DamagedFile().Reason()))
            << name.toStdString();
}

TEST_F(Helper, WhateverItDoesOnlyTheFileIsLost) {
    // A report of 100 × 100 pixels, for which it leaves four bytes.
    const QByteArray lie =
        "h='\\x64\\0\\0\\0'; z='\\0\\0\\0\\0'; printf four >&$3; "
        "printf \"\\1\\0\\0\\0$z$z$z$h$h$z$z$h$h$h$z$z%400s\" | dd bs=500 iflag=fullblock status=none >&$2";
    for (const QByteArray& script :
         {QByteArray("kill -SEGV $$"), QByteArray("exit 0"), QByteArray("while :; do :; done"),
          QByteArray("exec tail /dev/zero"), QByteArray("echo nonsense >&$2"), lie}) {
        Replace(script);
        EXPECT_TRUE(Open().Reason().startsWith(DamagedFile().Reason())) << script.toStdString();
    }
}

TEST_F(Helper, OpeningCanBeGivenUp) {
    Replace("touch \"$0.runs\"; exec sleep 1000");
    Work work;
    auto status = std::async(std::launch::async, [&] {
        return work.Run([&] {
            (void)Open();
            ADD_FAILURE();
        });
    });
    while (!QFile::exists(folder.filePath(u"vemo_decoder.runs"_s)) &&
           status.wait_for(std::chrono::milliseconds(5)) != std::future_status::ready)
        continue;
    work.GiveUp();
    EXPECT_FALSE(status.get());
}

TEST_F(Helper, ALargePictureInAFewBytesIsNoDamage) {
    const QImage blank = NewPicture(4000, 2000, 0xffffffff);
    const QString path = folder.filePath(u"blank.jp2"_s);
    ASSERT_TRUE(SavePicture(blank, path, {SaveFormat::Jp2}));
    const auto loaded = LoadPicture(path);
    ASSERT_TRUE(loaded) << loaded.Reason().toStdString();
    EXPECT_TRUE(loaded->picture == blank);
}

TEST_F(Helper, APipeIsNoPicture) {
    ASSERT_EQ(mkfifo(QFile::encodeName(folder.filePath(u"pipe.png"_s)).constData(), 0600), 0);
    EXPECT_FALSE(LoadPicture(folder.filePath(u"pipe.png"_s)));
}
