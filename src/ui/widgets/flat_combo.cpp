/*
 * Marks the combo box with a property and draws nothing itself.
 */
#include "ui/widgets/flat_combo.h"

#include "ui/look/style.h"

CFlatComboBox::CFlatComboBox(QWidget* parent) : QComboBox(parent) {
    setProperty(house::kFlat, true);
}
