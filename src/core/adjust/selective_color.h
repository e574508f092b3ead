#pragma once

#include <QImage>

// Pixels move towards four inks, and keep of that change as much as the range says. As made, nothing changes.
struct InkShift {
    enum Range { kReds, kGreens, kBlues, kCyans, kMagentas, kYellows, kWhites, kBlacks, kGreys };
    enum Method { kRelative, kAbsolute };  // two sets of inks

    int range = kReds;
    int method = kRelative;
    // Of 255 parts of the way to the ink.
    int cyan = 0;
    int magenta = 0;
    int yellow = 0;
    int black = 0;
};

// Amounts 0 … 100. A coloured range acts most on its opposite colour.
void AdjustColor(QImage& picture, const InkShift& shift);

// Amounts -100 … 100. A coloured range acts most on its own colour.
void SelectiveColor(QImage& picture, const InkShift& shift);
