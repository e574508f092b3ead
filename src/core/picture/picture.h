#pragma once

#include <QImage>
#include <QRect>
#include <type_traits>

#include "core/base/rows.h"
#include "core/base/wide.h"
#include "core/picture/pixel.h"

// A picture is a QImage in Format_ARGB32: bytes B, G, R, A, straight alpha, row 0 at the top. Copies share
// their memory until one of them is written.

constexpr int kMaxPictureSide = 60000;
constexpr qint64 kMaxPictureArea = 600'000'000;

// The one limit for pictures: asked before memory is taken.
bool IsPictureSize(qint64 width, qint64 height);

// A picture of one colour; null when the size is beyond the limit or there is no memory.
QImage NewPicture(int width, int height, QRgb color = 0);

// Any picture of the toolkit as a picture of ours (same memory when it already is one).
QImage ToPicture(const QImage& image);

// The part of a picture inside `rect`, exactly as wide and high as `rect`; what lies outside the picture is
// transparent. Null for an empty rectangle.
QImage CopyRect(const QImage& picture, const QRect& rect);

// Pointers to the rows of a picture. They are taken once, before rows are spread over the processors: taking
// them for writing gives the picture memory of its own first, copied on all processors.
template <class Pixel>
class RowsOf {
  public:
    RowsOf() = default;
    RowsOf(Pixel* first, qsizetype step, int width, int height)
        : m_first(first), m_step(step), m_width(width), m_height(height) {}

    Pixel* operator[](int y) const {
        using Byte = std::conditional_t<std::is_const_v<Pixel>, const uchar, uchar>;
        return reinterpret_cast<Pixel*>(reinterpret_cast<Byte*>(m_first) + y * m_step);
    }
    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < m_width && y < m_height; }

    // The same rows counted from the bottom, for formulas that are written so.
    RowsOf FromBottom() const {
        return m_height > 0 ? RowsOf((*this)[m_height - 1], -m_step, m_width, m_height) : *this;
    }

  private:
    Pixel* m_first = nullptr;
    qsizetype m_step = 0;
    int m_width = 0;
    int m_height = 0;
};

using Rows = RowsOf<QRgb>;
using ConstRows = RowsOf<const QRgb>;

Rows WriteRows(QImage& picture);
ConstRows ReadRows(const QImage& picture);

// Gives the picture memory of its own, as any write would, but with all processors.
void Detach(QImage& picture);

// Gives a picture another one's dots per metre; the pixels stay.
void TakeResolution(QImage& picture, const QImage& from);
