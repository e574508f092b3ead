#pragma once

class QWidget;
struct LightComponentSettings;
struct LightKind;

// The numbers, flags and colours of one kind of light, bound to `settings`.
QWidget* NewLightForm(const LightKind& kind, LightComponentSettings& settings);
