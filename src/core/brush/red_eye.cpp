#include "core/brush/red_eye.h"

#include <algorithm>

#include "core/base/geometry.h"
#include "core/picture/paint.h"
#include "core/picture/pixel_pass.h"
#include "core/select/masked.h"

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
            const int weight = strength - strength * GetDistance(center, QPoint(x, y)) / radius;
            QRgb& pixel = rows[y][x];
            const QRgb darker = LayPaint(pixel | 0xff000000, qRgb(0, 0, 0), weight);
            pixel = MixByMask(pixel, WithAlphaOf(darker, pixel), gate.MaskAt(x, y));
        }
    });
    return area;
}
