#pragma once

#include "core/filter/all_effects.h"
#include "core/promises.h"

// The five pages as functions, and the pictures that their tests share.

template <class Table>
int RowOf(const Table& table, const char16_t* label) {
    for (int row = 0; row < std::ssize(table); ++row)
        if (table[row].label == QStringView(label)) return row;
    ADD_FAILURE() << "no row " << QString::fromUtf16(label).toStdString();
    return 0;
}

template <class Table>
QStringList LabelsOf(const Table& table) {
    QStringList labels;
    for (const auto& row : table) labels << row.label;
    return labels;
}

inline QImage Contour(QImage picture, const ContourFilter& filter) {
    RenderContourEffects(picture, filter);
    return picture;
}
inline QImage Light(QImage picture, const LightFilter& filter) {
    ApplyLightEffect(picture, filter);
    return picture;
}
inline QImage Colour(QImage picture, const ColourFilter& filter) {
    ApplyColourEffect(picture, filter);
    return picture;
}
inline QImage Clarity(QImage picture, const ClarityFilter& filter) {
    ApplyClarity(picture, filter);
    return picture;
}
inline QImage Displace(QImage picture, const DisplaceFilter& filter) {
    ApplyDisplaceEffects(picture, filter);
    return picture;
}

// Blocks of colour with some noise: surfaces and contours.
inline QImage Scene(int width, int height) {
    QImage picture = NewPicture(width, height);
    Random random;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Random block = Random().ForRow(x / 10 + y / 10 * 100);
            const auto channel = [&] { return 10 + block.Below(220) + random.Below(9); };
            picture.setPixel(x, y, QRgb{0xff000000} | channel() << 16 | channel() << 8 | channel());
        }
    }
    return picture;
}

// A picture of 101 × 101 whose red and green tell where a pixel came from, and whose blue is a chessboard,
// which every blur wipes out.
inline QImage Places() {
    return Painted(101, 101, [](int x, int y) { return qRgb(2 * x, 2 * y, (x + y) % 2 * 200); });
}
inline int ColumnOf(QRgb color) {
    return qRed(color) / 2;
}
inline int LineOf(QRgb color) {
    return qGreen(color) / 2;
}
inline bool IsSharp(const QImage& places) {
    return MeanOf(places, [](QRgb c) { return qBlue(c) < 5 || qBlue(c) > 195; }) > 0.95;
}

// Where the pixel that lies so far to the right of the middle came from, as seen from the middle.
struct Origin {
    Origin(const QImage& places, int right) {
        const QRgb color = places.pixel(50 + right, 50);
        const double x = qRed(color) / 2.0 - 50, up = 50 - qGreen(color) / 2.0;
        distance = std::hypot(x, up);
        turn = std::abs(std::atan2(up, x)) * 180 / std::numbers::pi;
    }
    double distance;
    double turn;  // in degrees, either way
};

// What the warps about the middle promise, on whichever page.
inline bool IsSwirled(const QImage& places) {
    const Origin inner(places, 12), outer(places, 45);
    return IsSharp(places) && IsNear(inner.distance, 12, 1.5) && inner.turn > 20 && outer.turn < 5;
}
inline bool IsBlurredAlongTheRays(const QImage& places) {
    const Origin origin(places, 30);
    return !IsSharp(places) && origin.distance > 31.5 && origin.turn < 2 && Origin(places, 4).distance < 6;
}
// The mean of an arc lies inside its circle.
inline bool IsBlurredAlongTheCircles(const QImage& places) {
    const Origin origin(places, 45);
    return !IsSharp(places) && origin.distance < 44 && origin.turn < 2 && Origin(places, 10).distance > 8;
}
