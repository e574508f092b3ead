// Some effects of each page of the filter panel, shown on the painting.
#include <algorithm>

#include "album.h"
#include "core/filter/clarity/clarity_filter.h"
#include "core/filter/colour/colour_filter.h"
#include "core/filter/contour/contour_filter.h"
#include "core/filter/displace/displace_filter.h"
#include "core/filter/light/light_filter.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The row of a page's list that the user knows by this label.
template <class List>
int RowOf(const List& list, const QString& label) {
    // Compares labels exactly, and the first match counts. The index that comes back is what the
    // filters take as number of the effect, so reordering a list does no harm here. A changed
    // label ends the run, as qFatal does not return, instead of giving a picture of another
    // effect.
    const auto row = std::ranges::find(list, label, &List::value_type::label);
    if (row == list.end()) qFatal("no effect is called %s", qPrintable(label));
    return static_cast<int>(row - list.begin());
}

// Gives back a function that makes one tile of a page. Filter is deduced from the signature of
// `apply`, which lets the callers write the settings as a bare list in braces. The capture copies
// album, page and pointer, so the function outlives this call.
template <class Filter>
auto Gallery(const Album& album, const QString& page, void (*apply)(QImage&, const Filter&)) {
    return [=](const QString& caption, const Filter& filter) {
        album.KeepTile(
            Painting(kHalf * 3), [&](QImage& picture) { apply(picture, filter); }, page, caption);
    };
}

}  // namespace

void TakeFilters(const Album& album) {
    const auto contour = Gallery(album, u"轮廓"_s, RenderContourEffects);
    // Here and in the loops below, one name serves as the label to look up and as the caption,
    // which also becomes part of the file name.
    for (const QString& name : {u"水中光影"_s, u"水中变形"_s, u"粗糙木刻"_s, u"褶皱"_s})
        contour(name, {.enhance = RowOf(ContourEnhancements(), name), .Amplitude = 14});
    for (const QString& name : {u"鱼眼变形"_s, u"漩涡变形"_s})
        contour(name, {.distort = RowOf(ContourDistortions(), name), .DistortStrength = 160});

    const auto light = Gallery(album, u"亮源"_s, ApplyLightEffect);
    light(u"原图"_s, {});
    light(u"灰度系数"_s, {.GammaValue = 200});
    light(u"饱和度"_s, {.SaturationValue = 170});
    light(u"对比度"_s, {.ContrastValue = 150});

    const auto colour = Gallery(album, u"色彩"_s, ApplyColourEffect);
    for (const QString& name : {u"渐变渲染"_s, u"堆砌形状"_s, u"塑料"_s, u"正刻"_s})
        colour(name, {.effect = RowOf(ColourEffects(), name)});
    // Stages go into a list and not into `effect`, so each tile gets a list of one.
    for (const QString& name : {u"阶段渐强"_s, u"色彩位移"_s})
        colour(name, {.StageList = {RowOf(ColourStages(), name)}});

    const auto clarity = Gallery(album, u"清晰度"_s, ApplyClarity);
    for (const QString& name : {u"模糊"_s, u"波纹"_s, u"漩涡"_s, u"径向模糊"_s, u"马赛克"_s, u"模糊玻璃"_s}) {
        // Both directions get the same mode and degree. The plain blur has 200 where the others
        // have 130.
        const ClarityGroup both{.mode = RowOf(ClarityModes(), name), .degree = name == u"模糊" ? 200 : 130};
        clarity(name, {.horizontal = both, .vertical = both});
    }

    const auto displace = Gallery(album, u"置换"_s, ApplyDisplaceEffects);
    // The opacity and the strength are the same for all six, so the loop needs no case for a
    // single effect.
    for (const QString& name :
         {u"速写"_s, u"星空"_s, u"轮廓色块化"_s, u"立体化"_s, u"火焰构型"_s, u"圆形变形"_s})
        displace(name,
                 {.EffectList = {RowOf(DisplaceEffects(), name)}, .StarOpacity = 60, .ReliefStrength = 100});
}
