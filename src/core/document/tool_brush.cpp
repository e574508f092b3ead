/*
 * Carries brush values between the option bar's fields and the BrushSettings that the panel edits,
 * both held in ToolOptions. PrepareBrush sets up the brush for a tool and ends with
 * FollowOptionBar, which copies the bar's values over it; RememberBrush goes the other way after a
 * change on the panel. BrushOf gives the brush to paint with, a copy without the effects whose
 * pages BrushPagesOf denies the tool.
 */
#include "core/document/tool_brush.h"

#include <algorithm>

namespace {

// Exactly one of the three ways of writing is on.
void SetWay(BrushSettings& brush, bool color, bool channel, bool mode) {
    // Color takes precedence over mode, and with nothing asked for channelOnly comes on, so that
    // there is always a way to write.
    brush.colorOnly = color;
    brush.modeOnly = !color && mode;
    brush.channelOnly = channel || (!color && !mode);
}

}  // namespace

bool UsesBrush(ToolId tool) {
    // A new tool that paints with the brush must be listed here. Otherwise FollowOptionBar ignores
    // it, and PrepareBrush and RememberBrush treat it as kToolBrush.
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
            // Tools without a brush get the same pages as kToolBrush, in keeping with
            // PrepareBrush, which sets up that brush for them.
            if (!UsesBrush(tool)) return {};
            return {.texture = false, .mix = false, .element = false, .color = false};
    }
}

BrushSettings BrushOf(ToolId tool, const ToolOptions& options) {
    // A copy, so that what is switched off here stays in the options and is back with the next
    // tool that has the page.
    BrushSettings brush = options.brush;
    const BrushPages pages = BrushPagesOf(tool);
    if (!pages.element) brush.spray = brush.arrange = false;
    if (!pages.color) {
        brush.fromPicture = false;
        brush.colorWay = BrushSettings::SingleColor;
    }
    // A pattern is stamped as it is.
    if (!pages.color || tool == kToolPatternStamp) {
        brush.changeSize = brush.changeRoundness = brush.changeAngle = false;
        // Matters for the pattern stamp alone, since without the color page SingleColor is set
        // already. Its other color ways stay.
        if (brush.colorWay == BrushSettings::GradientColor) brush.colorWay = BrushSettings::SingleColor;
    }
    return brush;
}

void PrepareBrush(ToolId tool, ToolOptions& o) {
    if (!UsesBrush(tool)) tool = kToolBrush;  // the panel shows what the brush will begin with
    BrushSettings& brush = o.brush;
    // Set here because FollowOptionBar leaves the pencil's size alone.
    if (tool == kToolPencil) brush.size = 3;
    // A fifth of the size in whole numbers, and at least 1: size 30 gives 6, size 4 would give 0
    // and gets 1.
    brush.spacing = tool == kToolBrush || tool == kToolPencil ? 1 : std::max(1, o.m_nBrushSize / 5);
    brush.textureMode = tool == kToolPatternStamp ? BrushSettings::FullColor
                        : tool == kToolBrush      ? o.m_nBrushTextureMode
                                                  : BrushSettings::NoTexture;
    // A start for the tools that have no way of their own. For the brush, the pencil and color
    // replacing, FollowOptionBar sets it again, so it must be called after this.
    SetWay(brush, false, true, false);
    brush.channel = 0;
    // Taken even when modeOnly is off; FollowOptionBar copies the mode only when it is on.
    if (tool == kToolBrush) brush.blendMode = o.m_nBrushMode;
    if (tool == kToolPencil) brush.blendMode = o.m_nPencilMode;
    FollowOptionBar(tool, o);
}

void FollowOptionBar(ToolId tool, ToolOptions& o) {
    if (!UsesBrush(tool)) return;
    BrushSettings& brush = o.brush;
    // m_nBrushSize is shared by all brush tools but the pencil.
    if (tool != kToolPencil) brush.size = std::clamp(o.m_nBrushSize, 1, 100);
    switch (tool) {
        case kToolBrush:
            // While another way is on, the mode chosen on the panel is left as it is.
            if (o.m_bBrushBlendModeOnly) brush.blendMode = o.m_nBrushMode;
            brush.maxOpacity = o.m_nBrushOpacity;
            SetWay(brush, o.m_bBrushBlendColorOnly, o.m_bBrushBlendChannelOnly, o.m_bBrushBlendModeOnly);
            brush.compare = o.m_nBrushBlendComponent;
            brush.colorSource = o.m_nBrushBlendColorSource;
            brush.colorRange = o.m_nBrushBlendColorRange;
            brush.channel = o.m_nBrushBlendChannel;
            brush.spray = o.m_bAirbrush;
            break;
        case kToolPencil:
            if (o.m_bPencilBlendModeOnly) brush.blendMode = o.m_nPencilMode;
            brush.maxOpacity = o.m_nPencilOpacity;
            SetWay(brush, o.m_bPencilBlendColorOnly, o.m_bPencilBlendChannelOnly, o.m_bPencilBlendModeOnly);
            brush.compare = o.m_nPencilBlendComponent;
            brush.colorSource = o.m_nPencilBlendColorSource;
            brush.colorRange = o.m_nPencilBlendColorRange;
            brush.channel = o.m_nPencilBlendChannel;
            brush.spray = false;
            break;
        case kToolColorReplace:
            // Always writes by color, so the sampling and the tolerance from the bar take the
            // place of the blend page's values.
            SetWay(brush, true, false, false);
            brush.compare = o.m_nColorReplaceMode;
            brush.colorSource = o.m_nColorReplaceSampling;
            brush.colorRange = o.m_nColorReplaceTolerance;
            brush.spray = false;
            break;
        case kToolGlassPen:
            brush.maxOpacity = std::max(2, o.m_nBrushOpacity);
            // Comes after the clamp above, so the size ends between 10 and 100.
            brush.size = std::max(10, brush.size);
            break;
        // The other tools take nothing but the size from the bar.
        default:
            break;
    }
}

void RememberBrush(ToolId tool, ToolOptions& o) {
    const BrushSettings& brush = o.brush;
    if (!UsesBrush(tool)) tool = kToolBrush;  // it will be chosen next
    // The pencil's size is not stored, or its 3 would become the size of every other brush tool.
    if (tool != kToolPencil) o.m_nBrushSize = brush.size;
    if (tool == kToolBrush) {
        // A mode picked while modeOnly is off is stored as 0, and PrepareBrush begins with 0 the
        // next time.
        o.m_nBrushMode = brush.modeOnly ? brush.blendMode : 0;  // the bar shows the mode that paints
        // Never stored as 0, so the brush always leaves something when the bar's value comes back.
        o.m_nBrushOpacity = std::max(1, brush.maxOpacity);
        o.m_bBrushBlendColorOnly = brush.colorOnly;
        o.m_bBrushBlendChannelOnly = brush.channelOnly;
        o.m_bBrushBlendModeOnly = brush.modeOnly;
        o.m_nBrushBlendComponent = brush.compare;
        o.m_nBrushBlendColorSource = brush.colorSource;
        o.m_nBrushBlendColorRange = brush.colorRange;
        o.m_nBrushBlendChannel = brush.channel;
        o.m_nBrushTextureMode = brush.textureMode;
        o.m_bAirbrush = brush.spray;
    } else if (tool == kToolPencil) {
        o.m_nPencilMode = brush.modeOnly ? brush.blendMode : 0;
        // The pencil's lowest value is 30: 12 on the panel is stored as 30, and FollowOptionBar
        // hands 30 back.
        o.m_nPencilOpacity = std::max(30, brush.maxOpacity);
        o.m_bPencilBlendColorOnly = brush.colorOnly;
        o.m_bPencilBlendChannelOnly = brush.channelOnly;
        o.m_bPencilBlendModeOnly = brush.modeOnly;
        o.m_nPencilBlendComponent = brush.compare;
        o.m_nPencilBlendColorSource = brush.colorSource;
        o.m_nPencilBlendColorRange = brush.colorRange;
        o.m_nPencilBlendChannel = brush.channel;
    }
}
