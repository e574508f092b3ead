#pragma once

#include <QString>
#include <vector>

#include "core/light/renderers.h"

// When a setting has an effect.
enum class LightUse {
    Always,
    Never,
    WithSecondFlag,
};

// One setting of a kind of light: a number, a flag or a colour.
template <class Value>
struct LightSetting {
    QString label;
    Value start;
    LightUse use = LightUse::Always;
};

// All that a kind of light is. The dialog and the pass know no more of it than this.
struct LightKind {
    QString name;
    LightRenderer* render;
    std::vector<LightSetting<int>> rows;
    std::vector<LightSetting<bool>> flags;
    std::vector<LightSetting<QRgb>> colors;
    // Without a centre it is put at a quarter of the picture: in the middle it would have no way to spread.
    bool startsOffMiddle = false;

    LightComponentSettings StartSettings() const;
};

// In the order in which they are offered.
const std::vector<LightKind>& LightKinds();
