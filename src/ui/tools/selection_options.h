#pragma once

#include "core/select/obj_select.h"

// Softens a selection as its tool's bar asks: by the feather, else by 3 pixels when the edge is to be smooth.
void SoftenSelection(CObjSelect& selection, int feather, int antiAlias);
