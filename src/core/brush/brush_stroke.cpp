#include "core/brush/brush_stroke.h"

#include <algorithm>
#include <cstdlib>

#include "core/blend/modes.h"
#include "core/image/color_triple.h"
#include "core/image/paint.h"
#include "core/image/picture.h"
#include "core/select/masked.h"

namespace {

int Mean(QRgb c) { return (qRed(c) + qGreen(c) + qBlue(c)) / 3; }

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

// `from` moved towards `to` by the coverage; the alpha is that of `to`.
QRgb Towards(QRgb from, QRgb to, int coverage) {
    if (qAlpha(from) == 0) return to;
    const auto mix = [coverage](int h, int n) { return ClampToByte(h + (n - h) * coverage / 255.0); };
    return qRgba(mix(qRed(from), qRed(to)), mix(qGreen(from), qGreen(to)), mix(qBlue(from), qBlue(to)), qAlpha(to));
}

bool IsNear(QRgb a, QRgb b, int compare, int range) {
    if (compare == 0)
        return std::abs(qRed(a) - qRed(b)) <= range && std::abs(qGreen(a) - qGreen(b)) <= range &&
               std::abs(qBlue(a) - qBlue(b)) <= range;
    const CColorTriple x = CColorTriple::Of(a).RgbToHsv(), y = CColorTriple::Of(b).RgbToHsv();
    const int distance = compare == 1 ? x.r - y.r : compare == 2 ? x.g - y.g : x.b - y.b;
    return std::abs(distance) <= range;
}

bool IsLedBy(QRgb c, int channel) {
    const int values[] = {qRed(c), qGreen(c), qBlue(c)};
    const int own = values[channel - 1];
    return own > values[channel % 3] && own > values[(channel + 1) % 3];
}

}  // namespace

QRect RenderBrushStroke(const StrokeTarget& target, const QImage& tip, const BrushSettings& s, QPoint center,
                        QRgb color, int opacity) {
    const QRect dab = DabRect(tip, center);
    const QRect area = dab & target.picture.rect();
    if (area.isEmpty()) return area;
    const SelectionGate gate(target.selection);
    const ConstRows tips = ReadRows(tip);
    const ConstRows before = ReadRows(target.before);
    const Rows rows = WriteRows(target.picture);
    const bool fromPicture = s.fromPicture && target.before.size() == target.picture.size();

    for (int y = area.top(); y <= area.bottom(); ++y) {
        for (int x = area.left(); x <= area.right(); ++x) {
            const QRgb tipPixel = tips[y - dab.top()][x - dab.left()];
            const int coverage = Mean(tipPixel) * opacity / 255;
            if (coverage < 10) continue;
            const int mask = gate.MaskAt(x, y);
            if (mask <= 128) continue;
            QRgb& pixel = rows[y][x];
            const QRgb now = pixel;
            QRgb source = fromPicture ? before[y][x] : now;
            const QRgb under = s.modeOnly ? BlendPixel(s.blendMode, now, source, 255 - opacity) : source;
            QRgb paint = color;
            if (s.textureMode == BrushSettings::FullColor)
                paint = tipPixel;
            else if (s.textureMode >= BrushSettings::Saturation)
                source = Textured(source, s.textureMode, Mean(tipPixel));
            QRgb painted = LayPaint(source, paint, coverage);
            if (s.catalysis > 0) painted = MoreContrast(painted, s.catalysis);

            if (s.channelOnly) {
                if (s.channel == 0)
                    pixel = MixPaintByMask(now, painted, mask);
                else if (IsLedBy(under, s.channel))
                    pixel = MixPaintByMask(now, Towards(under, painted, coverage), mask);
            } else if (s.colorOnly) {
                const bool picked = s.colorSource >= BrushSettings::PickedAtPress;
                if (!picked || IsNear(under, paint, s.compare, s.colorRange))
                    pixel = MixPaintByMask(now, Towards(under, painted, coverage), mask);
            } else if (s.modeOnly && qRed(painted) > 0 && qGreen(painted) > 0 && qBlue(painted) > 0) {
                const int strength = coverage * opacity / 255;
                const QRgb mixed = s.blendMode == 0 ? Towards(under, painted, strength)
                                                    : BlendPixel(s.blendMode, painted, under, 255 - strength);
                pixel = MixPaintByMask(now, qRgba(qRed(mixed), qGreen(mixed), qBlue(mixed), qAlpha(painted)), mask);
            }
        }
    }
    return area;
}
