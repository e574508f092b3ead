/*
 * Checks saving a selection to a file and loading it back. The file is a head of four 32-bit
 * numbers, x, y, width and height with the low byte first, followed by one byte for each pixel,
 * row by row. Loading replaces the selection only if the file is sound and holds something
 * selected; otherwise it gives a reason and the old selection stays.
 */
#include <QFile>
#include <QTemporaryDir>

#include "core/select/obj_select.h"
#include "drawn_mask.h"

namespace {

QByteArray Bytes(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

void Write(const QString& path, const QByteArray& bytes) {
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(bytes);
}

}  // namespace

TEST(SelectionFile, KeepsPlaceAndValues) {
    QTemporaryDir folder;
    const QString path = folder.filePath("选区.SEL");
    CObjSelect selection;
    selection.CombineWith(MaskOf("#m#/#y#", {10, -5}), Combine::New);
    ASSERT_TRUE(selection.SaveToFile(path));
    // The first numbers read 10, -5, 3 and 2; 82 and fa are the partial values 130 and 250.
    EXPECT_EQ(Bytes(path).toHex(), "0a000000fbffffff0300000002000000ff82fffffaff");

    CObjSelect loaded;
    ASSERT_TRUE(loaded.LoadFromFile(path));
    EXPECT_EQ(Drawn(loaded), "#m#/#y#");
    EXPECT_EQ(loaded.GetOrigin(), QPoint(10, -5));
    EXPECT_EQ(loaded.EdgePixels().size(), 6u);
    EXPECT_EQ(Drawn(loaded.Backup()), "#m#/#y#");
}

TEST(SelectionFile, ABadFileChangesNothing) {
    QTemporaryDir folder;
    const QString path = folder.filePath("a.SEL");
    CObjSelect selection;
    selection.CombineWith(MaskOf("####/####", {1, 2}), Combine::New);
    // Fits 3 by 2, so that -3 by -2 also yields the right number of bytes and has to be refused
    // for its signs.
    const QByteArray six(6, '\xff');
    const char* const heads[] = {
        "",                                  // empty
        "0a0000000a00000003000000",          // shorter than its head
        "0a0000000a0000000300000003000000",  // fewer pixels than told
        "0a0000000a0000000300000001000000",  // more
        "0a0000000a000000fdfffffffeffffff",  // -3 x -2
        "0a0000000a0000000000000000000000",  // 0 x 0 with pixels
        "0a0000000a00000003000080feffff7f",  // a product that would wrap round
        "ffffff7f0a0000000300000002000000",  // a place beyond all pictures
    };
    for (const char* head : heads) {
        Write(path, QByteArray::fromHex(head) + (*head ? six : QByteArray()));
        const Status status = selection.LoadFromFile(path);
        EXPECT_FALSE(status.Ok()) << head;
        EXPECT_FALSE(status.Reason().isEmpty());
        EXPECT_EQ(Drawn(selection), "####/####") << head;
        EXPECT_EQ(selection.GetOrigin(), QPoint(1, 2));
    }
    EXPECT_FALSE(selection.LoadFromFile(folder.filePath("none.SEL")));
    // The folder "none" does not exist, so the file cannot be created.
    EXPECT_FALSE(selection.SaveToFile(folder.filePath("none/a.SEL")));

    // Files that hold no selection are good files: what they say is that there is none.
    CObjSelect none;
    ASSERT_TRUE(none.SaveToFile(path));
    // Just the head, without pixels.
    EXPECT_EQ(Bytes(path).size(), 16);
    EXPECT_EQ(selection.LoadFromFile(path).Reason(), "没有发现选区");
    // Well formed, but each of its six pixels is 0.
    Write(path, QByteArray::fromHex("0a0000000a0000000300000002000000") + QByteArray(6, '\0'));
    EXPECT_EQ(selection.LoadFromFile(path).Reason(), "没有发现选区");
    EXPECT_TRUE(selection.IsValid());
}
