#pragma once

#include "core/imitate/imitation_options.h"
#include "core/imitate/imitation_stats.h"

// What the aspects know of the two pictures. The target was measured before the first of them changed it.
struct ImitationSources {
    const QImage& referencePicture;
    const ImitationStats& reference;
    const ImitationStats& target;
};

// An aspect does nothing when a list that it needs is empty.
using ImitationAspect = void(QImage& picture, const ImitationSources& sources, const AspectOptions& options);

ImitationAspect ImitateHue;                       // imitate_hue.cpp
ImitationAspect ImitateSaturation, ImitateValue;  // imitate_level.cpp
ImitationAspect ImitateGrey;                      // imitate_grey.cpp
ImitationAspect ImitateSteps;                     // imitate_steps.cpp
ImitationAspect ImitateLight;                     // imitate_light.cpp
