/*
 * Builds rows of controls that stay in step with the variables they are bound to. Each kind of row
 * does two things: its signal writes the variable and calls TellChanged, and a function given to
 * Follow shows the variable again. TellChanged runs all of these functions before it emits
 * Changed, so a row may depend on what another one sets.
 */
#include "ui/widgets/bound_form.h"

#include <QAbstractSpinBox>
#include <QCheckBox>
#include <QComboBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QVBoxLayout>

#include "ui/look/style.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/mode_combo.h"

BoundForm::BoundForm(QWidget* parent) : QWidget(parent), m_rows(new QVBoxLayout(this)) {}

ValueRow* BoundForm::Number(const QString& label, Bound<int> value, int least, int most,
                            const QString& unit) {
    auto* row = new ValueRow(label, least, most, *value, unit);
    // The lambdas keep copies of the Bound, which outlive the parameter. It is asked anew at each
    // use, so it may name another variable than when the row was made.
    connect(row, &ValueRow::Moved, this, [=, this] {
        *value = row->Int();
        TellChanged();
    });
    connect(row, &ValueRow::Finished, this, &BoundForm::Finished);
    Follow([=] { row->SetValue(*value); });
    Add(row);
    return row;
}

ValueRow* BoundForm::Number(const QString& label, Bound<double> value, double least, double most,
                            int decimals, const QString& unit) {
    auto* row = new ValueRow(label, least, most, *value, unit, decimals);
    connect(row, &ValueRow::Moved, this, [=, this](double moved) {
        *value = moved;
        TellChanged();
    });
    connect(row, &ValueRow::Finished, this, &BoundForm::Finished);
    Follow([=] { row->SetValue(*value); });
    Add(row);
    return row;
}

FieldRow* BoundForm::List(const QString& label, Bound<int> row, const QStringList& items) {
    auto* list = new QComboBox;
    list->addItems(items);
    // Comes only when the user chooses, not from setCurrentIndex. Showing the variable thus can't
    // set off another change; clicked and textEdited below are used for the same reason.
    connect(list, &QComboBox::activated, this, [=, this](int chosen) {
        *row = chosen;
        TellChanged();
    });
    Follow([=] { list->setCurrentIndex(*row); });
    return Add(label, list);
}

FieldRow* BoundForm::Modes(const QString& label, Bound<int> row, ModeList modes) {
    auto* list = new ModeCombo(modes);
    connect(list, &ModeCombo::RowChanged, this, [=, this](int chosen) {
        *row = chosen;
        TellChanged();
    });
    // Comes even when the same mode is chosen again, where there is no change to tell of.
    connect(list, &QComboBox::activated, this, &BoundForm::Finished);
    Follow([=] { list->SetRow(*row); });
    return Add(label, list);
}

FieldRow* BoundForm::Check(const QString& text, Bound<bool> value) {
    auto* box = new QCheckBox(text);
    connect(box, &QCheckBox::clicked, this, [=, this](bool on) {
        *value = on;
        TellChanged();
    });
    Follow([=] { box->setChecked(*value); });
    return Add(QString(), box);
}

FieldRow* BoundForm::Color(const QString& label, Bound<QRgb> color) {
    auto* swatch = new ColorSwatch(*color);
    connect(swatch, &ColorSwatch::ColorChanged, this, [=, this](QRgb chosen) {
        *color = chosen;
        TellChanged();
    });
    connect(swatch, &ColorSwatch::ColorChosen, this, &BoundForm::Finished);
    Follow([=] { swatch->SetColor(*color); });
    return Add(label, swatch);
}

FieldRow* BoundForm::Text(const QString& label, Bound<QString> text, int longest) {
    auto* field = new QLineEdit;
    field->setMaxLength(longest);
    connect(field, &QLineEdit::textEdited, this, [=, this](const QString& typed) {
        *text = typed;
        TellChanged();
    });
    Follow([=] {
        if (field->text() != *text) field->setText(*text);  // else the cursor would jump
    });
    return Add(label, field);
}

void BoundForm::Heading(const QString& title) {
    // The first heading of a form needs no room above it.
    if (m_rows->count() > 0) Gap();
    auto* line = new QFrame;
    line->setFrameStyle(QFrame::HLine | QFrame::Sunken);
    auto* heading = new QHBoxLayout;
    heading->addWidget(new QLabel(title));
    heading->addWidget(line, 1);
    m_rows->addLayout(heading);
}

void BoundForm::Gap() {
    m_rows->addSpacing(house::kGap);
}

void BoundForm::Add(QWidget* widget) {
    m_rows->addWidget(widget);
}

FieldRow* BoundForm::Add(const QString& label, QWidget* field) {
    auto* row = new FieldRow(label, field);
    Add(row);
    return row;
}

// Runs once before it is stored, so a new row shows its variable from the start.
void BoundForm::Follow(std::function<void()> show) {
    show();
    m_show.push_back(std::move(show));
}

void BoundForm::Refresh() {
    // Runs in the order of adding. None of these functions may call Follow, since a vector that
    // grows would break this loop.
    for (const auto& show : m_show) show();
}

void BoundForm::TellChanged() {
    // The rows come first, so whoever hears Changed finds them all up to date.
    Refresh();
    emit Changed();
}

// Number fields pass Enter on once they have taken the number.
void BoundForm::keyPressEvent(QKeyEvent* event) {
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isEnter && qobject_cast<QAbstractSpinBox*>(focusWidget())) emit Finished();
    // The base class leaves the key unaccepted, so Enter still reaches the dialog and its default
    // button.
    QWidget::keyPressEvent(event);
}

void BoundForm::FocusFirst() {
    // Only the first number field is looked at: if it is disabled, the focus stays where it was.
    // With all of it selected, the first digit typed replaces the old number.
    if (auto* number = findChild<QAbstractSpinBox*>(); number && number->isEnabled()) {
        number->setFocus();
        number->selectAll();
    }
}
