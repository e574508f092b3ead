#pragma once

#include "core/filter/displace/displace_filter.h"

// displace_pass.cpp: relief, merge, colour blocks and the mode, pixel by pixel.
void ApplyDisplacePass(QImage& picture, const QImage& mask, const DisplaceFilter& filter);

// circular_warp.cpp: the columns of the mask become the rays of an ellipse.
void ApplyCircularWarp(QImage& picture, const QImage& mask, const DisplaceFilter& filter);

// displace_textures.cpp
void ApplySketch(QImage& picture, const DisplaceFilter& filter);
void ApplyStarrySky(QImage& picture, const DisplaceFilter& filter);
void ApplyBlueSky(QImage& picture, const DisplaceFilter& filter);
void ApplyFlame(QImage& picture, const DisplaceFilter& filter);

// smooth.cpp: blurs all but the surroundings of edges.
void ApplySmooth(QImage& picture, const DisplaceFilter& filter);
