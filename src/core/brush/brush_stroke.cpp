#include "core/brush/brush_stroke.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "core/base/rows.h"
#include "core/brush/in_mode.h"
#include "core/color/color_match.h"
#include "core/color/color_triple.h"
#include "core/picture/mix_colors.h"
#include "core/picture/paint.h"
#include "core/picture/picture.h"

namespace {

// The source pixel that the texture's grey puts its saturation or brightness on.
QRgb Textured(QRgb source, int mode, int gray) {
    CColorTriple hsv = CColorTriple::Of(source).RgbToHsv();
    if (mode == BrushSettings::Saturation || mode == BrushSettings::SaturationAndBrightness) hsv.g = gray;
    if (mode == BrushSettings::Brightness) hsv.b = (gray + hsv.b) / 2;
    if (mode == BrushSettings::SaturationAndBrightness) hsv.b = gray;
    return hsv.HsvToRgb().ToRgb(qAlpha(source));
}

QRgb MoreContrast(QRgb color, int catalysis) {
    const int k = (catalysis + 100) * 128 / 100;
    const auto stretch = [k](int v) { return ClampToByte((v - 128) * k / 128.0 + 128); };
    return qRgba(stretch(qRed(color)), stretch(qGreen(color)), stretch(qBlue(color)), qAlpha(color));
}

// The alpha is that of `to`; an empty `from` lends no colour.
QRgb FadedInto(QRgb from, QRgb to, int coverage, const BrushDab& dab) {
    if (qAlpha(from) == 0) return to;
    return WithAlphaOf(MixColors(from, to, coverage, dab.bias.value_or(0)), to);
}

QRgb LayDab(QRgb under, QRgb paint, int coverage, const BrushDab& dab) {
    return dab.bias ? LayPaint(under, paint, coverage, *dab.bias) : LayPaint(under, paint, coverage);
}

bool IsNear(QRgb a, QRgb b, int compare, int range) {
    if (compare == 0) return IsColorSimilar(a, b, range);
    const CColorTriple x = CColorTriple::Of(a).RgbToHsv(), y = CColorTriple::Of(b).RgbToHsv();
    const int distance = compare == 1 ? x.r - y.r : compare == 2 ? x.g - y.g : x.b - y.b;
    return std::abs(distance) <= range;
}

bool IsLedBy(QRgb c, int channel) {
    const int values[] = {qRed(c), qGreen(c), qBlue(c)};
    const int own = values[channel - 1];
    return own > values[channel % 3] && own > values[(channel + 1) % 3];
}

// Whether the texture's grey goes into what is painted, beside how strongly.
bool Shades(const BrushSettings& s) {
    return s.textureMode >= BrushSettings::Saturation && s.textureMode != BrushSettings::FullColor;
}

// The faintest coverage that paints. Where even that writes something strong, as in colour replacement, whose
// dabs have no bias, it would widen the stroke.
int FaintestOf(const BrushSettings& s, const BrushDab& dab, int opacity) {
    constexpr int kMost = 10;
    return s.catalysis > 0 || Shades(s) || !dab.bias ? kMost : std::clamp(opacity / 12, 1, kMost);
}

// How strongly each pixel of the tip paints at an opacity; what is too faint does not paint.
std::vector<uint8_t> CoverageOf(const QImage& tip, int opacity, int faintest) {
    const ConstRows rows = ReadRows(tip);
    std::vector<uint8_t> coverage;
    coverage.reserve(static_cast<size_t>(tip.width()) * tip.height());
    for (int y = 0; y < tip.height(); ++y)
        for (int x = 0; x < tip.width(); ++x) {
            const int strength = MeanGrey(rows[y][x]) * opacity / 255;
            coverage.push_back(strength < faintest ? 0 : static_cast<uint8_t>(strength));
        }
    return coverage;
}

// What a pixel becomes under a dab; nothing where the way of writing leaves it alone. `found` is the pixel as
// it was when the stroke began.
std::optional<QRgb> PaintPixel(const BrushSettings& s, QRgb found, QRgb under, QRgb tip, const BrushDab& dab,
                               int coverage, int opacity) {
    const bool shades = Shades(s);
    const QRgb color = s.textureMode == BrushSettings::FullColor ? tip : dab.color;
    const auto paintOn = [&](QRgb source, int strength) {
        if (shades) source = Textured(source, s.textureMode, MeanGrey(tip));
        const QRgb painted = LayDab(source, color, strength, dab);
        return s.catalysis > 0 ? MoreContrast(painted, s.catalysis) : painted;
    };
    if (s.modeOnly && s.blendMode > 0) {
        // The coverage holds the opacity already, so the mode takes the paint at full strength. Only a
        // texture that shades the layer lets it shine through.
        const QRgb paint = paintOn(found, shades ? MeanGrey(tip) : 255);
        return LayDab(under, InMode(s.blendMode, paint, found), coverage, dab);
    }
    const QRgb painted = paintOn(under, coverage);
    if (s.channelOnly) {
        if (s.channel == 0) return painted;
        if (!IsLedBy(under, s.channel)) return {};
        return FadedInto(under, painted, coverage, dab);
    }
    if (s.colorOnly) {
        const bool picked = !dab.replaces && s.colorSource >= BrushSettings::PickedAtPress;
        if (picked && !IsNear(under, color, s.compare, s.colorRange)) return {};
        return FadedInto(under, painted, coverage, dab);
    }
    if (!s.modeOnly) return {};
    return FadedInto(under, painted, coverage * opacity / 255, dab);
}

}  // namespace

QRect RenderBrushStroke(const StrokeTarget& target, const QImage& tip, const BrushSettings& s,
                        const std::vector<BrushDab>& dabs, int opacity) {
    QRect area;
    for (const BrushDab& dab : dabs) area |= DabRect(tip, dab.center) & target.picture.rect();
    if (area.isEmpty()) return area;
    const std::vector<uint8_t> coverage = CoverageOf(tip, opacity, FaintestOf(s, dabs.front(), opacity));
    const ConstRows tips = ReadRows(tip);
    const ConstRows before = ReadRows(target.before);
    const Rows rows = WriteRows(target.picture);
    const bool fromPicture = s.fromPicture && target.before.size() == target.picture.size();
    uint8_t* covered = fromPicture && target.covered ? target.covered->bits() : nullptr;
    const bool plain =
        s.channelOnly && s.channel == 0 && s.textureMode < BrushSettings::Saturation && s.catalysis == 0;

    // Each row gets its part of all dabs in their order, so that rows can be painted side by side.
    const auto paintRow = [&](int y, const BrushDab& dab) {
        const QRect place = DabRect(tip, dab.center);
        if (y < place.top() || y > place.bottom()) return;
        const int row = y - place.top();
        const uint8_t* strengths = coverage.data() + static_cast<size_t>(row) * tip.width();
        uint8_t* most = covered ? covered + y * target.covered->bytesPerLine() : nullptr;
        BrushDab here = dab;
        for (int x = std::max(place.left(), area.left()); x <= std::min(place.right(), area.right()); ++x) {
            const int column = x - place.left();
            const int strength = strengths[column];
            if (strength == 0 || (most && strength < most[x])) continue;
            if (dab.replaces &&
                (qAlpha(before[y][x]) == 0 || !IsNear(before[y][x], *dab.replaces, s.compare, s.colorRange)))
                continue;
            QRgb& pixel = rows[y][x];
            const QRgb under = fromPicture ? before[y][x] : pixel;
            if (dab.bias && !fromPicture) here.bias = BiasAt({x, y}, *dab.bias);
            const std::optional<QRgb> painted =
                plain ? LayDab(under, dab.color, strength, here)
                      : PaintPixel(s, before[y][x], under, tips[row][column], here, strength, opacity);
            if (!painted) continue;
            pixel = *painted;
            if (most) most[x] = static_cast<uint8_t>(strength);
        }
    };
    constexpr size_t kWorthSharing = 8;  // dabs
    ForEachRow(
        area.height(),
        [&](int i) {
            for (const BrushDab& dab : dabs) paintRow(area.top() + i, dab);
        },
        dabs.size() < kWorthSharing ? area.height() : 16);
    return area;
}
