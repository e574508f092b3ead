/*
 * Times the listed effects at their start values, then at their highest, and ends with a single
 * call of RenderContourEffects. AllEffects gives the name, page and work of each effect, and the
 * page becomes part of the group's title.
 */
#include "../tests/core/filter/all_effects.h"
#include "bench.h"

using namespace Qt::Literals::StringLiterals;

void AddRows() {
    const QStringList pixelAlone = {u"高亮区"_s,   u"阴影区"_s,   u"饱和度"_s,   u"对比度"_s,
                                    u"完满度"_s,   u"渐变渲染"_s, u"颜色合并"_s, u"阶段渐强"_s,
                                    u"阶段渐淡"_s, u"亮度收缩"_s, u"色彩位移"_s, u"焦点区域颜色合并"_s};
    for (const ListedEffect& effect : AllEffects(Sliders::Start)) {
        Group(effect.page.toStdString() + ", start values");
        // Effects are looked up by their exact name: one in `pixelAlone` may take 20 copies of the
        // photo, another one second. The loop for the highest values leaves the names in that list
        // out.
        Change(effect.name.toStdString(),
               pixelAlone.contains(effect.name) ? Most{.times = 20} : Most{.milliseconds = 1000},
               effect.apply);
    }
    for (const ListedEffect& effect : AllEffects(Sliders::Most)) {
        Group(effect.page.toStdString() + ", highest values");
        if (!pixelAlone.contains(effect.name))
            Change(effect.name.toStdString(), {.milliseconds = 5000}, effect.apply);
    }
    // An effect that reads its neighbours takes the lines with it to one processor.
    Group("together");
    Change("平点 and 缝纹, highest values", {.milliseconds = 5000}, [](QImage& picture) {
        RenderContourEffects(picture, {.line = 2, .enhance = 16, .Amplitude = kMostAmplitude});
    });
}
