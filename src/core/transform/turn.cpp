/*
 * Flips pictures in place and rotates them into new ones, counterclockwise for positive degrees.
 * RotatePicture does whole quarters by moving pixels, which loses nothing, and leaves only a rest
 * below 90 degrees to Turned. Turned walks the new picture and looks up where each pixel came
 * from, as RotateInPlace does through it for any angle.
 */
#include "core/transform/turn.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/transform/color_between.h"

namespace {

QImage QuarterTurn(const QImage& picture, bool clockwise) {
    const int width = picture.height(), height = picture.width();
    QImage turned = NewPicture(width, height);
    if (turned.isNull()) return turned;
    turned.setDotsPerMeterX(picture.dotsPerMeterY());
    turned.setDotsPerMeterY(picture.dotsPerMeterX());
    // As written, the loop turns counterclockwise: the old right column becomes the top row.
    // Counting the rows of both pictures from the bottom makes the same loop turn clockwise.
    const ConstRows from = clockwise ? ReadRows(picture).FromBottom() : ReadRows(picture);
    const Rows to = clockwise ? WriteRows(turned).FromBottom() : WriteRows(turned);
    // By small squares, so that reading columns costs no more than reading rows.
    constexpr int kSide = 32;
    const auto turnBand = [&](int band) {
        // A height of 70 makes three bands, the last with 6 rows. Each band writes only its own
        // rows.
        const int top = band * kSide, bottom = std::min(height, top + kSide);
        for (int left = 0; left < width; left += kSide)
            for (int y = top; y < bottom; ++y)
                for (int x = left; x < std::min(width, left + kSide); ++x) to[y][x] = from[x][height - 1 - y];
    };
    ForEachRow((height + kSide - 1) / kSide, turnBand, 1);
    return turned;
}

// The colours along a line that begins at `start` and takes a step a pixel.
VEMO_WIDE void ReadLine(const ConstRows& from, QPointF start, QPointF step, QRgb* to, int width) {
    for (int x = 0; x < width; ++x)
        to[x] = ColorBetween<Beyond::Nothing>(from, start.x() + x * step.x(), start.y() + x * step.y());
}

// Turned about `axis`, which comes to lie at `target`.
QImage Turned(const QImage& picture, const QSize& size, double degrees, QPointF axis, QPointF target) {
    QImage turned = NewPicture(size.width(), size.height());
    if (turned.isNull()) return turned;
    TakeResolution(turned, picture);
    const double angle = degrees * std::numbers::pi / 180;
    // One step right or down in the new picture, as a step in the old one.
    const QPointF right(std::cos(angle), std::sin(angle)), down(-right.y(), right.x());
    const ConstRows from = ReadRows(picture);
    const Rows to = WriteRows(turned);
    ForEachRow(to.Height(), [&](int y) {
        // Measured from pixel middles, so that a middle lying on `target` reads exactly at `axis`.
        const QPointF start = axis + (0.5 - target.x()) * right + (y + 0.5 - target.y()) * down;
        ReadLine(from, start, right, to[y], to.Width());
    });
    return turned;
}

}  // namespace

void FlipHorizontal(QImage& picture) {
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) { std::reverse(rows[y], rows[y] + rows.Width()); });
}

void FlipVertical(QImage& picture) {
    const Rows rows = WriteRows(picture);
    // Each pair is swapped once; going the full height would undo it. The middle row of an odd
    // height stays.
    ForEachRow(rows.Height() / 2, [&](int y) {
        std::swap_ranges(rows[y], rows[y] + rows.Width(), rows[rows.Height() - 1 - y]);
    });
}

QImage RotatePicture(const QImage& picture, double degrees) {
    if (picture.isNull()) return picture;
    degrees = std::fmod(degrees, 360);
    // fmod keeps the sign: -90 becomes 270, which is three quarters and no rest.
    if (degrees < 0) degrees += 360;
    const int quarters = static_cast<int>(degrees / 90);
    degrees -= 90 * quarters;
    QImage turned = quarters % 2 == 1 ? QuarterTurn(picture, quarters == 3) : picture;
    if (quarters == 2) {
        FlipHorizontal(turned);
        FlipVertical(turned);
    }
    if (degrees == 0 || turned.isNull()) return turned;
    const double angle = degrees * std::numbers::pi / 180, sine = std::sin(angle), cosine = std::cos(angle);
    const int width = turned.width(), height = turned.height();
    // The rest is below 90 degrees, so sine and cosine are not negative and need no absolute
    // values. 100 x 50 at 30 degrees spans 111.6 x 93.3 and gets 113 x 94.
    const QSize size(static_cast<int>(width * cosine + height * sine + 0.5) + 1,
                     static_cast<int>(width * sine + height * cosine + 0.5) + 1);
    return Turned(turned, size, degrees, QPointF(width / 2.0, height / 2.0),
                  QPointF(size.width() / 2.0, size.height() / 2.0));
}

// Keeps the size, so whatever turns or shifts past the edges is lost.
QImage RotateInPlace(const QImage& picture, double degrees, QPointF axis, QPointF shift) {
    return picture.isNull() ? picture : Turned(picture, picture.size(), degrees, axis, axis + shift);
}
