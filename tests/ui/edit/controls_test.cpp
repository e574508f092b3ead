/*
 * Moves the controls of the edit dialogs one after another and compares the layer that 确定 leaves
 * with what the core functions make of the same picture. The local variables of a test stand for
 * the state of its dialog: a turn's hand moves the control, its meaning sets the variable, and the
 * change reads the variables by reference. They must start at what a fresh dialog shows, because
 * Follow first confirms it untouched.
 */
#include <QClipboard>

#include "core/adjust/luminance.h"
#include "core/base/folders.h"
#include "core/layer/fade.h"
#include "core/layer/lay_rows.h"
#include "core/layer/pattern.h"
#include "core/layer/skin_texture.h"
#include "core/layer/stroke_edge.h"
#include "ui/dialog_turns.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct EditControls : DialogTurns {
    void Select() { selection.SelectRect({10, 8, 40, 30}, Combine::New, picture.rect()); }
    static QImage OwnTexture(const QString& name) { return ToPicture(QImage(DataPath(u"mask/"_s + name))); }

    // The base class has already built the program, so one line can set its colour and keep the
    // value that Fill and Stroke expect.
    const QRgb foreground = program.Options().foreground = qRgb(200, 60, 20);
    const QImage other = Patchwork(30, 24).mirrored();
};

TEST_F(EditControls, HistogramCommands) {
    FollowCommands({{kHistogramMatch, AutoContrast},
                    {kHistogramStretch, StretchLuminance},
                    {kHistogramEqualize, Equalize}});
}

TEST_F(EditControls, Fill) {
    Select();
    Laying v;
    QRgb color = foreground;
    QImage pattern;
    int scale = 100;
    const auto change = [&](QImage& p) {
        LayRows(p, p.rect(), selection, v,
                pattern.isNull() ? ColorRows(color)
                                 : PatternRows(pattern, {TileSize(pattern.size(), scale)}, p.size()));
    };
    // Order counts, since a turn that leaves the picture as it was fails: the scale comes after
    // the pattern, as a plain colour ignores it. The opacity is kept in 255ths here, 60 * 255 /
    // 100 = 153.
    Follow(kEditFill, change,
           {{u"颜色"_s, qRgb(20, 160, 90), color},
            {u"模式"_s, Setting(u"正片叠底"_s), v.mode, Blend::Multiply},
            {u"不透明度"_s, Setting(60), v.opacity, 153},
            {u"内容"_s, Setting(u"图案"_s), pattern, OwnTexture(u"05-wood.png"_s)},
            {u"图案缩放"_s, 50, scale},
            Asked(u"选择图片..."_s, FileOf(other), [&] { pattern = other; })});
}

TEST_F(EditControls, Stroke) {
    Select();
    EdgeStroke v{.color = foreground};
    // Inside comes first and must already differ from the place that the dialog opens with.
    Follow(kEditStroke, [&](QImage& p) { StrokeEdge(p, selection, v); },
           {{u"宽度"_s, 6, v.width},
            Item(u"位置"_s, u"内部"_s, v.place, v.Inside),
            Item(u"位置"_s, u"居中"_s, v.place, v.Centred),
            Item(u"位置"_s, u"外部"_s, v.place, v.Outside),
            {u"模式"_s, Setting(u"正片叠底"_s), v.mode, Blend::Multiply},
            {u"不透明度"_s, 60, v.opacity}});
}

TEST_F(EditControls, SkinTexture) {
    QImage texture = OwnTexture(u"11-leather.png"_s);
    int scale = 100, strength = 50;
    Follow(kEditSkinTexture, [&](QImage& p) { ApplySkinTexture(p, texture, scale, strength); },
           {{u"缩放"_s, 40, scale}, {u"强度"_s, 90, strength}, Asked(u"选择图片..."_s, FileOf(other), [&] {
                texture = other;
            })});
}

TEST_F(EditControls, Fade) {
    Select();
    int angle = 90, start = 100, end = 0;
    Follow(kEditFade, [&](QImage& p) { ApplyFade(p, selection, angle, start, end); },
           {{u"起点不透明度"_s, 80, start}, {u"终点不透明度"_s, 30, end}, {u"方向"_s, 200, angle}});
}

TEST_F(EditControls, PasteInto) {
    Select();
    QGuiApplication::clipboard()->setImage(other);
    PasteIn v;
    // The direction is turned last, after the falloff that runs along it is chosen.
    Follow(kEditPasteInto, [&](QImage& p) { ApplyPasteIn(p, selection, other, v); },
           {{u"模式"_s, Setting(u"正片叠底"_s), v.mode, Blend::Multiply},
            {u"最大不透明度"_s, 70, v.opacity},
            Item(u"渐隐方式"_s, u"从中心向外"_s, v.falloff, v.FromMiddle),
            {u"渐隐宽度"_s, 90, v.width},
            Item(u"渐隐方式"_s, u"沿方向"_s, v.falloff, v.AlongAngle),
            {u"方向"_s, 200, v.angle}});
}

}  // namespace
