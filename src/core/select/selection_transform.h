#pragma once

#include <QPointF>
#include <array>
#include <vector>

#include "core/select/obj_select.h"

// The frame of nine handles around a selection, and what becomes of the selection when they are dragged. It
// keeps the selection as it was at the beginning, so that every release reshapes that and nothing wears off.
class SelectionTransform {
  public:
    enum class Kind {
        Rotate,
        Scale,
        Lines,  // distortion: the handles are joined by straight lines
        Curves  // or by curves
    };

    // No handle can be dragged out of `bounds`.
    SelectionTransform(const CObjSelect& selection, Kind kind, const QRect& bounds);

    Kind GetKind() const { return m_kind; }
    const CObjSelect& Original() const { return m_original; }

    // In layer pixels; handle 3 · column + row of a grid of three by three, so 4 is the centre.
    const std::array<QPoint, 9>& Handles() const { return m_handles; }
    // The three rows and the three columns of the frame as lines to draw.
    std::vector<std::vector<QPointF>> FrameLines() const;
    // The handle nearest to a layer pixel, if it is less than `reach` away; -1 for none.
    int HitTest(QPoint point, double reach = 20) const;

    // Takes hold of a handle; a rotation can begin anywhere.
    void Press(QPoint point, double reach = 20);
    void Drag(QPoint point);
    // Gives `selection` the shape of the frame. The frame stays, to be dragged again. False, and nothing is
    // changed, when the frame has no room for a selection.
    bool Release(CObjSelect& selection);

  private:
    void PlaceHandles(QPoint first, QPoint last);
    CMaskBitmap Distorted() const;

    Kind m_kind;
    CObjSelect m_original;
    QRect m_bounds;
    std::array<QPoint, 9> m_handles;
    int m_held = -1;
    QPoint m_first, m_last;   // scaling: opposite corners of the frame
    double m_startAngle = 0;  // rotation, in degrees against the clock
    double m_turn = 0;
    double m_turned = 0;  // by earlier drags
};
