#pragma once

#include <QImage>
#include <QString>

// The pictures that the editor offers for painting. They are made by the build, always the same, so that the
// repository holds no binaries. Each function fills one folder and says whether every file was written.

bool MakeTips(const QString& folder, const QString& figures);    // brush tips, white on black
bool MakeTextures(const QString& folder);                        // tiles without seams
bool MakeShapes(const QString& folder, const QString& figures);  // figures to cut out, dark on white

// A figure (black lines and areas in an SVG file) as a picture of `side` by `side`; null if there is none.
QImage ReadFigure(const QString& path, int side);
