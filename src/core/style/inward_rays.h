#pragma once

#include <QRect>
#include <algorithm>
#include <optional>
#include <vector>

#include "core/select/edge_distance.h"
#include "core/select/obj_select.h"
#include "core/style/style_paint.h"

// Where a pixel lies on its ray.
struct RayPlace {
    int mask = 0;    // of the grown selection; 0 where no ray passes
    float step = 0;  // from the edge
    int length = 0;
};

// The rays along which shadows and glows gather strength, from the edge of a grown selection to its middle.
// Each pixel asks for its own ray, so there are no holes between them.
//
// A compact shape (a box, an ellipse) grows by stretching, and its rays meet in the centre; their steps count
// |dx| + |dy|. In letters, rings and scattered areas such rays would cross one another: these grow evenly on
// all sides, and their rays take the shortest way inwards. Pinholes count as selected.
class InwardRays {
  public:
    InwardRays(const CObjSelect& selection, int growth);

    // Of the grown selection.
    const QRect& Box() const { return m_box; }
    // For a pixel of the layer inside the box.
    RayPlace At(int x, int y) const { return m_distance ? OnShortestWay(x, y) : TowardsCentre(x, y); }

  private:
    RayPlace OnShortestWay(int x, int y) const;
    RayPlace TowardsCentre(int x, int y) const;

    QRect m_box;
    int m_growth;
    CObjSelect m_mask;
    RowsOf<const uchar> m_levels;
    std::vector<float> m_edge;               // of a compact shape: how far out it lies in each direction
    std::optional<EdgeDistance> m_distance;  // of any other
    int m_length = 0;                        // of all its rays
};

// The strength at a step of a ray: it rises from 0 to `opacity` over the first `ramp` steps.
inline int RampAt(float step, int ramp, int opacity) {
    return step >= ramp ? opacity : static_cast<int>(step * opacity / ramp);
}

// The last links of the chain, behind ramp and contour: noise, which stays within the opacity, and the mask.
inline int StrengthOf(int shaped, int noise, int opacity, int mask, Random& chance) {
    if (noise > 0) shaped = std::clamp(shaped + RandomOffset(chance, noise), 0, opacity);
    return mask * shaped / 255;
}
