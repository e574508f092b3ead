#pragma once

#include <QImage>

// White lines on black where the saturation of a picture jumps: its outline, for textures.
QImage CreateOutlineImage(QImage picture);
