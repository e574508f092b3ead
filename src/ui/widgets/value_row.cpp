/*
 * Ties a slider and a number field to one value. A change in either goes to Take, which lets
 * SetValue bring both in line and then emits Moved and, if the change is final, Finished. The
 * number field decides what the value is, and the slider follows in whole positions.
 */
#include "ui/widgets/value_row.h"

#include <QDoubleSpinBox>
#include <QEvent>
#include <QHBoxLayout>
#include <QLabel>
#include <QSignalBlocker>
#include <algorithm>
#include <cmath>

#include "ui/widgets/number_field.h"
#include "ui/widgets/release_slider.h"

namespace {

constexpr int kNumberWidth = 68;

// As wide as the widest number field of the rows around it.
class RowNumber : public NumberField<QDoubleSpinBox> {
  public:
    QSize sizeHint() const override {
        QSize size = OwnSize();
        const QWidget* row = parentWidget();
        const QWidget* column = row ? row->parentWidget() : nullptr;
        if (!column) return size;
        // This asks the other rows for OwnSize, not sizeHint, which would ask back without end.
        for (const ValueRow* other : column->findChildren<ValueRow*>(Qt::FindDirectChildrenOnly))
            if (const auto* field = dynamic_cast<const RowNumber*>(other->findChild<QDoubleSpinBox*>()))
                size = size.expandedTo(field->OwnSize());
        return size;
    }
    QSize minimumSizeHint() const override { return sizeHint(); }

  private:
    // The toolkit counts a little less than Chinese units need.
    QSize OwnSize() const {
        return (QDoubleSpinBox::sizeHint() + QSize(6, 0)).expandedTo(QSize(kNumberWidth, 0));
    }
};

}  // namespace

ValueRow::ValueRow(const QString& label, double least, double most, double neutral, const QString& unit,
                   int decimals, QWidget* parent)
    : FieldRow(label, new CReleaseSliderCtrl, parent),
      m_slider(static_cast<CReleaseSliderCtrl*>(Field())),
      m_number(new RowNumber),
      m_neutral(neutral),
      m_scale(std::pow(10, decimals)),
      m_value(neutral) {
    m_number->setDecimals(decimals);
    if (!unit.isEmpty()) m_number->setSuffix(u' ' + unit);
    m_number->setAlignment(Qt::AlignRight);
    m_number->setButtonSymbols(QAbstractSpinBox::NoButtons);
    m_number->setKeyboardTracking(false);
    m_number->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    m_slider->setMinimumWidth(72);
    layout()->addWidget(m_number);
    m_label->setBuddy(m_number);
    m_label->installEventFilter(this);
    // The range must come before the value: a QDoubleSpinBox starts with 0 to 99.99 and would turn
    // a neutral -50 into 0.
    SetRange(least, most);
    SetValue(neutral);

    // While the slider is held its changes emit only Moved; LetGo sends the Finished that is due.
    connect(m_slider, &QSlider::valueChanged, this,
            [this](int position) { Take(position / m_scale, m_slider->Released()); });
    connect(m_slider, &CReleaseSliderCtrl::LetGo, this, [this] { emit Finished(m_value); });
    connect(m_slider, &CReleaseSliderCtrl::NeutralWanted, this, &ValueRow::SetToNeutral);
    connect(m_number, &QDoubleSpinBox::valueChanged, this, [this](double value) { Take(value, true); });
}

double ValueRow::Value() const {
    return m_value;
}

int ValueRow::Int() const {
    return static_cast<int>(std::lround(m_value));
}

void ValueRow::SetValue(double value) {
    // Without the blockers each setValue would call Take again, and a plain SetValue would be
    // reported.
    const QSignalBlocker quietNumber(m_number), quietSlider(m_slider);
    m_number->setValue(value);
    // Read back, as the field limits and rounds: with no decimals and a range of 0 to 100, 120.4
    // becomes 100.
    m_value = m_number->value();
    m_slider->setValue(static_cast<int>(std::lround(m_value * m_scale)));
}

void ValueRow::SetRange(double least, double most) {
    const QSignalBlocker quietNumber(m_number), quietSlider(m_slider);
    m_number->setRange(least, most);
    // With two decimals, a range of -1 to 1 has steps of 0.01, one slider position, and one of
    // -100 to 100 has steps of 1, a hundred positions.
    const double step = most - least > 20 ? 1 : 1 / m_scale;
    m_number->setSingleStep(step);
    m_slider->setRange(static_cast<int>(std::lround(least * m_scale)),
                       static_cast<int>(std::lround(most * m_scale)));
    m_slider->setSingleStep(std::max(1, static_cast<int>(std::lround(step * m_scale))));
    m_slider->setPageStep(10 * m_slider->singleStep());
    // A value outside the new range moves to its edge, and no signal tells of it.
    SetValue(m_value);
}

void ValueRow::SetToNeutral() {
    Take(m_neutral, true);
}

void ValueRow::Take(double value, bool final) {
    const double before = m_value;
    SetValue(value);
    // Both numbers were read back from the field, so an entry that rounds to the old value
    // compares equal and emits nothing, not even Finished.
    if (m_value == before) return;
    emit Moved(m_value);
    if (final) emit Finished(m_value);
}

bool ValueRow::eventFilter(QObject* watched, QEvent* event) {
    if (watched == m_label && event->type() == QEvent::MouseButtonDblClick) {
        SetToNeutral();
        return true;
    }
    return FieldRow::eventFilter(watched, event);
}
