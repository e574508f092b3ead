#include "core/brush/red_eye.h"

#include <algorithm>

#include "core/base/geometry.h"
#include "core/picture/paint.h"
#include "core/picture/pixel_pass.h"
#include "core/select/masked.h"

namespace {

// Darkening alone would leave a dark red pupil. Skin and brown eyes are never as red as the flash makes it.
QRgb WithoutFlash(QRgb pixel) {
    constexpr int kNatural = 150, kFlash = 200;  // red in per cent of the stronger other channel
    const int redness = qRed(pixel) * 100 / std::max({1, qGreen(pixel), qBlue(pixel)});
    const int share = std::clamp(redness, kNatural, kFlash) - kNatural;
    const int excess = qRed(pixel) - (qGreen(pixel) + qBlue(pixel)) / 2;
    return qRgb(qRed(pixel) - excess * share / (kFlash - kNatural), qGreen(pixel), qBlue(pixel));
}

}  // namespace

QRect DarkenPupil(QImage& picture, const CObjSelect& selection, const QRect& eye, int pupil, int darkening) {
    constexpr int kLeastRadius = 4;
    if (eye.isEmpty()) return {};
    const QPoint center = eye.topLeft() + QPoint(eye.width() / 2, eye.height() / 2);
    const int radius = std::max(kLeastRadius, std::min(eye.width(), eye.height()) / 2 * pupil / 100);
    const int strength = darkening * 255 / 100;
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
            const QRgb darker = LayPaint(WithoutFlash(pixel), qRgb(0, 0, 0), weight);
            pixel = MixByMask(pixel, WithAlphaOf(darker, pixel), gate.MaskAt(x, y));
        }
    });
    return area;
}
