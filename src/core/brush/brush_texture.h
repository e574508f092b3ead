#pragma once

#include <QImage>

#include "core/brush/brush_settings.h"

class Random;
struct TipSources;

// Mapping, jitter and hardness of the shape page, on a tip that has its final size.
void ShapeTip(QImage& tip, const BrushSettings& settings, Random& random);

// Combines a tip with the chosen texture; nothing without one.
void TextureTip(QImage& tip, const BrushSettings& settings, TipSources& sources, Random& random);

// The chosen texture as a picture of its own, for tools that tile it; null without one.
QImage BuildBrushTexture(const BrushSettings& settings, Random& random);
