#pragma once

#include <QRgb>
#include <QStringList>
#include <array>
#include <functional>

#include "ui/preview/canvas_picker.h"
#include "ui/widgets/bound_form.h"

class QAbstractButton;
class QPushButton;

// Controls that several dialogs of this room have.

// Widgets side by side, from the left, as the field of one row.
FieldRow* AddSideBySide(BoundForm& form, const QString& label, const QList<QWidget*>& widgets);

// One of a few choices, all in sight.
FieldRow* AddChoices(BoundForm& form, const QString& label, int& chosen, const QStringList& texts);

// A button that Enter does not press.
QPushButton* NewButton(const QString& text, const std::function<void()>& clicked);

// The buttons for the black, the grey and the white point.
enum TonePoint { kBlackPoint, kGreyPoint, kWhitePoint };
std::array<QAbstractButton*, 3> AddPointButtons(BoundForm& form);

// The same as eyedroppers that pick from the canvas.
void AddEyedroppers(BoundForm& form, const CanvasPicker& picker,
                    const std::function<void(TonePoint, QRgb)>& take);

// Greys a control that nothing reads with the present choices, and says why.
void EnableOrTell(QWidget* control, bool enabled, const QString& whyNot);
