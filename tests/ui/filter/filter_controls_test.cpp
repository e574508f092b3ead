/*
 * Moves the controls of the filter panel one after another and compares the layer with the picture
 * that the core makes from the same values. A turn joins a move on the page with the matching
 * change to a local filter; the core renders a plain copy of the test picture with that filter,
 * and the layer must come to equal it. Page and filter keep their values between turns, so both
 * must start alike, and a change made to one by hand must be made to the other. Effects drawn by
 * chance get a looser check.
 */
#include <QDockWidget>

#include "core/filter/all_effects.h"
#include "ui/adjust_hand.h"
#include "ui/control_turns.h"
#include "ui/filter/filter_panel.h"
#include "ui/light/light_dialog.h"
#include "ui/shell/command_id.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A turn to each item of a list in its order, and from the last one back to the first.
template <class List>
std::vector<Turn> EveryItem(const QString& label, int& row, const List& list, int nth = 0) {
    std::vector<Turn> turns;
    // Begins at row 1, since a list that stands at row 0 would not move, and the remainder brings
    // row 0 last: three items give 1, 2, 0. A list is therefore left on its first row, out of the
    // way of the turns that follow.
    for (size_t i = 1; i <= list.size(); ++i) {
        const QString item = list[i % list.size()].label;
        if (item.isEmpty()) continue;
        turns.push_back({label, item, row, list, nth});
        turns.back().label += u' ' + item;
    }
    return turns;
}

// Puts an item into the list of effects, in the place of the one that is there.
template <class List>
Turn Lists(const QString& label, const QString& item, std::vector<int>& rows, const List& list) {
    // rows is held by reference and read when the turn runs, not when it is made. The item of the
    // turn before is deleted first, so that page and filter both end with just the new one.
    const auto hand = [=, &rows](QWidget& page) {
        if (!rows.empty()) ClickOn(page, u"删除"_s);
        Set(page, label, item);
        ClickOn(page, u"添加"_s);
    };
    return {item, hand, [&rows, row = RowCalled(list, item)] { rows = {row}; }};
}

// The curve is read back from the box that was bent, so the expected picture uses the very curve
// that the hand drew.
Turn BendsCurve(int nth, FilterCurve& curve) {
    return Bends(
        u"曲线"_s, [&curve](const CurveBox& box) { curve = box.Curve().Trace(); }, nth);
}

class FilterControls : public testing::Test, public Program {
  protected:
    // The tab of a page leads to it.
    void Open(const QString& tab) {
        Add(picture);
        Choose(*this, kFilterPanel);
        auto* panel = frame.findChild<QDockWidget*>(u"FilterPanel"_s)->findChild<CStackDialog*>();
        ClickOn(*panel, tab);
        page = panel->Page(panel->CurrentPage());
    }

    // A page draws a chance of its own. An effect that uses it must only show something new.
    template <class Filter>
    void Expect(const Filter& filter, void (*apply)(QImage&, const Filter&), const std::vector<Turn>& turns) {
        // Works on a copy, so the expected picture always starts from the plain one and effects do
        // not pile up.
        const auto with = [&](const Filter& values) {
            QImage result = picture;
            apply(result, values);
            return result;
        };
        const auto shows = [&](const QImage& wanted) {
            bool byChance = false;
            // Compiled just for filters with a random member. If another seed gives another
            // picture, chance plays a part, and the page's own seed is not known here.
            if constexpr (requires { filter.random; }) {
                Filter other = filter;
                other.random = Random(2);
                byChance = with(other) != wanted;
            }
            // shown keeps the last look at the layer for the next turn. An effect of chance must
            // differ from that look and from the plain picture; any other must equal the expected
            // one.
            const QImage before = std::exchange(shown, {});
            return Soon([&] {
                shown = Layer().picture;
                return byChance ? shown != before && shown != picture : shown == wanted;
            });
        };
        ExpectEachTurnShows(
            *page, turns, [&] { return with(filter); }, shows);
    }

    const QImage picture = Patchwork(96, 72);
    QImage shown = picture;  // after the last turn
    QWidget* page = nullptr;
};

}  // namespace

TEST_F(FilterControls, OfTheContourPage) {
    Open(u"轮廓"_s);
    ContourFilter filter;
    const auto expect = [&](const std::vector<Turn>& turns) { Expect(filter, RenderContourEffects, turns); };
    expect(EveryItem(u"描线"_s, filter.line, ContourLines()));
    expect(EveryItem(u"特效强化"_s, filter.enhance, ContourEnhancements()));
    expect(EveryItem(u"组合变形"_s, filter.combine, ContourCombinations()));
    // EveryItem left the line on its first row, so one is chosen again before the values are
    // moved.
    expect({{u"描线"_s, u"柔软"_s, filter.line, ContourLines()},
            {u"模式"_s, Blend::Screen, filter.mode},
            {u"幅度"_s, 4, filter.Amplitude},
            {u"高阶范围"_s, 60, filter.HighRange},
            {u"低阶范围"_s, 35, filter.LowRange}});
    expect(EveryItem(u"通道"_s, filter.channel, ContourChannels()));
    expect({{u"扭曲方式"_s, u"漩涡变形"_s, filter.distort, ContourDistortions()},
            {u"扭曲力度"_s, 140, filter.DistortStrength}});
    expect(EveryItem(u"扭曲方式"_s, filter.distort, ContourDistortions()));
}

TEST_F(FilterControls, OfTheLightPage) {
    Open(u"亮源"_s);
    LightFilter filter;
    Expect(filter, ApplyLightEffect,
           {{u"灰度系数"_s, 160, filter.GammaValue},
            {u"高亮区"_s, 70, filter.HighlightValue},
            {u"阴影区"_s, 180, filter.ShadowValue},
            {u"饱和度"_s, 130, filter.SaturationValue},
            {u"对比度"_s, 60, filter.ContrastValue}});
    Expect(filter, ApplyLightEffect, EveryItem(u"光值范围"_s, filter.range, LightRanges()));

    // 取消 also takes away the lights that were put together.
    ClickOn(*page, u"制造光源"_s);
    const CLightBuildDlg& lights = CLightBuildDlg::Of(frame);
    ClickOn(lights, u"+添加"_s);
    // The control is there once a light has been added, so its absence after 取消 shows that the
    // light is gone.
    EXPECT_TRUE(ControlOf(lights, u"斜面比例"_s));
    ClickOn(*page, u"取消"_s);
    EXPECT_FALSE(ControlOf(lights, u"斜面比例"_s));
}

TEST_F(FilterControls, OfTheColourPage) {
    Open(u"色彩"_s);
    ColourFilter filter;
    const auto expect = [&](const std::vector<Turn>& turns) { Expect(filter, ApplyColourEffect, turns); };
    expect(EveryItem(u"效果"_s, filter.effect, ColourEffects()));
    // The fourth curve, 力度 and the colours are tried with 渐变渲染 chosen; the effect then goes back
    // to 无, so that the stages below are seen without it.
    expect({{u"色相完满度"_s, 70, filter.HueFullness},
            {u"饱和完满度"_s, 80, filter.SaturationFullness},
            {u"亮度完满度"_s, 90, filter.ValueFullness},
            {u"对比度差异"_s, 120, filter.ContrastDifference},
            BendsCurve(0, filter.HueCurve),
            BendsCurve(1, filter.SaturationCurve),
            BendsCurve(2, filter.ValueCurve),
            {u"效果"_s, u"渐变渲染"_s, filter.effect, ColourEffects()},
            BendsCurve(3, filter.GradientCurve),
            {u"力度"_s, 75, filter.EffectStrength},
            {u"配色为单色"_s, true, filter.mono},
            {u"配色"_s, qRgb(20, 150, 170), filter.SwatchColour},
            {u"效果"_s, u"无"_s, filter.effect, ColourEffects()}});
    // Stages without a function to run are passed over. Each of the others replaces the one before
    // it, and the last stays in the list for 描绘程度 to act on.
    for (const auto& stage : ColourStages())
        if (stage.run) expect({Lists(u"描绘方式"_s, stage.label, filter.StageList, ColourStages())});
    expect({{u"描绘程度"_s, 85, filter.StageAmount}});
}

TEST_F(FilterControls, TheEndOfACurveLowersWhite) {
    Open(u"色彩"_s);
    Add(NewPicture(4, 4, Grey(255)));
    const Use lowerEnd = [](QDialog& editor) {
        ClickOn(editor, u"终点"_s);
        auto* box = editor.findChild<CurveBox*>();
        // Moves the end of the curve to half the height, so 255 comes out near 128.
        hand::Click(box, QPointF(box->width() - 11, box->height() / 2.0));
        Accept(editor);
    };
    Answer({lowerEnd}, [&] { ClickOn(*page, u"曲线"_s, 2); });
    EXPECT_TRUE(Soon([&] { return IsNear(qGreen(Pixel(0, 0)), 128, 3); }));
}

TEST_F(FilterControls, OfTheClarityPage) {
    Open(u"清晰度"_s);
    ClarityFilter filter;
    const auto expect = [&](const std::vector<Turn>& turns) { Expect(filter, ApplyClarity, turns); };
    // At a degree of 100 the cone is at rest.
    for (const int nth : {0, 1}) Set(*page, u"方式"_s, u"锥形"_s, nth);
    // The two moves above are not turns, so the filter is brought level with the page by hand.
    filter.horizontal.mode = filter.vertical.mode = RowCalled(ClarityModes(), u"锥形"_s);
    // A trailing 1 means the second control with that label, the one of the vertical group. The
    // last turn leaves that group at 无, so the horizontal modes that follow are seen alone.
    expect({{u"程度"_s, 160, filter.horizontal.degree},
            {u"程度"_s, 130, filter.vertical.degree, 1},
            {u"跨度"_s, 80, filter.horizontal.span},
            {u"跨度"_s, 115, filter.vertical.span, 1},
            {u"范围"_s, 70, filter.horizontal.range},
            {u"范围"_s, 55, filter.vertical.range, 1},
            {u"方式"_s, u"模糊"_s, filter.vertical.mode, ClarityModes(), 1},
            {u"方式"_s, u"无"_s, filter.vertical.mode, ClarityModes(), 1}});
    expect(EveryItem(u"方式"_s, filter.horizontal.mode, ClarityModes()));
    expect(EveryItem(u"轮廓"_s, filter.contour.operation, ToneOperations()));
    expect(EveryItem(u"色面"_s, filter.surface.operation, ToneOperations()));
    // EveryItem left both operations on their first row, so they are set again before their
    // opacities are moved.
    expect({{u"轮廓"_s, u"减暗"_s, filter.contour.operation, ToneOperations()},
            {u"色面"_s, u"增强"_s, filter.surface.operation, ToneOperations()},
            {u"轮廓透明度"_s, 80, filter.contour.opacity},
            {u"色面透明度"_s, 25, filter.surface.opacity}});
}

TEST_F(FilterControls, OfTheDisplacementPage) {
    Open(u"置换"_s);
    DisplaceFilter filter;
    const auto lists = [&](const QString& item) {
        return Lists(u"选项"_s, item, filter.EffectList, DisplaceEffects());
    };
    const auto addSmoothing = [](QWidget& page) {
        Set(page, u"选项"_s, u"柔滑"_s);
        ClickOn(page, u"添加"_s);
    };
    // Choosing the earlier effect again makes 强度 change ReliefStrength from 70 to 30, and makes
    // the 删除 after it remove 立体化 and leave the smoothing.
    const auto backToRelief = [](QWidget& page) {
        Set(page, u"已添加"_s, u"立体化"_s);
        Set(page, u"强度"_s, 30);
    };
    // The order of the turns matters, because one label serves several effects: 强度 moves
    // MergeStrength, BlockSize, ReliefStrength or SmoothStrength, and 透明度 the star, sky or flame,
    // depending on which effect is chosen at that moment.
    Expect(filter, ApplyDisplaceEffects,
           {lists(u"速写"_s),
            {u"换一个"_s, 80, filter.SketchGain},
            lists(u"星空"_s),
            {u"透明度"_s, 40, filter.StarOpacity},
            lists(u"蓝天白云"_s),
            {u"透明度"_s, 60, filter.SkyOpacity},
            lists(u"火焰构型"_s),
            {u"透明度"_s, 75, filter.FlameOpacity},
            lists(u"圆形变形"_s),
            {u"始角度"_s, 20, filter.WarpStartAngle},
            {u"终角度"_s, 70, filter.WarpEndAngle},
            {u"偏移量"_s, 35, filter.WarpOffset},
            lists(u"轮廓合并"_s),
            {u"强度"_s, 90, filter.MergeStrength},
            lists(u"轮廓色块化"_s),
            {u"强度"_s, 25, filter.BlockSize},
            lists(u"立体化"_s),
            {u"强度"_s, 70, filter.ReliefStrength},
            {u"像素"_s, Blend::Screen, filter.mode, ModeList::PixelShort},
            // With two in the list, 强度 and 删除 belong to the one that is chosen there.
            {u"添加"_s, addSmoothing, [&] { filter.EffectList.push_back(DisplaceFilter::kSmooth); }},
            {u"强度"_s, 45, filter.SmoothStrength},
            {u"已添加"_s, backToRelief, [&] { filter.ReliefStrength = 30; }},
            {u"删除"_s, [](QWidget& page) { ClickOn(page, u"删除"_s); },
             [&] { filter.EffectList = {DisplaceFilter::kSmooth}; }}});
}
