#pragma once

#include <QIODevice>
#include <QImage>

struct FIBITMAP;

// What sound files say and the image library does not hear. All of these look at an open file from its start,
// and leave it anywhere. `format` is the library's number.

// The name of a kind of file that the library refuses or garbles, worded for the user; empty for all others.
// Of the animations that it names, the library refuses only some.
QString UnreadKind(QIODevice& file, int format);

// The resolution in the Exif data of a JPEG file whose own header names none; empty otherwise.
QSize ExifDotsPerMeter(QIODevice& file);

// How the library's picture of a Photo CD file lies, as Exif counts: 1 … 8.
int PcdOrientation(QIODevice& file);

// Makes the one grey transparent that a grey PNG file of few bits names for it.
void AddPngClearGrey(QIODevice& file, FIBITMAP* bitmap);

// Gives the picture of a whole PSD file in grey or inks its transparency.
void AddPsdAlpha(QIODevice& file, QImage& picture);
