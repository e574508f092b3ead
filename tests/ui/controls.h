#pragma once

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QComboBox>
#include <QDoubleSpinBox>
#include <QLabel>
#include <QRegularExpression>
#include <QToolBar>
#include <variant>

#include "ui/widgets/color_swatch.h"
#include "ui/widgets/field_row.h"
#include "ui/widgets/radial_ctrl.h"

// The controls of a dialog or page, found by what a person reads beside them.

// A number, an item of a list, a tick or a colour.
using Setting = std::variant<int, double, QString, bool, QColor>;

// A label without its key and its colon.
inline QString PlainLabel(QString label) {
    static const QRegularExpression marks(QStringLiteral(R"(\(&.\)|&|[:：]\s*$)"));
    return label.remove(marks).trimmed();
}

// On a bar, a label stands before its control; a control without one is known by its text or its tool tip.
inline QWidget* ControlOnBar(const QToolBar& bar, const QString& label) {
    bool follows = false;
    for (QAction* place : bar.actions()) {
        if (!place->isVisible()) continue;
        QWidget* widget = bar.widgetForAction(place);
        const bool named = PlainLabel(widget->property("text").toString()) == label;
        if (qobject_cast<QLabel*>(widget))
            follows = named;
        else if (follows || named || widget->toolTip() == label)
            return widget;
    }
    return nullptr;
}

// The control itself, or the one inside a row.
template <class Widget>
Widget* PartOf(QWidget* control) {
    auto* itself = qobject_cast<Widget*>(control);
    return itself ? itself : control->findChild<Widget*>();
}

// The field of the row with this label, or the button with this text; the `nth` of those that `page` shows.
inline QWidget* ControlOf(const QWidget& page, const QString& label, int nth = 0) {
    if (const auto* bar = qobject_cast<const QToolBar*>(&page)) return ControlOnBar(*bar, label);
    for (QWidget* widget : page.findChildren<QWidget*>()) {
        const auto* row = qobject_cast<FieldRow*>(widget);
        const auto* button = qobject_cast<QAbstractButton*>(widget);
        if (!(row || button) || !widget->isVisibleTo(&page)) continue;
        if (PlainLabel(row ? row->Label() : button->text()) == label && nth-- == 0) return widget;
    }
    return nullptr;
}

// Sets a control as its user would. Fails when it is missing, grey, or doesn't take the value.
inline void Set(const QWidget& page, const QString& label, const Setting& value, int nth = 0) {
    SCOPED_TRACE(label.toStdString());
    QWidget* control = ControlOf(page, label, nth);
    ASSERT_TRUE(control && control->isEnabled());
    if (const bool* on = std::get_if<bool>(&value)) {
        auto* box = qobject_cast<QAbstractButton*>(control);
        ASSERT_TRUE(box || (box = control->findChild<QAbstractButton*>()));
        if (box->isChecked() != *on) box->click();
    } else if (const QString* item = std::get_if<QString>(&value)) {
        auto* list = PartOf<QComboBox>(control);
        ASSERT_TRUE(list && list->findText(*item) >= 0) << item->toStdString();
        list->setCurrentIndex(list->findText(*item));
        emit list->activated(list->currentIndex());
        emit list->textActivated(*item);
    } else if (const QColor* color = std::get_if<QColor>(&value)) {
        auto* swatch = control->findChild<ColorSwatch*>();
        ASSERT_TRUE(swatch);
        swatch->SetColor(color->rgba());
        emit swatch->ColorChanged(color->rgba());
        emit swatch->ColorChosen(color->rgba());
    } else if (auto* dial = PartOf<CRadialCtrl>(control)) {
        dial->SetAngle(std::get<int>(value));
        emit dial->Moved(dial->GetAngle());
        emit dial->Finished(dial->GetAngle());
    } else if (auto* whole = PartOf<QSpinBox>(control); whole && !control->findChild<QDoubleSpinBox*>()) {
        whole->setValue(std::get<int>(value));
        ASSERT_EQ(whole->value(), std::get<int>(value));
    } else {
        const double number =
            std::holds_alternative<int>(value) ? std::get<int>(value) : std::get<double>(value);
        auto* field = control->findChild<QDoubleSpinBox*>();
        ASSERT_TRUE(field);
        field->setValue(number);
        ASSERT_DOUBLE_EQ(field->value(), number);
    }
}
