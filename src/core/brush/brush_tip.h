#pragma once

#include <QImage>
#include <QString>

#include "core/brush/brush_settings.h"

class Random;

// The pictures that a tip is built from, kept between the dabs of a stroke. They are read again when the
// settings name another file.
struct TipSources {
    QString tipPath;
    QImage tip;
    QString texturePath;
    QImage texture;
};

// What a dab is stamped with: paint goes where it is white, and none outside its ellipse. Only a full-colour
// texture makes it more than grey. A white disc stands in for a file that can't be read.
QImage BuildBrushTip(const BrushSettings& settings, TipSources& sources, Random& random);
