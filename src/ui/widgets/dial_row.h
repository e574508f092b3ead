#pragma once

#include "ui/widgets/bound_form.h"

// A row of a form with the dial and its number, for a direction in degrees: 0 up, 90 to the right.
FieldRow* AddDialRow(BoundForm& form, const QString& label, Bound<int> angle);
