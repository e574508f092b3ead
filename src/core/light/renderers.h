#pragma once

#include "core/base/status.h"
#include "core/light/light_model.h"

// One renderer for each kind of light. It lays its light over what the canvas shows, or says why it can't.
using LightRenderer = Status(LightCanvas& canvas, const LightComponentSettings& light);

LightRenderer RenderGlowBall;                                             // glow_ball.cpp
LightRenderer RenderSpikyBall, RenderPolygonSpikyBall, RenderStarFilter;  // spikes.cpp
LightRenderer RenderFadingHalo;                                           // fading_halo.cpp
LightRenderer RenderStarDefocus;                                          // star_defocus.cpp
LightRenderer RenderDiscDefocus, RenderDisc, RenderEllipse;               // discs.cpp
LightRenderer RenderCircleSpread, RenderPolygonSpread;                    // spreads.cpp
LightRenderer RenderChromaFan, RenderRandomFan;                           // fans.cpp
LightRenderer RenderRainbowFan, RenderColourRing;                         // rainbows.cpp
LightRenderer RenderSpark;                                                // spark.cpp
LightRenderer RenderStripe, RenderStarShield;                             // plates.cpp
