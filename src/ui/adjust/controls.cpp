/*
 * Builds the small controls that dialogs share, on top of a form that binds widgets to variables.
 * Data goes both ways: a click writes the variable and tells the form, and the functions given to
 * Follow bring the widgets back in line with it. Variables passed by reference must live as long
 * as the form.
 */
#include "ui/adjust/controls.h"

#include <QHBoxLayout>
#include <QPushButton>
#include <QRadioButton>

#include "ui/look/icons.h"

using namespace Qt::Literals::StringLiterals;

FieldRow* AddSideBySide(BoundForm& form, const QString& label, const QList<QWidget*>& widgets) {
    auto* field = new QWidget;
    auto* row = new QHBoxLayout(field);
    for (QWidget* widget : widgets) row->addWidget(widget);
    // Takes up the spare width, so that the widgets stay together at the left.
    row->addStretch();
    return form.Add(label, field);
}

FieldRow* AddChoices(BoundForm& form, const QString& label, int& chosen, const QStringList& texts) {
    QList<QWidget*> buttons;
    for (int i = 0; i < texts.size(); ++i) {
        auto* button = new QRadioButton(texts[i]);
        // Listens to clicked, which Qt sends for a press but not for setChecked, so the refresh
        // below can't report a change again.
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
    // Qt makes push buttons in a dialog answer Enter unless told otherwise.
    button->setAutoDefault(false);
    // An empty function is allowed and leaves the button unconnected; AddPointButtons relies on
    // that and lets its callers connect.
    if (clicked) QObject::connect(button, &QPushButton::clicked, button, clicked);
    return button;
}

std::array<QAbstractButton*, 3> AddPointButtons(BoundForm& form) {
    const auto button = [](const QString& text, const QString& tip, const QString& icon) {
        QPushButton* made = NewButton(text, {});
        made->setToolTip(tip);
        made->setIcon(NamedIcon(icon));
        return made;
    };
    // The order must be that of TonePoint, whose values are used as indexes here by the callers.
    const std::array<QAbstractButton*, 3> buttons = {
        button(u"黑场"_s, u"设置黑场"_s, u"color-picker-black"_s),
        button(u"灰场"_s, u"设置灰点"_s, u"color-picker-grey"_s),
        button(u"白场"_s, u"设置白场"_s, u"color-picker-white"_s)};
    AddSideBySide(form, QString(), {buttons.begin(), buttons.end()});
    return buttons;
}

void AddEyedroppers(BoundForm& form, const CanvasPicker& picker,
                    const std::function<void(TonePoint, QRgb)>& take) {
    const auto buttons = AddPointButtons(form);
    for (const TonePoint point : {kBlackPoint, kGreyPoint, kWhitePoint})
        QObject::connect(buttons[point], &QAbstractButton::clicked, &form,
                         [=, &form] { picker.PickColor(form, [=](QRgb color) { take(point, color); }); });
}

void EnableOrTell(QWidget* control, bool enabled, const QString& whyNot) {
    // Replaces whatever tip the control had, also when it is enabled, so it doesn't suit controls
    // with a tip of their own.
    control->setEnabled(enabled);
    control->setToolTip(enabled ? QString() : whyNot);
}
