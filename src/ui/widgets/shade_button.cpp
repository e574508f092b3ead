/*
 * Paints a button whose face is an indexed picture: the pixels hold shades, and the colour table
 * gives them their colours. MakeFaces builds a normal and a lit face from the palette and the
 * shade settings, and paintEvent chooses between them by state. An emptied m_face is the sign that
 * both are out of date, so whatever they depend on only clears it, and the next paint rebuilds
 * them.
 */
#include "ui/widgets/shade_button.h"

#include <QEvent>
#include <QPainter>
#include <QPainterPath>
#include <algorithm>

#include "core/base/random.h"
#include "core/picture/mix_colors.h"
#include "ui/look/style.h"
#include "ui/widgets/shade_face.h"

namespace {

void Tint(QImage& face, QRgb color, int percent) {
    // Only the table is changed, never the pixels, so a tint costs 256 entries whatever the size
    // of the button.
    QList<QRgb> colors = face.colorTable();
    for (QRgb& entry : colors)
        entry = WithAlpha(MixColorsByPart(entry, color, std::clamp(percent, 0, 100), 100), 255);
    face.setColorTable(colors);
}

}  // namespace

CShadeButton::CShadeButton(const QString& text, QWidget* parent) : QAbstractButton(parent) {
    setText(text);
    setFocusPolicy(Qt::StrongFocus);
    connect(this, &QAbstractButton::toggled, this, &CShadeButton::ShowTip);
}

void CShadeButton::SetShade(int pattern, int grain, int highlight, int tint, QRgb color) {
    // A negative pattern means the plain face, so after this call the button is shaded in any
    // case.
    m_pattern = std::max(0, pattern);
    m_grain = grain;
    m_highlight = highlight;
    m_tint = tint;
    m_color = color;
    m_face = QImage();
    update();
}

void CShadeButton::SetToolTipText(const QString& tip, const QString& checkedTip) {
    m_tip = tip;
    m_checkedTip = checkedTip;
    ShowTip();
}

void CShadeButton::ShowTip() {
    // Without a tip of its own, the checked state shows the ordinary one.
    setToolTip(isChecked() && !m_checkedTip.isEmpty() ? m_checkedTip : m_tip);
}

QSize CShadeButton::sizeHint() const {
    return QSize(std::max(64, fontMetrics().horizontalAdvance(text()) + 24), house::kRowHeight);
}

// From the shadow over the face to the light, as indices go from 0 to 255.
void CShadeButton::MakeFaces() {
    Random random;
    m_face = ShadeFace(m_pattern, size(), m_grain, random);
    const QRgb shadow = palette().color(QPalette::Mid).rgb();
    const QRgb middle = palette().color(QPalette::Button).rgb();
    const QRgb light = palette().color(QPalette::Light).rgb();
    QList<QRgb> colors(256);
    // Indices 0 to 127 go from the shadow towards the middle, with 64 halfway. The loop below
    // fills 128 to 255 and ends on the pure light, as its last part is 128 of 128.
    for (int i = 0; i < 128; ++i) colors[i] = WithAlpha(MixColorsByPart(shadow, middle, i, 128), 255);
    for (int i = 1; i <= 128; ++i) colors[127 + i] = WithAlpha(MixColorsByPart(middle, light, i, 128), 255);
    m_face.setColorTable(colors);
    Tint(m_face, m_color, m_tint);
    // Copied after the tint, so the lit face is the tinted one moved towards the light.
    m_litFace = m_face;
    Tint(m_litFace, light, m_highlight);
}

void CShadeButton::paintEvent(QPaintEvent*) {
    // A cleared face has size 0 x 0 and so differs from the button's; a resize is caught by the
    // same test.
    if (m_pattern >= 0 && m_face.size() != size()) MakeFaces();
    const bool sunken = isDown() || isChecked();
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QRectF frame = QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5);
    QPainterPath outline;
    outline.addRoundedRect(frame, house::kRound, house::kRound);

    painter.setClipPath(outline);
    if (m_pattern < 0)
        painter.fillRect(rect(), palette().button());
    else
        painter.drawImage(0, 0, isEnabled() && (sunken || underMouse()) ? m_litFace : m_face);
    if (sunken) {
        // Only partly opaque, 120 of 255, so the grain still shows through.
        painter.fillRect(rect(), QColor(house::kChosenRow.red(), house::kChosenRow.green(),
                                        house::kChosenRow.blue(), 120));
        painter.setPen(QColor(0, 0, 0, 50));
        painter.drawLine(frame.topLeft() + QPointF(0, 1), frame.topRight() + QPointF(0, 1));
    }
    // The outline is drawn without the clip, which would cut away the outer half of its line.
    painter.setClipping(false);

    painter.setPen(hasFocus() ? house::kAccent : sunken ? house::kFaintText : house::kLine);
    painter.drawPath(outline);
    painter.setPen(
        palette().color(isEnabled() ? QPalette::Active : QPalette::Disabled, QPalette::ButtonText));
    painter.drawText(isDown() ? rect().translated(0, 1) : rect(), Qt::AlignCenter | Qt::TextSingleLine,
                     text());
}

void CShadeButton::enterEvent(QEnterEvent* event) {
    // The lit face is picked by underMouse() while painting, so entering and leaving only need a
    // repaint.
    update();
    QAbstractButton::enterEvent(event);
}

void CShadeButton::leaveEvent(QEvent* event) {
    update();
    QAbstractButton::leaveEvent(event);
}

void CShadeButton::changeEvent(QEvent* event) {
    // The colour tables were mixed from the palette, so a new palette makes both faces stale.
    if (event->type() == QEvent::PaletteChange) m_face = QImage();
    QAbstractButton::changeEvent(event);
}
