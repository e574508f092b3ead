/*
 * Turns a row of the mode list into a call of BlendImages.
 */
#include "core/blend/layer_blend.h"

#include "core/blend/modes.h"

void BlendLayerByModeNumber(int row, QImage& upper, QImage& lower, double opacity, Random& random) {
    const std::vector<Blend>& modes = ModesOf(ModeList::WithDissolve);
    if (row <= 0 || row >= static_cast<int>(modes.size()) || modes[row] == Blend::Separator) return;
    BlendPlacement placement;
    // Runs against the opacity: 100 gives 0, 50 gives 127, 0 gives 255.
    placement.t = static_cast<int>(255.0 - 2.55 * opacity);
    BlendImages(modes[row], upper, lower, placement, random);
}
