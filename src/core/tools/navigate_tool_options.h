#pragma once

#include <optional>

// What the measure tool has found, in pixels and degrees.
struct Measurement {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    double angle = 0;
    int length = 0;
};

// The tools that move and look: move, eyedropper, measure.
struct NavigateToolOptions {
    // Move.
    int m_bMoveAutoSelect = 1;
    int m_bMoveShowBounds = 1;  // the current layer is framed
    int m_nMoveAlignY = 0;      // none, top, middle, bottom
    int m_nMoveAlignX = 0;      // none, left, centre, right

    // Samples.
    int m_nEyedropperSample = 0;          // 取样点, 3x3平均, 5x5平均
    std::optional<Measurement> measured;  // nothing before the first measure and after clearing it
};
