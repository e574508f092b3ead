#pragma once

#include <QString>
#include <functional>

class BoundForm;
class QWidget;

// A dialog that only asks, with 确定 and 取消 under its rows. True when the user agreed.
bool AskRows(QWidget* parent, const QString& title, const std::function<void(BoundForm&)>& rows);

// The same for a struct of all that is asked, with
//     void Rows(BoundForm& form);  one line a control, bound to the members
// The values change only when the user agreed.
template <class Values>
bool Ask(QWidget* parent, const QString& title, Values& values) {
    Values asked = values;
    if (!AskRows(parent, title, [&asked](BoundForm& form) { asked.Rows(form); })) return false;
    values = asked;
    return true;
}
