/*
 * Works the channels page as a user would, by clicking list rows and buttons, and reads the result
 * from the row names and the pixels of the shown picture. The fixture opens a picture of one
 * colour and turns to the page before each test. The tests show, paint on, add, delete and merge
 * channels, and check that the list keeps step with the current layer, its mode and its history.
 */
#include <gtest/gtest.h>

#include "ui/dialogs.h"
#include "ui/panels/info_host.h"
#include "ui/widgets/cell_list.h"

using namespace Qt::Literals::StringLiterals;

namespace {

const QRgb kColor = qRgb(200, 100, 50);

struct ChannelsPage : testing::Test, Program {
    ChannelsPage() {
        Add(NewPicture(60, 60, kColor));
        host->SetPage(CRPropertyAllDlg::Channels);
        Settle();
    }
    QString Rows() const {
        QStringList names;
        for (int row = 0; row < list->model()->rowCount(); ++row)
            names << list->model()->index(row, 0).data().toString();
        return names.join(u' ');
    }
    void Show(int row) {
        // A click needs its row inside the viewport, so the row is scrolled there first.
        list->scrollTo(list->model()->index(row, 0));
        QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, list->CellRect(row, CellList::Name).center());
    }
    // The answers are for the dialogs that the click opens, in their order; leave them out where
    // none is expected.
    void Push(const QString& text, const std::vector<Use>& answers = {}) {
        for (QPushButton* button : page->findChildren<QPushButton*>())
            if (button->text() == text) Answer(answers, [button] { button->click(); });
    }

    // Each member is found through the one before it, so their order counts. The base Program is
    // complete by then, and frame with it.
    CRPropertyAllDlg* host = frame.findChild<CRPropertyAllDlg*>();
    QWidget* page = host->CStackDialog::Page(CRPropertyAllDlg::Channels);
    CellList* list = page->findChild<CellList*>();
};

}  // namespace

TEST_F(ChannelsPage, AStrokeOnAChannelChangesItAloneAndTheNextChannelIsFresh) {
    frame.Tools().Choose(kToolPencil);
    frame.Tools().SetForeground(qRgb(30, 30, 30));
    Show(2);
    // Row 0 is the whole picture and rows 1 to 3 are R, G and B, so row 2 leaves only the green of
    // kColor.
    EXPECT_EQ(Pixel(30, 30), qRgb(0, 100, 0));
    Click({30, 30});
    const int green = qGreen(Pixel(30, 30));
    EXPECT_LT(green, 100);
    // The stroke changed green alone and brought the page back to row 0, so red and blue show
    // again with their old values.
    EXPECT_EQ(Pixel(30, 30), qRgb(200, green, 50));
    EXPECT_TRUE(Layer().steps.back().name.startsWith(u"*通道修改_"_s));
    EXPECT_TRUE(list->model()->index(0, 0).data(CellList::CurrentRole).toBool());
    Show(2);
    EXPECT_EQ(Pixel(30, 30), qRgb(0, green, 0));

    // Leaving the page ends the view of a single channel, so the whole picture is there on return.
    host->SetPage(CRPropertyAllDlg::History);
    host->SetPage(CRPropertyAllDlg::Channels);
    EXPECT_EQ(Pixel(30, 30), qRgb(200, green, 50));
}

TEST_F(ChannelsPage, FollowsTheModeThroughTheHistory) {
    Choose(*this, kModeCmyk);
    Choose(*this, kUndo);
    EXPECT_EQ(Rows(), u"RGB R G B"_s);
    Choose(*this, kStepForward);
    EXPECT_EQ(Rows(), u"CMYK C M Y K"_s);

    Choose(*this, kModeGray);
    host->SetPage(CRPropertyAllDlg::History);
    QString said;
    // A gray picture has no channels to list; turning to the page gives a message instead.
    Answer({Reply(QMessageBox::Ok, &said)}, [&] { host->SetPage(CRPropertyAllDlg::Channels); });
    EXPECT_EQ(said, u"没有建立通道"_s);
}

TEST_F(ChannelsPage, AnAddedChannelComesAndGoesAlone) {
    Push(u"添加"_s, {Accept});
    // A rejected dialog must not use up a name: the next accepted channel is alpha2, not alpha3.
    Push(u"添加"_s, {Reject});
    Push(u"添加"_s, {Accept});
    EXPECT_EQ(Rows(), u"RGB R G B alpha1 alpha2"_s);
    Show(4);
    EXPECT_EQ(Pixel(1, 1), qRgb(255, 0, 0));
    Push(u"删除"_s);
    EXPECT_EQ(Rows(), u"RGB R G B alpha2"_s);
    EXPECT_EQ(Pixel(1, 1), kColor);
    Choose(*this, kUndo);
    EXPECT_EQ(Rows(), u"RGB R G B alpha1 alpha2"_s);

    QString said;
    // After the undo the whole picture is the chosen row again, and that one cannot be deleted.
    Push(u"删除"_s, {Reply(QMessageBox::Ok, &said)});
    EXPECT_EQ(said, u"不能从通道删除整个图形"_s);
}

TEST_F(ChannelsPage, DeletingAColourChannelMakesInksOfTheRest) {
    Show(2);
    Push(u"删除"_s);
    // Without green, red and blue live on as their complementary inks C and Y. The deleted channel
    // reads 255, as if no ink were laid there.
    EXPECT_EQ(Rows(), u"多通道 C Y"_s);
    EXPECT_EQ(qGreen(Pixel(1, 1)), 255);
    Show(2);
    Push(u"删除"_s);
    EXPECT_EQ(Rows(), u"多通道 C"_s);
    EXPECT_EQ(qBlue(Pixel(1, 1)), 255);
    Choose(*this, kUndo);
    Choose(*this, kUndo);
    EXPECT_EQ(Rows(), u"RGB R G B"_s);
    EXPECT_EQ(Pixel(1, 1), kColor);
}

TEST_F(ChannelsPage, ADeletedChannelBelongsToTheLayerAndItsSteps) {
    Choose(*this, kModeCmyk);
    Show(1);
    Push(u"删除"_s);
    frame.Tools().Choose(kToolPencil);
    // A stroke after the deletion adds a step, which must keep the channel deleted.
    Click({30, 30});
    EXPECT_EQ(Rows(), u"CMYK M Y K"_s);
    Add(NewPicture(9, 9, kColor));
    EXPECT_EQ(Rows(), u"RGB R G B"_s);
    frame.CloseWithoutAsking(&Document());
    Settle();
    EXPECT_EQ(Rows(), u"CMYK M Y K"_s);
    // Step 0 is the opening, 1 the change to CMYK, 2 the deletion and 3 the stroke, so step 1 has
    // all four channels and one step forward loses C again.
    ASSERT_TRUE(Document().GoToHistoryStep(0, 1));
    EXPECT_EQ(Rows(), u"CMYK C M Y K"_s);
    Choose(*this, kStepForward);
    EXPECT_EQ(Rows(), u"CMYK M Y K"_s);
    Push(u"合并"_s, {[](QDialog& dialog) {
             EXPECT_EQ(dialog.findChildren<QComboBox*>()[1]->itemText(0), u"M"_s);
             Reject(dialog);
         }});
    Choose(*this, kModeCmyk);
    EXPECT_EQ(Rows(), u"CMYK C M Y K"_s);
}

TEST_F(ChannelsPage, MergingStartsFromTheWholePicture) {
    Push(u"添加"_s, {Accept});
    // Only red is on view when merging starts; the 100 left in green below shows that the whole
    // picture is used.
    Show(1);
    Push(u"合并"_s, {[](QDialog& dialog) {
             const auto lists = dialog.findChildren<QComboBox*>();
             // End picks the last channel, alpha1, for red, and Home the first, R, for blue. Green
             // keeps its own, which gives (255, 100, 200).
             QTest::keyClick(lists[1], Qt::Key_End);
             QTest::keyClick(lists[3], Qt::Key_Home);
             Accept(dialog);
         }});
    EXPECT_EQ(Pixel(1, 1), qRgb(255, 100, 200));
    EXPECT_EQ(Layer().steps.back().name, u"通道合并_RGB_图层0"_s);
}
