#include "core/adjust/match_color.h"

#include "core/adjust/hue_match.h"
#include "core/adjust/recolor.h"
#include "core/adjust/tone.h"

void MatchColor(QImage& picture, const MatchColorOptions& options) {
    // First of all, since tones that are cut off have other hues.
    MatchHues(picture, options.source);
    ApplyToneAdjustments(picture,
                         {.brightness = 100 + options.luminance, .contrast = 100 + options.intensity});
    if (options.neutralize) TintImage(picture, options.tint, options.fade);
}
