#pragma once

#include <QComboBox>

// A combo box without a frame, for tool option bars: the frame shows only under the mouse or with the focus.
class CFlatComboBox : public QComboBox {
    Q_OBJECT

  public:
    explicit CFlatComboBox(QWidget* parent = nullptr);
};
