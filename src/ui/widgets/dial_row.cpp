/*
 * Ties a dial to a bound angle both ways: turning it writes the value and tells the form, whose
 * follower sets the dial.
 */
#include "ui/widgets/dial_row.h"

#include "ui/widgets/radial_ctrl.h"

FieldRow* AddDialRow(BoundForm& form, const QString& label, Bound<int> angle) {
    auto* dial = new CRadialCtrl;
    dial->ShowValueBox(true);
    QObject::connect(dial, &CRadialCtrl::Moved, &form, [&form, angle](int turned) {
        *angle = turned;
        form.TellChanged();
    });
    form.Follow([dial, angle] { dial->SetAngle(*angle); });
    return form.Add(label, dial);
}
