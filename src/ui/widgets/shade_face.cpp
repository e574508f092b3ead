/*
 * Draws a button's face as 8-bit indices. ShadeFace limits its input, wraps the image's rows in a
 * Face and picks the pattern: the simpler ones hand Fill a function from a place to a value, while
 * the bar and the strokes write in several passes whose order matters. One random source serves
 * them, so the picture depends on its state and on the order in which pixels are visited.
 */
#include "ui/widgets/shade_face.h"

#include <algorithm>

#include "core/base/random.h"
#include "core/picture/picture.h"

namespace {

// Fills a face row by row; `y` counts from the bottom, as the light comes from above.
struct Face {
    RowsOf<uchar> rows;
    int width, height, grain, lo, hi;
    int k;  // chance divided by this is 0 … 2 · grain
    Random& random;

    uchar& At(int x, int y) { return rows[y][x]; }
    void Store(int x, int y, int value) { At(x, y) = static_cast<uchar>(value); }

    // A value with its grain. Real and whole division give different last digits, and both are used.
    int Grained(int value) {
        return static_cast<int>(value + static_cast<double>(random.Next()) / k - grain);
    }
    void AddGrain(int x, int y) { Store(x, y, At(x, y) + random.Next() / k - grain); }

    template <class Value>
    void Fill(Value&& value) {
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) Store(x, y, Grained(value(x, y) & 0xff));
    }

    void Bar();
    void Strokes();
};

// A bar lit from above, with rounded ends.
void Face::Bar() {
    for (int y = 0; y < height; ++y) {
        const int t = static_cast<int>(255.0 * y / height - 127.0);
        const int cube = static_cast<int>(static_cast<double>(t) * t * t / 128.0 / 128.0);
        // The bar gets its grain twice, here and in the last pass, so the span shrinks by twice
        // the grain: at 10 the lightest row is about 233, and 20 either way still fits a byte.
        const int value = static_cast<int>(cube * (128 - 2 * grain) / 128.0 + 128.0);
        for (int x = 0; x < width; ++x) {
            Store(x, y, value);
            AddGrain(x, y);
        }
    }
    const int depth = std::min(16, width / 6);
    const int q = std::max(1, height * height / 4);
    if (depth > 0) {
        for (int y = 0; y < height; ++y) {
            const int up = y - height / 2;
            // The border of an end is a parabola: for 96 by 40, depth is 16 and q 400, so `end` is
            // 32 on the middle row and 48, the very edge, on the bottom row.
            const int end = static_cast<int>((width / 2 - depth) + static_cast<double>(up) * up * depth / q);
            for (int x = 0; x < width; ++x) {
                const int across = x - width / 2;
                // The right end darkens outwards to lo and the left one lightens to hi. Both
                // replace grained values, so only the last pass roughens them.
                if (across > end) Store(x, y, lo + static_cast<int>((width - x) * 128.0 / depth) % 256);
                if (across + end < 0) Store(x, y, hi - static_cast<int>(x * 128.0 / depth) % 256);
            }
        }
    }
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) AddGrain(x, y);
}

// Two hundred slanting strokes and their mirror images, under diagonal light.
void Face::Strokes() {
    for (int y = 0; y < height; ++y) std::fill_n(rows[y], width, uchar(0));
    const auto set = [this](int x, int fromTop, int value) {
        if (rows.Contains(x, height - 1 - fromTop)) Store(x, height - 1 - fromTop, value);
    };
    const int least = std::min(width, height);
    for (int i = 0; i < 200; ++i) {
        // Whole division can lead past the edge: at a width of 200 the divisor is 163, and a draw
        // of 32767 gives 201. `set` drops such points.
        const int x = random.Next() / (32767 / width);
        const int y = random.Next() / (32767 / height);
        const int length = random.Next() / (32767 / least) / 2;
        const int color = random.Next() / (32767 / 60);
        for (int s = 0; s < length; ++s) {
            if (x - s > 0 && y + s < height) set(x - s, y + s, color);
            // This stroke starts in the mirrored column and runs up to the right, the other down
            // to the left, so both slant alike.
            if (x + s < width && y - s > 0) set(width - x + s, y - s, color);
        }
    }
    // The strokes take up to 60 of the span and two ramps share the rest, 89 each at a grain of
    // 10. As lo equals the grain, adding the one and taking off the other cancel out below.
    const int a = ((hi - lo) - 60) / 2 + 2;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            Store(x, y, At(x, y) + a * y / height + a * (width - x) / width + random.Next() / k);
}

}  // namespace

QImage ShadeFace(int pattern, const QSize& size, int grain, Random& random) {
    // The upper limit keeps 32767 / width at 1 or more, as Strokes divides by it, and height *
    // height within an int.
    const int width = std::clamp(size.width(), 1, 32767), height = std::clamp(size.height(), 1, 32767);
    grain = std::clamp(grain, 0, 127);
    QImage image(width, height, QImage::Format_Indexed8);
    if (image.isNull()) return image;
    uchar* bits = image.bits();
    Face face{RowsOf<uchar>(bits, image.bytesPerLine(), width, height).FromBottom(),
              width,
              height,
              grain,
              grain,
              255 - grain,
              grain ? 32767 / (2 * grain) : 32767,
              random};
    const int lo = face.lo, hi = face.hi;
    const auto cube = [](int t) { return t * t * t; };
    switch (pattern) {
        case 1:
            face.Fill([&](int x, int y) {
                const int a = (hi - lo) / 2;
                return static_cast<int>(lo + static_cast<double>(a) * y / height + a * (width - x) / width);
            });
            break;
        case 2:
            face.Fill([&](int, int y) { return (hi - lo) * y / height + lo; });
            break;
        case 3:
            face.Fill([&](int x, int) { return (hi - lo) * (width - x) / width + lo; });
            break;
        case 4:
            face.Fill([&](int, int y) {
                // The cube keeps the middle flat and the edges steep: at t = 64, half way out, it
                // has reached only 16 of 128.
                const int t = cube(255 * y / height - 127) / 128 / 128;
                return t * (128 - grain) / 128 + 128;
            });
            break;
        case 5:
            face.Fill([&](int x, int) {
                int t = static_cast<int>(255.0 * (width - x) / width - 127.0);
                t = static_cast<int>(cube(t) / 128 / 128.0);
                return static_cast<int>(t * (128 - grain) / 128.0 + 128.0);
            });
            break;
        case 6:
            face.Fill([&](int x, int y) {
                const int a = 255 * y / height - 127, b = 255 * (width - x) / width - 127;
                const int t = static_cast<int>(cube(a) / 128 / 128 + cube(b) / 128 / 128.0);
                // Two bumps can add up to 253: without grain that makes 381, which Fill would cut
                // to 125 if it were not limited here.
                return std::clamp(static_cast<int>(t * (128 - grain) / 128.0 + 128.0), lo, hi);
            });
            break;
        case 7:
            face.Bar();
            break;
        case 8:
            face.Strokes();
            break;
        default:
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    face.Store(x, y,
                               static_cast<int>(static_cast<double>(random.Next()) / face.k + 128 - grain));
    }
    return image;
}
