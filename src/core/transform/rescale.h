#pragma once

#include <QImage>
#include <QTransform>
#include <functional>

// How the pixels of a picture are weighed when it gets another size.
enum class Resampling {
    Box,         // the plain mean when it shrinks; whole pixels are repeated when it grows
    Linear,      // smooth, and no colour goes beyond those of its neighbours
    CatmullRom,  // smooth, and as sharp as it was
    Lanczos      // sharper still
};

// The picture at another size, its resolution unchanged. Null for a size beyond the limit for pictures, or
// without memory.
QImage Rescale(const QImage& picture, const QSize& size, Resampling resampling);

// A picture after turns, flips, cuts and other sizes, all in one go and as sharp as one of them leaves it:
// `way` leads from its places to those of the new picture. What it does not cover is transparent. Null as
// above.
QImage Reshaped(const QImage& picture, const QTransform& way, const QSize& size);

// A small picture of the same proportions that fits into `room`; one that fits already stays as it is.
QImage Reduced(const QImage& picture, const QSize& room);

// The same of what a change makes of the picture, quick enough to follow a slider on a large one. The change
// must look at each pixel alone: it gets copies of single rows, or all of a small picture from row 0 on.
using RowChange = std::function<void(QImage& rows, int first)>;
QImage Reduced(const QImage& picture, const QSize& room, const RowChange& change);
