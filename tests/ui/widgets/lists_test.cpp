/*
 * Tests the controls that let the user choose from lists, and the view that shows a picture. Each
 * test gathers what a control reports in a list and compares the whole list at the end, so a
 * signal too many fails as well as one missing. Input goes through the helpers in hand.h, aimed at
 * the viewport for clicks in a list, because that is the widget that gets the mouse there.
 */
#include <gtest/gtest.h>

#include <QAbstractListModel>
#include <QTemporaryDir>
#include <QTest>

#include "core/picture/picture.h"
#include "ui/widgets/cell_list.h"
#include "ui/widgets/hand.h"
#include "ui/widgets/mode_combo.h"
#include "ui/widgets/picture_list.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

TEST(ModeCombo, LinesBetweenTheGroupsAreNeverChosen) {
    ModeCombo combo(ModeList::WithDissolve);
    QList<int> told;
    QObject::connect(&combo, &ModeCombo::RowChanged, [&told](int row) { told += row; });
    combo.SetRow(1);
    combo.show();
    // Row 2 is a line, so one step down from 1 ends at 3.
    hand::Key(&combo, Qt::Key_Down);
    EXPECT_EQ(combo.Row(), 3);
    EXPECT_EQ(combo.Mode(), Blend::Darken);
    hand::Key(&combo, Qt::Key_Up);
    EXPECT_EQ(told, (QList<int>{3, 1}));
    // Row 8 is a line as well and gives way to 9, while 99 is out of range and changes nothing.
    // Neither call is told: RowChanged came only from the keys.
    combo.SetRow(8);
    EXPECT_EQ(combo.Row(), 9);
    combo.SetRow(99);
    EXPECT_EQ(combo.Row(), 9);
    EXPECT_EQ(told.size(), 2);
}

// The least a CellList needs: three rows of one name, with the current one marked through
// CurrentRole. Clicks do not change current, which the keys in the test depend on.
class Rows3 : public QAbstractListModel {
  public:
    int current = 1;
    int rowCount(const QModelIndex&) const override { return 3; }
    QVariant data(const QModelIndex& index, int role) const override {
        if (role == CellList::CurrentRole) return index.row() == current;
        return role == Qt::DisplayRole ? QVariant(u"图层"_s) : QVariant();
    }
};

TEST(CellList, TellsTheRowAndTheCell) {
    CellList list;
    Rows3 rows;
    list.setModel(&rows);
    list.resize(240, 300);
    list.show();
    QList<std::pair<int, int>> hits;
    QObject::connect(&list, &CellList::CellClicked, [&hits](int row, CellList::Cell cell) {
        hits += {row, cell};
    });
    for (const CellList::Cell cell : {CellList::Label, CellList::Marker, CellList::Name})
        hand::Click(list.viewport(), list.CellRect(2, cell).center());
    // Both presses of a double click count, so (0, Marker) is told twice.
    hand::DoubleClick(list.viewport(), list.CellRect(0, CellList::Marker).center());
    hand::Click(list.viewport(), {50, 290});  // below the last row
    // Keys start at the row the model calls current, which is still 1: Up tells (0, Name), and
    // Space then tells (1, Marker).
    hand::Key(&list, Qt::Key_Up);
    hand::Key(&list, Qt::Key_Space);
    EXPECT_EQ(hits, (QList<std::pair<int, int>>{{2, 0}, {2, 1}, {2, 2}, {0, 1}, {0, 1}, {0, 2}, {1, 1}}));
}

TEST(PictureView, SpeaksInPixelsOfThePicture) {
    PictureView view;
    view.resize(202, 202);
    view.show();
    QList<QPoint> pixels;
    const auto note = [&pixels](const QPoint& pixel) { pixels += pixel; };
    QObject::connect(&view, &PictureView::Pressed, note);
    QObject::connect(&view, &PictureView::Dragged, note);
    view.SetPicture(NewPicture(400, 200, qRgb(1, 2, 3)));
    // Within a border of 1 pixel 200 x 200 remain; 400 x 200 fits at half size as 200 x 100, with
    // 50 free above, so the top is 51.
    EXPECT_EQ(view.Frame(), QRectF(1, 51, 200, 100));
    // 0.2 inside the frame at half size is 0.4 of a pixel, hence pixel (0, 0).
    hand::Press(&view, {1.2, 51.2});
    hand::Move(&view, {900, 900});  // a drag goes on at the edge
    hand::Release(&view, {900, 900});
    hand::Click(&view, {100, 20});  // beside the picture
    EXPECT_EQ(pixels, (QList<QPoint>{{0, 0}, {399, 199}}));
}

TEST(PictureList, ShowsWhatAFolderHoldsAndRefusesWhatIsNoPicture) {
    QTemporaryDir folder;
    QDir(folder.path()).mkdir(u"sub"_s);
    const QString good = folder.filePath(u"2.png"_s), bad = folder.filePath(u"10.png"_s);
    const QString below = folder.filePath(u"sub/1.png"_s);
    ASSERT_TRUE(NewPicture(30, 20, qRgb(255, 0, 0)).save(good));
    ASSERT_TRUE(NewPicture(30, 20, qRgb(255, 0, 0)).save(below));
    QFile file(bad);
    ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write("no picture") > 0);
    file.close();

    PictureList list;
    list.SetFolder(folder.path());
    // Sorted as text, "10" comes before "2". The broken file is still listed, since its content is
    // not yet judged, and the subfolder is not searched.
    EXPECT_EQ(list.Files(), (QStringList{bad, good}));
    list.SetFiles({good, bad, below});
    list.resize(300, 200);
    list.show();
    // That a file is no picture shows only after it has been tried, so the test waits until its
    // row is no longer enabled.
    const auto isReady = [&] {
        return !(list.model()->flags(list.model()->index(1, 0)) & Qt::ItemIsEnabled);
    };
    ASSERT_TRUE(QTest::qWaitFor(isReady, 10000));

    QStringList chosen;
    QObject::connect(&list, &PictureList::PictureChosen, [&chosen](const QString& path) { chosen += path; });
    // The broken file in row 1 is clicked first and must leave no trace in what was chosen.
    for (const int row : {1, 2, 0})
        hand::Click(list.viewport(), list.visualRect(list.model()->index(row, 0)).center());
    EXPECT_EQ(chosen, (QStringList{below, good}));
    EXPECT_EQ(list.Picture(), good);
}

}  // namespace
