#pragma once

#include <QSize>

#include "core/select/obj_select.h"

// Leaves of a selection only the lines of a net: `cell` is the distance from one line to the next, `line` how
// thick they are. The net begins at the selection's top left corner.
void SelectWeb(CObjSelect& selection, QSize cell, int line);
