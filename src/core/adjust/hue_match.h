#pragma once

#include <QImage>

// Recolours a picture so that its commonest hues take the places of those of the reference, sixth by sixth of
// the colour wheel. Saturation and value of each pixel stay. A reference without colour changes nothing.
void MatchHues(QImage& picture, const QImage& reference);
