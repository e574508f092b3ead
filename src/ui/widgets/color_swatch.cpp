/*
 * Shows a colour as a button and, when clicked, opens the modal colour board on it. A choice is
 * stored through SetColor before the signals go out, so receivers can already read it from Color.
 */
#include "ui/widgets/color_swatch.h"

#include <QPainter>

#include "ui/look/checkerboard.h"
#include "ui/look/style.h"
#include "ui/widgets/color_board.h"

using namespace Qt::Literals::StringLiterals;

ColorSwatch::ColorSwatch(QRgb color, QWidget* parent) : QAbstractButton(parent), m_color(color) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setFocusPolicy(Qt::StrongFocus);
    setCursor(Qt::PointingHandCursor);
    setToolTip(u"点击选择颜色"_s);
    connect(this, &QAbstractButton::clicked, this, [this] {
        const std::optional<QRgb> chosen = CColorBoardDlg::Ask(window(), m_color, m_withAlpha);
        // Cancelling sends neither signal. Choosing the shown colour again sends only ColorChosen.
        if (!chosen) return;
        if (*chosen != m_color) {
            SetColor(*chosen);
            emit ColorChanged(m_color);
        }
        emit ColorChosen(*chosen);
    });
}

void ColorSwatch::SetColor(QRgb color) {
    m_color = color;
    update();
}

QSize ColorSwatch::sizeHint() const {
    return QSize(48, house::kRowHeight);
}

void ColorSwatch::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QRectF frame = QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5);
    painter.setPen(hasFocus() || underMouse() ? house::kAccent : house::kLine);
    painter.setBrush(house::kField);
    painter.drawRoundedRect(frame, 3, 3);
    const QRect inner = rect().adjusted(3, 3, -3, -3);
    // Without alpha the fourth byte is ignored and the colour is painted opaque, so the
    // checkerboard is left out.
    const QColor color = m_withAlpha ? QColor::fromRgba(m_color) : QColor::fromRgb(m_color);
    if (color.alpha() < 255) painter.fillRect(inner, Checkerboard());
    // Set after the checkerboard is down, so only the colour itself fades.
    if (!isEnabled()) painter.setOpacity(0.35);
    painter.fillRect(inner, color);
}
