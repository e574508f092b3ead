/*
 * Builds the pages of the brush panel as forms over one shared BrushSettings, the one in the
 * options of ToolSettings. Each constructor binds its rows to fields of that object and gives
 * Follow the functions that bring widgets and their enabled state in line with it. A change by the
 * user raises Changed, on which the brush is remembered for the current tool and ToolSettings is
 * told; its OptionsChanged comes back as Refresh. The widgets thus hold no settings of their own,
 * and a rule about which row counts belongs in a Follow function.
 */
#include "ui/brush/brush_page.h"

#include <QLabel>
#include <QLayout>
#include <QPushButton>
#include <QRadioButton>

#include "core/base/folders.h"
#include "core/tools/tool_brush.h"
#include "ui/canvas/tool_settings.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/gradient_template_dialog.h"
#include "ui/widgets/picture_list.h"

using namespace Qt::Literals::StringLiterals;

namespace {
constexpr int kThumbnail = 34;  // five in a row of the panel
}  // namespace

// Joins both directions for all pages, so a derived page need not connect anything to ToolSettings
// itself. The brush is remembered before TellChanged, so that this is done by the time others hear
// of the change.
BrushPage::BrushPage(CMainFrame& frame) : m_tools(frame.Tools()) {
    layout()->setAlignment(Qt::AlignTop);
    connect(this, &BoundForm::Changed, this, [this] {
        RememberBrush(m_tools.Current(), m_tools.options);
        m_tools.TellChanged();
    });
    connect(&m_tools, &ToolSettings::OptionsChanged, this, &BoundForm::Refresh);
}

// The reference stays good as long as the ToolSettings lives, since it names a member of its
// options and not a copy. The pages rely on this: their lambdas keep it long after the constructor
// has returned.
BrushSettings& BrushPage::Brush() const {
    return m_tools.options.brush;
}

const ToolSettings& BrushPage::Tools() const {
    return m_tools;
}

QWidget* BrushPage::Way(const QString& text, std::function<bool(const BrushSettings&)> isOn,
                        std::function<void(BrushSettings&)> choose) {
    auto* button = new QRadioButton(text);
    button->setAutoExclusive(false);  // the settings say which one is on
    // It has to be clicked and not toggled: setChecked below raises toggled too, and a mere
    // refresh would then count as a choice by the user. As the buttons are not exclusive, a click
    // on the one that is on unchecks it; the settings stay as they were, and the function given to
    // Follow checks it again.
    connect(button, &QRadioButton::clicked, this, [this, choose] {
        choose(Brush());
        TellChanged();
    });
    Add(button);
    Follow([this, button, isOn = std::move(isOn)] { button->setChecked(isOn(Brush())); });
    return button;
}

void BrushPage::Pictures(const QString& folder, QString BrushSettings::*chosen) {
    auto* list = new PictureList(nullptr, kThumbnail);
    list->SetFolder(DataPath(folder));
    list->setMinimumHeight(2 * kThumbnail);
    layout()->setAlignment({});  // the pictures take the height that is left
    // An empty choice is filled with the first picture, so SetFolder has to come before. This
    // writes to the shared settings without TellChanged: building the page can change the brush,
    // but announces nothing. With an empty folder the choice stays empty.
    if ((Brush().*chosen).isEmpty() && !list->Files().isEmpty()) Brush().*chosen = list->Files().first();
    connect(list, &PictureList::PictureChosen, this, [this, chosen](const QString& path) {
        Brush().*chosen = path;
        TellChanged();
    });
    Add(list);
    Follow([this, list, chosen] { list->SetPicture(Brush().*chosen); });
}

CBrushEngine::CBrushEngine(CMainFrame& frame) : BrushPage(frame) {
    BrushSettings& b = Brush();
    Pictures(u"brush"_s, &BrushSettings::tipPath);
    ValueRow* size = Number(u"大小"_s, b.size, 1, 100, u"像素"_s);
    // The pencil's sizes end at 10, those of other tools at 100. The range is set before the
    // value: on the way from the pencil to a brush of size 40 the row would otherwise still end at
    // 10 when it is given the 40.
    Follow([this, size, &b] {
        size->SetRange(1, Tools().Current() == kToolPencil ? 10 : 100);
        size->SetValue(b.size);
    });
    Number(u"角度"_s, b.angle, 0, 360, u"度"_s);
    Number(u"圆度"_s, b.roundness, 0, 100, u"%"_s);
    Number(u"硬度"_s, b.hardness, 0, 100, u"%"_s);
    Number(u"催化"_s, b.catalysis, 0, 100, u"%"_s);
    Number(u"抖动"_s, b.jitter, 0, 100, u"%"_s);
    Number(u"映射"_s, b.mapping, 0, 100, u"%"_s);
}

CRBrushProperty_Mask::CRBrushProperty_Mask(CMainFrame& frame) : BrushPage(frame) {
    BrushSettings& b = Brush();
    Pictures(u"mask"_s, &BrushSettings::texturePath);
    // The order of the entries matters, because the rules below compare textureMode with NoTexture
    // and Outline, and count what comes after Outline as greater.
    FieldRow* const way = List(u"表现方式"_s, b.textureMode,
                               {u"禁止"_s, u"轮廓"_s, u"饱和度"_s, u"亮度"_s, u"饱和+亮度"_s, u"全色"_s});
    FieldRow* const blend = Modes(u"色彩模式"_s, b.textureBlend);
    FieldRow* const weathering[] = {Number(u"漫射"_s, b.diffuse, 0, 100, u"%"_s),
                                    Number(u"映射"_s, b.textureMapping, 0, 100, u"%"_s)};
    // Three kinds of tools differ here. Healing brush and patch fix the way, so that row is off
    // while the others stay on whatever textureMode says. The paint bucket has its blend row off
    // and the last two on. For the rest the mode decides: NoTexture turns off blend and both
    // numbers, Outline turns off blend alone, and a later mode leaves all of them on.
    Follow([this, way, blend, weathering, &b] {
        const ToolId tool = Tools().Current();
        const bool inFullColor = tool == kToolHealingBrush || tool == kToolPatch;
        const bool tiles = tool == kToolPaintBucket;
        EnableIfRead(way, !inFullColor, u"这个工具总是使用全色的纹理"_s);
        EnableIfRead(blend, inFullColor || (!tiles && b.textureMode > BrushSettings::Outline),
                     tiles ? u"油漆桶使用选项栏中的模式"_s : u"表现方式为“禁止”或“轮廓”时没有作用"_s);
        for (FieldRow* row : weathering)
            EnableIfRead(row, inFullColor || tiles || b.textureMode != BrushSettings::NoTexture,
                         u"表现方式为“禁止”时没有作用"_s);
    });
}

CRBrushProperty_Mix::CRBrushProperty_Mix(CMainFrame& frame) : BrushPage(frame) {
    BrushSettings& b = Brush();
    // Three separate flags stand for one choice. Clearing them all before one is set keeps two
    // from being true at once; a new way needs its flag in this line as well. The inner lambda
    // holds the member pointer by value, so it outlives the constructor.
    const auto choose = [](bool BrushSettings::*way) {
        return [way](BrushSettings& brush) {
            brush.colorOnly = brush.channelOnly = brush.modeOnly = false;
            brush.*way = true;
        };
    };
    Heading(u"写入方式"_s);
    Way(
        u"仅结合到颜色"_s, [](auto& brush) { return brush.colorOnly; }, choose(&BrushSettings::colorOnly));
    FieldRow* const color[] = {
        List(u"颜色来源"_s, b.colorSource,
             {u"前景色"_s, u"背景色"_s, u"鼠标指定色_左键"_s, u"鼠标移动当前色"_s}),
        List(u"比较"_s, b.compare, {u"颜色"_s, u"色相"_s, u"饱和度"_s, u"亮度"_s}),
        Number(u"颜色范围"_s, b.colorRange, 0, 255),
    };
    Way(
        u"仅应用到通道"_s, [](auto& brush) { return brush.channelOnly; },
        choose(&BrushSettings::channelOnly));
    FieldRow* const channel = List(u"通道"_s, b.channel, {u"RGB"_s, u"R"_s, u"G"_s, u"B"_s});
    Way(
        u"仅应用模式"_s, [](auto& brush) { return brush.modeOnly; }, choose(&BrushSettings::modeOnly));
    FieldRow* const mode = Modes(u"模式"_s, b.blendMode);
    Heading(u"强度"_s);
    Number(u"最高透明度"_s, b.maxOpacity, 0, 100, u"%"_s);
    Follow([=, &b] {
        EnableIfRead(color[0], b.colorOnly, u"只用于“仅结合到颜色”"_s);
        // Comparing and the range need a colour taken with the mouse. The >= counts on
        // PickedAtPress and the sources after it being the mouse's: with the foreground colour
        // both rows are off even while colorOnly is on.
        for (FieldRow* row : {color[1], color[2]})
            EnableIfRead(row, b.colorOnly && b.colorSource >= BrushSettings::PickedAtPress,
                         u"只用于“仅结合到颜色”，并且颜色来自鼠标时"_s);
        EnableIfRead(channel, b.channelOnly, u"只用于“仅应用到通道”"_s);
        EnableIfRead(mode, b.modeOnly, u"只用于“仅应用模式”"_s);
    });
}

CRBrushProperty_Element::CRBrushProperty_Element(CMainFrame& frame) : BrushPage(frame) {
    BrushSettings& b = Brush();
    Heading(u"喷壶设置"_s);
    QWidget* const sprays = Check(u"喷壶"_s, b.spray);
    QWidget* const roundness = Number(u"最大圆度"_s, b.maxRoundness, 0, 100, u"%"_s);
    QWidget* const angle = Number(u"最大角度"_s, b.maxAngle, 0, 360, u"度"_s);
    QWidget* const fade = List(u"渐隐方式"_s, b.fade, {u"正常"_s, u"渐消失"_s, u"渐清晰"_s});
    QWidget* const jitter = List(u"抖动方式"_s, b.jitterFade, {u"正常"_s, u"渐抖动"_s, u"渐正常"_s});
    QWidget* const catalysis = List(u"催化方式"_s, b.catalysisFade, {u"正常"_s, u"渐艳"_s, u"渐淡"_s});
    Heading(u"排列设置"_s);
    QWidget* const arranges = Check(u"排列"_s, b.arrange);
    QWidget* const row[] = {
        Number(u"数量"_s, b.count, 1, 10, u"个"_s),
        Number(u"间距"_s, b.gap, 0, 100, u"像素"_s),
        Number(u"角度"_s, b.arrangeAngle, 0, 360, u"度"_s),
    };
    Follow([=, this, &b] {
        // Asks the brush that BrushOf gives for the current tool, not b itself, so the tool has
        // its say in whether the stroke is dynamic. If it is, everything on this page but the note
        // is disabled.
        const bool steady = !BrushOf(Tools().Current(), Tools().options).IsDynamic();
        for (QWidget* way : {sprays, arranges}) EnableIfRead(way, steady, u"“动作更替”中有渐变时没有作用"_s);
        // The greatest roundness depends on the spray alone, though by the hint below it decides
        // whether angle and jitter count. Were it tied to SpraysNewTips as well, a value of 0 or
        // 100 would lock its own row and could not be changed back here.
        for (QWidget* widget : {roundness, fade, catalysis})
            EnableIfRead(widget, steady && b.spray, u"只用于“喷壶”"_s);
        for (QWidget* widget : {angle, jitter})
            EnableIfRead(widget, steady && b.spray && b.SpraysNewTips(),
                         u"只用于“喷壶”，并且最大圆度在 1 到 99 之间时"_s);
        for (QWidget* widget : row) EnableIfRead(widget, steady && b.arrange, u"只用于“排列”"_s);
    });
    auto* note = new QLabel(
        u"多笔尖是笔尖选取之外的功能，用于一次成型多个笔尖效果。“结合方式”与“动作更替”效果无效。"_s);
    // It takes the height that is left: a layout that keeps to the top would allow it two lines only.
    layout()->setAlignment({});
    note->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
    // The label grows with the page, so its text is held at the top and does not float in the
    // middle.
    note->setAlignment(Qt::AlignTop);
    note->setWordWrap(true);
    Add(note);
}

CRBrushProperty_Clr::CRBrushProperty_Clr(CMainFrame& frame) : BrushPage(frame) {
    BrushSettings& b = Brush();
    const auto color = [this](const QString& text, int way) {
        return Way(
            text, [way](const BrushSettings& brush) { return brush.colorWay == way; },
            [way](BrushSettings& brush) { brush.colorWay = way; });
    };
    Heading(u"颜色（不能用于多笔尖）"_s);
    color(u"单一颜色"_s, BrushSettings::SingleColor);
    QWidget* const any = color(u"任意颜色"_s, BrushSettings::AnyColor);
    QWidget* const gradual = color(u"渐变颜色"_s, BrushSettings::GradientColor);
    auto* gradient = new QPushButton(u"渐变色板"_s);
    // The button also chooses the gradient as the way to colour, and tells so before the dialog
    // opens. The dialog works on b.gradient and gets a callback, so its changes take the same path
    // as those of the rows.
    connect(gradient, &QPushButton::clicked, this, [this, &b] {
        b.colorWay = BrushSettings::GradientColor;
        TellChanged();
        CGradTemplateDlg::Edit(window(), b.gradient, [this] { TellChanged(); });
    });
    Add(QString(), gradient);

    Heading(u"沿笔画变化"_s);
    QWidget* const changes[] = {Check(u"渐变大小"_s, b.changeSize), Check(u"渐变圆度"_s, b.changeRoundness),
                                Check(u"渐变旋转"_s, b.changeAngle), gradual, gradient};
    // The pattern stamp turns off all that runs along the stroke, the gradient's radio button and
    // push button included. Any colour has a rule of its own: one of the changes of size,
    // roundness or angle is enough to disable it, as read from the brush that BrushOf gives for
    // the tool.
    Follow([this, changes, any] {
        for (QWidget* change : changes)
            EnableIfRead(change, Tools().Current() != kToolPatternStamp, u"图案图章不沿笔画变化"_s);
        const BrushSettings brush = BrushOf(Tools().Current(), Tools().options);
        EnableIfRead(any, !brush.changeSize && !brush.changeRoundness && !brush.changeAngle,
                     u"大小、圆度或旋转沿笔画变化时没有作用"_s);
    });

    Heading(u"结合"_s);
    // Two buttons share one bool. Each compares it with its own value and writes that value, so
    // exactly one of them matches at any time.
    const auto combine = [this](const QString& text, bool fromPicture) {
        Way(
            text, [fromPicture](const BrushSettings& brush) { return brush.fromPicture == fromPicture; },
            [fromPicture](BrushSettings& brush) { brush.fromPicture = fromPicture; });
    };
    combine(u"与图复合"_s, false);
    combine(u"与图单结合"_s, true);
    Number(u"间距"_s, b.spacing, 1, 100, u"像素"_s);
}
