// Resampling and turning of masks.

#include <cmath>
#include <numbers>
#include <vector>

#include "core/select/mask_bitmap.h"

namespace {

// The mask's place stays, its picture becomes `width` × `height` pixels that are asked for one by one. The
// old picture lives until all are there.
template <class PixelOf>
bool Rebuild(CMaskBitmap& mask, int width, int height, const PixelOf& pixelOf) {
    CMaskBitmap made;
    if (!mask.IsValid() || !made.CreateBlank(width, height)) return false;
    ForEachRow(height, [&](int y) {
        uchar* to = made.GetRow(y);
        for (int x = 0; x < width; ++x) to[x] = pixelOf(x, y);
    });
    // Only the picture is replaced, so the origin stays.
    mask.SetImage(made.Image());
    return true;
}

}  // namespace

bool CMaskBitmap::Stretch(int width, int height) {
    if (width == GetWidth() && height == GetHeight()) return IsValid();
    // Checked here although Rebuild checks too, because the tables below are sized by these
    // numbers first.
    if (!IsValid() || !IsPictureSize(width, height)) return false;
    // The old pixel under the middle of each new one.
    const auto places = [](int from, int to) {
        std::vector<int> at(to);
        // From 4 pixels to 2 this picks 1 and 3; from 2 to 4 it picks 0, 0, 1, 1. The result stays
        // below `from`, and 64 bits keep the product from overflowing.
        for (int i = 0; i < to; ++i) at[i] = static_cast<int>((2LL * i + 1) * from / (2LL * to));
        return at;
    };
    const std::vector<int> columns = places(GetWidth(), width), rows = places(GetHeight(), height);
    return Rebuild(*this, width, height,
                   [&, old = Levels()](int x, int y) { return old[rows[y]][columns[x]]; });
}

bool CMaskBitmap::Rotate90Clockwise() {
    // The new top-left pixel is the old bottom-left one.
    return Rebuild(*this, GetHeight(), GetWidth(),
                   [old = Levels()](int x, int y) { return old[old.Height() - 1 - x][y]; });
}

bool CMaskBitmap::Rotate90CounterClockwise() {
    // The new top-left pixel is the old top-right one.
    return Rebuild(*this, GetHeight(), GetWidth(),
                   [old = Levels()](int x, int y) { return old[x][old.Width() - 1 - y]; });
}

bool CMaskBitmap::Rotate(int degrees) {
    if (!IsValid()) return false;
    // Brings negative angles into 0 to 359 as well: -90 becomes 270, which is three quarter turns.
    degrees = (degrees % 360 + 360) % 360;
    // Whole quarters lose nothing; only the rest is resampled.
    CMaskBitmap quarter = *this;
    for (; degrees >= 90; degrees -= 90)
        if (!quarter.Rotate90Clockwise()) return false;
    if (degrees == 0) {
        *this = quarter;
        return true;
    }
    // Only 1 to 89 degrees are left, so sine and cosine are both positive and the size below needs
    // no absolute values.
    const double angle = degrees * std::numbers::pi / 180;
    const double sine = std::sin(angle), cosine = std::cos(angle);
    const int w = quarter.GetWidth(), h = quarter.GetHeight();
    // A mask of 10 × 10 turned by 45 degrees gives 7.07 + 7.07 + 1, cut to 15.
    const int width = static_cast<int>(w * cosine + h * sine + 1);
    const int height = static_cast<int>(w * sine + h * cosine + 1);
    return Rebuild(*this, width, height, [=, old = quarter.Levels()](int x, int y) -> uchar {
        const double dx = x + 0.5 - width / 2.0, dy = y + 0.5 - height / 2.0;
        // Each new pixel's middle is turned back about the centre to find its old pixel, so that
        // no new pixel is left without a value.
        const double u = dx * cosine + dy * sine + w / 2.0, v = dy * cosine - dx * sine + h / 2.0;
        // The bounds are tested before the cast, which would turn -0.5 into column 0.
        return u >= 0 && v >= 0 && u < w && v < h ? old[static_cast<int>(v)][static_cast<int>(u)] : 0;
    });
}
