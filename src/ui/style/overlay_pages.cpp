/*
 * Builds the style dialog's forms for the colour, gradient and pattern overlays. The constructors
 * bind rows straight to fields of the LayerStyles passed in, which must therefore outlive the
 * page. Where a ready-made row does not suffice, as for the base colour and the pattern's scale,
 * signals are connected by hand: the handler writes the field and then calls TellChanged().
 */
#include <QLayout>
#include <QPushButton>
#include <QSignalBlocker>
#include <QSpinBox>

#include "ui/style/effect_pages.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/gradient_template_dialog.h"
#include "ui/widgets/number_field.h"
#include "ui/widgets/picture_file_row.h"
#include "ui/widgets/release_slider.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The left half of the scale's slider goes to 100 per cent by ones, the right half to 1000 by tens.
int ScaleAt(int position) {
    // The formula alone would give 10 to 100 for positions 101 to 110, so these are held at 100;
    // 111 gives 110 and 200 gives 1000.
    return position <= 100 ? position : std::max(100, 10 * position - 1000);
}

// Above 100 the result is rounded down: 250 gives 125, which reads as 250 again, but 105 gives
// 110, which reads as 100.
int PositionOf(int scale) {
    return scale <= 100 ? scale : (scale + 1000) / 10;
}

}  // namespace

CStyleColorPage::CStyleColorPage(LayerStyles& styles) {
    ColorOverlay& overlay = styles.colorOverlay;
    Heading(u"颜色"_s);
    ModeAndColor(u"混合模式"_s, overlay.mode, overlay.color);
    Number(u"透明度"_s, overlay.opacity, 0, 100, u"%"_s);
}

CStyleGradPage::CStyleGradPage(LayerStyles& styles) {
    GradientOverlay& overlay = styles.gradientOverlay;
    // Replaces whatever gradient the styles held, before the button is bound to it.
    overlay.gradient = GradientTemplate();
    Heading(u"渐变叠加"_s);
    Modes(u"模式"_s, overlay.mode, ModeList::WithDissolve);
    Add(u"渐变模板"_s, NewGradientButton(overlay.gradient));
    List(u"样式"_s, overlay.shape, {u"矩形渐变"_s, u"圆形渐变"_s, u"圆形四叶花渐变"_s});
    Check(u"反向"_s, overlay.reverse);
    Number(u"透明度"_s, overlay.opacity, 0, 100, u"%"_s);
    Heading(u"底色"_s);
    auto* swatch = new ColorSwatch(overlay.baseColor);
    // Connected by hand because baseColorSet must be raised together with the colour, before
    // TellChanged().
    connect(swatch, &ColorSwatch::ColorChanged, this, [this, &overlay](QRgb chosen) {
        overlay.baseColor = chosen;
        overlay.baseColorSet = true;
        TellChanged();
    });
    Add(u"基本色"_s, swatch);
    Number(u"透明度"_s, overlay.baseOpacity, 0, 100, u"%"_s);
    Heading(u"中心点调整"_s);
    Number(u"横向"_s, overlay.centreX, 0, 100, u"%"_s);
    Number(u"纵向"_s, overlay.centreY, 0, 100, u"%"_s);
}

CStylePicPage::CStylePicPage(LayerStyles& styles) {
    PatternOverlay& overlay = styles.patternOverlay;
    Heading(u"图案"_s);
    Modes(u"混合模式"_s, overlay.mode);
    Number(u"透明度"_s, overlay.opacity, 0, 100, u"%"_s);
    AddPictureFileRow(*this, u"图案"_s, styles.pattern)->setToolTip(u"没有选择图片时，用图层自己作图案"_s);
    AddScale(overlay.scale);
    Number(u"横向移动量"_s, overlay.offsetX, 0, 100, u"%"_s);
    Number(u"纵向移动量"_s, overlay.offsetY, 0, 100, u"%"_s);
}

void CStylePicPage::AddScale(int& scale) {
    auto* slider = new CReleaseSliderCtrl;
    slider->setRange(1, 200);
    auto* number = new NumberField<QSpinBox>;
    number->setRange(0, 1000);
    number->setSuffix(u" %"_s);
    number->setAlignment(Qt::AlignRight);
    number->setButtonSymbols(QAbstractSpinBox::NoButtons);
    // Typing 250 then applies one value at the end, not 2 and 25 on the way.
    number->setKeyboardTracking(false);
    Add(u"缩放"_s, slider)->layout()->addWidget(number);

    const auto take = [this, &scale](int chosen) {
        scale = chosen;
        TellChanged();
    };
    connect(slider, &QSlider::valueChanged, this, [take](int position) { take(ScaleAt(position)); });
    connect(slider, &CReleaseSliderCtrl::NeutralWanted, this, [take] { take(100); });
    connect(number, &QSpinBox::valueChanged, this, take);
    Follow([=, &scale] {
        // Unblocked, the slider's coarser steps would come back through take() and turn a typed
        // 105 into 100.
        const QSignalBlocker quietSlider(slider), quietNumber(number);
        number->setValue(scale);
        // Positions 100 to 110 all mean 100, so a slider that already agrees stays where it was
        // dragged.
        if (ScaleAt(slider->value()) != scale) slider->setValue(PositionOf(scale));
    });
}
