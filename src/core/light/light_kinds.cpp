/*
 * Keeps the table that ties each kind of light to its renderer, its settings and their starting
 * values. Renderers pick numbers, flags and colours by position, so the order within each list is
 * a contract with the renderer, and a setting without effect still takes up its place. The table
 * is built on first use and shared from then on.
 */
#include "core/light/light_kinds.h"

using namespace Qt::Literals::StringLiterals;

// Copies the starting values in table order; what a kind does not list keeps its default. The
// transforms do not grow their targets, so a kind may not list more settings than
// LightComponentSettings has room for.
LightComponentSettings LightKind::StartSettings() const {
    LightComponentSettings settings;
    const auto start = [](const auto& setting) { return setting.start; };
    std::ranges::transform(rows, settings.rows.begin(), start);
    std::ranges::transform(flags, settings.flags.begin(), start);
    std::ranges::transform(colors, settings.colors.begin(), start);
    return settings;
}

namespace {

std::vector<LightKind> MakeKinds() {
    using enum LightUse;
    using Row = LightSetting<int>;
    // Shared by many kinds below, so a new starting value here changes all of them.
    const Row brightness{u"亮度"_s, 100}, size{u"比例"_s, 100}, angle{u"角度"_s, 100}, amount{u"数量"_s, 100};
    // A row without effect that keeps later rows in position: RenderDisc skips its third number to
    // find the angle in fourth place.
    const auto unread = [](const QString& label) { return Row{label, 100, Never}; };
    // The stretch flag comes before any other flag; the glow ball's ring, for example, is read as
    // the second one. The variant noStretch differs only in being marked as without effect.
    const LightSetting<bool> stretch{u"变形"_s, true}, noStretch{u"变形"_s, true, Never},
        filter{u"滤波"_s, true, Never};
    const auto color = [](int r, int g, int b) { return LightSetting<QRgb>{u"颜色"_s, qRgb(r, g, b)}; };
    const auto red = color(255, 0, 0), white = color(255, 255, 255);

    // clang-format off
    const std::vector<Row> discRows = {brightness, size, unread(u"柔和"_s), angle, unread(u"中心偏移"_s),
        unread(u"宽度"_s), {u"内部斜宽"_s, 100}, {u"中间斜宽"_s, 100}, {u"外部斜宽"_s, 100}};
    // The two rainbow kinds share six rows and differ only in the seventh.
    const auto rainbowRows = [&](const Row& last) {
        return std::vector<Row>{brightness, {u"远处比例"_s, 100}, {u"柔和"_s, 10}, {u"彩色伸展"_s, 100},
            {u"密度"_s, 200}, {u"噪波"_s, 4}, last};
    };
    // Entries follow the fields of LightKind: name, renderer, numbers, flags, colours and, for the
    // disc and the two spreads, a start away from the middle. The glow ball starts with its second
    // flag off, so its three ring rows and the ring colour do nothing until that is switched on.
    return {
        {u"辉光球"_s, RenderGlowBall,
         {{u"环亮度"_s, 100, WithSecondFlag}, {u"斜面比例"_s, 100}, {u"环柔和"_s, 100, WithSecondFlag},
          {u"环锥度"_s, 100, WithSecondFlag}, {u"斜面伽马"_s, 100}},
         {{u"变形"_s, false}, {u"晕环"_s, false}},
         {{u"环颜色"_s, qRgb(255, 0, 0), WithSecondFlag}, {u"球颜色"_s, qRgb(0, 0, 255)}}},
        {u"刺球"_s, RenderSpikyBall, {brightness, size, angle, amount, unread(u"随机种子1"_s)}, {noStretch}, {white}},
        {u"多边形刺球"_s, RenderPolygonSpikyBall,
         {brightness, unread(u"比例"_s), angle, unread(u"数量"_s), unread(u"随机种子1"_s), unread(u"随机种子2"_s)},
         {stretch}, {color(250, 126, 63)}},
        {u"星形滤镜"_s, RenderStarFilter, {brightness, size, unread(u"厚度"_s), angle, amount, {u"宽度"_s, 100}},
         {noStretch}, {red}},
        {u"衰减光环"_s, RenderFadingHalo, {brightness, size}, {stretch}, {}},
        {u"星形散焦"_s, RenderStarDefocus, {brightness, size}, {stretch}, {red}},
        {u"光盘散焦"_s, RenderDiscDefocus,
         {{u"最高亮度"_s, 200}, {u"亮区比例"_s, 100}, {u"柔和比例"_s, 100}, angle, {u"中心比例"_s, 50}},
         {stretch, filter}, {white}},
        {u"光盘"_s, RenderDisc, discRows, {stretch, filter}, {red}, true},
        {u"椭圆形"_s, RenderEllipse, discRows, {stretch, filter}, {red}},
        {u"圆形展开"_s, RenderCircleSpread,
         {brightness, size, {u"展开宽度"_s, 200}, amount, {u"种边尺寸"_s, 100}, {u"种边高度"_s, 100},
          {u"种边颜色"_s, 100}},
         {stretch}, {red}, true},
        {u"多边形展开"_s, RenderPolygonSpread,
         {brightness, {u"比例"_s, 50}, {u"展开宽度"_s, 100}, angle, amount, {u"侧面"_s, 5}, unread(u"边缘尺寸"_s),
          {u"边缘亮度"_s, 100}, {u"边缘颜色"_s, 100}},
         {noStretch}, {red}, true},
        {u"色度扇形"_s, RenderChromaFan,
         {brightness, size, {u"彩色伸展"_s, 100}, angle, {u"循环"_s, 4}, {u"密度"_s, 100}, {u"伸展"_s, 100},
          {u"射线偏移"_s, 100}, {u"噪波"_s, 100}},
         {stretch}, {red}},
        {u"随机扇形"_s, RenderRandomFan, {brightness, size, angle, {u"浓度"_s, 100}, {u"种子数量"_s, 100}},
         {}, {color(163, 227, 255)}},
        {u"彩虹扇形"_s, RenderRainbowFan, rainbowRows({u"弧完全"_s, 200}), {stretch}, {white}},
        {u"色环"_s, RenderColourRing, rainbowRows({u"色长度"_s, 100}), {stretch}, {white}},
        {u"火花"_s, RenderSpark, {brightness, size, amount}, {stretch}, {red}},
        {u"带状"_s, RenderStripe, {brightness, {u"长度"_s, 100}, {u"柔和"_s, 100}, angle},
         {{u"中心"_s, true, Never}}, {red}},
        {u"星盾面"_s, RenderStarShield, {size}, {stretch}, {red}},
    };
    // clang-format on
}

}  // namespace

const std::vector<LightKind>& LightKinds() {
    // A local static is initialised once, even if several threads arrive together. Being const,
    // the list never reallocates, so references to its entries stay valid until the program ends.
    static const std::vector<LightKind> kinds = MakeKinds();
    return kinds;
}
