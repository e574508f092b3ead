/*
 * Turns bitmaps of floating-point numbers into pictures of eight bits a channel. Colours are first
 * divided by their alpha where that is called for, then tested for their range; the test chooses
 * between plain scaling and the library's tone mapping, and alpha is laid over the result last.
 * The steps share the caller's bitmap through a view that does not own it. Some change its pixels
 * in place, so the same bitmap must not be converted twice.
 */
#include "core/file/float_picture.h"

#include <FreeImage.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>

#include "core/file/free_image.h"
#include "core/picture/picture.h"

namespace {

// The library's rows count from the bottom.
struct Floats {
    explicit Floats(FIBITMAP* bitmap)
        : bitmap(bitmap),
          width(int(FreeImage_GetWidth(bitmap))),
          height(int(FreeImage_GetHeight(bitmap))),
          channels(int(FreeImage_GetBPP(bitmap)) / 32),
          colors(std::min(channels, 3)) {}

    template <class Visit>
    void ForEachPixel(const Visit& visit) const {
        ForEachRow(height, [&](int y) {
            auto* pixel = reinterpret_cast<float*>(FreeImage_GetScanLine(bitmap, y));
            for (int x = 0; x < width; ++x, pixel += channels) visit(x, y, pixel);
        });
    }

    FIBITMAP* bitmap;
    int width, height, channels, colors;
};

int Level(float value) {
    return ClampToByte(value * 255.0 + 0.5);
}

// One value that is no amount of light would spoil the mean of the whole picture.
float Light(float value) {
    return value > 0 && std::isfinite(value) ? value : 0;
}

bool LiesWithinOne(const Floats& floats) {
    // Half a level of slack: 1.0019 still rounds to 255 and is no reason for tone mapping. Alpha
    // is not tested.
    constexpr float kRounding = 0.5f / 255;
    // Atomic, so that rows may be visited at the same time; it only goes from true to false, so
    // their order does not matter.
    std::atomic<bool> within = true;
    floats.ForEachPixel([&](int, int, const float* pixel) {
        for (int i = 0; i < floats.colors; ++i)
            if (within && (pixel[i] < -kRounding || pixel[i] > 1 + kRounding)) within = false;
    });
    return within;
}

// What was cut off is half a step on average; without it a picture darkens with every save.
void AddHalfStep(float* pixel) {
    // For a largest colour of 0.75 the exponent is 0 and a step is 1/256, so 0.5/256 is added; for
    // 1.0 the exponent is 1 and twice as much is added. Colours of zero stay zero.
    int exponent = 0;
    std::frexp(std::max({pixel[0], pixel[1], pixel[2]}), &exponent);
    for (int i = 0; i < 3; ++i)
        if (pixel[i] > 0) pixel[i] += std::ldexp(0.5f / 256, exponent);
}

QImage Scaled(const Floats& floats, const FloatMeaning& meaning) {
    QImage picture = NewPicture(floats.width, floats.height);
    if (picture.isNull()) return {};
    const Rows rows = WriteRows(picture).FromBottom();
    // With a step of 0 the single channel of a grey picture serves as red, green and blue.
    const int step = floats.colors == 3 ? 1 : 0;
    const auto level = [&](float value) { return meaning.isLinear ? LevelOfLight(value) : Level(value); };
    floats.ForEachPixel([&](int x, int y, float* pixel) {
        // Comes after the test of the range, so a colour lifted a little above 1 is cut to 255
        // here and does not send the picture to tone mapping.
        if (meaning.sharesExponent && floats.colors == 3) AddHalfStep(pixel);
        rows[y][x] = qRgb(level(pixel[0]), level(pixel[step]), level(pixel[2 * step]));
    });
    picture.setDotsPerMeterX(int(FreeImage_GetDotsPerMeterX(floats.bitmap)));
    picture.setDotsPerMeterY(int(FreeImage_GetDotsPerMeterY(floats.bitmap)));
    return picture;
}

// Of anything but three channels the library would first cut off what is brighter than white.
QImage ToneMapped(const Floats& floats) {
    const FreeBitmap colors(FreeImage_AllocateT(FIT_RGBF, floats.width, floats.height));
    if (!colors) return {};
    const int step = floats.colors == 3 ? 1 : 0;
    floats.ForEachPixel([&](int x, int y, const float* pixel) {
        reinterpret_cast<FIRGBF*>(FreeImage_GetScanLine(colors.get(), y))[x] = {
            Light(pixel[0]), Light(pixel[step]), Light(pixel[2 * step])};
    });
    return FromFreeBitmap(FreeBitmap(FreeImage_ToneMapping(colors.get(), FITMO_DRAGO03, 0, 0)).get());
}

}  // namespace

int LevelOfLight(float light) {
    constexpr int kSteps = 1 << 14;
    // Filled once, at the first call, so that a pixel costs a lookup and not a power. Light of 0.5
    // is step 8192 and gives level 188.
    static const auto levels = [] {
        std::array<uchar, kSteps + 1> table;
        for (int i = 0; i <= kSteps; ++i) {
            const float part = float(i) / kSteps;
            table[i] = Level(part <= 0.0031308f ? 12.92f * part : 1.055f * std::pow(part, 1 / 2.4f) - 0.055f);
        }
        return table;
    }();
    // A value that is not a number fails the comparison and takes entry 0, as negative light does;
    // the upper bound keeps the index within the table.
    return levels[light > 0 ? int(std::min(light, 1.0f) * kSteps + 0.5f) : 0];
}

bool IsFloatBitmap(FIBITMAP* bitmap) {
    const FREE_IMAGE_TYPE type = FreeImage_GetImageType(bitmap);
    return type == FIT_FLOAT || type == FIT_RGBF || type == FIT_RGBAF;
}

QImage FromFloatBitmap(FIBITMAP* bitmap, const FloatMeaning& meaning, bool* isToneMapped) {
    const Floats floats(bitmap);
    const bool hasAlpha = floats.channels == 4;
    if (hasAlpha && meaning.isAlphaAssociated)
        floats.ForEachPixel([](int, int, float* pixel) {
            // Must precede the test of the range: 0.5 stored under an alpha of 0.25 is really 2.0
            // and needs tone mapping. Where alpha is 0 there is nothing to divide by, and the
            // colours stay.
            for (int i = 0; i < 3 && pixel[3] > 0; ++i) pixel[i] /= pixel[3];
        });
    const bool isWithinOne = LiesWithinOne(floats);
    if (isToneMapped) *isToneMapped = !isWithinOne;
    QImage picture = isWithinOne ? Scaled(floats, meaning) : ToneMapped(floats);
    if (picture.isNull() || !hasAlpha) return picture;
    const Rows rows = WriteRows(picture).FromBottom();
    floats.ForEachPixel([&](int x, int y, const float* pixel) {
        // Alpha is no amount of light, so it is scaled straight even where the colours went
        // through the sRGB curve.
        rows[y][x] = (rows[y][x] & RGB_MASK) | unsigned(Level(pixel[3])) << 24;
    });
    return picture;
}
