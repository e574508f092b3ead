#pragma once

#include "core/select/mask_bitmap.h"

// The smooth edge of a selection, where one partly selected pixel lies between a whole one and none. Feathers
// have no such edge.
class SmoothEdge {
  public:
    // The selection must outlive it.
    explicit SmoothEdge(const CMaskBitmap& selection);

    // How much a line or a shadow around the selection covers of an edge pixel, 0 … 255: what the selection
    // leaves free and as much again, or the ground would shine through between two colours.
    int FreeAt(int x, int y) const;

  private:
    const CMaskBitmap& m_selection;
    const bool m_feathered;
};
