/*
 * Cuts a picture into slices, exports them as an HTML table of pictures and checks that the table
 * still shows the original. A CSliceSet and a picture go into SliceHtml, which gives the page as
 * bytes or writes it with its pictures into a temporary folder, where PutTogether reads it back.
 * The last test ties a document's slices to the life of their layer.
 */
#include <gtest/gtest.h>

#include <QFile>
#include <QPainter>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QUrl>

#include "core/document/document.h"
#include "core/document/slice_html.h"
#include "core/pictures.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Red holds the column and green the row, so no two pixels are alike and a shifted or swapped cell
// shows up.
QImage Numbered() {
    QImage picture = NewPicture(100, 100);
    for (int i = 0; i < 100 * 100; ++i) picture.setPixel(i % 100, i / 100, qRgb(i % 100, i / 100, 7));
    return picture;
}

CSliceSet Grid(int columns, int rows) {
    CSliceSet set;
    set.SplitEvenly(0, columns, rows, {100, 100});
    return set;
}

QByteArray PageOf(const CSliceSet& set, const QString& title = {}) {
    return SliceHtml(set, Numbered(), title, 0).WriteHtmlPage();
}

// Lays the pictures side by side as the table does.
QImage PutTogether(const QString& path) {
    QFile file(path);
    EXPECT_TRUE(file.open(QFile::ReadOnly));
    QImage whole = NewPicture(100, 100);
    QPainter painter(&whole);
    QPoint at;
    int height = 0;
    const QRegularExpression tags(uR"x(<tr>|<img src="([^"]*)" width="(\d+)" height="(\d+)")x"_s);
    for (const auto& tag : tags.globalMatch(QString::fromLatin1(file.readAll()))) {
        // A row tag captures nothing and starts a new line below the last picture; the first one
        // moves by 0. The cells of a row must be equally high, as the last one sets the height.
        if (tag.captured(1).isEmpty()) {
            at = {0, at.y() + height};
            continue;
        }
        const QImage cell(QUrl::fromLocalFile(path).resolved(QUrl(tag.captured(1))).toLocalFile());
        EXPECT_EQ(cell.size(), QSize(tag.captured(2).toInt(), tag.captured(3).toInt()));
        painter.drawImage(at, cell);
        at.rx() += cell.width();
        height = cell.height();
    }
    EXPECT_EQ(at + QPoint(0, height), QPoint(100, 100));
    return whole;
}

TEST(SliceHtml, ThePicturesMakeUpTheWhole) {
    CSliceSet merged = Grid(3, 3), free, named = Grid(4, 3);
    merged.DeleteAt({5, 5});
    ASSERT_EQ(merged.slices.size(), 6u);
    EXPECT_EQ(merged.slices.back().rect, QRect(0, 0, 66, 66));
    free.AddSlice(0, {10, 20, 40, 40});
    free.AddSlice(0, {50, 20, 90, 40});  // shares edges, and was moved over the picture's
    named.slices[1].name = u"a1"_s;
    named.slices[11].name = u"../../a"_s;
    named.slices[2].name = u"图 #%"_s;
    // Slice edges cut the whole picture: the free set has lines at 0, 10, 50, 100 across and 0,
    // 20, 60, 100 down, so its two slices make 9 files. An empty set gives one.
    for (const auto& [set, files] :
         {std::pair{Grid(3, 3), 9}, {merged, 9}, {free, 9}, {named, 12}, {{}, 1}}) {
        const QTemporaryDir folder;
        const QString path = folder.filePath(u"my.page.html"_s);
        const SliceHtml page(set, Numbered(), u"t"_s, 0);
        EXPECT_FALSE(page.ReplacesPictures(path));
        ASSERT_TRUE(page.ExportHtml(path));
        EXPECT_TRUE(page.ReplacesPictures(path));
        EXPECT_EQ(QDir(folder.filePath(SliceHtml::kFolder)).entryList(QDir::Files).size(), files);
        EXPECT_EQ(PutTogether(path), Numbered());
    }
}

TEST(SliceHtml, EachCellHasItsOwnLinkAndTextsAreEscaped) {
    CSliceSet set = Grid(3, 3);
    set.slices[4].url = u"a?b=%2&c"_s;
    // The text is escaped for the script first and for HTML second. The other way round, the
    // browser would turn the entity back into a bare quote that ends the script's string.
    set.slices[4].text = u"it's\\"_s;
    set.slices[0].alt = u"\"<b>"_s;
    const QByteArray page = PageOf(set, u"中<😀"_s);
    EXPECT_EQ(page.count("<a "), 1);
    EXPECT_EQ(page.count("</a>"), 1);
    for (const char* part :
         {"<a href=\"a?b=%2&amp;c\" target=\"\"\nonmouseover=\"window.status='it\\&#39;s\\\\';",
          "true;\">\n<img src=\"vemoimages_forhtml/4.png\"", "alt=\"&quot;&lt;b&gt;\"></td>",
          "<title>\xd6\xd0&lt;&#128512;</title>"})
        EXPECT_TRUE(page.contains(part)) << part;
}

TEST(SliceHtml, SaysWhatCouldNotBeWritten) {
    const QTemporaryDir folder;
    // A folder that bears the name of the second picture keeps that picture from being written.
    QDir(folder.path()).mkpath(SliceHtml::kFolder + u"/1.png"_s);
    const Status status = SliceHtml(Grid(2, 1), Numbered(), {}, 0).ExportHtml(folder.filePath(u"a.html"_s));
    EXPECT_TRUE(status.Reason().contains(u"1.png"_s));
    EXPECT_FALSE(QFile::exists(folder.filePath(u"a.html"_s)));
}

TEST(Slices, StayWithTheirLayerAndGoWithIt) {
    CVEMODoc document(Numbered(), u"t"_s);
    for (const int x : {10, 20})
        document.AddLayer(std::make_unique<CLayerImage>(Numbered()), u"+"_s).offset = {x, 0};
    document.Slices().AddSlice(0, {0, 0, 9, 9});
    document.Slices().AddSlice(document.CurrentLayer().id, {0, 0, 5, 5});
    EXPECT_EQ(document.Slices().slices.size(), 1u);
    ASSERT_TRUE(document.DeleteLayer(1));
    EXPECT_EQ(document.SlicedRect(), QRect(20, 0, 100, 100));
    // Index 1 again, as the upper layer has moved down. It owns the slices, which followed it
    // there by its id.
    ASSERT_TRUE(document.DeleteLayer(1));
    EXPECT_TRUE(document.Slices().slices.empty());
}

}  // namespace
