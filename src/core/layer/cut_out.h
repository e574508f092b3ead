#pragma once

#include <QImage>

#include "core/select/obj_select.h"

// The box of a selection as it goes to the clipboard. Every mask value above 0 counts as selected; what is
// not is transparent black, and selected black becomes (1, 1, 1), so that programs without alpha can tell the
// two apart. Null when the selection lies beside the picture, or without memory.
QImage CopySelected(const QImage& picture, const CObjSelect& selection);

// The same with the mask for its alpha.
QImage CutSelected(const QImage& picture, const CObjSelect& selection);

// Makes those pixels transparent black.
void ClearSelected(QImage& picture, const CObjSelect& selection);
