/*
 * Builds the forms for drop shadow and inner shadow. Both edit the same Shadow type in different
 * members of LayerStyles, with limits and units of their own, so values do not carry over between
 * them. The noise row comes after Quality() to stand under the heading which that adds.
 */
#include "ui/style/effect_pages.h"
#include "ui/widgets/dial_row.h"

using namespace Qt::Literals::StringLiterals;

CStyleDropShadowPage::CStyleDropShadowPage(LayerStyles& styles) {
    Shadow& shadow = styles.dropShadow;
    Heading(u"结构"_s);
    ModeAndColor(u"混合模式"_s, shadow.mode, shadow.color);
    Number(u"透明度"_s, shadow.opacity, 0, 255);
    AddDialRow(*this, u"角度"_s, shadow.angle);
    Number(u"位置"_s, shadow.distance, 1, 300, u"像素"_s);
    Number(u"衰减"_s, shadow.decay, 1, 100, u"%"_s);
    Number(u"大小"_s, shadow.size, 0, 300, u"像素"_s);
    Quality(u"外投影"_s, shadow.contour);
    Number(u"杂色"_s, shadow.noise, 0, 100, u"%"_s);
}

CStyleInnerShadowPage::CStyleInnerShadowPage(LayerStyles& styles) {
    Shadow& shadow = styles.innerShadow;
    Heading(u"结构"_s);
    ModeAndColor(u"混合模式"_s, shadow.mode, shadow.color);
    Number(u"透明度"_s, shadow.opacity, 0, 255);
    AddDialRow(*this, u"角度"_s, shadow.angle);
    Number(u"距离"_s, shadow.distance, 1, 100, u"像素"_s);
    Number(u"衰减"_s, shadow.decay, 1, 100, u"%"_s);
    // In per cent, whereas the drop shadow's size is in pixels.
    Number(u"大小"_s, shadow.size, 1, 100, u"%"_s);
    Quality(u"内投影"_s, shadow.contour);
    Number(u"杂色"_s, shadow.noise, 0, 200, u"%"_s);
}
