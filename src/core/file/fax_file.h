#pragma once

#include <QByteArray>

// The bare lines of a fax (".g3"), which the image library is built without, as a TIFF file. Empty when they
// don't begin as a fax does.
QByteArray FaxAsTiff(const QByteArray& fax);
