#pragma once

#include <QValidator>
#include <cmath>
#include <optional>
#include <type_traits>
#include <utility>

// A QSpinBox or QDoubleSpinBox in which every number can be typed: when the entry is finished, one beyond the
// limits becomes the nearest limit, and a whole number's decimals go. An entry that is no number gives way to
// the one before.
template <class SpinBox>
class NumberField : public SpinBox {
  public:
    using SpinBox::SpinBox;

    QValidator::State validate(QString& text, int& at) const override {
        const QValidator::State state = SpinBox::validate(text, at);
        return state == QValidator::Invalid && Held(text) ? QValidator::Intermediate : state;
    }
    void fixup(QString& text) const override {
        if (const auto held = Held(text)) text = this->prefix() + this->textFromValue(*held) + this->suffix();
    }

  private:
    using Number = decltype(std::declval<SpinBox>().value());

    // What a typed number becomes that the field can't hold.
    std::optional<Number> Held(QString text) const {
        text.remove(this->prefix()).remove(this->suffix());
        bool isNumber = false;
        const double typed = this->locale().toDouble(text.trimmed(), &isNumber);
        if (!isNumber || std::isnan(typed)) return {};
        if (typed < this->minimum()) return this->minimum();
        if (typed > this->maximum()) return this->maximum();
        if (std::is_integral_v<Number>) return static_cast<Number>(typed);
        return {};
    }
};
