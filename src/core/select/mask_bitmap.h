#pragma once

#include <QImage>
#include <QPoint>
#include <QRect>

#include "core/picture/picture.h"

// What becomes of the corners of a mask that grows.
enum class MaskCorners { Round, Square };

// An 8-bit picture with a place on the canvas: 255 selected, 0 not, values between partly. Row 0 is the top
// row. Copies share their memory until one of them is written. What can't be done (an empty size, one beyond
// the limit for pictures, no memory) leaves the mask as it was.
class CMaskBitmap {
  public:
    CMaskBitmap() = default;
    explicit CMaskBitmap(const QRect& place) { CreateBlank(place); }

    // All 0; the first form leaves the origin where it is.
    bool CreateBlank(int width, int height);
    bool CreateBlank(const QRect& place);
    void Free() { m_image = QImage(); }
    void Fill(int value);

    bool IsValid() const { return !m_image.isNull(); }
    int GetWidth() const { return m_image.width(); }
    int GetHeight() const { return m_image.height(); }

    QPoint GetOrigin() const { return m_origin; }
    void SetOrigin(QPoint origin) { m_origin = origin; }
    void OffsetOrigin(QPoint by) { m_origin += by; }
    // Where the mask lies on the canvas.
    QRect GetRect() const { return QRect(m_origin, m_image.size()); }

    // Mask coordinates; 0 outside, and nothing is written there.
    int GetPixel(int x, int y) const { return Contains(x, y) ? m_image.constScanLine(y)[x] : 0; }
    void SetPixel(int x, int y, int value) {
        if (Contains(x, y)) m_image.scanLine(y)[x] = static_cast<uchar>(value);
    }
    // Canvas coordinates.
    int ValueAt(int x, int y) const { return GetPixel(x - m_origin.x(), y - m_origin.y()); }

    const uchar* GetRow(int y) const { return m_image.constScanLine(y); }
    // All rows at once, for reading them out of order.
    RowsOf<const uchar> Levels() const {
        return {m_image.constBits(), m_image.bytesPerLine(), m_image.width(), m_image.height()};
    }
    // Before rows are spread over the processors, call Detach once.
    uchar* GetRow(int y) {
        return m_image.isDetached() ? const_cast<uchar*>(m_image.constScanLine(y)) : m_image.scanLine(y);
    }
    void Detach();

    // Makes the mask cover `place` as well: the same values on a larger (never smaller) area.
    bool GrowTo(const QRect& place);
    // The values inside `place`, as a mask of exactly that place.
    CMaskBitmap CopyRect(const QRect& place) const;
    // Cuts off the outer rows and columns that hold nothing but 0; a mask of zeros is freed.
    void Trim();
    // Where the other mask lies as well, each value becomes `change(value, the other's value)`.
    template <class Change>
    void ChangeUnder(const CMaskBitmap& other, const Change& change) {
        const QRect common = GetRect() & other.GetRect();
        const QPoint here = common.topLeft() - m_origin, there = common.topLeft() - other.m_origin;
        Detach();
        ForEachRow(common.height(), [&](int y) {
            uchar* to = GetRow(here.y() + y) + here.x();
            const uchar* from = other.GetRow(there.y() + y) + there.x();
            for (int x = 0, width = common.width(); x < width; ++x) to[x] = change(to[x], from[x]);
        });
    }
    // Sets 255 wherever the other mask is 255, growing to hold it. False when there was no memory.
    bool Unite(const CMaskBitmap& other);

    // Resamples to a new size by repeating or dropping whole pixels. The origin stays, here and in the turns.
    bool Stretch(int width, int height);
    bool Rotate90Clockwise();
    bool Rotate90CounterClockwise();
    // Turns clockwise by any number of degrees into a mask just large enough.
    bool Rotate(int degrees);

    // The mask with every edge moved outward or inward by `amount` pixels, in a rectangle larger or smaller
    // by as much; not valid where there is no such rectangle.
    CMaskBitmap Grown(int amount, MaskCorners corners = MaskCorners::Round) const;
    CMaskBitmap Shrunk(int amount) const;

    // The mean of size × size pixels around each one, the mask's edge being repeated outward.
    void BoxBlur(int size);
    // The same with zeros around the mask, so that it softens inward and never grows. The window is no wider
    // and no higher than the mask.
    void BoxBlurInward(int size);
    // A BoxBlur, then for each pixel the commonest value of the width × height pixels to its right and below.
    void SmoothMajority(int size, int width, int height);

    // The mask as a grey picture, sharing its memory.
    const QImage& Image() const { return m_image; }
    void SetImage(const QImage& gray) { m_image = gray; }

  private:
    bool Contains(int x, int y) const {
        return x >= 0 && y >= 0 && x < m_image.width() && y < m_image.height();
    }

    QImage m_image;  // Format_Grayscale8
    QPoint m_origin;
};
