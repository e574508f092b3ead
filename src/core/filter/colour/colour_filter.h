#pragma once

#include <QPoint>

#include "core/filter/filter.h"

// Every pixel along a curve that the user shaped, from its start to its end. A level is looked up by its
// share of the way, and becomes the x found there, of which kCurveEnd is the highest level. Empty: the curve
// was never edited.
using FilterCurve = std::vector<QPoint>;
constexpr int kCurveStart = 4, kCurveEnd = 300;

// The colour page: three curves, then one main effect, then any number of stage effects.
struct ColourFilter {
    int HueFullness = 100;  // 0 … 100
    int SaturationFullness = 100;
    int ValueFullness = 100;
    FilterCurve HueCurve;
    FilterCurve SaturationCurve;
    FilterCurve ValueCurve;
    int ContrastDifference = 100;  // 0 … 200

    int effect = 0;           // of ColourEffects
    int EffectStrength = 50;  // 0 … 100
    bool mono = false;        // the main effect works in the colour of the swatch
    QRgb SwatchColour = 0xffffffff;
    FilterCurve GradientCurve;

    std::vector<int> StageList;  // of ColourStages
    int StageAmount = 50;        // 0 … 100
};

// What a main effect does with the swatch.
enum class SwatchUse { Never, ForMono, Always };

struct ColourEffect {
    QString label;
    void (*run)(QImage&, const ColourFilter&) = nullptr;
    SwatchUse swatch = SwatchUse::Never;
    bool readsCurve = false;
};

const std::vector<ColourEffect>& ColourEffects();
const FilterList<void(QImage&, int amount)>& ColourStages();

void ApplyColourEffect(QImage& picture, const ColourFilter& filter);
