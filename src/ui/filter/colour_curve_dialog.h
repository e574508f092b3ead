#pragma once

#include <QDialog>

#include "core/filter/colour/colour_filter.h"

class CurveBox;

// The dialog in which a curve of the colour page is shaped. It always begins with the straight one.
class CRProperty_Filter_Flat_HCurve : public QDialog {
  public:
    CRProperty_Filter_Flat_HCurve(const QString& title, QWidget* parent);

    FilterCurve CurveTrace() const;

  private:
    CurveBox* m_box;
};
