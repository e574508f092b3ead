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

// The tip of a brush: a picture whose grey level says how strongly each pixel of a dab is painted, cut to an
// ellipse. Its colours matter only with a full-colour texture. Without a usable file the tip is a white disc.
QImage BuildBrushTip(const BrushSettings& settings, TipSources& sources, Random& random);
