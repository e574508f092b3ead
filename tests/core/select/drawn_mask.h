/*
 * Lets tests write masks as text and read them back. `MaskOf` builds a mask from rows of
 * characters, `Drawn` gives the text of a mask, and `Selected` sums it up as one number.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "core/select/mask_bitmap.h"

// Masks as text: '#' 255, '.' 0, 'a' to 'z' the values 10, 20 … 260 below 255; rows joined by '/'.
inline int ValueOf(char c) {
    // 'c' gives 30, and 'y' with 250 is the last letter below 255.
    return c == '#' ? 255 : c == '.' ? 0 : (c - 'a' + 1) * 10;
}

inline CMaskBitmap MaskOf(const std::string& rows, QPoint origin = {}) {
    std::vector<std::string> lines(1);
    for (const char c : rows) {
        if (c == '/')
            lines.emplace_back();
        else
            lines.back() += c;
    }
    // The first row sets the width, so no later row may be shorter.
    CMaskBitmap mask(QRect(origin, QSize(static_cast<int>(lines[0].size()), static_cast<int>(lines.size()))));
    for (int y = 0; y < mask.GetHeight(); ++y)
        for (int x = 0; x < mask.GetWidth(); ++x) mask.SetPixel(x, y, ValueOf(lines[y][x]));
    return mask;
}

inline std::string Drawn(const CMaskBitmap& mask) {
    std::string rows;
    for (int y = 0; y < mask.GetHeight(); ++y) {
        if (y > 0) rows += '/';
        for (int x = 0; x < mask.GetWidth(); ++x) {
            const int value = mask.GetPixel(x, y);
            // Values without a character, such as 127, become '?'. The origin doesn't show in the
            // text and has to be checked apart.
            rows += value == 255      ? '#'
                    : value == 0      ? '.'
                    : value % 10 == 0 ? static_cast<char>('a' + value / 10 - 1)
                                      : '?';
        }
    }
    return rows;
}

// How many pixels are selected, by the rule that decides what a command changes.
inline int Selected(const CMaskBitmap& mask) {
    // A value of 128 is not yet selected, 129 is.
    int count = 0;
    for (int y = 0; y < mask.GetHeight(); ++y)
        for (int x = 0; x < mask.GetWidth(); ++x) count += mask.GetPixel(x, y) > 128;
    return count;
}
