/*
 * Chooses the colour mode commands in a running program and checks the document's mode, single
 * pixels and the layer's steps. The first test undoes each command before the next, so every case
 * starts from the same RGB picture.
 */
#include <gtest/gtest.h>

#include "ui/dialogs.h"
#include "ui/widgets/color_swatch.h"

using namespace Qt::Literals::StringLiterals;

TEST(ColorModes, AreAboutTheWholeLayerWhicheverChannelIsShown) {
    // With the usual luma weights this colour is 0.299 × 200 + 0.587 × 100 + 0.114 × 50 = 124.2,
    // hence the grey of 124; qGray would give 126.
    const QRgb color = qRgb(200, 100, 50);
    const struct {
        int command;
        ColorMode mode;
        QString step;
        QRgb pixel;
    } cases[] = {{kModeGray, ColorMode::Gray, u"灰度"_s, qRgb(124, 124, 124)},
                 {kModeRgb, ColorMode::Rgb, u"*RGB色"_s, color},
                 {kModeCmyk, ColorMode::Cmyk, u"*CMYK色"_s, color},
                 {kModeMultichannel, ColorMode::Multichannel, u"*多通道"_s, color}};
    Program p;
    p.Add(NewPicture(8, 8, color));
    for (const auto& c : cases) {
        // Shown anew for each case, so that no command runs with the whole picture in view.
        p.Document().ShowChannel(2);
        Choose(p, c.command);
        EXPECT_EQ(p.Document().Mode(), c.mode);
        EXPECT_EQ(p.Pixel(1, 1), c.pixel);
        EXPECT_EQ(p.Layer().steps.back().name, c.step + u"_图层0"_s);
        Choose(p, kUndo);
        EXPECT_EQ(p.Document().Mode(), ColorMode::Rgb);
        EXPECT_EQ(p.Pixel(1, 1), color);
    }
}

TEST(ColorModes, DuotoneTakesTheInksThatAreShown) {
    Program p;
    QImage picture = NewPicture(3, 2, qRgb(128, 128, 128));
    picture.setPixel(1, 0, 0xff000000);
    picture.setPixel(2, 0, 0xffffffff);
    p.Add(picture);
    Choose(p, kModeDuotone, {Reject});
    EXPECT_EQ(p.Layer().steps.size(), 1u);

    Choose(p, kModeDuotone, {[](QDialog& dialog) {
               const auto swatches = dialog.findChildren<ColorSwatch*>();
               auto* kind = dialog.findChild<QComboBox*>();
               emit swatches[0]->ColorChanged(qRgb(200, 100, 0));
               // With one ink the second swatch is off; the Down key below picks two inks.
               EXPECT_FALSE(swatches[1]->isEnabled());
               QTest::keyClick(kind, Qt::Key_Down);
               emit swatches[1]->ColorChanged(qRgb(0, 0, 255));
               // The last swatch shows the mix, here the mean of both inks: 255 / 2 is cut to 127.
               EXPECT_EQ(swatches.back()->Color(), qRgb(100, 50, 127));
               QTest::keyClick(kind, Qt::Key_Up);
               Accept(dialog);
           }});
    EXPECT_EQ(p.Document().Mode(), ColorMode::Duotone);
    // One ink again: 96, three quarters of 128, plus a quarter of 200, 100 and 0. Black and white
    // keep their ends.
    EXPECT_EQ(p.Pixel(0, 0), qRgb(146, 121, 96));
    EXPECT_EQ(p.Pixel(1, 0), 0xff000000);
    EXPECT_EQ(p.Pixel(2, 0), 0xffffffff);
}
