/*
 * Plays the controls of the adjustment dialogs and sets against them the same change made by the
 * functions of core/adjust. A test hands Follow a command, or a function that opens the dialog,
 * then a change that works on a bare picture, and a list of turns. A turn names a control, what to
 * set it to, and the variable that the change reads, so dialog and change move on together. Values
 * add up: a later turn is reckoned with what the earlier ones left in the variables, which makes
 * the order of a list part of the test. A few tests at the end of their subject check plain
 * properties of the result instead.
 */
#include <set>

#include "core/adjust/auto_color.h"
#include "core/adjust/channel_mixer.h"
#include "core/adjust/exposure.h"
#include "core/adjust/gradient_map.h"
#include "core/adjust/levels.h"
#include "core/adjust/luminance.h"
#include "core/adjust/match_color.h"
#include "core/adjust/photo_filter.h"
#include "core/adjust/recolor.h"
#include "core/adjust/replace_color.h"
#include "core/adjust/selective_color.h"
#include "core/adjust/shadow_highlight.h"
#include "core/adjust/tone.h"
#include "core/base/folders.h"
#include "core/effect/channel_curves.h"
#include "ui/dialog_turns.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/curve_box.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/gradient_template_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct AdjustControls : DialogTurns {
    // An eyedropper, and a click on a pixel that is given this colour.
    template <class Color>
    Turn Dropper(const QString& text, QRgb color, Color& variable) {
        // Takes the next pixel of the top row, so that the droppers of one test do not overwrite
        // each other's colour. The pixel is painted when the turn is built, not when it is played;
        // whatever is worked out from the picture has to wait until the droppers are made.
        const QPoint at(m_dropped++, 0);
        picture.setPixel(at, color);
        // The point and the colour are copied into the turn, but the variable is held by reference
        // and must outlive it.
        return Turn(
            text,
            [=, this](QWidget& page) {
                qobject_cast<QAbstractButton*>(ControlOf(page, text))->click();
                program.Click(at);
            },
            [=, &variable] { variable = color; });
    }

  private:
    int m_dropped = 0;
};

// The cast is unchecked, so this may answer nothing but a colour board. The colour is set before
// accept(), which ends the dialog.
Use BoardGives(QRgb color) {
    return [=](QDialog& board) {
        static_cast<CColorBoardDlg&>(board).SetColor(color);
        board.accept();
    };
}

// Takes hold of a stop of the `nth` bar of a dialog.
CGradientCtrl* TakeStop(QWidget& page, int stop, int nth = 0) {
    CGradientCtrl* bar = page.findChildren<CGradientCtrl*>()[nth];
    // The signal is sent by hand after the index is set, so that whoever listens to it finds the
    // new stop already selected.
    bar->SetSelIndex(stop);
    emit bar->SelectionChanged(stop);
    return bar;
}

TEST_F(AdjustControls, CommandsThatAskNothing) {
    // The lambda reads the old picture while the new one is painted: the assignment comes only
    // after Painted has returned. A grey of 100 becomes (100, 75, 80).
    picture = Painted(64, 48, [this](int x, int y) {  // with a cast, so that the corrections differ
        const QRgb c = picture.pixel(x, y);
        return qRgb(qRed(c), qGreen(c) * 3 / 4, qBlue(c) / 2 + 30);
    });
    // The method is captured by value, since the returned change is used after this call is over.
    const auto corrects = [](int method) {
        return [=](QImage& p) { AutoColorCorrect(p, {.method = method}); };
    };
    FollowCommands({{kAdjustDesaturate, Desaturate},
                    {kAdjustInvert, Invert},
                    {kAdjustEqualize, Equalize},
                    {kAutoLevels, corrects(AutoColorOptions::kDarkAndLight)},
                    {kAutoContrast, corrects(AutoColorOptions::kAllAlike)},
                    {kAutoColor, corrects(AutoColorOptions::kStrongestChannel)}});

    AutoColorOptions v;
    const auto openAfresh = [this](const Use& use) {
        // A confirmed dialog saves its options in this file. Were it left, the next opening would
        // start from the values of an earlier turn instead of the defaults that v starts with.
        QFile::remove(UserPath(u"colorgradpad.ini"_s));
        UseNextDialog([this] { program.frame.Commands().Run(kAutoOptions); }, use);
    };
    // Two controls are labelled 修剪; the closing 1 means the second of them, counted from 0, which
    // is the one for the highlights. The first is reached without a number.
    Follow(openAfresh, [&](QImage& p) { AutoColorCorrect(p, v); },
           {Item(u"算法"_s, u"增强所有颜色对比"_s, v.method, v.kAllAlike),
            Item(u"算法"_s, u"增强单色对比"_s, v.method, v.kStrongestChannel),
            Item(u"算法"_s, u"查找深色和浅色"_s, v.method, v.kDarkAndLight),
            {u"阴影"_s, qRgb(20, 10, 0), v.shadowTarget},
            {u"修剪"_s, 20, v.shadowClip},
            {u"中间调"_s, qRgb(150, 128, 100), v.midtone},
            {u"高亮"_s, qRgb(200, 150, 120), v.highlightTarget},
            {u"修剪"_s, 55, v.highlightClip, 1},
            {u"对齐中性中间调"_s, false, v.alignMidtones}});
}

TEST_F(AdjustControls, BrightnessAndContrast) {
    ToneOptions v;
    // Where a fourth value is given, control and option count differently: the control rests at 0,
    // the option at 100. So 20 on the control means 120, and -30 means 70.
    Follow(kAdjustBrightness, [&](QImage& p) { ApplyToneAdjustments(p, v); },
           {{u"亮度"_s, Setting(20), v.brightness, 120}, {u"对比度"_s, Setting(-30), v.contrast, 70}});
}

TEST_F(AdjustControls, HueAndSaturation) {
    enum { kWhole, kRed, kGreen, kBlue };
    int part = kWhole;
    ChannelTone v;
    // The three sliders keep their values when the list moves on to a colour. The last three turns
    // therefore put hue 40, saturation 70 and brightness 110 on one channel each, by
    // AdjustChannels instead of ApplyToneAdjustments.
    const auto change = [&](QImage& p) {
        if (part == kWhole)
            ApplyToneAdjustments(p, {.brightness = v.brightness, .hue = v.hue, .saturation = v.saturation});
        if (part == kRed) AdjustChannels(p, {.red = v});
        if (part == kGreen) AdjustChannels(p, {.green = v});
        if (part == kBlue) AdjustChannels(p, {.blue = v});
    };
    Follow(kAdjustHueSaturation, change,
           {{u"色相"_s, 40, v.hue},
            {u"饱和度"_s, Setting(-30), v.saturation, 70},
            {u"明度"_s, Setting(10), v.brightness, 110},
            Item(u"编辑"_s, u"红色"_s, part, kRed),
            Item(u"编辑"_s, u"绿色"_s, part, kGreen),
            Item(u"编辑"_s, u"蓝色"_s, part, kBlue)});
}

TEST_F(AdjustControls, Levels) {
    LevelsSettings v;
    const auto change = [&](QImage& p) { ApplyLevels(p, v.Options()); };
    // Black and white occur twice in the dialog; those with the closing 1 are the output levels.
    // The channels come last, so that each is tried with levels that are no longer at rest.
    Follow(kAdjustLevels, change,
           {{u"黑"_s, 20, v.black},
            {u"白"_s, 220, v.white},
            {u"中间"_s, Setting(0.4), v.midpoint, 0.4},
            {u"黑"_s, 30, v.outputBlack, 1},
            {u"白"_s, 200, v.outputWhite, 1},
            Item(u"通道"_s, u"R通道"_s, v.channel, v.kRed),
            Item(u"通道"_s, u"G通道"_s, v.channel, v.kGreen),
            Item(u"通道"_s, u"B通道"_s, v.channel, v.kBlue)});

    // Moves a stop as a hand on the bar would: the stop is selected, its place set as a share of
    // 255 with its colour kept, and the signal sent, because SetPeg changes just the gradient. The
    // expected value comes as a function, as it need not equal the level of the stop.
    const auto stop = [](int bar, int index, int level, const std::function<void()>& means) {
        const auto move = [=](QWidget& page) {
            CGradientCtrl* held = TakeStop(page, index, bar);
            held->GetGradient().SetPeg(index, held->GetSelPeg().color, level / 255.0f, 0);
            emit held->Moved(index);
        };
        return Turn(u"a stop of a bar"_s, move, means);
    };
    // The next Follow opens a new dialog, which starts at its defaults, so the expected settings
    // start over too.
    v = {};
    // The middle stop has to come after the outer two, as its value is its place between them:
    // with black at 20 and white at 220, level 100 gives (100 - 20) / (220 - 20) = 0.4.
    Follow(kAdjustLevels, change,
           {stop(0, 0, 20, [&] { v.black = 20; }), stop(0, 2, 220, [&] { v.white = 220; }),
            stop(0, 1, 100, [&] { v.midpoint = 0.4; }), stop(1, 0, 30, [&] { v.outputBlack = 30; }),
            stop(1, 1, 200, [&] { v.outputWhite = 200; })});

    // The three turns are built before the loop starts, so their pixels are in the picture from
    // the first round on. Each dropper is then tried alone, with v set back. The turns refer to
    // fields of v, and assigning to v keeps those references good.
    for (const Turn& dropper : {Dropper(u"黑场"_s, qRgb(40, 30, 20), v.picked.black),
                                Dropper(u"灰场"_s, qRgb(100, 120, 140), v.picked.grey),
                                Dropper(u"白场"_s, qRgb(200, 210, 220), v.picked.white)}) {
        v = {};
        Follow(kAdjustLevels, change, {dropper});
    }
}

TEST_F(AdjustControls, Curves) {
    // One curve serves the whole test. It is bent in the first turn and stays so; the later turns
    // only choose where it applies.
    const ControlCurve bent({{0, 0}, {170, 100}, {255, 255}});
    const ByteTable table = bent.Table(), straight = ControlCurve().Table();
    // Here the variable that the turns set is itself a function: a turn replaces the whole way in
    // which the picture is expected to change.
    Change change = [](QImage&) {};
    const auto channel = [&](const QString& item, const Change& its) {
        return Turn(u"通道"_s, Setting(item), change, its);
    };
    // Copies the tables, since the argument is a temporary that is gone when the change is called.
    const auto tables = [](const ChannelTables& t) { return [=](QImage& p) { ApplyTables(p, t); }; };
    const auto over = [&](CurveChannel c) { return [&, c](QImage& p) { ApplyChannelTable(p, table, c); }; };
    // SetCurve is followed by the signal that ends a drag, sent by hand, as no mouse is at work
    // here.
    const auto bend = [&](QWidget& page) {
        auto* box = page.findChild<CurveBox*>();
        box->SetCurve(bent);
        emit box->Finished();
    };
    using enum CurveChannel;
    // The lambda looks change up at the moment of the call and so finds what the latest turn has
    // put there. A copy of change would stay the empty function it begins as.
    Follow(kAdjustCurves, [&](QImage& p) { change(p); },
           {{u"the curve"_s, bend,
             [&] {
                 change = tables({table, table, table});
             }},
            channel(u"红"_s, tables({table, straight, straight})),
            channel(u"绿"_s, tables({straight, table, straight})),
            channel(u"蓝"_s, tables({straight, straight, table})),
            channel(u"CMYK"_s, over(Cmyk)),
            channel(u"青"_s, over(Cyan)),
            channel(u"洋红"_s, over(Magenta)),
            channel(u"黄"_s, over(Yellow)),
            channel(u"黑"_s, over(Black)),
            channel(u"HSV"_s, over(Hsv)),
            channel(u"色相"_s, over(Hue)),
            channel(u"饱和度"_s, over(Saturation)),
            channel(u"明度"_s, over(Value)),
            channel(u"对比度"_s, [&](QImage& p) { ApplyGreyContrastTable(p, table); })});
}

TEST_F(AdjustControls, TheButtonsOfTheCurveChooseTheHand) {
    using enum CurveBox::Hand;
    program.Add(picture);
    UseNextDialog(
        [this] { Choose(program, kAdjustCurves); },
        [](QDialog& dialog) {
            // From the second button on, the hand must change from that of the button before, so a
            // button that does nothing is noticed whatever hand the box starts with.
            for (const auto& [text, hand] :
                 {std::pair(u"自由"_s, Draw), {u"黑场"_s, Start}, {u"白场"_s, End}, {u"曲线"_s, Points}}) {
                Set(dialog, text, true);
                EXPECT_EQ(dialog.findChild<CurveBox*>()->GetHand(), hand) << text.toStdString();
            }
        });
}

TEST_F(AdjustControls, Exposure) {
    ExposureOptions v;
    // The turns come before NothingPicked, since building the droppers paints their colours into
    // the picture from which it takes its values.
    const std::vector<Turn> turns{{u"曝光度"_s, Setting(3.0), v.exposure, 3.0},
                                  {u"位移"_s, Setting(0.1), v.offset, 0.1},
                                  {u"灰度系数"_s, Setting(0.4), v.gamma, 0.4},
                                  Dropper(u"黑场"_s, qRgb(40, 30, 20), v.picked.black),
                                  Dropper(u"灰场"_s, qRgb(100, 120, 140), v.picked.grey),
                                  Dropper(u"白场"_s, qRgb(200, 210, 220), v.picked.white)};
    // Assigning the whole of v.picked leaves the references in the turns good: they point at its
    // fields, which stay where they are.
    v.picked = NothingPicked(picture);
    Follow(
        kAdjustExposure, [&](QImage& p) { ApplyExposure(p, v); }, turns);
}

TEST_F(AdjustControls, AGreyPointGoesByTheWholeLayer) {
    // One colour that is not grey, so the channels have different means and a value taken from a
    // single channel would show in the result.
    picture = NewPicture(64, 48, qRgb(50, 55, 75));
    LevelsSettings v;
    const std::vector<Turn> turns{Dropper(u"白场"_s, qRgb(250, 225, 160), v.picked.white),
                                  Dropper(u"灰场"_s, qRgb(90, 89, 92), v.picked.grey)};
    v.picked = NothingPicked(picture);
    // The dialog opens while one channel is shown, and the view is set back before the turn is
    // played. The expected picture knows nothing of this: its starting points come from the whole
    // picture, so anything the dialog took from the shown channel alone would make a difference.
    const auto openOverAChannel = [this](const Use& use) {
        program.Document().ShowChannel(3);
        UseNextDialog([this] { program.frame.Commands().Run(kAdjustLevels); },
                      [&](QDialog& dialog) {
                          program.Document().ShowChannel(0);
                          use(dialog);
                      });
    };
    Follow(
        openOverAChannel, [&](QImage& p) { ApplyLevels(p, v.Options()); }, turns);
}

TEST_F(AdjustControls, ChannelMixer) {
    ChannelMix red, green, blue;
    std::vector<Turn> turns;
    // Needed only because Item wants a variable to set; the change does not read it.
    int row = 0;
    // Twelve turns, four for each output channel. Choosing the channel changes no picture by
    // itself, so it is joined by + to the first slider of its group. The mixes are reached by
    // pointer, so the turns write into the very objects that MixChannels gets.
    for (const auto& [name, mix] : {std::pair(u"红色"_s, &red), {u"绿色"_s, &green}, {u"蓝色"_s, &blue}})
        turns.insert(turns.end(), {Item(u"输出通道"_s, name, row, 0) + Turn(u"红色"_s, 10, mix->red),
                                   {u"绿色"_s, -20, mix->green},
                                   {u"蓝色"_s, 30, mix->blue},
                                   {u"常数"_s, -5, mix->constant}});
    Follow(
        kAdjustChannelMixer, [&](QImage& p) { MixChannels(p, red, green, blue); }, turns);
}

TEST_F(AdjustControls, GradientMap) {
    using enum GradientMapping;
    CGradient gradient = GradientTemplate(0.45f);
    GradientMapping by = Grey;
    bool reverse = false;
    const auto way = [&](const QString& item, GradientMapping its) {
        return Turn(u"方式"_s, Setting(item), by, its);
    };
    // Selects the middle stop before it touches the control, as the controls show and change the
    // selected stop. What is expected is the stop given in full, so colour, opacity and method
    // must repeat what earlier turns have set.
    const auto ofMiddleStop = [&](const QString& label, const Setting& setting, QRgb color, int method) {
        return Turn(
            label, [=](QWidget& page) { TakeStop(page, 1), Set(page, label, setting); },
            [=, &gradient] { gradient.SetPeg(1, color, 0.45f, method); });
    };
    // For controls whose effect is a call on the gradient and not a value for a variable.
    const auto own = [](const QString& label, const Setting& setting, const std::function<void()>& means) {
        return Turn(
            label, [=](QWidget& page) { Set(page, label, setting); }, means);
    };
    // Read before the first turn, which leaves the later ones free to change the stop.
    const int method = gradient.GetPeg(1).method;
    // Opacity 20 percent is 20 * 255 / 100 = 51, which the later stops keep. Ticking 量化 alone
    // gives 12 steps, the number is then set to 7. The place 0.75 does nothing until the button
    // adds a stop there, with the opacity and the method of the middle one; as it follows the stop
    // at 0.45 it has index 2, the one that is removed at the end.
    Follow(kAdjustGradientMap, [&](QImage& p) { MapImage(p, gradient, by, reverse); },
           {way(u"按红色映射"_s, Red),
            way(u"按绿色映射"_s, Green),
            way(u"按蓝色映射"_s, Blue),
            way(u"自由填充"_s, Across),
            {u"反向"_s, true, reverse},
            ofMiddleStop(u"当前原色"_s, QColor(200, 200, 0, 180), qRgba(200, 200, 0, 180), method),
            ofMiddleStop(u"不透明度"_s, 20, qRgba(200, 200, 0, 51), method),
            ofMiddleStop(u"渐变方式"_s, u"平化起点值"_s, qRgba(200, 200, 0, 51), 1),
            own(u"量化"_s, true, [&] { gradient.SetQuantization(12); }),
            own(u"数量"_s, 7, [&] { gradient.SetQuantization(7); }),
            own(u"位置"_s, 0.75, [] {}) + Asked(u"添加节点"_s, BoardGives(qRgb(0, 90, 90)),
                                                [&] { gradient.AddPeg(qRgba(0, 90, 90, 51), 0.75f, 1); }),
            own(u"删除节点"_s, true, [&] { gradient.RemovePeg(2); })});

    // Back to the starting gradient, for the dialogs opened from here on.
    gradient = GradientTemplate(0.45f);
    int radius = 10;
    // Free filling is chosen and the button pressed before the drag, which would otherwise go to
    // whatever tool is in hand. Only then is the turn played, on a line already drawn.
    const auto drawLine = [this](const Use& use) {
        UseNextDialog([this] { Choose(program, kAdjustGradientMap); },
                      [&](QDialog& dialog) {
                          Set(dialog, u"方式"_s, u"自由填充"_s);
                          Set(dialog, u"手工应用"_s, true);
                          program.Drag({{5, 20}, {50, 25}});
                          use(dialog);
                      });
    };
    Follow(drawLine,
           [&](QImage& p) {
               // The same two ends as in the drag above, (5, 20) and (50, 25).
               ApplyAlongLine(p, gradient, {5, 20, 50, 25}, radius);
           },
           {{u"渐变宽度(半径）"_s, 4, radius}});
}

TEST_F(AdjustControls, MatchColor) {
    // Sets the foreground colour of the program and the expected tint in one go. It must happen
    // before the dialog opens, which starts with the foreground colour.
    MatchColorOptions v{.tint = program.Options().foreground = qRgb(200, 0, 50)};
    const QImage source = NewPicture(4, 4, qRgb(30, 160, 90));
    Follow(kAdjustMatchColor, [&](QImage& p) { MatchColor(p, v); },
           {{u"亮度"_s, 20, v.luminance},
            {u"色彩强度"_s, -30, v.intensity},
            {u"颜色中和"_s, true, v.neutralize},
            {u"中和色浓度"_s, 80, v.fade},
            Asked(u"来源于颜色......"_s, BoardGives(qRgb(0, 0, 200)), [&] { v.tint = qRgb(0, 0, 200); }),
            Asked(u"来源于文件......"_s, FileOf(source), [&] { v.source = source; })});
}

TEST_F(AdjustControls, PhotoFilter) {
    const QRgb warm = qRgb(213, 137, 0);
    QRgb color = warm;
    int density = 25;
    bool preserveLight = true;
    // The colour is changed to blue first, so that choosing the filter in the last turn has
    // something to put back to warm.
    Follow(kAdjustPhotoFilter, [&](QImage& p) { ApplyPhotoFilter(p, color, density, preserveLight); },
           {{u"浓度"_s, 60, density},
            {u"保留亮度"_s, false, preserveLight},
            {u"颜色"_s, Setting(QColor(0, 90, 200)), color, qRgb(0, 90, 200), 1},
            Choice(u"滤镜"_s, color, warm)});
}

TEST_F(AdjustControls, APhotoFilterGivesGreyTheHueOfItsName) {
    const std::pair<QString, int> hues[] = {
        {u"加温滤镜(85)"_s, 40},  {u"加温滤镜(LBA)"_s, 40},  {u"加温滤镜(81)"_s, 40},
        {u"冷却滤镜(80)"_s, 210}, {u"冷却滤镜(LBB)"_s, 210}, {u"冷却滤镜(82)"_s, 210},
        {u"红色"_s, 0},           {u"橙色"_s, 30},           {u"黄色"_s, 60},
        {u"绿色"_s, 120},         {u"青色"_s, 180},          {u"蓝色"_s, 240},
        {u"紫色"_s, 270},         {u"洋红色"_s, 300},        {u"棕褐色"_s, 30},
        {u"深红"_s, 0},           {u"深蓝"_s, 240},          {u"深绿"_s, 120},
        {u"深黄"_s, 60},          {u"水下"_s, 170}};
    // Grey has no hue of its own, so the hue measured afterwards is the filter's. A fresh dialog
    // is opened for each name, at full density.
    picture = NewPicture(4, 4, Grey(160));
    for (const auto& filter : hues) {
        const Use choose = [&](QDialog& dialog) {
            Set(dialog, u"滤镜"_s, filter.first, 1);
            Set(dialog, u"浓度"_s, 100);
            Accept(dialog);
        };
        const QImage after = After(
            [&] { UseNextDialog([this] { program.frame.Commands().Run(kAdjustPhotoFilter); }, choose); });
        // Within 15 degrees: for blue, 240, anything from 225 to 255 will do.
        EXPECT_NEAR(after.pixelColor(0, 0).hue(), filter.second, 15) << filter.first.toStdString();
    }
}

TEST_F(AdjustControls, ThresholdAndPosterize) {
    int level = 128, levels = 4;
    Follow(kAdjustThreshold, [&](QImage& p) { Threshold(p, level); }, {{u"阈值"_s, 90, level}});
    Follow(kAdjustPosterize, [&](QImage& p) { Posterize(p, levels); }, {{u"色阶数"_s, 7, levels}});
}

TEST_F(AdjustControls, ReplaceColor) {
    std::vector<ColorSample> samples;
    int hue = 0, saturation = 100, lightness = 100;
    // Read once at the start, as the samples expected below must hold colours of the untouched
    // picture.
    const QRgb first = picture.pixel(30, 20), second = picture.pixel(5, 40), third = picture.pixel(50, 5);
    // Without a sample nothing is replaced. With several, they share one new colour, made from the
    // sample taken last.
    const auto change = [&](QImage& p) {
        if (!samples.empty())
            ReplaceColor(p, samples, ShiftColor(samples.back().color, hue, saturation, lightness));
    };
    using Samples = decltype(samples);
    const auto pick = [&](QRgb color, const Samples& all) {
        return Turn(u"原色"_s, Setting(QColor(color)), samples, all);
    };
    // The three buttons change no picture; they decide what the next pick does, so they are joined
    // to one.
    const auto way = [](const QString& text) {
        return Turn(
            text, [=](QWidget& page) { Set(page, text, true); }, [] {});
    };
    // The list follows the samples as they grow. The first has the starting tolerance 32, and
    // after the slider is moved both it and later ones have 60. Subtracting does not delete a
    // sample but adds one marked true. The hue slider rests at 100, so 150 means a shift of 50.
    Follow(kAdjustReplaceColor, change,
           {pick(first, {{first, 32}}),
            {u"颜色容差"_s, Setting(60), samples, Samples{{first, 60}}},
            {u"色相"_s, Setting(150), hue, 50},
            {u"饱和度"_s, 60, saturation},
            {u"明度"_s, 130, lightness},
            way(u"添加"_s) + pick(second, {{first, 60}, {second, 60}}),
            way(u"减去"_s) + pick(first, {{first, 60}, {second, 60}, {first, 60, true}}),
            way(u"新取样"_s) + pick(third, {{third, 60}})});
}

TEST_F(AdjustControls, Inks) {
    // Both dialogs have the same controls and both functions the same parameters, so one list
    // serves them. The expected values start anew for each command.
    for (const auto& [command, shift] :
         {std::pair(kAdjustColor, &AdjustColor), {kAdjustSelectiveColor, &SelectiveColor}}) {
        InkShift v;
        const auto range = [&](const QString& item, int its) { return Item(u"颜色"_s, item, v.range, its); };
        // The inks and the method are set first, under the range that InkShift starts with. When
        // the other ranges are chosen there is thus something to shift in them.
        Follow(command, [&v, shift = shift](QImage& p) { shift(p, v); },
               {{u"青色"_s, 20, v.cyan},
                {u"洋红"_s, 40, v.magenta},
                {u"黄色"_s, 60, v.yellow},
                {u"黑色"_s, 30, v.black},
                Choice(u"绝对"_s, v.method, v.kAbsolute),
                range(u"绿色"_s, v.kGreens),
                range(u"蓝色"_s, v.kBlues),
                range(u"青色"_s, v.kCyans),
                range(u"洋红"_s, v.kMagentas),
                range(u"黄色"_s, v.kYellows),
                range(u"黑色"_s, v.kBlacks),
                range(u"白色"_s, v.kWhites),
                range(u"中灰"_s, v.kGreys)});
    }
}

TEST_F(AdjustControls, ShadowAndHighlight) {
    // Must equal the state in which the dialog opens, since a turn changes one field and leaves
    // the others as they stand here.
    ShadowHighlightOptions v{50, 50, 50, 50, 100, 100, 0.03, 0.03};
    // The tone width of the highlights counts from the other end: 70 on the control is a threshold
    // of 100 - 70 = 30. The two clips are a hundredth of what the control shows, so 20 means 0.2.
    Follow(kAdjustShadowHighlight, [&](QImage& p) { ShadowHighlight(p, v); },
           {{u"数量"_s, 80, v.shadowAmount},
            {u"色调宽度"_s, 40, v.shadowThreshold},
            {u"数量"_s, 20, v.highlightAmount, 1},
            {u"色调宽度"_s, Setting(70), v.highlightThreshold, 30, 1},
            {u"亮度"_s, 110, v.brightness},
            {u"中间调对比度"_s, 80, v.contrast},
            {u"裁剪白色"_s, Setting(20), v.highlightWhite, 0.2},
            {u"裁剪黑色"_s, Setting(10), v.shadowBlack, 0.1}});
}

// A grey ramp on top; under it a white page, and the same cut out with a soft rim over a hidden colour.
TEST_F(AdjustControls, NamesComeTrueOnARampAPageAndACutOut) {
    // Row 0 holds grey x at column x, row 1 is white, row 2 is white with opacity x. The first
    // pixel of row 2 is fully clear with green beneath, which must not leak into its neighbours.
    picture = Painted(256, 3, [](int x, int y) {
        return y == 0 ? Grey(x) : y == 1 ? Grey(255) : x == 0 ? qRgba(0, 200, 0, 0) : qRgba(255, 255, 255, x);
    });
    const auto ramp = [](const QImage& p, int (*part)(QRgb)) { return Along(p, {0, 0}, {255, 0}, part); };
    const auto isGrey = [&](const QImage& p) { return Most(ramp(p, ChromaOf)) == 0; };
    const auto rises = [&](const QImage& p) { return std::ranges::is_sorted(ramp(p, qGreen)); };
    // The limits follow from the settings. A sample of grey 250 with the starting tolerance 32
    // reaches down to 218, so 217 stays as it is.
    const struct {
        int command;
        std::vector<std::pair<QString, Setting>> settings;
        const char* says;
        std::function<bool(const QImage&)> shows;
        // What white must become, on the page and beneath the soft rim alike. With 40 percent less
        // red it is 255 * 0.6 = 153 in red and 255 in the others.
        QRgb page;
    } cases[] = {
        {kAdjustChannelMixer,
         {{u"红色"_s, -40}},
         "less red, evenly; green stays",
         [&](auto& p) { return Steepest(ramp(p, qRed)) == 1 && ramp(p, qGreen) == ramp(picture, qGreen); },
         qRgb(153, 255, 255)},
        {kAdjustGradientMap,
         {},
         "from red through green without a jump",
         [&](auto& p) {
             // The middle stop lies at 0.45, which on the ramp is column 0.45 * 255 = 115, where
             // green has to be strong.
             return p.pixel(0, 0) == qRgb(255, 0, 0) && qGreen(p.pixel(115, 0)) > 200 &&
                    std::max({Steepest(ramp(p, qRed)), Steepest(ramp(p, qGreen)), Steepest(ramp(p, qBlue))}) <
                        6;
         },
         qRgb(135, 136, 255)},
        {kAdjustReplaceColor,
         {{u"原色"_s, QColor(Grey(250))}, {u"色相"_s, 150}, {u"明度"_s, 40}},
         "only the near whites change, and get no hue",
         [&](auto& p) { return isGrey(p) && p.pixel(217, 0) == Grey(217) && p.pixel(218, 0) == Grey(99); },
         Grey(99)},
        {kAdjustColor,
         {{u"颜色"_s, u"黑色"_s}, {u"黑色"_s, 100}},
         "darker greys in their order; white is no black",
         [&](auto& p) {
             return isGrey(p) && rises(p) && Steepest(ramp(p, qGreen)) <= 2 && LevelAt(p, 100, 0) < 80;
         },
         Grey(255)},
        {kAdjustThreshold,
         {},
         "black up to the middle, then white",
         [&](auto& p) {
             // The starting threshold 128 still belongs to the black side; white begins at 129.
             return isGrey(p) && rises(p) && LevelAt(p, 128, 0) == 0 && LevelAt(p, 129, 0) == 255;
         },
         Grey(255)},
        {kAdjustPosterize,
         {{u"色阶数"_s, 5}},
         "five steps up from black",
         [&](auto& p) {
             const std::vector<int> levels = ramp(p, qGreen);
             // Column 255 is left out: the five levels have to be found among the greys 0 to 254.
             return isGrey(p) && rises(p) && std::set(levels.begin(), levels.end() - 1).size() == 5;
         },
         Grey(255)},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.says);
        // Settings are made in the order of the table. For the inks the range must come before the
        // amount, which belongs to the range chosen.
        const Use use = [&](QDialog& dialog) {
            for (const auto& [label, setting] : c.settings) Set(dialog, label, setting);
            Accept(dialog);
        };
        const QImage after =
            After([&] { UseNextDialog([&] { program.frame.Commands().Run(c.command); }, use); });
        EXPECT_TRUE(c.shows(after));
        for (int x = 0; x < 256; ++x) {
            ASSERT_EQ(after.pixel(x, 1), c.page) << std::hex << after.pixel(x, 1);
            ASSERT_EQ(qAlpha(after.pixel(x, 2)), x);
            // Setting the opacity bits to full leaves the bare colour to compare. It must match
            // the page at any opacity above 0; column 0 is exempt because its colour is hidden.
            ASSERT_TRUE(x == 0 || (after.pixel(x, 2) | ~RGB_MASK) == c.page) << "a fringe";
        }
    }
}

}  // namespace
