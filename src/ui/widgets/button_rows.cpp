/*
 * Adds rows of several widgets to a bound form, and makes plain buttons for them.
 */
#include "ui/widgets/button_rows.h"

#include <QHBoxLayout>
#include <QPushButton>
#include <QRadioButton>

FieldRow* AddSideBySide(BoundForm& form, const QString& label, const QList<QWidget*>& widgets) {
    auto* field = new QWidget;
    auto* row = new QHBoxLayout(field);
    for (QWidget* widget : widgets) row->addWidget(widget);
    // Takes up the spare width, so the widgets keep to the left.
    row->addStretch();
    return form.Add(label, field);
}

FieldRow* AddChoices(BoundForm& form, const QString& label, int& chosen, const QStringList& texts) {
    QList<QWidget*> buttons;
    for (int i = 0; i < texts.size(); ++i) {
        auto* button = new QRadioButton(texts[i]);
        // `chosen` is held by reference and must outlive the form; `i` is copied, so each button
        // keeps its own number.
        QObject::connect(button, &QRadioButton::clicked, &form, [&form, &chosen, i] {
            chosen = i;
            form.TellChanged();
        });
        form.Follow([button, &chosen, i] { button->setChecked(chosen == i); });
        buttons << button;
    }
    return AddSideBySide(form, label, buttons);
}

QPushButton* NewButton(const QString& text, const std::function<void()>& clicked) {
    auto* button = new QPushButton(text);
    button->setAutoDefault(false);
    // An empty function connects nothing and leaves the signal to the caller.
    if (clicked) QObject::connect(button, &QPushButton::clicked, button, clicked);
    return button;
}
