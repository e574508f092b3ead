#pragma once

#include "ui/widgets/field_row.h"

class CReleaseSliderCtrl;
class QDoubleSpinBox;

// One number of a dialog or panel: label, slider and number field with its unit. It can be typed, dragged,
// turned with the wheel and moved with the keys; a double click on the slider or the label brings the neutral
// value back. What is typed counts when the entry is finished.
class ValueRow : public FieldRow {
    Q_OBJECT

  public:
    ValueRow(const QString& label, double least, double most, double neutral = 0,
             const QString& unit = QString(), int decimals = 0, QWidget* parent = nullptr);

    double Value() const;
    int Int() const;
    void SetValue(double value);  // tells nobody
    void SetRange(double least, double most);
    void SetToNeutral();

  signals:
    void Moved(double value);  // at every change
    // After it, once the value is final: at the release, after a key, an entry, a turn of the wheel.
    void Finished(double value);

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    void Take(double value, bool final);

    CReleaseSliderCtrl* m_slider;
    QDoubleSpinBox* m_number;
    double m_neutral;
    double m_scale;  // slider positions for each 1
    double m_value;
};
