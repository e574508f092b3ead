/*
 * Supplies the rows that several style pages share: mode with colour, contour, quality and
 * gradient. The controls hold references to the caller's values, and a change ends in
 * TellChanged(). The contour and gradient editors receive it as a callback, so the form hears of
 * changes while they are open.
 */
#include "ui/style/style_page.h"

#include <QCheckBox>
#include <QLayout>
#include <QPushButton>

#include "ui/style/contour_dialog.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/gradient_template_dialog.h"
#include "ui/widgets/window_place.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kStrip(96, 14);

QIcon StripOf(const CGradient& gradient) {
    // The image borrows the table's memory, so the table must live until scaled() has made the
    // strip from its single row.
    const std::vector<QRgb> colors = gradient.BuildColourTable(kStrip.width());
    const QImage line(reinterpret_cast<const uchar*>(colors.data()), kStrip.width(), 1,
                      QImage::Format_ARGB32);
    QImage strip = line.scaled(kStrip);
    strip.convertTo(QImage::Format_RGB32);  // the effects do not heed the alpha
    return QPixmap::fromImage(strip);
}

}  // namespace

void StylePage::ModeAndColor(const QString& label, int& mode, QRgb& color) {
    auto* swatch = new ColorSwatch(color);
    connect(swatch, &ColorSwatch::ColorChanged, this, [this, &color](QRgb chosen) {
        color = chosen;
        TellChanged();
    });
    Modes(label, mode)->layout()->addWidget(swatch);
}

FieldRow* StylePage::ContourButton(const QString& text, const QString& effect, Contour& contour) {
    QPushButton* button = NewButton(text);
    // The effect's name is copied, as the caller's string may be gone by the time of the click;
    // the contour is held by reference and must last.
    connect(button, &QPushButton::clicked, this, [this, effect, &contour] {
        CContourDlg editor(window(), effect, contour, [this] { TellChanged(); });
        MoveBesidePreview(editor);
        editor.exec();
    });
    return Add(QString(), button);
}

void StylePage::Quality(const QString& effect, Contour& contour) {
    Heading(u"品质"_s);
    auto* antiAlias = new QCheckBox(u"消除锯齿"_s);
    // The box is bound to no value; it goes in with false and the reason why it has no effect.
    EnableIfRead(antiAlias, false, u"此项对这种样式不起作用"_s);
    ContourButton(u"等高线"_s, effect, contour)->layout()->addWidget(antiAlias);
}

QPushButton* StylePage::NewGradientButton(CGradient& gradient) {
    QPushButton* button = NewButton({});
    // The button has no text, so a screen reader needs this name.
    button->setAccessibleName(u"渐变模板"_s);
    button->setToolTip(u"点击编辑渐变"_s);
    button->setIconSize(kStrip);
    connect(button, &QPushButton::clicked, this, [this, &gradient] {
        CGradTemplateDlg::Edit(
            window(), gradient, [this] { TellChanged(); }, StopOpacity::Unread);
    });
    Follow([button, &gradient] { button->setIcon(StripOf(gradient)); });
    return button;
}

QPushButton* StylePage::NewButton(const QString& text) {
    auto* button = new QPushButton(text);
    // In a QDialog push buttons are auto-default, and Enter in a field could otherwise press one
    // and open an editor.
    button->setAutoDefault(false);
    button->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    return button;
}
