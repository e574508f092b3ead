#pragma once

#include "core/base/random.h"
#include "core/filter/filter.h"

// The values of one direction, in per cent from 10 to 200. At a degree of 100 a mode does little or nothing.
struct ClarityGroup {
    int mode = 0;  // of ClarityModes
    int degree = 100;
    int span = 100;
    int range = 100;

    int Away() const { return degree - 100; }
};

// What is done to the contours, or to the surfaces between them.
struct ClarityTone {
    int operation = 0;  // of ToneOperations
    int opacity = 50;   // 0 … 100
};

// The clarity page: up to two modes, then the tone pass. Most modes take the values of both directions,
// whichever chose them.
struct ClarityFilter {
    ClarityGroup horizontal;
    ClarityGroup vertical;
    ClarityTone contour;
    ClarityTone surface;
    Random random{1};
};

struct ClarityMode {
    // The values that a mode has, each with those before it.
    enum Values { kNone, kDegree, kSpan, kRange };

    QString label;
    Values values = kNone;
    void (*run)(QImage&, const ClarityFilter&) = nullptr;
};

// Rows of ClarityModes that are asked for by name.
constexpr int kClaritySharpen = 1, kClarityBlur = 2, kClarityWeathering = 3;

const std::vector<ClarityMode>& ClarityModes();

// Each changes up to kLine colours, whose alpha then means nothing; `kept` of 255 parts of them stay.
const FilterList<void(QRgb* colors, int count, int kept)>& ToneOperations();

// The modes run in the order of their list, each once.
void ApplyClarity(QImage& picture, const ClarityFilter& filter);
