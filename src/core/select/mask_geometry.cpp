// Resampling and turning of masks.

#include <cmath>
#include <numbers>
#include <vector>

#include "core/image/picture.h"
#include "core/select/mask_bitmap.h"

namespace {

// The mask's place stays, its picture becomes `width` × `height` pixels that are asked for one by one.
template <class PixelOf>
bool Rebuild(CMaskBitmap& mask, int width, int height, const PixelOf& pixelOf) {
    CMaskBitmap made;
    if (!mask.IsValid() || !made.CreateBlank(width, height)) return false;
    ForEachRow(height, [&](int y) {
        uchar* to = made.GetRow(y);
        for (int x = 0; x < width; ++x) to[x] = pixelOf(x, y);
    });
    mask.SetImage(made.Image());
    return true;
}

}  // namespace

bool CMaskBitmap::Stretch(int width, int height) {
    if (width == GetWidth() && height == GetHeight()) return IsValid();
    if (!IsValid() || !IsPictureSize(width, height)) return false;
    std::vector<int> columns(width);
    for (int x = 0; x < width; ++x) columns[x] = static_cast<int>((2LL * x + 1) * GetWidth() / (2LL * width));
    const CMaskBitmap old = *this;
    return Rebuild(*this, width, height, [&, height](int x, int y) {
        return old.GetRow(static_cast<int>((2LL * y + 1) * old.GetHeight() / (2LL * height)))[columns[x]];
    });
}

bool CMaskBitmap::Rotate90Clockwise() {
    const CMaskBitmap old = *this;
    return Rebuild(*this, GetHeight(), GetWidth(),
                   [&](int x, int y) { return old.GetRow(old.GetHeight() - 1 - x)[y]; });
}

bool CMaskBitmap::Rotate90CounterClockwise() {
    const CMaskBitmap old = *this;
    return Rebuild(*this, GetHeight(), GetWidth(),
                   [&](int x, int y) { return old.GetRow(x)[old.GetWidth() - 1 - y]; });
}

bool CMaskBitmap::Rotate(int degrees) {
    if (!IsValid()) return false;
    degrees = (degrees % 360 + 360) % 360;
    // Whole quarters lose nothing; only the rest is resampled.
    CMaskBitmap old = *this;
    for (; degrees >= 90; degrees -= 90)
        if (!old.Rotate90Clockwise()) return false;
    if (degrees == 0) {
        *this = old;
        return true;
    }
    const double angle = degrees * std::numbers::pi / 180;
    const double sine = std::sin(angle), cosine = std::cos(angle);
    const int w = old.GetWidth(), h = old.GetHeight();
    const int width = static_cast<int>(w * cosine + h * sine + 1);
    const int height = static_cast<int>(w * sine + h * cosine + 1);
    return Rebuild(*this, width, height, [=](int x, int y) -> uchar {
        const double dx = x + 0.5 - width / 2.0, dy = y + 0.5 - height / 2.0;
        const double u = dx * cosine + dy * sine + w / 2.0, v = dy * cosine - dx * sine + h / 2.0;
        return u >= 0 && v >= 0 && u < w && v < h ? old.GetRow(static_cast<int>(v))[static_cast<int>(u)] : 0;
    });
}
