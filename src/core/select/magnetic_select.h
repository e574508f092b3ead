#pragma once

#include <QImage>
#include <QPoint>
#include <optional>
#include <vector>

#include "core/select/obj_select.h"

// An outline that clings to colour edges while it is drawn. Its points are pixel corners, so that it runs
// exactly between the two colours.
class CMagnaticSelect {
  public:
    // `width` is how far an edge may lie from the mouse, `contrast` how much a channel must change there. The
    // outline begins at the strongest step beside the press, or at the nearer one where what is there ends,
    // and the mouse is followed at that distance.
    CMagnaticSelect(const QImage& layer, QPoint press, int width, int contrast);

    void MoveTo(QPoint point);
    const std::vector<QPoint>& Outline() const { return m_outline; }

    // Combines the closed outline with a selection. One of fewer than three points removes the selection.
    void Select(CObjSelect& selection, Combine mode, const QRect& bounds) const;

  private:
    std::optional<QPoint> FindEdge(QPoint mouse) const;

    QImage m_layer;
    int m_width;
    int m_contrast;
    QPoint m_shift;  // from the mouse to the edge, as found at the press
    QPoint m_end;    // of the outline
    std::vector<QPoint> m_outline;
};
