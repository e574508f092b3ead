/*
 * Carries brush settings between three places: the fields each tool keeps for its option bar, the
 * shared values of the brush panel, and the brush that paints. PrepareBrush resets the panel's
 * values for a tool and finishes through FollowOptionBar, which lays the bar's fields over them.
 * RememberBrush goes the other way, and has to run before the next PrepareBrush, which overwrites
 * what it would store. BrushOf changes only a copy, so the panel keeps values that the current
 * tool ignores.
 */
#include "core/tools/tool_brush.h"

#include <algorithm>

namespace {

using Option = int ToolOptions::*;

// Under which names the brush and the pencil keep their own copies of what is set on the panel.
struct OwnCopy {
    // Both tables below fill these by position. All members have the same type, so the compiler
    // would not notice two that are swapped.
    Option mode, opacity, colorOnly, channelOnly, modeOnly, compare, colorSource, colorRange, channel,
        textureMode, fromPicture;
};

// Null for every tool but the brush and the pencil; callers test it before use.
const OwnCopy* OwnCopyOf(ToolId tool) {
    using O = ToolOptions;
    static constexpr OwnCopy brush{&O::m_nBrushMode,
                                   &O::m_nBrushOpacity,
                                   &O::m_bBrushBlendColorOnly,
                                   &O::m_bBrushBlendChannelOnly,
                                   &O::m_bBrushBlendModeOnly,
                                   &O::m_nBrushBlendComponent,
                                   &O::m_nBrushBlendColorSource,
                                   &O::m_nBrushBlendColorRange,
                                   &O::m_nBrushBlendChannel,
                                   &O::m_nBrushTextureMode,
                                   &O::m_bBrushFromPicture};
    static constexpr OwnCopy pencil{&O::m_nPencilMode,
                                    &O::m_nPencilOpacity,
                                    &O::m_bPencilBlendColorOnly,
                                    &O::m_bPencilBlendChannelOnly,
                                    &O::m_bPencilBlendModeOnly,
                                    &O::m_nPencilBlendComponent,
                                    &O::m_nPencilBlendColorSource,
                                    &O::m_nPencilBlendColorRange,
                                    &O::m_nPencilBlendChannel,
                                    &O::m_nPencilTextureMode,
                                    &O::m_bPencilFromPicture};
    return tool == kToolBrush ? &brush : tool == kToolPencil ? &pencil : nullptr;
}

// Exactly one of the three ways of writing is on.
void SetWay(BrushSettings& brush, bool color, bool channel, bool mode) {
    brush.colorOnly = color;
    brush.modeOnly = !color && mode;
    // With no flag set, the channel way is the fallback.
    brush.channelOnly = channel || (!color && !mode);
}

}  // namespace

// A tool left out here is treated as the brush by PrepareBrush and RememberBrush, ignored by
// FollowOptionBar, and given all pages by BrushPagesOf.
bool UsesBrush(ToolId tool) {
    switch (tool) {
        case kToolBrush:
        case kToolPencil:
        case kToolColorReplace:
        case kToolHistoryBrush:
        case kToolArtHistoryBrush:
        case kToolBlur:
        case kToolSharpen:
        case kToolSmudge:
        case kToolEraser:
        case kToolBackgroundEraser:
        case kToolSpotHealing:
        case kToolHealingBrush:
        case kToolPatch:
        case kToolRedEye:
        case kToolDodge:
        case kToolBurn:
        case kToolSponge:
        case kToolCloneStamp:
        case kToolPatternStamp:
        case kToolGlassPen:
            return true;
        default:
            return false;
    }
}

BrushPages BrushPagesOf(ToolId tool) {
    switch (tool) {
        case kToolPencil:
            return {.mix = false, .element = false};
        case kToolPatch:
            return {.shape = false, .mix = false, .element = false, .color = false};
        case kToolBrush:
        case kToolPatternStamp:
        case kToolRedEye:
            return {};
        default:
            if (!UsesBrush(tool)) return {};
            // Only the shape page is left, by its default of true.
            return {.texture = false, .mix = false, .element = false, .color = false};
    }
}

BrushSettings BrushOf(ToolId tool, const ToolOptions& options) {
    BrushSettings brush = options.brush;
    const BrushPages pages = BrushPagesOf(tool);
    if (!pages.element) brush.spray = brush.arrange = false;
    if (!pages.color) {
        // Size 50 gives 10; size 4 would give 0 and is raised to 1.
        brush.spacing = std::max(1, brush.size / 5);  // nobody can set it, so it follows the size
        brush.fromPicture = false;
        brush.colorWay = BrushSettings::SingleColor;
    }
    if (tool == kToolHealingBrush)
        brush.textureMode = options.m_bHealingPattern ? BrushSettings::FullColor : BrushSettings::NoTexture;
    // A pattern is stamped as it is.
    if (!pages.color || tool == kToolPatternStamp) {
        brush.changeSize = brush.changeRoundness = brush.changeAngle = false;
        // This matters for the pattern stamp, which has the colour page; tools without it were set
        // to a single colour above.
        if (brush.colorWay == BrushSettings::GradientColor) brush.colorWay = BrushSettings::SingleColor;
    }
    return brush;
}

void PrepareBrush(ToolId tool, ToolOptions& o) {
    // Has to be read before the next line turns the paint bucket into the brush.
    const bool isBucketsPattern = tool == kToolPaintBucket;
    if (!UsesBrush(tool)) tool = kToolBrush;  // the panel shows what the brush will begin with
    const OwnCopy* copy = OwnCopyOf(tool);
    BrushSettings& brush = o.brush;
    // The pencil begins at 3 each time, and FollowOptionBar leaves its size alone.
    if (tool == kToolPencil) brush.size = 3;
    // Taken from the bar's size, because brush.size still holds the previous tool's value until
    // FollowOptionBar runs.
    brush.spacing = tool == kToolBrush || tool == kToolPencil ? 1 : std::max(1, o.m_nBrushSize / 5);
    // The bucket is tested before the copy: it now passes for the brush, whose own texture mode
    // would otherwise be picked.
    brush.textureMode = tool == kToolPatternStamp ? BrushSettings::FullColor
                        : isBucketsPattern        ? o.m_nBucketTextureMode
                        : copy                    ? o.*copy->textureMode
                                                  : BrushSettings::NoTexture;
    brush.fromPicture = tool == kToolGlassPen && o.m_bBrushFromPicture;
    const bool hasOwnStrength = tool == kToolPatternStamp && o.m_nPatternStampOpacity >= 0;
    brush.maxOpacity = hasOwnStrength ? o.m_nPatternStampOpacity : o.m_nBrushOpacity;
    SetWay(brush, false, true, false);
    brush.channel = 0;
    // Set here even if the mode way is off, since FollowOptionBar would then leave the previous
    // tool's mode in place.
    if (copy) brush.blendMode = o.*copy->mode;
    // Comes last, because for the brush and the pencil it replaces the opacity, way and channel
    // set above.
    FollowOptionBar(tool, o);
}

void FollowOptionBar(ToolId tool, ToolOptions& o) {
    if (!UsesBrush(tool)) return;
    BrushSettings& brush = o.brush;
    if (tool != kToolPencil) brush.size = std::clamp(o.m_nBrushSize, 1, 100);
    if (const OwnCopy* copy = OwnCopyOf(tool)) {
        if (o.*copy->modeOnly) brush.blendMode = o.*copy->mode;
        brush.maxOpacity = o.*copy->opacity;
        SetWay(brush, o.*copy->colorOnly, o.*copy->channelOnly, o.*copy->modeOnly);
        brush.compare = o.*copy->compare;
        brush.colorSource = o.*copy->colorSource;
        brush.colorRange = o.*copy->colorRange;
        brush.channel = o.*copy->channel;
        brush.fromPicture = o.*copy->fromPicture;
        // For the pencil this turns spraying off, whatever the airbrush option says.
        brush.spray = tool == kToolBrush && o.m_bAirbrush;
    }
    switch (tool) {
        case kToolColorReplace:
            SetWay(brush, true, false, false);
            brush.compare = o.m_nColorReplaceMode;
            brush.colorSource = o.m_nColorReplaceSampling;
            brush.colorRange = o.m_nColorReplaceTolerance;
            brush.spray = false;
            break;
        case kToolGlassPen:
            brush.maxOpacity = std::max(2, o.m_nBrushOpacity);
            // Follows the clamp above, so a bar size of 4 still ends as 10.
            brush.size = std::max(10, brush.size);
            break;
        default:
            break;
    }
}

void RememberBrush(ToolId tool, ToolOptions& o) {
    const BrushSettings& brush = o.brush;
    const bool isBucketsPattern = tool == kToolPaintBucket;
    if (!UsesBrush(tool)) tool = kToolBrush;  // it will be chosen next
    // The pencil's size is not stored, so the size shared by the other tools survives a spell with
    // it.
    if (tool != kToolPencil) o.m_nBrushSize = brush.size;
    if (const OwnCopy* copy = OwnCopyOf(tool)) {
        o.*copy->mode = brush.modeOnly ? brush.blendMode : 0;  // the bar shows the mode that paints
        // A pencil opacity of 20 is stored as 30, and comes back as 30 through FollowOptionBar;
        // the brush goes down to 1.
        o.*copy->opacity = std::max(tool == kToolBrush ? 1 : 30, brush.maxOpacity);
        o.*copy->colorOnly = brush.colorOnly;
        o.*copy->channelOnly = brush.channelOnly;
        o.*copy->modeOnly = brush.modeOnly;
        o.*copy->compare = brush.compare;
        o.*copy->colorSource = brush.colorSource;
        o.*copy->colorRange = brush.colorRange;
        o.*copy->channel = brush.channel;
        o.*copy->fromPicture = brush.fromPicture;
        // Only the texture mode has a place of the bucket's own; its other values have just gone
        // into the brush's copy.
        o.*(isBucketsPattern ? &ToolOptions::m_nBucketTextureMode : copy->textureMode) = brush.textureMode;
    }
    if (tool == kToolBrush) o.m_bAirbrush = brush.spray;
    // While the stamp has no opacity of its own, one equal to the brush's is not stored, so the
    // stamp goes on following the brush. With the brush at 50, a panel value of 50 keeps the -1,
    // while 70 is stored; from then on even 50 is stored as its own.
    if (tool == kToolPatternStamp && (o.m_nPatternStampOpacity >= 0 || brush.maxOpacity != o.m_nBrushOpacity))
        o.m_nPatternStampOpacity = brush.maxOpacity;
}
