// Inks and windows of a whole picture.

#include "bench.h"
#include "core/color/channels.h"
#include "core/color/icc_transform.h"
#include "core/color/profiles.h"
#include "core/color/pun_color.h"
#include "core/picture/box_mean.h"

namespace {

// Each lambda here works on the picture handed to it, so what it needs besides must be a constant
// or a static: none of them captures anything.
void AddInks() {
    // Both profiles are made once, ahead of the rows, so that neither building one nor reading the
    // file falls within a change.
    static const IccProfile wide =
        IccProfile::Rgb({0.3127, 0.329}, {0.64, 0.33}, {0.21, 0.71}, {0.15, 0.06}, 2.2);
    static const IccProfile print = IccProfile::FromFile(DefaultColorSettings().m_strCmykProfile);
    Group("Channels, inks and profiles");
    Change("show red", {}, [](QImage& p) { ChannelPicture(p, ColorMode::Rgb, 1); });
    Change("show cyan", {}, [](QImage& p) { ChannelPicture(p, ColorMode::Cmyk, 1); });
    Change("merge black", {}, [](QImage& p) {
        // Made by the first run and kept, so later runs merge the same grey of 90 without filling
        // a picture again.
        static const QImage edited = NewPicture(kWidth, kHeight, qRgb(90, 90, 90));
        MergeChannel(p, ColorMode::Cmyk, 4, edited);
    });
    Change("colours as printed", {}, ApplyPunColorToImage);
    Change("to a wide RGB profile", {}, [](QImage& p) { Must(ApplyProfile(p, wide, 0).Ok()); });
    Change("separate into inks", {}, [](QImage& p) { ConvertToCmykImage(p, IccProfile::Srgb(), print, 0); });
}

// All sizes have the same limit: a mean must not grow with its window.
void AddWindows() {
    Group("Means of n x n pixels");
    // The size is captured by value, since each change needs its own and not the loop's variable.
    for (const int size : {3, 30, 300, 2000})
        Change(std::to_string(size), {}, [=](QImage& p) { BoxMean(p, BoxWindow::Square(size)); });
}

}  // namespace

void AddRows() {
    AddInks();
    AddWindows();
}
