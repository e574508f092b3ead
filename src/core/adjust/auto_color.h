#pragma once

#include <QImage>

#include "core/base/status.h"

// The options that the three automatic corrections share.
struct AutoColorOptions {
    enum Method {
        kStrongestChannel,  // stretches the channels whose light limit is the highest, or nearly
        kAllAlike,          // stretches all channels between the same two greys
        kDarkAndLight       // stretches each channel between its own limits
    };

    int method = kStrongestChannel;
    // Per cent. What goes beyond 10 is cut off; clips that leave nothing between them change nothing.
    int shadowClip = 10;
    int highlightClip = 10;
    bool alignMidtones = true;
    QRgb midtone = qRgb(128, 128, 128);  // its channels are gains over 128
    // Added to the dark limit, and the most that the light limit may be. They are not saved.
    QRgb shadowTarget = qRgb(0, 0, 0);
    QRgb highlightTarget = qRgb(255, 255, 255);
    // What FindExtremes found last.
    QRgb shadow = qRgb(0, 0, 0);
    QRgb highlight = qRgb(255, 255, 255);

    // Takes the limits of each channel over the visible pixels, without its darkest and lightest thousandth.
    void FindExtremes(const QImage& picture);

    // A key that is missing or out of its range leaves its option as made.
    static AutoColorOptions LoadSettings(const QString& path);
    Status SaveSettings(const QString& path) const;
};

void AutoColorCorrect(QImage& picture, AutoColorOptions options);
