#pragma once

#include <QImage>

#include "core/select/obj_select.h"

// The box of a selection as it goes to the clipboard; the mask thins each pixel, so that a feathered edge
// stays soft. What is not selected at all is transparent black, and selected black becomes (1, 1, 1), so that
// programs without alpha can tell the two apart. Null when the selection lies beside the picture, or without
// memory.
QImage CopySelected(const QImage& picture, const CObjSelect& selection);

// Takes from each pixel the share of its alpha that CopySelected has; what is wholly selected becomes
// transparent black.
void ClearSelected(QImage& picture, const CObjSelect& selection);
