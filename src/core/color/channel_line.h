#pragma once

#include <algorithm>

#include "core/color/channels.h"
#include "core/color/pun_color.h"

// Colour channels pixel by pixel. Rows 1 to 3 of the channel list are R, G, B or C, M, Y.
constexpr int kBlackRow = 4;

inline int InkOfRow(InkAmounts inks, int row) {
    return row == 1 ? inks.c : row == 2 ? inks.m : row == 3 ? inks.y : inks.k;
}

// The bytes of a pixel that a channel stands in: red for R and C, green for G and M, blue for B and Y, all
// three for K.
inline QRgb BytesOfRow(int row) {
    return row == kBlackRow ? 0xffffff : 0xff0000 >> 8 * (row - 1);
}

// The pixel with a value in those bytes.
inline QRgb WithChannel(QRgb pixel, int row, int value) {
    return (pixel & ~BytesOfRow(row)) | (value * 0x010101 & BytesOfRow(row));
}

// The light that an ink lets through.
inline int InkLight(InkAmounts inks, ColorMode mode, int row) {
    const bool underBlack = mode == ColorMode::Cmyk && row != kBlackRow;
    return std::max(0, 255 - InkOfRow(inks, row) - (underBlack ? inks.k : 0));
}

// Some pixels of what ChannelPicture makes.
void ChannelLine(const QRgb* from, QRgb* to, int count, ColorMode mode, int row);
