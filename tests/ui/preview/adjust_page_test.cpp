/*
 * Checks the page form of an adjustment, which stays in place while layers and documents change
 * around it. The fixture builds a page for Blue, a tiny effect with one row, on a black picture.
 * Tests move the row with keys, wait for the preview, and then fix it, cancel it or take its layer
 * away. The row's number stays between these steps, so expected colours are often sums of several
 * key presses.
 */
#include "ui/preview/adjust_page.h"

#include <QPushButton>

#include "ui/adjust_hand.h"
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kBlack = 0xff000000, kWhite = 0xffffffff;

struct Blue {
    int amount = 0;

    void Rows(BoundForm& form) { form.Number(u"蓝"_s, amount, 0, 100); }
    // Blue is the lowest byte of a QRgb, so adding the amount changes only blue while it stays
    // within 255. The result builds on the colour found, so an effect applied twice shows up as
    // double the amount.
    void Apply(QImage& picture) const { picture.fill(picture.pixel(0, 0) + amount); }
};

struct Page : ::testing::Test {
    Page() {
        program.Add(NewPicture(8, 8, kBlack));
        // The page is declared after program and is therefore destroyed before the frame it was
        // made for.
        page.reset(NewAdjustPage<Blue>(program.frame, u"蓝色特效"_s));
        page->show();
    }
    // One more, or less, in the only row.
    void Key(Qt::Key key) { QTest::keyClick(page->findChild<QDoubleSpinBox*>(), key); }
    void Press(const QString& text) {
        for (auto* button : page->findChildren<QPushButton*>())
            if (button->text() == text) button->click();
    }
    bool Shows(QRgb color) {
        // The preview arrives some time after the key, so the colour has to be waited for.
        return Soon([&] { return program.Pixel(3, 3) == color; });
    }
    size_t Steps() { return program.Layer().steps.size(); }

    Program program;
    std::unique_ptr<AdjustPage> page;
};

}  // namespace

TEST_F(Page, FixesOnceAndCancelGivesEverythingBack) {
    Key(Qt::Key_Up);
    Key(Qt::Key_Up);
    EXPECT_TRUE(Shows(kBlack + 2));
    EXPECT_EQ(Steps(), 1u);
    Press(u"固定"_s);
    Press(u"固定"_s);
    // The second press finds nothing new to fix, otherwise the blue would be 4.
    EXPECT_EQ(program.Pixel(3, 3), kBlack + 2);
    EXPECT_EQ(Steps(), 2u);
    EXPECT_EQ(program.Layer().steps.back().name, u"蓝色特效_图层0"_s);

    Key(Qt::Key_Up);
    // Fixing kept the row at 2, so one more key makes 3 on top of the 2 already recorded: 5.
    EXPECT_TRUE(Shows(kBlack + 5));
    Press(u"取消"_s);
    // Cancelling takes away only the 3 that were not fixed, and sets the row back to zero.
    EXPECT_EQ(program.Pixel(3, 3), kBlack + 2);
    EXPECT_EQ(page->findChild<QDoubleSpinBox*>()->value(), 0);
    EXPECT_EQ(Steps(), 2u);
}

TEST_F(Page, ShowsItsRowsAgainWhenItComesBack) {
    Key(Qt::Key_Up);
    page->hide();
    page->show();
    EXPECT_TRUE(Shows(kBlack + 1));
}

TEST_F(Page, SavingAsksAboutItsPreviewAndBringsItBack) {
    // Not a colour the saver could find here, as even black has full alpha. Still zero after the
    // first question means that the saver was not reached.
    QRgb saved = 0;
    program.frame.SetSaver([&](CVEMODoc& document) {
        saved = document.CurrentLayer().picture.pixel(3, 3);
        return SaveResult::Cancelled;
    });
    program.Document().ShowChannel(3);
    Key(Qt::Key_Up);
    QString question;
    Choose(program, kFileSave, {Reply(QMessageBox::Cancel, &question)});
    EXPECT_TRUE(question.contains(u"预览效果"_s));
    EXPECT_EQ(saved, 0u);
    Choose(program, kFileSave, {Reply(QMessageBox::Ok)});
    // The saver sees the picture without the preview, which comes back afterwards together with
    // the chosen channel.
    EXPECT_EQ(saved, kBlack);
    EXPECT_TRUE(Shows(kBlack + 1));
    EXPECT_EQ(program.Layer().shownChannel, 3);
    Press(u"固定"_s);
    EXPECT_EQ(Steps(), 2u);
    // With the effect fixed there is no unrecorded preview left, so no reply is prepared.
    Choose(program, kFileSave);
}

TEST_F(Page, LeavingTheProgramAsksAboutItsPreviewBeforeAnotherPictureComesUp) {
    program.Add(NewPicture(8, 8, kBlack));
    Key(Qt::Key_Up);
    // Two windows come up in turn, and the second answer stops the leaving. The global Press is
    // named with :: because the fixture has its own.
    Choose(program, kExit, {::Press(u"确定"_s), Reply(QMessageBox::Cancel)});
    EXPECT_TRUE(Shows(kBlack + 1));
}

TEST_F(Page, LeavesNothingUnrecordedBehind) {
    CVEMODoc& first = program.Document();
    const std::function<void()> ways[] = {[&] { first.SetCurrentLayer(0); }, [&] { page->hide(); },
                                          [&] { program.Add(NewPicture(8, 8, kWhite)); },
                                          [&] { first.PutBackPreviews(); }};
    first.AddLayer(std::make_unique<CLayerImage>(NewPicture(8, 8, kBlack), u"上"_s), u"+"_s);
    // Each round starts again on the upper layer with the page showing. The row is not reset, so
    // the rounds preview 1, 2, 3 and 4.
    for (const auto& way : ways) {
        program.frame.Activate(&first);
        first.SetCurrentLayer(1);
        page->show();
        Key(Qt::Key_Up);
        EXPECT_TRUE(Soon([&] { return first.Layer(1).picture.pixel(3, 3) != kBlack; }));
        way();
        // What is not seen is not fixed, here or on the layer that is current instead.
        const QImage seen = program.Layer().picture;
        Press(u"固定"_s);
        EXPECT_EQ(first.Layer(1).picture.pixel(3, 3), kBlack);
        EXPECT_EQ(program.Layer().picture, seen);
        // Pressing the button after the preview went away must not record anything on whichever
        // layer is current now.
        EXPECT_EQ(Steps(), 1u);
    }

    // Layers and documents may go at any time.
    Key(Qt::Key_Up);
    ASSERT_TRUE(first.DeleteLayer(1));
    Key(Qt::Key_Up);
    // Four rounds and the two keys since make 6, shown on the layer that is left.
    EXPECT_TRUE(Shows(kBlack + 6));
    while (CVEMODoc* document = program.frame.ActiveDocument()) program.frame.CloseWithoutAsking(document);
    // With no document open there is nothing to compare; the page just has to bear a key and a
    // press.
    Key(Qt::Key_Up);
    Press(u"固定"_s);
}
