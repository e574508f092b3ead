#pragma once

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QDoubleSpinBox>
#include <QLineEdit>
#include <QStyle>

#include "ui/preview/adjust_dialog.h"
#include "ui/program_fixture.h"
#include "ui/widgets/hand.h"
#include "ui/widgets/release_slider.h"

// What a person does with the adjustment dialog that is open, and sees of it.
struct OpenDialog {
    explicit OpenDialog(Program& program) {
        for (auto* open : program.frame.findChildren<AdjustDialog*>())
            if (open->isVisible()) dialog = open;
        if (!dialog) return;
        dialog->activateWindow();  // only there does a field notice that it is left
        EXPECT_TRUE(QTest::qWaitFor([this] { return QApplication::activeWindow() == dialog; }));
    }
    explicit operator bool() const { return dialog; }

    ValueRow* Row(const QString& label) const {
        for (auto* row : dialog->findChildren<ValueRow*>())
            if (row->Label() == label) return row;
        return nullptr;
    }
    // Drags a slider from its handle to one end.
    void Slide(const QString& label, bool up) const {
        auto* slider = Row(label)->findChild<CReleaseSliderCtrl*>();
        const QPointF end(up ? slider->width() : 0, slider->height() / 2.0);
        const QPointF handle(QStyle::sliderPositionFromValue(slider->minimum(), slider->maximum(),
                                                             slider->value(), slider->width()),
                             end.y());
        hand::Press(slider, handle);
        for (int i = 1; i <= 6; ++i) hand::Move(slider, handle + (end - handle) * i / 5);
        hand::Release(slider, end);
    }
    // Types into a field and leaves it there, unfinished.
    void Type(const QString& label, const QString& text) const {
        auto* field = Row(label)->findChild<QLineEdit*>();
        field->setFocus();
        field->selectAll();
        hand::Type(field, text);
    }
    void Click(const QString& text) const {
        for (auto* button : dialog->findChildren<QAbstractButton*>())
            if (button->isVisible() && button->text().startsWith(text)) {
                button->setFocus(Qt::MouseFocusReason);
                hand::Click(button, text == QStringLiteral("预览") ? QPointF(8, button->height() / 2.0)
                                                                   : QRectF(button->rect()).center());
                return;
            }
        ADD_FAILURE() << text.toStdString();
    }

    QPointer<AdjustDialog> dialog;
};

// Previews come when they are ready.
template <class Condition>
bool Soon(Condition&& condition) {
    return QTest::qWaitFor(condition, 10000);
}
