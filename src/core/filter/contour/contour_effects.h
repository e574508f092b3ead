#pragma once

#include "core/filter/contour/contour_canvas.h"

// The rows of the lists 特效强化 and 组合变形.

using DrawAtContour = void(ContourCanvas& canvas, const ContourPixel& pixel);
using ChangeWhole = void(QImage& picture, const ContourFilter& filter);

// contour_patches.cpp
DrawAtContour PinchPatch, RollPatch, BulgePatch, DentPatch, WrinklePatch, DiamondPatch, FlatColourPatch, Seam;

// contour_shading.cpp
DrawAtContour RoughWoodcut, ReflectiveSphere, SquareContrast, ContourShadow, WaterDrop, CurvedContrast;

// contour_waves.cpp
ChangeWhole ApplyWaterDistortion, ApplyContourWaves, ApplyStraightCrossingWaves, ApplyCurlCrossingWaves;

// water_light.cpp
ChangeWhole ApplyWaterLight;
