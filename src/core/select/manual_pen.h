#pragma once

#include <QPoint>
#include <QRect>

#include "core/select/obj_select.h"

// The pen that adds to or takes from a selection by hand: ellipses of twice the given width and height, close
// together along the way of the mouse. The press itself leaves none.
class ManualSelectionPen {
  public:
    ManualSelectionPen(int width, int height, bool add) : m_width(width), m_height(height), m_add(add) {}

    void Press(QPoint point) { m_last = point; }
    void MoveTo(QPoint point, CObjSelect& selection, const QRect& layer);

  private:
    int m_width;
    int m_height;
    bool m_add;
    QPoint m_last;
};
