/*
 * Builds the three buttons for the black, grey and white points and, for eyedroppers, connects
 * each to a pick from the canvas.
 */
#include "ui/adjust/point_buttons.h"

#include <QPushButton>

#include "ui/look/icons.h"
#include "ui/widgets/button_rows.h"

using namespace Qt::Literals::StringLiterals;

std::array<QAbstractButton*, 3> AddPointButtons(BoundForm& form) {
    const auto button = [](const QString& text, const QString& tip, const QString& icon) {
        QPushButton* made = NewButton(text, {});
        made->setToolTip(tip);
        made->setIcon(NamedIcon(icon));
        return made;
    };
    // The order must be that of TonePoint, since AddEyedroppers uses the point as an index.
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
    // Each handler keeps its own copies of the picker and of take, which may be gone by the time
    // of a click; the form is held by reference.
    for (const TonePoint point : {kBlackPoint, kGreyPoint, kWhitePoint})
        QObject::connect(buttons[point], &QAbstractButton::clicked, &form,
                         [=, &form] { picker.PickColor(form, [=](QRgb color) { take(point, color); }); });
}
