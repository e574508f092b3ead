// Each kind of light at its start values, and as large as it gets.

#include "bench.h"
#include "core/light/light_kinds.h"
#include "core/light/light_pass.h"

namespace {

// Adds one row for each kind of light, with that light alone in the composition.
void AddLights(const std::string& title, const Most& most, bool largest) {
    Group(title);
    // The same index picks the kind, its settings in the composition and its name, so the three
    // must keep one order.
    for (int kind = 0; kind < std::ssize(LightKinds()); ++kind) {
        LightComposition lights;
        lights.components = {kind};
        if (largest) {
            // Only the settings of this kind are raised; without `largest` they all stay as
            // constructed.
            LightComponentSettings& settings = lights.settings[kind];
            for (size_t row = 0; row < LightKinds()[kind].rows.size(); ++row)  // a full offset leaves no ray
                settings.rows[row] =
                    LightKinds()[kind].rows[row].label == u"射线偏移" ? kLeastSetting : kFullSetting;
            settings.flags[1] = true;
        }
        Change(LightKinds()[kind].name.toStdString() + (largest ? ", largest" : ""), most,
               [lights](QImage& photo) {
                   // A captured value is const within the lambda, while the call may need to
                   // change its lights. The copy also lets every run begin with the same ones.
                   LightComposition placed = lights;
                   Must(RenderLightComponents(photo, placed).isEmpty());
               });
    }
}

}  // namespace

void AddRows() {
    AddLights("Lights at their start values", {.milliseconds = 1000}, false);
    AddLights("Lights at their largest", {.milliseconds = 3000}, true);
}
