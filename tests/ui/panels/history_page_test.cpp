/*
 * Checks the history page against the documents it lists. The fixture paints and adds layers
 * directly in the document, then reads the rows back as one line of text with the current step in
 * brackets. The tests click names to go to a step, click markers to choose the source of the
 * history brushes, and switch or close documents to see that the list follows the active one.
 */
#include "ui/panels/history_page.h"

#include <gtest/gtest.h>

#include "ui/program_fixture.h"
#include "ui/widgets/cell_list.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kWhite = 0xffffffff, kRed = 0xffff0000, kGreen = 0xff00ff00;

struct HistoryPage : ::testing::Test {
    HistoryPage() : list(*program.frame.findChild<CPropertyInfoHistoryDlg*>()->findChild<CellList*>()) {}

    void Paint(QRgb color) {
        // The pixels change before the step is added, so that the step holds the new color.
        program.Layer().picture.fill(color);
        program.Document().AddHistoryStep(u"填充"_s);
    }
    void AddLayer(const QString& name) {
        program.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(20, 20, kWhite), name), u"+"_s);
    }
    QVariant Cell(int row, int role) { return list.model()->index(row, 0).data(role); }
    // Names of the rows; the highlighted one in brackets.
    QString Rows() {
        QStringList rows;
        for (int i = 0; i < list.model()->rowCount(); ++i)
            rows << (Cell(i, CellList::CurrentRole).toBool() ? u"[%1]"_s : u"%1"_s)
                        .arg(Cell(i, Qt::DisplayRole).toString());
        return rows.join(u' ');
    }
    void Click(int row, CellList::Cell cell) {
        // The row is scrolled into the viewport first, or the click would miss it.
        list.scrollTo(list.model()->index(row, 0));
        QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, list.CellRect(row, cell).center());
    }

    // Has to stay above list, which the constructor looks up inside program.frame.
    Program program;
    CellList& list;
};

TEST_F(HistoryPage, ListsTheStepsOfAllLayersAndGoesToThem) {
    EXPECT_EQ(Rows(), QString());
    program.Add(NewPicture(30, 30, kWhite), u"a.png"_s);
    Paint(kRed);
    Paint(kGreen);
    AddLayer(u"上"_s);
    Paint(kRed);
    // Rows are grouped by layer, and only the step at which the current layer stands is
    // highlighted.
    EXPECT_EQ(Rows(), u"*a.png_图层0 填充_图层0 填充_图层0 +_图层1 [填充_图层1]"_s);
    EXPECT_EQ(Cell(0, CellList::ThumbnailRole).value<QImage>().pixel(5, 5), kWhite) << "as it was opened";
    // Labels count on across the layers from 0: the first step of the second layer is 3.
    EXPECT_EQ(Cell(3, CellList::LabelRole).toString(), u"3"_s);

    Click(1, CellList::Name);
    // A click on a name changes the current layer as well as the step.
    EXPECT_EQ(program.Document().CurrentIndex(), 0);
    EXPECT_EQ(program.Pixel(5, 5), kRed);
    EXPECT_EQ(Rows(), u"*a.png_图层0 [填充_图层0] 填充_图层0 +_图层1 填充_图层1"_s);
    Click(3, CellList::Name);
    EXPECT_EQ(program.Document().CurrentIndex(), 1);
    EXPECT_EQ(program.Pixel(5, 5), kWhite);
    program.frame.Commands().Run(kStepForward);
    EXPECT_EQ(Rows(), u"*a.png_图层0 填充_图层0 填充_图层0 +_图层1 [填充_图层1]"_s);

    // A new step after going back drops the later ones of its layer.
    Click(0, CellList::Name);
    Paint(kRed);
    // Both later fills of layer 0 give way to the new one, while the rows of layer 1 stay.
    EXPECT_EQ(Rows(), u"*a.png_图层0 [填充_图层0] +_图层1 填充_图层1"_s);
    ASSERT_TRUE(program.Document().DeleteLayer(1));
    EXPECT_EQ(Rows(), u"*a.png_图层0 [填充_图层0]"_s);
}

TEST_F(HistoryPage, TheMarkerChoosesTheSourceOfTheHistoryBrushes) {
    program.Add(NewPicture(30, 30, kWhite));
    Paint(kRed);
    AddLayer(u"上"_s);
    Paint(kRed);
    // Finds the marked row without knowing how a marker looks: its icon differs from those of the
    // next two rows, counted in a circle. With row 3 marked, row 2 differs from row 3 but equals
    // row 0, so only row 3 is reported. This holds for exactly four rows with one marker.
    const auto marked = [&] {
        const auto dots = [&](int row) {
            return Cell(row, Qt::DecorationRole).value<QIcon>().pixmap(16).toImage();
        };
        std::vector<int> rows;
        for (int i = 0; i < 4; ++i)
            if (dots(i) != dots((i + 1) % 4) && dots(i) != dots((i + 2) % 4)) rows.push_back(i);
        return rows;
    };
    EXPECT_EQ(marked(), std::vector<int>{0});
    Click(3, CellList::Marker);
    EXPECT_EQ(marked(), std::vector<int>{3});
    // Rows 0 and 1 belong to layer 0, so row 3 is step 1 of layer 1. The source names its layer by
    // id, not by index.
    EXPECT_EQ(program.Document().brushSource.layerId, program.Document().Layer(1).id);
    EXPECT_EQ(program.Document().brushSource.step, 1);
    EXPECT_EQ(program.Document().CurrentLayer().position, 1) << "only a name goes to its step";
}

TEST_F(HistoryPage, FollowsTheDocumentThatIsLookedAt) {
    program.Add(NewPicture(30, 30, kWhite), u"a.png"_s);
    CVEMODoc* first = &program.Document();
    Paint(kRed);
    // Both documents have the same name; only the fill in the first tells their rows apart.
    program.Add(NewPicture(30, 30, kWhite), u"a.png"_s);
    EXPECT_EQ(Rows(), u"[*a.png_图层0]"_s);
    program.frame.Activate(first);
    EXPECT_EQ(Rows(), u"*a.png_图层0 [填充_图层0]"_s);
    program.frame.CloseWithoutAsking(first);
    EXPECT_EQ(Rows(), u"[*a.png_图层0]"_s);
    program.frame.CloseWithoutAsking(&program.Document());
    EXPECT_EQ(Rows(), QString());
}

}  // namespace
