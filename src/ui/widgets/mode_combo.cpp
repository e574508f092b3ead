/*
 * Fills a combo box so that its rows match those of a mode list, lines included.
 */
#include "ui/widgets/mode_combo.h"

#include <QSignalBlocker>

ModeCombo::ModeCombo(ModeList list, QWidget* parent) : QComboBox(parent), m_list(list) {
    for (const Blend mode : ModesOf(list)) {
        if (mode == Blend::Separator)
            insertSeparator(count());
        else
            addItem(BlendLabel(list, count()));
    }
    setMaxVisibleItems(count());
    // Connected after filling, so the first item becoming current emits no RowChanged.
    connect(this, &QComboBox::currentIndexChanged, this, [this](int row) {
        if (row >= 0) emit RowChanged(row);
    });
}

void ModeCombo::SetRow(int row) {
    const std::vector<Blend>& modes = ModesOf(m_list);
    if (row < 0 || row >= static_cast<int>(modes.size())) return;
    // If row 3 is a line, row 4 is chosen.
    if (modes[row] == Blend::Separator) ++row;
    const QSignalBlocker quiet(this);
    setCurrentIndex(row);
}
