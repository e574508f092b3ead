#pragma once

#include <QComboBox>
#include <QRgb>

// A list of named colours, each with its swatch.
class CColorPickerCombo : public QComboBox {
    Q_OBJECT

  public:
    explicit CColorPickerCombo(QWidget* parent = nullptr);

    void AddColor(QRgb color, const QString& name);
    QRgb Color() const { return currentData().toUInt(); }
};
