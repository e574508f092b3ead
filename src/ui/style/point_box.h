#pragma once

#include <QPointF>
#include <QRectF>

#include "ui/widgets/bound_form.h"

// A row with a small square in which a point is clicked, dragged or moved with the arrow keys. `range` is
// what the square stands for.
FieldRow* AddPointRow(BoundForm& form, const QString& label, QPointF& point, const QRectF& range);
