#pragma once

#include <QImage>

struct TwoColorOptions {
    QRgb foreground = 0;
    QRgb background = 0;
    int step = 3;      // 1 … 10: the bands lie at 1, 3, 5 and 7 times ten such steps of grey
    int modeRow = 0;   // of ModeList::Pixel
    int opacity = 50;  // per cent
};

// Draws a picture anew in the foreground colour, with dark bands where its grey is near certain levels; their
// flanks take the background colour. That is blended over the picture; alpha stays.
void ComposeTwoColors(QImage& picture, const TwoColorOptions& options);
