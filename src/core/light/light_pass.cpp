/*
 * Runs the renderer of each listed light in turn over one picture. A list entry indexes both
 * LightKinds() and the settings, so the constructor fills the settings in the order of that table.
 * One canvas, and with it one random sequence, serves the whole list.
 */
#include "core/light/light_pass.h"

#include "core/base/work.h"
#include "core/light/light_kinds.h"

LightComposition::LightComposition() {
    for (const LightKind& kind : LightKinds()) settings.push_back(kind.StartSettings());
}

QStringList RenderLightComponents(QImage& picture, LightComposition& lights) {
    if (lights.components.empty() || picture.isNull()) return {};
    const auto flipped = [&](QPoint pixel) { return QPoint(pixel.x(), picture.height() - 1 - pixel.y()); };
    if (!lights.centre || !picture.rect().contains(*lights.centre)) {
        const int divisor = LightKinds()[lights.components.front()].startsOffMiddle ? 4 : 2;
        // Reckoned from the bottom but stored from the top: 400 x 300 with divisor 4 gives (100,
        // 75), stored as (100, 224).
        lights.centre = flipped({picture.width() / divisor, picture.height() / divisor});
    }

    WorkPass pass(static_cast<int>(lights.components.size()));
    LightCanvas canvas{WriteRows(picture).FromBottom(), flipped(*lights.centre), Random(lights.seed)};
    QStringList complaints;
    for (const int kind : lights.components) {
        const Status status = LightKinds()[kind].render(canvas, lights.settings[kind]);
        // A light that fails does not stop those after it.
        if (!status) complaints << status.Reason();
        pass.Advance();
    }
    complaints.removeDuplicates();
    return complaints;
}
