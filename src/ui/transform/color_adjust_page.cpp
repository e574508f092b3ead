/*
 * Shows a page of sliders in three groups beside a preview of the thumbnail. The sliders write
 * straight into m_values through references, and each change makes Preview work out the picture
 * again. Values::ApplyToImage does the work on whatever picture it is given. Only the sliders of
 * the chosen group are visible, but the colour and brightness values act together whichever group
 * that is.
 */
#include "ui/transform/color_adjust_page.h"

#include <QPainter>
#include <vector>

#include "ui/transform/unified_adjust_dialog.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Slider {
    QString label;
    // Refers into the values of the page, which have to outlive the form; the list of sliders
    // itself may go once the form is built.
    int& value;
};

std::vector<Slider> ColorSliders(ColorAdjustment& c) {
    return {{u"红色相"_s, c.red.hue},   {u"红饱和"_s, c.red.saturation},   {u"红对比度"_s, c.red.contrast},
            {u"绿色相"_s, c.green.hue}, {u"绿饱和"_s, c.green.saturation}, {u"绿对比度"_s, c.green.contrast},
            {u"蓝色相"_s, c.blue.hue},  {u"蓝饱和"_s, c.blue.saturation},  {u"蓝对比度"_s, c.blue.contrast},
            {u"全色色相"_s, c.all.hue}, {u"全色饱和"_s, c.all.saturation}, {u"全色对比"_s, c.all.contrast}};
}

std::vector<Slider> BrightnessSliders(ColorAdjustment& c) {
    return {{u"亮度"_s, c.brightness},       {u"明度"_s, c.lightness},
            {u"白扩展"_s, c.whiteStretch},   {u"暗色扩展"_s, c.shadows},
            {u"亮色扩展"_s, c.highlights},   {u"对比度"_s, c.contrast},
            {u"色调分离"_s, c.toneLevels},   {u"饱和分离"_s, c.saturationLevels},
            {u"亮度分离"_s, c.valueLevels},  {u"灰度亮度"_s, c.greyBrightness},
            {u"灰度对比"_s, c.greyContrast}, {u"灰阶扩展"_s, c.greyStretch}};
}

std::vector<Slider> VignetteSliders(Vignette& v) {
    return {{u"晕影宽"_s, v.width},    {u"晕影高"_s, v.height},  {u"晕影倾角"_s, v.tilt},
            {u"左右位移"_s, v.across}, {u"上下位移"_s, v.up},    {u"去白"_s, v.unwhiten},
            {u"晕影白场"_s, v.white},  {u"晕影黑场"_s, v.black}, {u"晕影色阶"_s, v.gain}};
}

// In threes.
BoundForm* FormOf(const std::vector<Slider>& sliders) {
    auto* form = new BoundForm;
    for (size_t i = 0; i < sliders.size(); ++i) {
        // A gap comes before sliders 0, 3, 6 and 9, which keeps hue, saturation and contrast of
        // one colour together.
        if (i % 3 == 0) form->Gap();
        form->Number(sliders[i].label, sliders[i].value, 0, 200);
    }
    return form;
}

}  // namespace

void CColorAdjustPage::Values::ApplyToImage(QImage& picture, QImage* samples) const {
    AdjustColors(picture, colors, samples);
    // Last, so that the colour adjustment does not change the vignette. Leaving the vignette group
    // takes the vignette out of the picture, though its values are kept.
    if (group == VignetteGroup) DrawVignette(picture, vignette);
}

CColorAdjustPage::CColorAdjustPage(const QImage& thumbnail, const QImage& samples)
    : m_thumbnail(thumbnail), m_samples(samples), m_view(new PictureView) {
    auto* form = new BoundForm;
    form->List({}, m_values.group, {u"全面的颜色调整"_s, u"全面的亮度调整"_s, u"晕影"_s});
    const auto add = [&](Group group, const std::vector<Slider>& sliders) {
        BoundForm* rows = FormOf(sliders);
        form->Add(rows);
        form->Follow([=, this] { rows->setVisible(m_values.group == group); });
        // Every group is a form of its own with its own signal, so the one of the outer form,
        // connected below, is not enough.
        connect(rows, &BoundForm::Changed, this, &CColorAdjustPage::Preview);
    };
    add(ColorGroup, ColorSliders(m_values.colors));
    add(BrightnessGroup, BrightnessSliders(m_values.colors));
    add(VignetteGroup, VignetteSliders(m_values.vignette));
    connect(form, &BoundForm::Changed, this, &CColorAdjustPage::Preview);
    m_view->SetOverlay([this](QPainter& painter) { DrawEllipse(painter); });
    LayOutUnifiedPage(*this, m_view, form);
    Preview();
}

const QImage& CColorAdjustPage::Previewed() const {
    return m_view->Picture();
}

void CColorAdjustPage::Preview() {
    // Starts again from the untouched thumbnail and samples each time; otherwise every move of a
    // slider would add to the one before.
    QImage picture = m_thumbnail, samples = m_samples;
    m_values.ApplyToImage(picture, &samples);
    m_view->SetPicture(picture);
}

void CColorAdjustPage::DrawEllipse(QPainter& painter) const {
    if (m_values.group != VignetteGroup) return;
    const VignetteEllipse ellipse = BuildVignetteEllipse(m_values.vignette, m_thumbnail.size());
    painter.setRenderHint(QPainter::Antialiasing);
    // Width 0 makes a cosmetic pen, one pixel wide at any zoom.
    painter.setPen(QPen(Qt::red, 0));
    // Moving comes before turning, so that the ellipse turns about its own centre, drawn at the
    // origin. QPainter turns clockwise for positive angles, so 30 degrees become -30 and tilt it
    // counter-clockwise.
    painter.translate(ellipse.centre);
    painter.rotate(-ellipse.degrees);
    painter.drawEllipse(QPointF(), ellipse.halfAxes.width(), ellipse.halfAxes.height());
}
