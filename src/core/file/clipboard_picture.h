#pragma once

#include <QImage>

class QMimeData;

// The picture in what a clipboard holds; null when there is none, or it is beyond the limit for pictures.
// Many programs leave the fourth byte unused: when every alpha is 0, the picture is opaque.
QImage ClipboardPicture(const QMimeData& data);
