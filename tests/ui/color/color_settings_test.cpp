/*
 * Drives the colour settings window through its own lists and buttons and compares the settings it
 * reports with those expected. A subclass opens the window and collects each report, so a test can
 * tell a choice that is merely shown from one in force. The last test goes through the main frame
 * instead, where the frame's own copy of the settings has to follow.
 */
#include <gtest/gtest.h>

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QFocusEvent>
#include <QPushButton>
#include <QTreeWidget>

#include "ui/canvas/tool_settings.h"
#include "ui/color/color_commands.h"
#include "ui/color/color_settings_dialog.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Dialog : CColorSettingsDlg {
    explicit Dialog(const ColorSettings& settings = DefaultColorSettings()) : CColorSettingsDlg(settings) {
        connect(this, &CColorSettingsDlg::Chosen, this,
                [this](const ColorSettings& chosen) { told << chosen; });
        show();
    }
    // In the order of the window: RGB and CMYK profiles, intent, RGB and CMYK policies.
    QComboBox* List(int row) const { return findChildren<QComboBox*>().at(row); }
    // Setting the index from code doesn't emit activated, which Qt keeps for a user's choice, so
    // it is sent by hand.
    void Choose(int row, int item) const {
        List(row)->setCurrentIndex(item);
        emit List(row)->activated(item);
    }
    void Press(QDialogButtonBox::StandardButton button) {
        findChild<QDialogButtonBox*>()->button(button)->click();
    }
    // One entry for each Chosen signal, so a report that comes twice is noticed as well.
    QList<ColorSettings> told;
};

}  // namespace

TEST(ColorSettings, OnlyOkPutsChoicesInForce) {
    Dialog dialog;
    ColorSettings wanted = DefaultColorSettings();
    wanted.m_strRgbProfile = dialog.List(0)->itemData(2).toString();
    wanted.m_nRenderingIntent = 1;
    wanted.m_nCmykPolicy = kPolicyConvertToWorking;
    wanted.m_bAskWhenOpening = false;
    // Runs twice, so the tick is clicked only while it is set; a plain click would set it again on
    // a second run if the first had been kept.
    const auto choose = [&] {
        dialog.Choose(0, 2);
        dialog.Choose(2, 1);
        dialog.Choose(4, 2);
        auto* ask = dialog.findChildren<QCheckBox*>().first();
        if (ask->isChecked()) ask->click();
    };

    choose();
    dialog.Press(QDialogButtonBox::Cancel);
    EXPECT_FALSE(dialog.isVisible());
    EXPECT_TRUE(dialog.told.isEmpty());
    EXPECT_EQ(dialog.List(2)->currentIndex(), 0) << "cancelled choices are gone";

    dialog.show();
    choose();
    // Closing differs from Cancel: the lists keep what was chosen, yet Settings() still gives the
    // old values until OK.
    dialog.close();
    EXPECT_EQ(dialog.Settings(), DefaultColorSettings());
    dialog.show();
    EXPECT_EQ(dialog.List(0)->currentIndex(), 2) << "the window comes back as it was closed";

    dialog.Press(QDialogButtonBox::Ok);
    EXPECT_FALSE(dialog.isVisible());
    EXPECT_EQ(dialog.told, QList<ColorSettings>{wanted});
}

TEST(ColorSettings, AProfileThatIsInNoListIsKept) {
    ColorSettings settings = DefaultColorSettings();
    // The path matches no installed profile. OK must hand it back unchanged, though nobody touched
    // the list, instead of putting a listed profile in its place.
    settings.m_strCmykProfile = u"/elsewhere/印刷.icc"_s;
    Dialog dialog(settings);
    dialog.Press(QDialogButtonBox::Ok);
    EXPECT_EQ(dialog.told, QList<ColorSettings>{settings});
}

TEST(ColorSettings, TheProfileInUseIsLookedInto) {
    Dialog dialog;
    const auto* details = dialog.findChild<QTreeWidget*>();
    const auto spaceShown = [&] {
        const auto found = details->findItems(u"颜色空间"_s, Qt::MatchExactly | Qt::MatchRecursive);
        return found.isEmpty() ? QString() : found.first()->text(1);
    };
    EXPECT_EQ(spaceShown(), u"RGB"_s);
    // The event is sent straight to the list, so the outcome doesn't hang on whether the window
    // system gives this window the focus.
    QFocusEvent focus(QEvent::FocusIn);
    QApplication::sendEvent(dialog.List(1), &focus);
    EXPECT_EQ(spaceShown(), u"CMYK"_s);
}

TEST(ColorSettings, TheCommandOfBothMenusShowsOneWindow) {
    CMainFrame frame;
    AddColorCommands(frame);
    EXPECT_EQ(frame.colors, DefaultColorSettings());
    frame.Commands().Run(kColorSettings);
    auto* dialog = frame.findChild<CColorSettingsDlg*>();
    ASSERT_TRUE(dialog && dialog->isVisible());
    // The list's index isn't moved here, so the 3 can only come from the signal's argument.
    emit dialog->findChildren<QComboBox*>().at(2)->activated(3);
    dialog->accept();
    EXPECT_EQ(frame.colors.m_nRenderingIntent, 3);
    // The same pointer is used after accept(), so the window must be hidden and kept, not deleted,
    // when it closes.
    frame.Commands().Run(kEditColorSettings);
    EXPECT_TRUE(dialog->isVisible());
}
