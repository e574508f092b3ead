/*
 * Builds the satin effect's form, with its rows bound to styles.satin. The direction is a point
 * rather than an angle: in the range used here, 0 and 1 lie at a quarter and three quarters of the
 * square.
 */
#include "ui/style/effect_pages.h"
#include "ui/style/point_box.h"

using namespace Qt::Literals::StringLiterals;

CStyleSatinPage::CStyleSatinPage(LayerStyles& styles) {
    Satin& satin = styles.satin;
    Heading(u"结构"_s);
    Modes(u"混合模式"_s, satin.mode);
    Color(u"前景色"_s, satin.foreColor);
    Color(u"背景色"_s, satin.backColor);
    Number(u"透明度"_s, satin.opacity, 0, 100, u"%"_s);
    // The selection's box is the inner half of the square.
    AddPointRow(*this, u"角度"_s, satin.direction, QRectF(-0.5, -0.5, 2, 2));
    Number(u"距离"_s, satin.distance, 0, 200, u"%"_s);
    Number(u"大小"_s, satin.size, 0, 200, u"像素"_s);
    Number(u"轮廓"_s, satin.outline, 0, 20, u"像素"_s);
    ContourButton(u"等高线"_s, u"光泽"_s, satin.contour);
}
