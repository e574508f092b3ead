#pragma once

#include <QImage>

// What a window finds beyond the edges of a picture.
enum class Edge {
    Repeat,  // the nearest pixel of the edge
    Strip,   // the strip along the edge once more, shifted outwards, not mirrored
    Inside,  // nothing: the mean is that of the pixels inside
    Zero     // zeros
};

// The pixels that one pixel receives the mean of: `width` × `height` of them, `left` columns and `above` rows
// of which lie before the pixel itself. Sizes below 1 count as 1.
struct BoxWindow {
    int width = 1;
    int height = 1;
    int left = 0;
    int above = 0;
    Edge edge = Edge::Repeat;
    bool keepAlpha = false;

    // Around the pixel; where the size is even, the box leans to the side of the lower numbers.
    static BoxWindow Square(int size, Edge edge = Edge::Repeat) {
        return {size, size, size / 2, size / 2, edge, false};
    }
};

// The mean over the window for every pixel of a picture or of an 8-bit mask, each channel by itself,
// truncated. The time does not depend on the size of the window.
QImage BoxMean(const QImage& picture, BoxWindow window);

// The mean of the colours to the right of and above each pixel, itself included; alpha stays.
void BoxBlur(QImage& picture, int width, int height);

// The mean of all four channels around each pixel. Nothing happens for a size below 2 or one that does not
// fit into the picture.
void BoxBlurPadded(QImage& picture, int size);
