#pragma once

#include <algorithm>

#include "core/base/random.h"
#include "core/filter/filter.h"

// The displacement page. Its effects run in an order of their own, each once however often it is listed.
struct DisplaceFilter {
    // The rows of DisplaceEffects.
    enum Effect {
        kNone,
        kSketch,
        kStarrySky,
        kBlueSky,
        kRelief,
        kFlame = 6,
        kWarp,
        kMerge,
        kBlocks = 10,
        kSmooth
    };

    std::vector<int> EffectList;
    int mode = 0;      // of ModeList::PixelShort
    QImage MaskImage;  // for the merge and the warp; null: the picture itself

    int SketchGain = 50;
    int StarOpacity = 100;
    int SkyOpacity = 100;
    int ReliefStrength = 50;
    int FlameOpacity = 50;
    int WarpStartAngle = 0;  // per cent of half a turn
    int WarpEndAngle = 100;  // per cent of a turn, from the start
    int WarpOffset = 0;      // per cent of a turn
    int MergeStrength = 50;
    int BlockSize = 50;
    int SmoothStrength = 68;
    Random random{1};

    bool Lists(Effect effect) const { return std::ranges::count(EffectList, effect) > 0; }
};

struct DisplaceEffect {
    struct Parameter {
        QString label;
        int DisplaceFilter::*value;
        int least = 10;  // the most is 100
    };

    QString label;  // none: a line between two groups
    std::vector<Parameter> parameters = {};
};

const std::vector<DisplaceEffect>& DisplaceEffects();

// The flame, when it is listed, runs alone.
void ApplyDisplaceEffects(QImage& picture, const DisplaceFilter& filter);
