#pragma once

#include <QImage>
#include <QStringList>
#include <optional>
#include <vector>

#include "core/light/light_model.h"

// The lights that the user has put together.
struct LightComposition {
    LightComposition();  // no lights yet, and every kind at its start values

    std::vector<int> components;                   // rows of LightKinds, the lowest light first
    std::vector<LightComponentSettings> settings;  // one for each kind, however often it is listed
    std::optional<QPoint> centre;                  // of all lights; a pixel, rows counted from the top
    uint32_t seed = 1;
};

// Lays the lights over a picture, each on top of those before it; the alpha stays. Where there is no centre,
// or it lies outside the picture, the first light sets one. Returns what lights that could not be drawn say.
QStringList RenderLightComponents(QImage& picture, LightComposition& lights);
