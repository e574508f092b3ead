#include "core/brush/red_eye.h"

#include <algorithm>
#include <cmath>

#include "core/base/geometry.h"
#include "core/picture/mix_colors.h"
#include "core/picture/paint.h"
#include "core/picture/pixel_pass.h"
#include "core/select/masked.h"

namespace {

// Darkening alone would leave a dark red pupil, so a flash's red goes towards grey, by `weight` of 255 parts.
// Brown is as red as that, but has more green than blue; this counts against the red.
QRgb WithoutFlash(QRgb pixel, int weight) {
    constexpr int kNatural = 170, kFlash = 220;  // red in per cent of the rest
    const int green = qGreen(pixel), blue = qBlue(pixel), grey = (green + blue) / 2;
    const int rest = green > blue ? green + (green - blue) : grey;
    const int share = std::clamp(qRed(pixel) * 100 / std::max(1, rest), kNatural, kFlash) - kNatural;
    return MixColors(pixel, qRgb(grey, grey, grey), weight * share / (kFlash - kNatural));
}

// 255 within a circle, falling to 0 over the outer quarter of its radius.
int RimFade(QPoint fromCenter, int radius) {
    const double inward = 1 - std::hypot(fromCenter.x(), fromCenter.y()) / radius;
    return ClampToByte(static_cast<int>(4 * inward * 255));
}

}  // namespace

QRect DarkenPupil(QImage& picture, const CObjSelect& selection, const QRect& eye, int pupil, int darkening) {
    constexpr int kLeastRadius = 4;
    if (eye.isEmpty()) return {};
    const QPoint center = eye.topLeft() + QPoint(eye.width() / 2, eye.height() / 2);
    const int radius = std::max(kLeastRadius, std::min(eye.width(), eye.height()) / 2 * pupil / 100);
    const int strength = PercentToByte(darkening);
    const Rows rows = WriteRows(picture);
    const QRect area =
        QRect(center - QPoint(radius, radius), center + QPoint(radius, radius)) & picture.rect();
    const SelectionGate gate(selection);
    ForEachRow(area.height(), [&](int row) {
        const int y = area.top() + row;
        for (int x = area.left(); x <= area.right(); ++x) {
            const int distance = GetDistance(center, QPoint(x, y));
            if (distance >= radius) continue;
            const int weight = strength - strength * distance / radius;
            QRgb& pixel = rows[y][x];
            const QRgb plain = WithoutFlash(pixel, RimFade(QPoint(x, y) - center, radius));
            const QRgb darker = LayPaint(plain | 0xff000000, qRgb(0, 0, 0), weight);
            pixel = MixByMask(pixel, WithAlphaOf(darker, pixel), gate.MaskAt(x, y));
        }
    });
    return area;
}
