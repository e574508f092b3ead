/*
 * Helpers for the light tests: they build a composition by the names of its lights, render it on
 * black by default, and measure what became lit.
 */
#pragma once

#include "core/light/light_kinds.h"
#include "core/light/light_pass.h"
#include "core/promises.h"

constexpr QRgb kBlack = qRgb(0, 0, 0);

// Adds a light, and gives its settings.
inline LightComponentSettings& Add(LightComposition& lights, const QString& name) {
    const auto kind = std::ranges::find(LightKinds(), name, &LightKind::name);
    lights.components.push_back(static_cast<int>(kind - LightKinds().begin()));
    // Settings are kept per kind, so adding a kind twice gives the same settings again.
    return lights.settings.at(lights.components.back());
}

inline LightComposition Only(const QString& name) {
    LightComposition lights;
    Add(lights, name);
    return lights;
}

// Both arguments are copies, so the caller's lights and picture stay unchanged.
inline QImage Rendered(LightComposition lights, QImage picture = NewPicture(400, 300, kBlack)) {
    EXPECT_TRUE(RenderLightComponents(picture, lights).isEmpty());
    return picture;
}

inline Difference LitPart(const QImage& picture) {
    return {picture, NewPicture(picture.width(), picture.height(), kBlack)};
}
inline QRect LitBox(const QImage& picture) {
    return LitPart(picture).box;
}
