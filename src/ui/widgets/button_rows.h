#pragma once

#include <QStringList>
#include <functional>

#include "ui/widgets/bound_form.h"

class QPushButton;

// Widgets side by side, from the left, as the field of one row.
FieldRow* AddSideBySide(BoundForm& form, const QString& label, const QList<QWidget*>& widgets);

// One of a few choices, all in sight.
FieldRow* AddChoices(BoundForm& form, const QString& label, int& chosen, const QStringList& texts);

// A button that Enter does not press.
QPushButton* NewButton(const QString& text, const std::function<void()>& clicked);
