#pragma once

#include <QImage>

// Effects in blocks that start at the bottom left corner.

// Every tile takes its mean colour; each pixel keeps its alpha.
void MosaicImage(QImage& picture, int width, int height);

// Every block shows its neighbourhood at half size, as seen through glass bricks. Blocks smaller than 2
// pixels show what is behind them.
enum class GlassAlpha { Moves, Stays };
void GlassBlocksImage(QImage& picture, int width, int height, GlassAlpha alpha = GlassAlpha::Moves);
inline void GlassBlocksRowImage(QImage& picture, int width, int height) {
    GlassBlocksImage(picture, width, height, GlassAlpha::Stays);
}
