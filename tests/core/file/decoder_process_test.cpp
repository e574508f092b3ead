/*
 * Opens pictures through a helper process and checks that a damaged or hostile file costs no more
 * than that file. Replace puts a bash script where VEMO_DATA points, so that a test can make the
 * helper crash, hang, lie or log its starts; without it the helper already set up does the work.
 * Open writes the bytes into the test's folder and loads them from there. The Announcing tests use
 * no helper: Listener decodes in this process and notes what is announced. At the end of each test
 * the fixture restores VEMO_DATA and then demands that no child process is left.
 */
#include "core/file/decoder_process.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>

#include <QTemporaryDir>
#include <QThread>
#include <future>

#include "core/base/safe_file.h"
#include "core/base/work.h"
#include "core/base/workers.h"
#include "core/color/icc_transform.h"
#include "core/file/damaged_files.h"
#include "core/file/save_picture.h"
#include "core/file/tiff_directory.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Helper : ::testing::Test {
    ~Helper() override {
        qputenv("VEMO_DATA", data);
        // With WNOHANG, waitpid gives 0 for a child that still runs and its number for a dead one
        // not yet collected; -1 means that there is no child at all. So both a forgotten and an
        // uncollected helper fail here.
        EXPECT_EQ(waitpid(-1, nullptr, WNOHANG), -1) << "no helper is left";
    }

    // Puts a script in the helper's place. Its arguments are the numbers of line and shared memory; `first`
    // runs before it has read its order.
    void Replace(const QByteArray& script, const QByteArray& first = {}) {
        const QString path = folder.filePath(u"vemo_decoder"_s);
        // The head line waits for one byte of the order, so the script's reports come only after
        // it was asked.
        ASSERT_TRUE(WriteSafely(path, "#!/bin/bash\n" + first + "\nhead -c1 <&$1 >/dev/null\n" + script));
        // The script is started as a program, for which its owner needs the right to execute it.
        QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        qputenv("VEMO_DATA", folder.path().toUtf8());
    }

    // The default bytes are no picture; they suit scripts, which never look at them. Tests with
    // the real helper pass their own.
    Result<LoadedPicture> Open(const QString& name = u"a.png"_s, const QByteArray& bytes = "anything") {
        EXPECT_TRUE(WriteSafely(folder.filePath(name), bytes));
        return LoadPicture(folder.filePath(name));
    }

    // A line of such a script that sends one report.
    enum Kind { Ahead = 1, Trying, Tried, Picture, Band, Done };
    // A report is 400 bytes: kind, width, height and 97 zeros. dd copies 512 bytes at a time by
    // default, so the report goes out in one write. Says(Ahead, 100, 50) stores it as "1-100-50";
    // the name fixes the content, so writing it again changes nothing. After a Band the script
    // waits for a byte in return before it goes on.
    QByteArray Says(Kind kind, int width = 0, int height = 0) const {
        const int report[100] = {kind, width, height};
        const QString path = folder.filePath(u"%1-%2-%3"_s.arg(kind).arg(width).arg(height));
        EXPECT_TRUE(WriteSafely(path, QByteArray(reinterpret_cast<const char*>(report), sizeof report)));
        return "dd status=none if=" + path.toUtf8() + " >&$1\n" +
               (kind == Band ? "head -c1 <&$1 >/dev/null\n" : "");
    }

    // Read before Replace can change the variable, so that scripts can still start the real helper
    // and the destructor can put the value back.
    const QByteArray data = qgetenv("VEMO_DATA");
    QTemporaryDir folder;
};

// A square of four samples with 16 bits in one strip, which is no packed data at all.
QByteArray HollowTiff(quint32 side, quint32 packing, quint32 stripBytes) {
    // The strip follows the 8 bytes of the header and the directory follows the strip: with 16
    // strip bytes it begins at 24. The length 4 is given because the text holds a zero byte.
    QByteArray file("II*\0", 4);
    TiffDirectoryWriter::Append(file, 8 + stripBytes, 4);
    TiffDirectoryWriter fields(8 + stripBytes);
    fields.Longs(TiffTree::Width, {side});
    fields.Longs(TiffTree::Height, {side});
    fields.Shorts(TiffTree::BitsPerSample, {16});
    fields.Shorts(TiffTree::Compression, {packing});
    fields.Shorts(TiffTree::Photometric, {2});
    fields.Longs(TiffTree::StripOffsets, {8});
    fields.Shorts(TiffTree::SamplesPerPixel, {4});
    fields.Longs(TiffTree::RowsPerStrip, {side});
    fields.Longs(TiffTree::StripByteCounts, {stripBytes});
    return file + QByteArray(stripBytes, 'x') + fields.Bytes() + QByteArray(1000, 0);
}

struct Listener : DecodeHost {
    void Expect(const Announcement& announcement) override { heard << announcement; }

    // The buffer only points to the bytes, so the copy in the parameter has to live until the
    // decoding is over.
    Result<LoadedPicture> Decode(QByteArray bytes) {
        QBuffer file(&bytes);
        file.open(QIODevice::ReadOnly);
        return DecodePicture(file, {}, *this);
    }

    QList<Announcement> heard;
};

// The most memory that this process has touched since the last call, in megabytes.
int PeakMemory() {
    // The peak must be read before "5" is written, for that sets it back to the present size. The
    // line counts in kilobytes: 204800 becomes 200.
    const QByteArray status = *ReadWhole(u"/proc/self/status"_s);
    QFile reset(u"/proc/self/clear_refs"_s);
    EXPECT_TRUE(reset.open(QIODevice::WriteOnly) && reset.write("5") == 1);
    return std::atoi(status.constData() + status.indexOf("VmHWM:") + 6) / 1024;
}

}  // namespace

TEST_F(Helper, FilesThatBreakTheLibraryAreCalledDamaged) {
    const auto files = DamagedFiles();
    for (const QString& name : files.keys())
        EXPECT_TRUE(Open(name, files[name]).Reason().startsWith(DamagedFile().Reason()))
            << name.toStdString();
}

// The library reads far beyond such data; whether that ends it depends on what lies there.
TEST_F(Helper, ExifDataWithoutAnEndCostTheFileAtMost) {
    const QByteArray exif =
        QByteArray::fromHex("ffe1 0022 457869660000 49492a00 08000000 ffff") + QByteArray(16, 0);
    // The segment goes in behind the two bytes that open a JPEG. Nothing else changes, so if the
    // helper survives, the pixels must equal those of the plain file.
    const auto loaded = Open(u"exif.jpg"_s, JpegOf({8, 8}).insert(2, exif));
    EXPECT_TRUE(loaded ? loaded->picture == Open(u"plain.jpg"_s, JpegOf({8, 8}))->picture
                       : loaded.Reason().startsWith(DamagedFile().Reason()));
}

TEST_F(Helper, WhateverItDoesOnlyTheFileIsLost) {
    // In turn: death by a signal, an end without a word, no answer ever, memory that grows without
    // bound because tail waits for a line to end, and bytes that are no report. The third and
    // fourth do not stop by themselves, so the caller has to end them.
    for (const QByteArray& script :
         {QByteArray("kill -SEGV $$"), QByteArray("exit 0"), QByteArray("while :; do :; done"),
          QByteArray("exec tail /dev/zero"), QByteArray("echo nonsense >&$1")}) {
        Replace(script);
        EXPECT_TRUE(Open().Reason().startsWith(DamagedFile().Reason())) << script.toStdString();
    }
}

TEST_F(Helper, ItMustDeliverWhatItAnnounced) {
    const QByteArray memory = "truncate -s 2M /dev/fd/$2\n";
    const QByteArray ahead = Says(Ahead, 100, 50), done = Says(Done, 100, 50);
    const auto picture = [this](int width, int height) { return Says(Picture, width, height) + Says(Band); };
    Replace(memory + ahead + picture(100, 50) + done);
    // Other bytes than those of the lies below, since a file that is known is not decoded again.
    // The honest run must succeed, or the refusals would prove nothing.
    ASSERT_TRUE(Open(u"honest.png"_s, "remembered"));
    // In turn: a picture taller than announced, one that is lower, another size at the end, no
    // announcement, a larger one after the picture, no picture, a picture without rows, a band too
    // many, and a shared memory of four bytes.
    for (const QByteArray& lie :
         {memory + ahead + picture(100, 60) + Says(Done, 100, 60), memory + ahead + picture(100, 40) + done,
          memory + ahead + picture(100, 50) + Says(Done, 1000, 500), memory + picture(100, 50) + done,
          memory + Says(Ahead, 10, 10) + picture(10, 10) + ahead + done, memory + ahead + done,
          memory + ahead + Says(Picture, 100, 50) + done,
          memory + ahead + picture(100, 50) + Says(Band) + done,
          "printf four >&$2\n" + ahead + picture(100, 50) + done}) {
        Replace("exec 2>/dev/null\n" + lie);
        EXPECT_TRUE(Open().Reason().startsWith(DamagedFile().Reason())) << lie.toStdString();
    }
}

TEST_F(Helper, EveryRowOfALargePictureArrivesInItsPlace) {
    // Many more bands than there are slots, and a last one that is not full.
    QImage picture = NewPicture(1001, 999);
    // Green repeats every 256 rows, but blue tells those apart: rows 10 and 266 both have green
    // 10, with blue 2 and 66. A band in the wrong place therefore shows.
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) picture.setPixel(x, y, qRgb(x, y, y / 4));
    const auto saved = [&](SaveFormat format) {
        EXPECT_TRUE(SavePicture(picture, folder.filePath(u"saved"_s), {format}));
        return *ReadWhole(folder.filePath(u"saved"_s));
    };
    EXPECT_TRUE(Open(u"a.png"_s, saved(SaveFormat::Png))->picture == picture);

    // A JPEG with a stray mark near its end is begun a second time, when most rows have been sent.
    const QByteArray jpeg = saved(SaveFormat::Jpeg);
    for (const QByteArray& file : {jpeg, QByteArray(jpeg).insert(jpeg.size() - 30, "\xff\xd0")}) {
        const auto loaded = Open(u"a.jpg"_s, file);
        ASSERT_TRUE(loaded) << loaded.Reason().toStdString();
        // The expected picture is decoded in this process from the sound file. The last nine rows
        // are left out, as the stray mark may spoil them.
        EXPECT_TRUE(loaded->picture.copy(0, 0, 1001, 990) ==
                    ToPicture(QImage::fromData(jpeg)).copy(0, 0, 1001, 990));
    }
}

TEST_F(Helper, ADamagedProfileIsLeftOutAndThePictureOpens) {
    const QByteArray sound = IccProfile::Srgb().Bytes();
    const auto withProfile = [&](const QByteArray& profile, SaveFormat format) {
        const QString path = folder.filePath(u"profiled.png"_s);
        EXPECT_TRUE(
            SavePicture(NewPicture(40, 40, 0xff808080), path, {.format = format, .iccProfile = profile}));
        ColorSettings settings = DefaultColorSettings();
        settings.m_bSaveProfileSeparately = false;
        settings.m_nRgbPolicy = kPolicyKeepEmbedded;
        QString notice;
        const auto loaded = LoadPictureInColors(path, settings, notice);
        EXPECT_TRUE(loaded && loaded->picture.pixel(5, 5) == 0xff808080) << loaded.Reason().toStdString();
        // A notice has to come exactly when the profile was dropped.
        EXPECT_EQ(notice.isEmpty(), loaded && !loaded->iccProfile.isEmpty());
        return loaded ? loaded->iccProfile : QByteArray();
    };
    QByteArray manyNames = sound, noRed = sound;
    manyNames[sound.indexOf("mluc") + 8] = 1;  // sixteen million
    // Renames the entry of the red primary, so that a reader looking for it finds none; the length
    // stays the same.
    noRed[sound.indexOf("rXYZ")] = 'x';
    for (const SaveFormat format : {SaveFormat::Jpeg, SaveFormat::Png, SaveFormat::Tiff}) {
        EXPECT_EQ(withProfile(sound, format), sound);
        for (const QByteArray& damaged : {manyNames, noRed})
            EXPECT_TRUE(withProfile(damaged, format).isEmpty()) << int(format);
    }

    // A helper that dies of the profile, or never comes back from it. The second one is the real one.
    QByteArray other = sound;
    for (const QByteArray fate : {"kill -SEGV $$", "while :; do :; done"}) {
        // The mark tells the two starts apart. At first rm finds none, so the script takes the
        // order, leaves the mark, reports Trying and meets its fate. At the next start rm succeeds
        // and the real helper takes over, with the mark gone for the next round.
        Replace("touch \"$0.tried\"\n" + Says(Trying) + fate,
                "rm \"$0.tried\" 2>/dev/null && exec " + data + "/vemo_decoder \"$@\"");
        ++other[48];  // its maker: a file that is known would not be decoded again
        EXPECT_TRUE(withProfile(other, SaveFormat::Jpeg).isEmpty()) << fate.toStdString();
    }
}

TEST(Announcing, TheBytesOfAFileBoundItsSize) {
    QByteArray jpeg = JpegOf({8, 8});
    // Marker, length and precision take 2 + 2 + 1 bytes; height and width follow, two bytes each.
    jpeg.replace(jpeg.indexOf("\xff\xc0") + 5, 4, "\x3a\x98\x3a\x98");  // 15000 × 15000
    for (const QByteArray& file :
         {HollowTiff(15000, 1, 16), HollowTiff(5000, 5, 16), HollowTiff(15000, 8, 1000), jpeg}) {
        Listener host;
        EXPECT_EQ(host.Decode(file).Reason(), DamagedFile().Reason());
        // Announcements without a size are allowed; a size would mean that these few bytes were
        // believed.
        for (const Announcement& heard : host.heard) EXPECT_TRUE(heard.size.isEmpty());
    }
}

TEST(Announcing, MemoryIsTouchedOnlyAsRowsArrive) {
    // The first call only sets the peak back; the second gives the level from which the growth is
    // counted.
    PeakMemory();
    const int before = PeakMemory();
    Listener host;
    // The strip would unpack to 7000 × 7000 × 4 samples × 2 bytes, 392 million bytes, far above
    // the limit below.
    EXPECT_FALSE(host.Decode(HollowTiff(7000, 8, 200'000)));
    ASSERT_EQ(host.heard.size(), 1) << "so many bytes could hold it";
    EXPECT_LT(PeakMemory() - before, 150) << "its strip alone has 390";
}

TEST_F(Helper, OpeningCanBeGivenUp) {
    // The mark appears only after the order was read, so the opening is then under way. exec turns
    // the shell itself into sleep, which leaves no second process to outlive it.
    Replace("touch \"$0.runs\"; exec sleep 1000");
    Work work;
    auto status = std::async(std::launch::async, [&] {
        return work.Run([&] {
            (void)Open();
            // Reached only if Open returns; giving up must leave the whole task from within it.
            ADD_FAILURE();
        });
    });
    // Also stops when the task has ended too early, which would otherwise leave the test waiting
    // forever.
    while (!QFile::exists(folder.filePath(u"vemo_decoder.runs"_s)) &&
           status.wait_for(std::chrono::milliseconds(5)) != std::future_status::ready)
        continue;
    work.GiveUp();
    EXPECT_FALSE(status.get());
}

// The counterpart of the bound on announced sizes: eight million white pixels pack into very
// little and must still open. All three formats share one .jp2 name, since the content decides.
TEST_F(Helper, ALargePictureInAFewBytesIsNoDamage) {
    const QImage blank = NewPicture(4000, 2000, 0xffffffff);
    const QString path = folder.filePath(u"blank.jp2"_s);
    for (const SaveOptions& options : {SaveOptions{SaveFormat::Jp2},
                                       {SaveFormat::Png},
                                       {.format = SaveFormat::Tiff, .tiff = {TiffPacking::Deflate}}}) {
        ASSERT_TRUE(SavePicture(blank, path, options));
        const auto loaded = LoadPicture(path);
        ASSERT_TRUE(loaded) << loaded.Reason().toStdString();
        EXPECT_TRUE(loaded->picture == blank) << int(options.format);
    }
}

TEST_F(Helper, OneWaitsForTheNextFileAndMayDieOfWaiting) {
    const QString started = folder.filePath(u"started"_s);
    // exec keeps the process number, so the logged number is that of the real helper.
    Replace({}, "echo $$ >>" + started.toUtf8() + "; exec " + data + "/vemo_decoder \"$@\"");
    // The process number of the last one, once so many have been started.
    const auto waitFor = [&](int count) {
        QByteArrayList numbers;
        for (int tries = 0; numbers.size() < count && tries < 2000; ++tries, QThread::msleep(10))
            if (const auto text = ReadWhole(started); text && !text->isEmpty())
                numbers = text->trimmed().split('\n');
        EXPECT_EQ(numbers.size(), count);
        return numbers.value(count - 1).toInt();
    };
    // The folder's path behind the image differs from run to run, so the file is not one already
    // known; the side keeps the two files of this test apart.
    const auto unknown = [&](int side) { return JpegOf({side, side}) + started.toUtf8(); };
    const DecoderInWaiting waiting;
    waitFor(1);
    // The thread that asks does not live long.
    EXPECT_TRUE(std::async(std::launch::async, [&] { return Open(u"a.jpg"_s, unknown(8)); }).get());
    const pid_t second = waitFor(2);
    // A missing number reads as 0, and kill would then hit the whole process group of the test.
    ASSERT_GT(second, 0);
    kill(second, SIGKILL);
    siginfo_t end;
    // Waits until the helper is really dead, but WNOWAIT leaves it to be collected by the code
    // that started it.
    waitid(P_PID, second, &end, WEXITED | WNOWAIT);
    EXPECT_TRUE(Open(u"a.jpg"_s, unknown(9)));
    // The third has replaced the dead one for this file, and the fourth waits for the next.
    waitFor(4);
    Workers::Common().WaitForAll();
}

TEST_F(Helper, APipeIsNoPicture) {
    // Nobody writes to the pipe, so a plain blocking open for reading would never return.
    ASSERT_EQ(mkfifo(QFile::encodeName(folder.filePath(u"pipe.png"_s)).constData(), 0600), 0);
    EXPECT_FALSE(LoadPicture(folder.filePath(u"pipe.png"_s)));
}
