#pragma once

#include "core/brush/dab_rays.h"

// What a flaw is covered with.
enum class SpotHealing {
    BaseColor,  // the commonest colour under the dab
    Texture,    // the place on its rim that is most like that colour, brought close to it
    Original    // that place as it is
};

// Covers what is under the dab: wholly at the centre, less towards the rim. The mode is a row of
// ModeList::Pixel.
QRect RenderSpotHealing(const StrokeTarget& target, const Stencil& stencil, QPoint center, SpotHealing type,
                        int mode);
