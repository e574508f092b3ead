/*
 * Turns a blend mode into arithmetic, labels and list rows. The table kRows ties each mode to its
 * label and formula; FormulaOf works the channel formulas out into 256 x 256 tables at its first
 * call, and leaves the table null for modes that need the whole colour. The lists behind ModesOf
 * pick modes by row, and ModeAt and the labels start from such a row. BlendColor mixes single
 * colours, while layers go on to BlendImages. In the formulas s is the upper channel and d the
 * lower one, both 0 … 255.
 */
#include "core/blend/modes.h"

#include <algorithm>
#include <array>

#include "core/base/wide.h"
#include "core/blend/formulas.h"
#include "core/picture/pixel_pass.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The whole part of a / b, for several pairs at a time. It is exact below 256, and nobody needs more.
VEMO_INLINE int Quotient(int a, int b) {
    // A divisor of 0 counts as 1. Dodge at s = 255 and Divide at s = 0 therefore need no branch
    // against division by zero.
    return static_cast<int>(static_cast<float>(a) / static_cast<float>(std::max(1, b)));
}

// What is taken from the lower colour is rounded up. Black burns as the darkest grey does, so white stays
// white.
VEMO_INLINE int ColorBurn(int s, int d) {
    // Adding by - 1 before the division rounds up. With s = 128 and d = 200, 55 * 127 + 127 =
    // 7112, divided by 128 gives 55, so the result is 145.
    const int by = std::max(1, s);
    return std::max(0, d - Quotient((255 - d) * (255 - s) + by - 1, by));
}

// The lower colour grows by s / (255 - s) of itself: s = 128 and d = 100 give 100 + 12800 / 127 =
// 200. At s = 255 anything above black turns white, but black stays black.
VEMO_INLINE int Dodge(int s, int d) {
    return std::min(255, d + Quotient(s * d, 255 - s));
}

// White wherever the upper colour is no lighter than the lower one, also where it is black: the mask stands
// for that branch.
VEMO_INLINE int Divide(int s, int d) {
    // For s = 0 the shift keeps the sign of -1, so the mask is 255 and the result white even over
    // black; for every other s the mask is 0.
    return std::min(255, Quotient(d * 255, s)) | ((s - 1) >> 8 & 255);
}

// Towards white or black by how far the upper colour is from grey, the less the further the lower one is from
// it. All fractions have the denominator 128 · 510.
int SoftLight(int s, int d) {
    const int room = s >= 128 ? 255 - d : d;
    // The products are kept within 16 bits: middle is at most 255 and s - 128 at least -128, so
    // the extreme is -32640.
    const auto middle = std::min(static_cast<qint16>(511 - 2 * d), static_cast<qint16>(2 * d - 1));
    // 65280 is 128 * 510, and the shift by 8 and the division by 255 take it out again. For s =
    // 192 and d = 100 the sum is 6528000 + 155 * 12736 = 8502080, which gives 130. Over black the
    // sum can fall below zero, hence the lower bound.
    const int sum = d * 65280 + static_cast<qint16>(room) * static_cast<qint16>((s - 128) * middle);
    return static_cast<quint16>(std::max(0, sum) >> 8) / 255;
}

// Below 128 the lower colour is scaled down to s / 128 of itself, so s = 64 halves it. From 128 on
// it moves towards white, and a white lower colour stays white.
int HardLight(int s, int d) {
    if (s < 128) return d - d * (128 - s) / 128;
    return ClampToByte(d + (s - 127.5) * (1 - (d - 127.5) / 127.5));
}

// The lower colour is divided by twice the distance of the upper one from white, so a black upper
// colour halves it. At s = 255 that distance is zero, which is why this case is settled first.
int VividLight(int s, int d) {
    if (s == 255) return d > 0 ? 255 : 0;
    return ClampToByte((d / 255.0) / ((1 - s / 255.0) * 2) * 255);
}

// The lower colour is held between 2s - 255 and 2s. Over d = 100, s = 200 lifts it to about 145, s
// = 40 lowers it to about 80, and s = 100 leaves it alone.
int PinLight(int s, int d) {
    const double upper = s / 255.0, lower = d / 255.0;
    if (2 * upper - 1 > lower) return static_cast<int>((2 * upper - 1) * 255);
    if (2 * upper < lower) return static_cast<int>(2 * upper * 255);
    return d;
}

// This is d + 2s - 255 in whole channel values, before the limits are applied.
int LinearLight(int s, int d) {
    return ClampToByte(((s / 255.0) * 2 + d / 255.0 - 1) * 255);
}

// The formula is a template argument, so each mode gets a loop of its own without a call through a
// pointer. The cast keeps only the low byte, so a formula must stay within 0 … 255 itself.
template <auto Of>
VEMO_WIDE void LineOf(const uchar* s, const uchar* d, uchar* m, int count) {
    for (int i = 0; i < count; ++i) m[i] = static_cast<uchar>(Of(s[i], d[i]));
}

// How a mode comes to its colours: by a formula for each channel, or from the whole colours.
struct Way {
    int (*channel)(int s, int d) = nullptr;
    ChannelLine channels = nullptr;
    ColorLine colors = nullptr;

    // The constructors are implicit so that a row of kRows can name a bare function. Without a
    // line function, as for HardLight, only the table serves the mode.
    constexpr Way(int (*formula)(int, int)) : channel(formula) {}
    constexpr Way(int (*formula)(int, int), ChannelLine line) : channel(formula), channels(line) {}
    constexpr Way(ColorLine line) : colors(line) {}
};

// Quicker worked out than looked up.
template <auto Of>
constexpr Way kQuick{Of, LineOf<Of>};

constexpr Way kUpper = kQuick<[](int s, int) { return s; }>;
constexpr Way kLower = kQuick<[](int, int d) { return d; }>;
constexpr Way kSum = kQuick<[](int s, int d) { return std::min(255, s + d); }>;

struct ModeRow {
    Blend mode;
    QStringView label;
    Way way;
    // Handed on through ModeFormula to MixChannel; it does not change what the formula itself
    // yields.
    bool exact = false;
};

// The one table of blend modes, in the order of the enumeration.
constexpr ModeRow kRows[] = {
    {Blend::Normal, u"正常", kUpper, true},
    {Blend::Dissolve, u"溶解", kUpper, true},
    {Blend::Darken, u"变暗", kQuick<[](int s, int d) { return std::min(s, d); }>},
    {Blend::Multiply, u"正片叠底", kQuick<[](int s, int d) { return s * d / 255; }>},
    {Blend::ColorBurn, u"颜色加深", kQuick<ColorBurn>},
    {Blend::LinearBurn, u"线性加深", kQuick<[](int s, int d) { return std::max(0, s + d - 255); }>},
    {Blend::DarkerColor, u"深色", DarkerColorLine},
    {Blend::MixBurn, u"混合加深", MixBurnLine},
    {Blend::Lighten, u"变亮", kQuick<[](int s, int d) { return std::max(s, d); }>},
    // The part taken from white is rounded up.
    {Blend::Screen, u"滤色",
     kQuick<[](int s, int d) { return 255 - static_cast<quint16>((255 - s) * (255 - d) + 254) / 255; }>},
    {Blend::ColorDodge, u"颜色减淡", kSum},
    {Blend::LinearDodge, u"线性减淡", kQuick<Dodge>},
    {Blend::LighterColor, u"浅色", LighterColorLine},
    {Blend::MixLighten, u"混合变亮", MixLightenLine},
    {Blend::Overlay, u"叠加",
     kQuick<[](int s, int d) { return std::clamp(d - d * (128 - s) / 128, 0, 255); }>},
    {Blend::SoftLight, u"柔光", kQuick<SoftLight>},
    {Blend::HardLight, u"强光", HardLight},
    {Blend::VividLight, u"亮光", VividLight, true},
    {Blend::LinearLight, u"线性光", LinearLight},
    {Blend::PinLight, u"点光", PinLight},
    {Blend::HardMix, u"实色混合", kQuick<[](int s, int d) { return (s + d > 255) ? 255 : 0; }>},
    {Blend::Add, u"相加", kSum},
    {Blend::Subtract, u"相减", kQuick<[](int s, int d) { return std::max(0, s - d); }>},
    {Blend::Difference, u"差值", kQuick<[](int s, int d) { return std::max(s, d) - std::min(s, d); }>},
    {Blend::Exclusion, u"排除",
     kQuick<[](int s, int d) { return std::min(255, (128 * (s + d) - s * d) / 128); }>},
    {Blend::Divide, u"划分", kQuick<Divide>},
    {Blend::Hue, u"色相交换", HueLine},
    {Blend::Saturation, u"饱和度交换", SaturationLine},
    {Blend::Luminosity, u"明度交换", LuminosityLine},
    {Blend::Color, u"颜色",
     ColorLine([](auto upper, auto lower, QRgb* m, int n) { LuminosityLine(lower, upper, m, n); })},
    {Blend::Behind, u"背后", kLower},
    {Blend::Erase, u"清除", kLower},
    {Blend::None, u"无", kLower},
    {Blend::Separator, u"------------", kLower},
};
constexpr size_t kRowCount = std::size(kRows);
// Modes are used directly as indexes into kRows, so a row that is moved, or left out in the
// middle, must stop the build.
static_assert([] {
    for (size_t i = 0; i < kRowCount; ++i)
        if (static_cast<size_t>(kRows[i].mode) != i) return false;
    return true;
}());

// Every per-channel formula worked out once for all pairs.
struct Formulas {
    // These rows point into the tables of the same object, so it must not be copied or moved.
    std::array<ModeFormula, kRowCount> rows;
    // About 2.2 MB for 34 modes. The tables of modes that work on whole colours are not filled.
    std::array<std::array<uchar, 65536>, kRowCount> tables;

    Formulas() {
        for (size_t i = 0; i < kRowCount; ++i) {
            const ModeRow& row = kRows[i];
            const auto channel = row.way.channel;
            rows[i] = {channel ? tables[i].data() : nullptr, row.way.channels, row.way.colors, row.exact};
            if (!channel) continue;
            // The upper value is the high byte of the index, and readers must build it the same
            // way. Multiply puts 78 for s = 200 and d = 100 at 51300.
            for (int s = 0; s < 256; ++s)
                for (int d = 0; d < 256; ++d) tables[i][s << 8 | d] = static_cast<uchar>(channel(s, d));
        }
    }
};

// Row numbers are kept in settings, so a mode put in the middle changes what they mean. Hue,
// Saturation and Luminosity must stay last, because the short list is cut off before them.
constexpr auto kPixelModes = [] {
    using enum Blend;
    return std::array{Normal,       Separator, Darken,  Multiply,  ColorBurn,  LinearBurn,
                      DarkerColor,  Separator, Lighten, Screen,    ColorDodge, LinearDodge,
                      LighterColor, Separator, Overlay, SoftLight, HardLight,  VividLight,
                      LinearLight,  PinLight,  HardMix, Separator, Add,        Subtract,
                      Difference,   Exclusion, Divide,  Hue,       Saturation, Luminosity};
}();

constexpr auto kApplyModes = [] {
    using enum Blend;
    return std::array{None,       Normal,    Darken,    Multiply,  ColorBurn,  LinearBurn,  DarkerColor,
                      MixBurn,    Separator, Lighten,   Screen,    ColorDodge, LinearDodge, LighterColor,
                      MixLighten, Separator, Overlay,   SoftLight, HardLight,  VividLight,  LinearLight,
                      PinLight,   HardMix,   Separator, Add,       Subtract,   Separator,   Difference,
                      Exclusion,  Divide,    Separator, Hue,       Saturation, Luminosity};
}();

constexpr auto kShapeModes = [] {
    using enum Blend;
    return std::array{Normal,     Dissolve,    Behind,     Erase,      Separator, Darken,
                      Multiply,   ColorBurn,   LinearBurn, Separator,  Lighten,   Screen,
                      ColorDodge, LinearDodge, Separator,  Overlay,    SoftLight, HardLight,
                      VividLight, LinearLight, PinLight,   HardMix,    Separator, Difference,
                      Exclusion,  Separator,   Hue,        Saturation, Color,     Luminosity};
}();

// The numbers under which one layer is blended into another. Where nothing stands, nothing happens.
constexpr auto kLayerModes = [] {
    using enum Blend;
    // These numbers are not rows of ModeList::Apply: 3 is Darken here but Multiply there.
    return std::array{None,         Dissolve,  Separator,  Darken,  Multiply,   ColorBurn,  LinearBurn,
                      DarkerColor,  MixBurn,   Separator,  Lighten, Screen,     ColorDodge, LinearDodge,
                      LighterColor, Separator, MixLighten, Overlay, SoftLight,  HardLight,  VividLight,
                      LinearLight,  PinLight,  HardMix,    Add,     Subtract,   Separator,  Difference,
                      Exclusion,    Divide,    Separator,  Hue,     Saturation, Luminosity};
}();

}  // namespace

// The tables are built once, at the first call, which therefore takes longer. The reference stays
// valid until the program ends; the mode is not checked against the table's size.
const ModeFormula& FormulaOf(Blend mode) {
    static const Formulas formulas;
    return formulas.rows[static_cast<size_t>(mode)];
}

QString BlendLabel(Blend mode) {
    return kRows[static_cast<size_t>(mode)].label.toString();
}

// A row outside the list gives an empty string. The special wordings change only the text, never
// the mode that ModeAt returns.
QString BlendLabel(ModeList list, int row) {
    const std::vector<Blend>& modes = ModesOf(list);
    if (row < 0 || row >= static_cast<int>(modes.size())) return {};
    if (list == ModeList::Apply) {
        if (modes[row] == Blend::Normal) return u"仅不透明度"_s;
        if (modes[row] == Blend::LinearDodge) return u"线性减淡—添加"_s;
        if (modes[row] == Blend::Subtract) return u"减去"_s;
    }
    if (list == ModeList::Shape) {
        if (modes[row] == Blend::Hue) return u"色相"_s;
        if (modes[row] == Blend::Saturation) return u"饱和度"_s;
        if (modes[row] == Blend::Luminosity) return u"亮度"_s;
    }
    return BlendLabel(modes[row]);
}

const std::vector<Blend>& ModesOf(ModeList list) {
    static const std::vector<Blend> pixel(kPixelModes.begin(), kPixelModes.end());
    static const std::vector<Blend> pixelShort(pixel.begin(), pixel.begin() + 27);
    // Dissolve becomes row 1, so every later row lies one further down than in the pixel list.
    static const std::vector<Blend> withDissolve = [] {
        std::vector<Blend> modes = pixel;
        modes.insert(modes.begin() + 1, Blend::Dissolve);
        return modes;
    }();
    static const std::vector<Blend> apply(kApplyModes.begin(), kApplyModes.end());
    static const std::vector<Blend> shape(kShapeModes.begin(), kShapeModes.end());
    switch (list) {
        case ModeList::Pixel:
            return pixel;
        case ModeList::PixelShort:
            return pixelShort;
        case ModeList::WithDissolve:
            return withDissolve;
        case ModeList::Apply:
            return apply;
        case ModeList::Shape:
            return shape;
    }
    return pixel;
}

Blend ModeAt(ModeList list, int row) {
    const std::vector<Blend>& modes = ModesOf(list);
    if (row < 0 || row >= static_cast<int>(modes.size())) return Blend::Normal;
    // Looking one row further relies on no list ending with a separator or holding two in
    // succession.
    return modes[row] == Blend::Separator ? modes[row + 1] : modes[row];
}

QRgb BlendColor(Blend mode, QRgb upper, QRgb lower, int t) {
    const bool forPictures = mode == Blend::MixBurn || mode == Blend::MixLighten;
    const ModeFormula& formula = FormulaOf(forPictures ? Blend::Normal : mode);
    t = std::clamp(t, 0, 255);
    // No table means that the mode needs all three channels together, so its line function runs on
    // a line of one pixel.
    if (!formula.table) {
        QRgb result;
        formula.Blend(&upper, &lower, t, &result, 1);
        return WithAlphaOf(result, lower);
    }
    const auto blend = [&](int s, int d) {
        return MixChannel(formula.table[s << 8 | d], d, t, formula.exact);
    };
    return qRgba(blend(qRed(upper), qRed(lower)), blend(qGreen(upper), qGreen(lower)),
                 blend(qBlue(upper), qBlue(lower)), qAlpha(lower));
}

// Row 0 is Normal in the list but means no blending here. Separators are not skipped as in ModeAt;
// their formula yields the lower colour.
QRgb BlendPixel(int row, QRgb upper, QRgb lower, int t) {
    if (row <= 0 || row >= static_cast<int>(kPixelModes.size())) return lower;
    return BlendColor(kPixelModes[row], upper, lower, t);
}

void BlendLayerByModeNumber(int number, QImage& upper, QImage& lower, double opacity, Random& random) {
    if (number < 0 || number >= static_cast<int>(kLayerModes.size())) return;
    const Blend mode = kLayerModes[number];
    // `t` is the share of the lower picture, so the opacity is turned round: 50 % gives 127.5, cut
    // to 127.
    BlendPlacement placement;
    // Both are truncated, which leaves a dissolve at 100 % one part of the lower picture.
    placement.t = mode == Blend::Dissolve ? 255 - PercentToByteBelowFull(opacity)
                                          : static_cast<int>(255.0 - 2.55 * opacity);
    // An upper picture 100 high and a lower one 60 high give 40, so that their last rows meet. A
    // taller lower picture makes it negative.
    placement.offset = {0, upper.height() - lower.height()};
    BlendImages(mode, upper, lower, placement, random);
}
