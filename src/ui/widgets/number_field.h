#pragma once

#include <QValidator>
#include <optional>
#include <utility>

// A QSpinBox or QDoubleSpinBox in which every number can be typed: one beyond the limits becomes the nearest
// limit when the entry is finished, and an entry that is no number gives way to the one before.
template <class SpinBox>
class NumberField : public SpinBox {
  public:
    using SpinBox::SpinBox;

    QValidator::State validate(QString& text, int& at) const override {
        const QValidator::State state = SpinBox::validate(text, at);
        return state == QValidator::Invalid && LimitFor(text) ? QValidator::Intermediate : state;
    }
    void fixup(QString& text) const override {
        if (const auto limit = LimitFor(text))
            text = this->prefix() + this->textFromValue(*limit) + this->suffix();
    }

  private:
    using Number = decltype(std::declval<SpinBox>().value());

    // The limit that a typed number lies beyond.
    std::optional<Number> LimitFor(QString text) const {
        text.remove(this->prefix()).remove(this->suffix());
        bool isNumber = false;
        const double typed = this->locale().toDouble(text.trimmed(), &isNumber);
        if (isNumber && typed < this->minimum()) return this->minimum();
        if (isNumber && typed > this->maximum()) return this->maximum();
        return {};
    }
};
