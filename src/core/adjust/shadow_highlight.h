#pragma once

#include <QImage>

// Amounts and thresholds in per cent, the latter of a pixel's lightness. As made, nothing changes.
struct ShadowHighlightOptions {
    int shadowAmount = 0;  // lifts pixels darker than the threshold
    int shadowThreshold = 100;
    int highlightAmount = 0;  // presses pixels lighter than the threshold
    int highlightThreshold = 0;
    int brightness = 100;
    int contrast = 100;
    double shadowBlack = 0;     // the most of the range that is cut off: while lifting, at the dark end,
    double highlightWhite = 0;  // while pressing, at the light end
};

void ShadowHighlight(QImage& picture, const ShadowHighlightOptions& options);
