/*
 * Holds the choices of the information page, offers them in a form, and turns pixels and colours
 * into the numbers shown. The enums serve as list rows and as table indexes, so the names, factors
 * and letters here must keep their order.
 */
#include "ui/panels/info_options.h"

#include <QCheckBox>
#include <QGridLayout>

#include "core/color/color_triple.h"
#include "core/color/pun_color.h"
#include "core/picture/picture.h"
#include "ui/widgets/bound_form.h"

using namespace Qt::Literals::StringLiterals;

void CPropertyInfoPicInfo_SetDlg::Rows(BoundForm& form) {
    const QStringList modelNames = {u"RGB颜色"_s, u"HSB颜色"_s, u"CMYK颜色"_s, u"灰度"_s, u"透明度"_s};
    form.Heading(u"第一颜色信息"_s);
    form.List(u"模式（M）"_s, models[0], modelNames);
    form.Heading(u"第二颜色信息"_s);
    form.List(u"模式（M）"_s, models[1], modelNames);
    form.Heading(u"鼠标坐标"_s);
    form.List(u"鼠标单位"_s, unit, {u"像素"_s, u"英寸"_s, u"厘米"_s, u"毫米"_s, u"点"_s, u"派卡"_s});
    form.Heading(u"状态信息"_s);
    const QStringList lineNames = {u"文档大小"_s, u"色彩文件"_s, u"文档信息"_s, u"测量比例"_s,
                                   u"效率"_s,     u"可用空间"_s, u"当前工具"_s, u"工具说明"_s};
    auto* boxes = new QWidget;
    auto* grid = new QGridLayout(boxes);
    for (int line = 0; line < kLines; ++line) {
        auto* box = new QCheckBox(lineNames[line]);
        box->setChecked(shown[line]);
        // Writes straight into this object, which must therefore live as long as the form, the
        // context of the connection.
        QObject::connect(box, &QCheckBox::toggled, &form, [this, line](bool on) { shown[line] = on; });
        grid->addWidget(box, line / 2, line % 2);
    }
    form.Add(boxes);
}

double CPropertyInfoPicInfo_SetDlg::UnitFromPixels(int pixels, int pixelsPerInch) const {
    // Units to the inch, indexed by unit; the 0 for pixels is never used. In centimetres, 150
    // pixels at 300 to the inch give 2.54 * 150 / 300 = 1.27.
    static constexpr double perInch[] = {0, 1, 2.54, 25.4, 72, 6};
    return unit == Pixels || pixelsPerInch <= 0 ? pixels : perInch[unit] * pixels / pixelsPerInch;
}

QString CPropertyInfoPicInfo_SetDlg::LettersOf(int model) {
    static const QString letters[] = {u"RGB"_s, u"HSB"_s, u"CMYK"_s, u"G"_s, u"A"_s};
    return letters[model];
}

QList<int> CPropertyInfoPicInfo_SetDlg::ValuesOf(int model, QRgb color) {
    switch (model) {
        case Hsb: {
            // The triple's r, g and b hold hue, saturation and value after the conversion.
            const CColorTriple hsv = CColorTriple::Of(color).RgbToHsv();
            return {hsv.r, hsv.g, hsv.b};
        }
        case Cmyk: {
            const InkAmounts inks = LookupPunColor(color);
            // Whole percent, rounded down: 128 gives 50, 254 gives 99, and only 255 gives 100.
            const auto percent = [](int ink) { return ink * 100 / 255; };
            return {percent(inks.c), percent(inks.m), percent(inks.y), percent(inks.k)};
        }
        case Grey:
            return {GreyLevel(color)};
        case Alpha:
            return {qAlpha(color)};
        default:
            return {qRed(color), qGreen(color), qBlue(color)};
    }
}
