#pragma once

#include <QComboBox>

#include "core/blend/modes.h"

// The blend modes of one of the mode lists. A row number here is a row of that list; the thin lines between
// the groups are rows too, but can't be chosen.
class ModeCombo : public QComboBox {
    Q_OBJECT

  public:
    explicit ModeCombo(ModeList list, QWidget* parent = nullptr);

    int Row() const { return currentIndex(); }
    Blend Mode() const { return ModeAt(m_list, Row()); }
    void SetRow(int row);  // tells nobody; a line gives the row below it

  signals:
    void RowChanged(int row);

  private:
    ModeList m_list;
};
