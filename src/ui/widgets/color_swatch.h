#pragma once

#include <QAbstractButton>
#include <QRgb>

// A colour that a click opens the colour board for.
class ColorSwatch : public QAbstractButton {
    Q_OBJECT

  public:
    explicit ColorSwatch(QRgb color = qRgb(0, 0, 0), QWidget* parent = nullptr);

    QRgb Color() const { return m_color; }
    void SetColor(QRgb color);  // tells nobody
    void SetWithAlpha(bool withAlpha) { m_withAlpha = withAlpha; }

    QSize sizeHint() const override;

  signals:
    void ColorChanged(QRgb color);
    void ColorChosen(QRgb color);  // also when it is the one that is shown

  protected:
    void paintEvent(QPaintEvent* event) override;

  private:
    QRgb m_color;
    bool m_withAlpha = false;
};
