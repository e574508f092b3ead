/*
 * Follows the imitation panel as a user meets it: refusing a poor reference, trying, cancelling,
 * finishing and opening again. The fixture puts a plain red picture beside the open panel, so
 * results can be checked as one exact colour over the whole layer. Pick stores a reference and
 * hands it to the file dialog, Click presses a button by its text, and Shows waits for the
 * preview.
 */
#include <QDockWidget>
#include <QTemporaryDir>

#include "ui/dialogs.h"
#include "ui/shell/command_id.h"

using namespace Qt::Literals::StringLiterals;

namespace {

const QRgb kRed = qRgb(200, 40, 40), kBlue = qRgb(40, 40, 200);

// The open panel beside a red picture.
struct ImitationPanel : testing::Test {
    ImitationPanel() {
        program.Add(NewPicture(40, 30, kRed));
        Choose(program, kImitationPanel);
    }
    // The answers are for the windows that the click opens, in their order. A failed ASSERT here
    // leaves this helper and not the test that called it.
    void Click(const QString& text, const std::vector<Use>& answers = {}) {
        const auto buttons = panel.findChildren<QAbstractButton*>();
        const auto button = std::ranges::find(buttons, text, &QAbstractButton::text);
        ASSERT_NE(button, buttons.end());
        Answer(answers, [&] { (*button)->click(); });
    }
    void Pick(const QImage& reference) {
        const QString path = folder.filePath(u"reference.png"_s);
        ASSERT_TRUE(reference.save(path));
        Click(u"挑选被模仿图"_s, {ChooseFile(path)});
    }
    bool Shows(QRgb color) {
        return QTest::qWaitFor([&] { return program.Layer().picture == NewPicture(40, 30, color); });
    }

    QTemporaryDir folder;
    Program program;
    QDockWidget& panel = *program.frame.Panel(u"ImitationPanel"_s);
};

}  // namespace

TEST_F(ImitationPanel, RecordsNothingWithoutAUsableReference) {
    // The first round has no reference at all; the second has the one picked at the end of the
    // first, which is a single pixel wide. Both must be refused with the panel still open and just
    // the step from adding the picture.
    for (int round = 0; round < 2; ++round) {
        QString said;
        Click(u"完成"_s, {Reply(QMessageBox::Ok, &said)});
        EXPECT_TRUE(said.startsWith(u"没有合适的被模仿图案"_s));
        EXPECT_TRUE(panel.isVisible());
        EXPECT_EQ(program.Layer().steps.size(), 1u);
        Pick(NewPicture(1, 100, kBlue));
    }
}

TEST_F(ImitationPanel, TriesCancelsAndKeeps) {
    Pick(NewPicture(9, 9, kBlue));
    Click(u"模仿色彩"_s);
    Click(u"试一下"_s);
    EXPECT_TRUE(Shows(kBlue));
    Click(u"取消"_s);
    EXPECT_TRUE(Shows(kRed));
    EXPECT_FALSE(panel.isVisible());

    // Nothing is picked or ticked again: the reopened panel has kept its reference and its aspect,
    // so finishing gives blue. The two steps show that the cancelled try left none behind.
    Choose(program, kImitationPanel);
    Click(u"完成"_s);
    EXPECT_TRUE(Shows(kBlue));
    EXPECT_FALSE(panel.isVisible());
    ASSERT_EQ(program.Layer().steps.size(), 2u);
    EXPECT_TRUE(program.Layer().steps.back().name.startsWith(u"仿图特效"_s));
}

TEST_F(ImitationPanel, GivesItsRoomBackToThePicture) {
    Settle();
    const int beside = program.View().width();
    Click(u"取消"_s);
    Settle();
    // Closing has to hand over more than 300 pixels of width, not just hide the panel and leave
    // its room empty.
    EXPECT_GT(program.View().width(), beside + 300);
}

TEST_F(ImitationPanel, KeepsWhatIsChosenNowAndNeverPilesUp) {
    const auto chooseNext = [](const Use& end) {
        // Moves the dialog's first list one entry down and then accepts or rejects. The closure
        // outlives this call, so it holds its own copy of end.
        return [end](QDialog& dialog) {
            QTest::keyClick(dialog.findChild<QComboBox*>(), Qt::Key_Down);
            end(dialog);
        };
    };
    Pick(NewPicture(9, 9, qRgb(100, 100, 100)));
    Click(u"模仿亮度"_s);
    Click(u"试一下"_s);
    // The red falls from 200 to 160, a factor of 0.8, and the others follow from 40 to 32. The
    // second try must start from the red again and not from this result.
    EXPECT_TRUE(Shows(qRgb(160, 32, 32)));
    Click(u"试一下"_s);

    // Had it been taken, this choice would lighten the red.
    Click(u"模仿灰度"_s);
    // The new mode is chosen but the dialog is rejected, so the next try must still give (160, 32,
    // 32). Accepting the same move afterwards changes the result to (163, 33, 33).
    Click(u"模仿灰度选项"_s, {chooseNext(Reject)});
    Click(u"试一下"_s);
    EXPECT_TRUE(Shows(qRgb(160, 32, 32)));
    Click(u"模仿灰度选项"_s, {chooseNext(Accept)});
    Click(u"完成"_s);
    EXPECT_TRUE(Shows(qRgb(163, 33, 33)));
}
