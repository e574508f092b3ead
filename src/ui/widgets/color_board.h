#pragma once

#include <QDialog>
#include <QRgb>
#include <optional>

class ColorField;
class HueStrip;
class QLabel;
class QLineEdit;
class QSpinBox;
class ValueRow;

// The colour board, on which every colour of the program is chosen. Modal; a board that is cancelled keeps
// the colour it had.
class CColorBoardDlg : public QDialog {
    Q_OBJECT

  public:
    explicit CColorBoardDlg(QWidget* parent = nullptr);

    // The short way: the chosen colour, or nothing when the user cancels. Without `withAlpha` the fourth byte
    // stays that of `start`.
    static std::optional<QRgb> Ask(QWidget* parent, QRgb start, bool withAlpha = false);

    // The profile that tells what print can show, for all boards.
    static void SetCmykProfile(const QString& path);

    void SetColor(QRgb color);  // the board begins with it
    void SetWithAlpha(bool withAlpha);
    QRgb Color() const { return m_picked; }  // bytes blue, green, red, alpha

    void accept() override;
    void reject() override;

  private:
    QSpinBox* AddNumber(class QGridLayout* grid, int row, int column, const QString& label, int most,
                        const QString& unit);
    void TakeHsv(double hue, double saturation, double value);
    void TakeRgb(QRgb color);
    void Show();

    QRgb m_picked = qRgb(0, 0, 0);
    QRgb m_color = qRgb(0, 0, 0);  // under the user's hand
    double m_hue = 0;              // kept beside the colour: a grey has none of its own
    double m_saturation = 0;
    double m_value = 0;

    ColorField* m_field;
    HueStrip* m_strip;
    QWidget* m_compare;
    QLabel* m_gamut;
    QSpinBox* m_rgb[3];
    QSpinBox* m_hsv[3];
    QLineEdit* m_hex;
    ValueRow* m_alpha;
};
