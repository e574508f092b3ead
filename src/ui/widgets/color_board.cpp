/*
 * Lets the user choose one colour by plane, hue strip, number boxes, hex digits or opacity row,
 * all of which show the same state. The controls' signals lead to TakeHsv or TakeRgb, or for
 * opacity set the alpha byte directly; then Show writes the state back to the controls. m_color
 * follows the user's hand, while m_picked changes only in SetColor and accept, so it is what a
 * cancelled board returns to. The CMYK profile is shared by all boards.
 */
#include "ui/widgets/color_board.h"

#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <QPushButton>
#include <QRegularExpressionValidator>
#include <QSignalBlocker>
#include <QSpinBox>
#include <algorithm>
#include <cmath>

#include "core/color/print_gamut.h"
#include "core/picture/picture.h"
#include "ui/look/checkerboard.h"
#include "ui/look/style.h"
#include "ui/widgets/color_field.h"
#include "ui/widgets/number_field.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QString g_cmykProfile;

// The new colour over the one before, edge to edge, as eyes compare best.
class CompareColors : public QWidget {
  public:
    // Holds references to the dialog's own members, so a repaint is enough to show a new colour.
    // Both colours must outlive this widget.
    CompareColors(const QRgb& fresh, const QRgb& old) : m_fresh(fresh), m_old(old) { setFixedHeight(72); }

  protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        const QRect inner = rect().adjusted(1, 1, -1, -1);
        // The fixed height of 72 leaves 70 inside the frame, so each half is 35 high.
        const int half = inner.height() / 2;
        // Goes down first, so that it shows through a colour whose alpha is below 255.
        painter.fillRect(inner, Checkerboard());
        painter.fillRect(inner.adjusted(0, 0, 0, -half), QColor::fromRgba(m_fresh));
        painter.fillRect(inner.adjusted(0, half, 0, 0), QColor::fromRgba(m_old));
        const auto name = [&](const QRect& place, QRgb color, const QString& text) {
            // Dark text on a light colour, and on one less than half opaque, where the
            // checkerboard counts for more than the colour.
            painter.setPen(GreyLevel(color) > 128 || qAlpha(color) < 128 ? QColor(0, 0, 0, 150)
                                                                         : QColor(255, 255, 255, 190));
            painter.drawText(place.adjusted(8, 0, 0, 0), Qt::AlignLeft | Qt::AlignVCenter, text);
        };
        name(inner.adjusted(0, 0, 0, -half), m_fresh, u"新颜色"_s);
        name(inner.adjusted(0, half, 0, 0), m_old, u"原颜色"_s);
        painter.setPen(house::kLine);
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
    }

  private:
    const QRgb& m_fresh;
    const QRgb& m_old;
};

QString HexOf(QRgb color) {
    return QColor::fromRgb(color).name().mid(1).toUpper();
}

// Six digits; what was begun and left gives way to the colour.
class HexDigits : public QRegularExpressionValidator {
  public:
    HexDigits(const QRgb& color, QObject* parent)
        : QRegularExpressionValidator(QRegularExpression(u"#?[0-9a-fA-F]{6}"_s), parent), m_color(color) {}
    // QLineEdit calls this when editing ends on text the pattern does not accept, so a "12F" left
    // behind becomes the six digits of m_color.
    void fixup(QString& text) const override { text = HexOf(m_color); }

  private:
    const QRgb& m_color;
};

}  // namespace

CColorBoardDlg::CColorBoardDlg(QWidget* parent)
    : QDialog(parent, Qt::Tool),
      m_field(new ColorField),
      m_strip(new HueStrip),
      m_compare(new CompareColors(m_color, m_picked)),
      m_gamut(new QLabel),
      m_hex(new QLineEdit),
      m_alpha(new ValueRow(u"不透明度"_s, 0, 255, 255)) {
    setWindowTitle(u"颜色板"_s);

    auto* numbers = new QGridLayout;
    numbers->setHorizontalSpacing(house::kGap);
    numbers->setColumnMinimumWidth(2, house::kGap);
    m_hsv[0] = AddNumber(numbers, 0, 0, u"H"_s, 360, u"°"_s);
    m_hsv[1] = AddNumber(numbers, 1, 0, u"S"_s, 100, u"%"_s);
    m_hsv[2] = AddNumber(numbers, 2, 0, u"V"_s, 100, u"%"_s);
    m_rgb[0] = AddNumber(numbers, 0, 3, u"R"_s, 255, QString());
    m_rgb[1] = AddNumber(numbers, 1, 3, u"G"_s, 255, QString());
    m_rgb[2] = AddNumber(numbers, 2, 3, u"B"_s, 255, QString());
    numbers->addWidget(new QLabel(u"#"_s), 3, 0);
    numbers->addWidget(m_hex, 3, 1, 1, 4);
    m_hex->setValidator(new HexDigits(m_color, m_hex));

    auto* buttons = OkCancel(this);

    auto* right = new QVBoxLayout;
    right->addWidget(m_compare);
    right->addWidget(m_gamut);
    right->addStretch();
    right->addLayout(numbers);

    auto* all = new QGridLayout(this);
    all->addWidget(m_field, 0, 0);
    all->addWidget(m_strip, 0, 1);
    all->addLayout(right, 0, 2);
    all->addWidget(m_alpha, 1, 0, 1, 3);
    all->addWidget(buttons, 2, 0, 1, 3);
    all->setColumnStretch(2, 1);
    // The dialog keeps to the size its layout asks for, so it follows when SetWithAlpha shows or
    // hides the opacity row.
    all->setSizeConstraint(QLayout::SetFixedSize);
    m_alpha->hide();

    connect(m_field, &ColorField::Picked, this,
            [this](double saturation, double value) { TakeHsv(m_hue, saturation, value); });
    connect(m_strip, &HueStrip::Picked, this, [this](double hue) { TakeHsv(hue, m_saturation, m_value); });
    for (int i = 0; i < 3; ++i) {
        // Only the part whose box changed is taken from the whole number; the other two keep their
        // unrounded values. H at 90 gives a hue of 0.25.
        connect(m_hsv[i], &QSpinBox::valueChanged, this, [this, i](int value) {
            TakeHsv(i == 0 ? value / 360.0 : m_hue, i == 1 ? value / 100.0 : m_saturation,
                    i == 2 ? value / 100.0 : m_value);
        });
        // The two boxes not touched still show m_color as Show left them, so reading all three
        // changes one channel.
        connect(m_rgb[i], &QSpinBox::valueChanged, this,
                [this] { TakeRgb(qRgb(m_rgb[0]->value(), m_rgb[1]->value(), m_rgb[2]->value())); });
    }
    // textEdited reports typing but not setText, so Show can fill the field without coming back
    // here. An unfinished number changes nothing yet: "#12345" loses its sign and leaves five
    // digits.
    connect(m_hex, &QLineEdit::textEdited, this, [this](QString text) {
        if (text.startsWith(u'#')) text.remove(0, 1);
        if (text.size() == 6) TakeRgb(text.toUInt(nullptr, 16));
    });
    connect(m_alpha, &ValueRow::Moved, this, [this](double alpha) {
        m_color = qRgba(qRed(m_color), qGreen(m_color), qBlue(m_color), static_cast<int>(alpha));
        Show();
    });
    SetColor(m_picked);
}

std::optional<QRgb> CColorBoardDlg::Ask(QWidget* parent, QRgb start, bool withAlpha) {
    CColorBoardDlg board(parent);
    board.SetWithAlpha(withAlpha);
    board.SetColor(start);
    if (board.exec() != Accepted) return std::nullopt;
    return board.Color();
}

void CColorBoardDlg::SetCmykProfile(const QString& path) {
    g_cmykProfile = path;
}

void CColorBoardDlg::SetColor(QRgb color) {
    m_picked = color;
    // TakeRgb keeps the alpha of m_color, so the alpha of the new colour must be in place before
    // it runs.
    m_color = color;
    TakeRgb(color);
}

void CColorBoardDlg::SetWithAlpha(bool withAlpha) {
    m_alpha->setVisible(withAlpha);
}

void CColorBoardDlg::accept() {
    // Set before the base call, which ends exec and emits accepted; whoever then asks for Color
    // must find the new one.
    m_picked = m_color;
    QDialog::accept();
}

void CColorBoardDlg::reject() {
    // Puts the controls back as well, so a board that is shown again starts from the colour it
    // had.
    SetColor(m_picked);
    QDialog::reject();
}

QSpinBox* CColorBoardDlg::AddNumber(QGridLayout* grid, int row, int column, const QString& label, int most,
                                    const QString& unit) {
    auto* number = new NumberField<QSpinBox>;
    number->setRange(0, most);
    if (!unit.isEmpty()) number->setSuffix(u' ' + unit);
    number->setAlignment(Qt::AlignRight);
    number->setMinimumWidth(64);
    grid->addWidget(new QLabel(label), row, column);
    grid->addWidget(number, row, column + 1);
    return number;
}

void CColorBoardDlg::TakeHsv(double hue, double saturation, double value) {
    // The numbers are stored as given, not worked back from the bytes, so a drag through black or
    // grey loses neither hue nor saturation.
    m_hue = hue;
    m_saturation = saturation;
    m_value = value;
    // Hue 1 is the same red as 0. The colour is made from 0 while m_hue stays 1, so H shows 360
    // and the strip's pointers stay at the top.
    const QColor color = QColor::fromHsvF(static_cast<float>(hue >= 1 ? 0 : hue),
                                          static_cast<float>(saturation), static_cast<float>(value));
    m_color = qRgba(color.red(), color.green(), color.blue(), qAlpha(m_color));
    Show();
}

void CColorBoardDlg::TakeRgb(QRgb color) {
    m_color = qRgba(qRed(color), qGreen(color), qBlue(color), qAlpha(m_color));
    const QColor hsv = QColor::fromRgb(m_color);
    // A grey reports a hue of -1 and keeps the former hue; black keeps the former saturation too.
    // The grey 128, 128, 128 sets saturation to 0 and value to 128 / 255, shown as 50.
    if (hsv.hsvHueF() >= 0) m_hue = hsv.hsvHueF();
    if (hsv.value() > 0) m_saturation = hsv.hsvSaturationF();
    m_value = hsv.valueF();
    Show();
}

void CColorBoardDlg::Show() {
    m_field->SetColor(m_hue, m_saturation, m_value);
    m_strip->SetHue(m_hue);
    const auto put = [](QSpinBox* number, double value) {
        // Without this, setValue would emit valueChanged and the rounded number would replace the
        // exact one: a saturation of 0.504 is shown as 50 and would come back as 0.5.
        const QSignalBlocker quiet(number);
        number->setValue(static_cast<int>(std::lround(value)));
    };
    put(m_hsv[0], m_hue * 360);
    put(m_hsv[1], m_saturation * 100);
    put(m_hsv[2], m_value * 100);
    put(m_rgb[0], qRed(m_color));
    put(m_rgb[1], qGreen(m_color));
    put(m_rgb[2], qBlue(m_color));
    // Rewriting the text while the user types in it would disturb the digits and the cursor.
    if (!m_hex->hasFocus()) m_hex->setText(HexOf(m_color));
    m_alpha->SetValue(qAlpha(m_color));
    const bool printable = IsInsideCmykGamut(m_color, g_cmykProfile);
    m_gamut->setText(printable ? u"✓ 可以印刷"_s : u"⚠ 超出印刷色域"_s);
    m_gamut->setToolTip(printable ? u"这个颜色在当前 CMYK 工作色域之内"_s
                                  : u"这个颜色在当前 CMYK 工作色域之外，印刷后会有变化"_s);
    m_compare->update();
}
