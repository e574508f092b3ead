#pragma once

#include <QRgb>
#include <QString>

// Whether print can show a colour: separated with the CMYK profile (the program's own when none is named) and
// seen on paper, it is still nearly the same.
bool IsInsideCmykGamut(QRgb color, const QString& cmykProfile = QString());
