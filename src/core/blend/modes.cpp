#include "core/blend/modes.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "core/blend/formulas.h"
#include "core/image/color_triple.h"
#include "core/image/picture.h"

namespace {

// Inlined, so that each mode pays only for the parts it uses.
Q_ALWAYS_INLINE CColorTriple HsvOf(QRgb color) {
    return CColorTriple::Of(color).RgbToHsv();
}

int Upper(int s, int) {
    return s;
}

int ColorBurn(int s, int d) {
    return d == 0 ? 0 : ClampToByte(static_cast<int>(s - static_cast<double>((255 - s) * (255 - d)) / d));
}

int Dodge(int s, int d) {
    return d == 255 ? 255 : ClampToByte(s + static_cast<double>(s + d) / (255 - d));
}

int Add(int s, int d) {
    return std::min(255, s + d);
}

int SoftLight(int s, int d) {
    const double pull = 0.5 - (d - 128) / 255.0;
    return ClampToByte(s >= 128 ? d + (255 - d) * ((s - 128) / 128.0) * pull
                                : d - d * ((128 - s) / 128.0) * pull);
}

int HardLight(int s, int d) {
    if (s < 128) return d - d * (128 - s) / 128;
    return ClampToByte(d + (s - 127.5) * (1 - (d - 127.5) / 127.5));
}

int VividLight(int s, int d) {
    if (s == 255) return d > 0 ? 255 : 0;
    return ClampToByte((d / 255.0) / ((1 - s / 255.0) * 2) * 255);
}

int PinLight(int s, int d) {
    const double upper = s / 255.0, lower = d / 255.0;
    if (2 * upper - 1 > lower) return static_cast<int>((2 * upper - 1) * 255);
    if (2 * upper < lower) return static_cast<int>(2 * upper * 255);
    return d;
}

bool IsUpperDarker(QRgb upper, QRgb lower) {
    const CColorTriple s = HsvOf(upper), d = HsvOf(lower);
    return s.b <= d.b || s.g >= d.g;
}

// Both mixed modes begin with the hue halfway between the two colours. The upper colour counts as it is; only
// a nearly black one is lifted first.
bool IsNearlyBlack(QRgb color) {
    return qRed(color) + qGreen(color) + qBlue(color) < 3;
}

Q_ALWAYS_INLINE CColorTriple HalfwayHsv(CColorTriple upper, QRgb lower) {
    const auto halfway = [](int s, int d) { return ClampToByte(s + (d - s) * 128 / 255); };
    return CColorTriple{halfway(upper.r, qRed(lower)), halfway(upper.g, qGreen(lower)),
                        halfway(upper.b, qBlue(lower))}
        .RgbToHsv();
}

QRgb MixBurn(QRgb upper, QRgb lower) {
    CColorTriple s = HsvOf(upper);
    if (IsNearlyBlack(upper)) s.g *= 2;
    const CColorTriple x = HalfwayHsv(s.HsvToRgb(), lower);
    return CColorTriple{x.r, std::max(x.g, s.g), std::min(x.b, s.b)}.HsvToRgb().ToRgb();
}

QRgb MixLighten(QRgb upper, QRgb lower) {
    CColorTriple s = HsvOf(upper);
    const CColorTriple d = HsvOf(lower);
    if (IsNearlyBlack(upper)) {
        s = CColorTriple{s.r, s.g * 2, s.b * 2}.HsvToRgb();
        const auto harden = [](int c) { return ClampToByte((c - 128) * 2 + 128); };
        s = {harden(s.r), harden(s.g), harden(s.b)};
    } else {
        s = s.HsvToRgb();
    }
    return CColorTriple{HalfwayHsv(s, lower).r, d.g, d.b}.HsvToRgb().ToRgb();
}

struct ModeRow {
    Blend mode;
    QStringView label;
    int (*channel)(int s, int d);
    QRgb (*color)(QRgb upper, QRgb lower) = nullptr;
    bool exact = false;
};

// The one table of blend modes, in the order of the enumeration.
constexpr ModeRow kRows[] = {
    {Blend::Normal, u"正常", Upper, nullptr, true},
    {Blend::Dissolve, u"溶解", Upper, nullptr, true},
    {Blend::Darken, u"变暗", [](int s, int d) { return std::min(s, d); }},
    {Blend::Multiply, u"正片叠底", [](int s, int d) { return s * d / 255; }},
    {Blend::ColorBurn, u"颜色加深", ColorBurn},
    {Blend::LinearBurn, u"线性加深", [](int s, int d) { return std::max(0, s + d - 255); }},
    {Blend::DarkerColor, u"深色", nullptr, [](QRgb s, QRgb d) { return IsUpperDarker(s, d) ? s : d; }},
    {Blend::MixBurn, u"混合加深", nullptr, MixBurn},
    {Blend::Lighten, u"变亮", [](int s, int d) { return std::max(s, d); }},
    {Blend::Screen, u"滤色",
     [](int s, int d) { return static_cast<int>(255 - (255 - s) * (255 - d) / 255.0); }},
    {Blend::ColorDodge, u"颜色减淡", Add},
    {Blend::LinearDodge, u"线性减淡", Dodge},
    {Blend::LighterColor, u"浅色", nullptr, [](QRgb s, QRgb d) { return IsUpperDarker(s, d) ? d : s; }},
    {Blend::MixLighten, u"混合变亮", nullptr, MixLighten},
    {Blend::Overlay, u"叠加", [](int s, int d) { return ClampToByte(d - d * (128 - s) / 128); }},
    {Blend::SoftLight, u"柔光", SoftLight},
    {Blend::HardLight, u"强光", HardLight},
    {Blend::VividLight, u"亮光", VividLight, nullptr, true},
    {Blend::LinearLight, u"线性光",
     [](int s, int d) { return ClampToByte(((s / 255.0) * 2 + d / 255.0 - 1) * 255); }},
    {Blend::PinLight, u"点光", PinLight},
    {Blend::HardMix, u"实色混合", [](int s, int d) { return s + d > 255 ? 255 : 0; }},
    {Blend::Add, u"相加", Add},
    {Blend::Subtract, u"相减", [](int s, int d) { return std::max(0, s - d); }},
    {Blend::Difference, u"差值", [](int s, int d) { return std::abs(s - d); }},
    {Blend::Exclusion, u"排除", [](int s, int d) { return ClampToByte(s + d - s * d / 128.0); }},
    {Blend::Divide, u"划分", [](int s, int d) { return s == 0 ? 0 : ClampToByte(d * 255.0 / s); }},
    {Blend::Hue, u"色相交换", nullptr,
     [](QRgb upper, QRgb lower) {
         const CColorTriple s = HsvOf(upper), d = HsvOf(lower);
         return CColorTriple{s.r, d.g, d.b}.HsvToRgb().ToRgb();
     }},
    {Blend::Saturation, u"饱和度交换", nullptr,
     [](QRgb upper, QRgb lower) {
         const CColorTriple s = HsvOf(upper), d = HsvOf(lower);
         return CColorTriple{d.r, s.g, d.b}.HsvToRgb().ToRgb();
     }},
    {Blend::Luminosity, u"明度交换", nullptr,
     [](QRgb upper, QRgb lower) {
         const CColorTriple s = HsvOf(upper), d = HsvOf(lower);
         return CColorTriple{d.r, d.g, s.b}.HsvToRgb().ToRgb();
     }},
    {Blend::Separator, u"------------", Upper, nullptr, true},
};
constexpr size_t kRowCount = std::size(kRows);
static_assert([] {
    for (size_t i = 0; i < kRowCount; ++i)
        if (static_cast<size_t>(kRows[i].mode) != i) return false;
    return true;
}());

// Every per-channel formula worked out once for all pairs.
struct Formulas {
    std::array<ModeFormula, kRowCount> rows;
    std::array<std::array<uchar, 65536>, kRowCount> tables;

    Formulas() {
        for (size_t i = 0; i < kRowCount; ++i) {
            const ModeRow& row = kRows[i];
            rows[i] = {row.channel ? tables[i].data() : nullptr, row.color, row.exact};
            if (!row.channel) continue;
            for (int s = 0; s < 256; ++s)
                for (int d = 0; d < 256; ++d) tables[i][s << 8 | d] = static_cast<uchar>(row.channel(s, d));
        }
    }
};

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
    return std::array{Normal,     Normal,    Darken,    Multiply,  ColorBurn,  LinearBurn,  DarkerColor,
                      MixBurn,    Separator, Lighten,   Screen,    ColorDodge, LinearDodge, LighterColor,
                      MixLighten, Separator, Overlay,   SoftLight, HardLight,  VividLight,  LinearLight,
                      PinLight,   HardMix,   Separator, Add,       Subtract,   Separator,   Difference,
                      Exclusion,  Divide,    Separator, Hue,       Saturation, Luminosity};
}();

}  // namespace

const ModeFormula& FormulaOf(Blend mode) {
    static const Formulas formulas;
    return formulas.rows[static_cast<size_t>(mode)];
}

QString BlendLabel(Blend mode) {
    return kRows[static_cast<size_t>(mode)].label.toString();
}

const std::vector<Blend>& ModesOf(ModeList list) {
    static const std::vector<Blend> pixel(kPixelModes.begin(), kPixelModes.end());
    static const std::vector<Blend> pixelShort(pixel.begin(), pixel.begin() + 27);
    static const std::vector<Blend> withDissolve = [] {
        std::vector<Blend> modes = pixel;
        modes.insert(modes.begin() + 1, Blend::Dissolve);
        return modes;
    }();
    static const std::vector<Blend> apply(kApplyModes.begin(), kApplyModes.end());
    switch (list) {
        case ModeList::Pixel:
            return pixel;
        case ModeList::PixelShort:
            return pixelShort;
        case ModeList::WithDissolve:
            return withDissolve;
        case ModeList::Apply:
            return apply;
    }
    return pixel;
}

Blend ModeAt(ModeList list, int row) {
    const std::vector<Blend>& modes = ModesOf(list);
    if (row < 0 || row >= static_cast<int>(modes.size())) return Blend::Normal;
    return modes[row] == Blend::Separator ? modes[row + 1] : modes[row];
}

QRgb BlendColor(Blend mode, QRgb upper, QRgb lower, int t) {
    const bool forPictures = mode == Blend::MixBurn || mode == Blend::MixLighten;
    const ModeFormula& formula = FormulaOf(forPictures ? Blend::Normal : mode);
    return formula.MixLower(formula.Of(upper, lower), lower, std::clamp(t, 0, 255));
}

QRgb BlendPixel(int row, QRgb upper, QRgb lower, int t) {
    if (row <= 0 || row >= static_cast<int>(kPixelModes.size())) return lower;
    const Blend mode = kPixelModes[row];
    return mode == Blend::Separator ? lower : BlendColor(mode, upper, lower, t);
}
