#pragma once

#include <QStringList>

#include "core/base/random.h"
#include "core/filter/filter.h"

struct ContourCanvas;
struct ContourPixel;

constexpr int kMostAmplitude = 20;

// The contour page: a distortion of the whole picture, then effects along the contours of the result, then
// effects on all of it again.
struct ContourFilter {
    int channel = 0;  // of ContourChannels: the colour or ink that must prevail in a contour
    int mode = 4;     // of ModeList::Pixel: in which the lines blend pixels with themselves
    int line = 0;     // of ContourLines
    int enhance = 0;  // of ContourEnhancements
    int combine = 0;  // of ContourCombinations
    int distort = 0;  // of ContourDistortions

    int HighRange = 100;        // 0 … 100
    int LowRange = 0;           // 0 … 100
    int Amplitude = 10;         // 1 … kMostAmplitude: how far an effect reaches
    int DistortStrength = 100;  // 0 … 200
    Random random{1};

    // The limits of the effects' weights: 127 … 255 and 0 … 128.
    int HighLevel() const { return HighRange * 128 / 100 + 127; }
    int LowLevel() const { return LowRange * 128 / 100; }
};

struct ContourEffect {
    // What an effect depends on.
    enum Reads {
        kChannel = 1,
        kAmplitude = 2,
        kHigh = 4,
        kLow = 8,
        kNeighbours = 16  // as they are drawn by then, so that rows can't be drawn side by side
    };

    QString label;  // none: a line between two groups
    int reads = 0;
    void (*draw)(ContourCanvas&, const ContourPixel&) = nullptr;  // at each pixel of a contour
    void (*whole)(QImage&, const ContourFilter&) = nullptr;
};

const FilterList<bool(QRgb)>& ContourChannels();
const std::vector<ContourEffect>& ContourLines();
const std::vector<ContourEffect>& ContourEnhancements();
const std::vector<ContourEffect>& ContourCombinations();
const std::vector<ContourEffect>& ContourDistortions();

// Whether one of the chosen effects depends on this.
bool IsRead(const ContourFilter& filter, ContourEffect::Reads what);

void RenderContourEffects(QImage& picture, const ContourFilter& filter);
