#pragma once

#include <QIODevice>

// Whether a TIFF file holds other pages behind its first one. Masks and reduced copies are none. It reads no
// more than it must: programs keep whole documents in fields of their own, and a damaged page is no reason
// not to open the first one.
bool HasMorePages(QIODevice& file);
