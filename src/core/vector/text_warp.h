#pragma once

#include <QPainterPath>
#include <array>

// A frame of nine handles that bends an outline. The outline's box is the square from (0, 0) to (1, 1).
struct TextWarp {
    // Row by row from the top.
    std::array<QPointF, 9> handles{
        {{0, 0}, {0.5, 0}, {1, 0}, {0, 0.5}, {0.5, 0.5}, {1, 0.5}, {0, 1}, {0.5, 1}, {1, 1}}};

    // Where a point of the square goes: smoothly, and the nine that the handles began at go to the handles.
    QPointF Map(QPointF point) const;
    // The outline, bent, in the coordinates of the handles.
    QPainterPath Bend(const QPainterPath& outline) const;
    // The same, fitted into the box that the outline had.
    QPainterPath BendInPlace(const QPainterPath& outline) const;

    bool operator==(const TextWarp&) const = default;
};
