/*
 * Both glow pages are one form, built by GlowPage over the Glow that the derived class picks out
 * of the styles. The light comes from a colour or a gradient, and useGradient alone holds which;
 * the two boxes are set from it.
 */
#include <QCheckBox>
#include <QHBoxLayout>
#include <QPushButton>

#include "ui/style/effect_pages.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/gradient_template_dialog.h"

using namespace Qt::Literals::StringLiterals;

constexpr float kGreenAt = 0.45f;  // in the gradient that a glow begins with

GlowPage::GlowPage(const QString& effect, Glow& glow, bool hasSize) {
    // Replaces whatever gradient the glow had, and does so before AddSources hands it to the
    // gradient button.
    glow.gradient = GradientTemplate(kGreenAt);
    Heading(u"结构"_s);
    Modes(u"混合模式"_s, glow.mode);
    Number(u"透明度"_s, glow.opacity, 0, 255);
    Number(u"杂色"_s, glow.noise, 0, 200, u"%"_s);
    AddSources(glow);
    Check(u"居中"_s, glow.centred);
    Number(u"衰减"_s, glow.decay, 0, 100, u"%"_s);
    if (hasSize) Number(u"大小"_s, glow.size, 0, 200, u"像素"_s);
    Quality(effect, glow.contour);
    Number(u"抖动"_s, glow.jitter, 0, 100, u"%"_s);
    Number(u"范围"_s, glow.range, 1, 100, u"%"_s);
}

// Two boxes of which one is always checked; choosing one opens what stands beside it.
void GlowPage::AddSources(Glow& glow) {
    const auto add = [&](const QString& text, bool gradient, QAbstractButton* editor) {
        auto* box = new QCheckBox(text);
        Add(QString(), box)->layout()->addWidget(editor);
        connect(box, &QCheckBox::clicked, this, [=, this, &glow] {
            glow.useGradient = gradient;
            TellChanged();
            // click() does nothing on a disabled button, so the change of source is told first.
            editor->click();
        });
        Follow([=, &glow] {
            // With useGradient false the box 发光色 gets true and 渐变 gets false. setChecked emits no
            // clicked, so this does not run in a circle.
            box->setChecked(glow.useGradient == gradient);
            EnableIfRead(editor, box->isChecked(), u"勾选“%1”后才起作用"_s.arg(text));
        });
    };
    auto* swatch = new ColorSwatch(glow.color);
    connect(swatch, &ColorSwatch::ColorChanged, this, [this, &glow](QRgb chosen) {
        glow.color = chosen;
        TellChanged();
    });
    add(u"发光色"_s, false, swatch);
    add(u"渐变"_s, true, NewGradientButton(glow.gradient));
}

CStyleOuterGlowPage::CStyleOuterGlowPage(LayerStyles& styles)
    : GlowPage(u"外发光"_s, styles.outerGlow, true) {}

CStyleInnerGlowPage::CStyleInnerGlowPage(LayerStyles& styles)
    : GlowPage(u"内发光"_s, styles.innerGlow, false) {}
