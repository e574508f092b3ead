/*
 * Changes the colours of pixels in place: by a table for each channel, by clearing what lies under
 * alpha 0, or by writing ready colours over a row. ApplyTables asks the processor which way to go:
 * LookUpRow does 16 pixels at a time, otherwise ChangeLines gets a plain loop. Pixels::Visible
 * leaves pixels of alpha 0 as they are.
 */
#include "core/picture/pixel_pass.h"

#include <atomic>

#ifdef VEMO_X86
#include <immintrin.h>
#endif

namespace {

#ifdef VEMO_X86
// For processors that look 64 bytes up at once, which costs no more than copying them.
__attribute__((target("avx512bw,avx512vbmi"))) void LookUpRow(QRgb* row, int width,
                                                              const ChannelTables& tables, Pixels which) {
    // In the order of the bytes in a pixel, so that `c` is also the byte's place in the mask
    // below.
    const ByteTable* const channels[] = {&tables.blue, &tables.green, &tables.red};
    __m512i parts[3][4];
    for (int c = 0; c < 3; ++c)
        for (int i = 0; i < 4; ++i) parts[c][i] = _mm512_loadu_si512(channels[c]->data() + 64 * i);
    const __m512i alpha = _mm512_set1_epi32(static_cast<int>(0xff000000));
    for (int x = 0; x < width; x += 16) {
        // The last step may be partial: with a width of 20 the second one has the mask 1111 in
        // binary, and nothing beyond the row is read or written.
        const auto inside = static_cast<__mmask16>(width - x >= 16 ? 0xffff : (1 << (width - x)) - 1);
        const __m512i old = _mm512_maskz_loadu_epi32(inside, row + x);
        const __mmask64 isUpper = _mm512_movepi8_mask(old);  // values from 128 on
        __m512i now = old;
        for (int c = 0; c < 3; ++c) {
            // Each look-up covers 128 entries and uses the low seven bits of a byte. The value 200
            // gives 72, which is byte 8 of the fourth part, entry 192 + 8 of the table; `isUpper`
            // then chooses `upper`.
            const __m512i lower = _mm512_permutex2var_epi8(parts[c][0], old, parts[c][1]);
            const __m512i upper = _mm512_permutex2var_epi8(parts[c][2], old, parts[c][3]);
            // The mask takes byte `c` of every pixel. Byte 3 is never taken, so alpha stays.
            now = _mm512_mask_blend_epi8(0x1111111111111111ull << c, now,
                                         _mm512_mask_blend_epi8(isUpper, lower, upper));
        }
        if (which == Pixels::Visible)
            now = _mm512_mask_mov_epi32(old, _mm512_test_epi32_mask(old, alpha), now);
        if (inside == 0xffff)
            _mm512_storeu_si512(row + x, now);
        else
            _mm512_mask_storeu_epi32(row + x, inside, now);
    }
}
#endif

}  // namespace

void ApplyTables(QImage& picture, const ChannelTables& tables, Pixels which) {
#ifdef VEMO_X86
    // Asked at run time, because a processor without these instructions would stop the program.
    if (__builtin_cpu_supports("avx512vbmi")) {
        const Rows rows = WriteRows(picture);
        ForEachRow(rows.Height(), [&](int y) { LookUpRow(rows[y], rows.Width(), tables, which); });
        return;
    }
#endif
    // Values already at their place in the pixel, so that a pixel is three look-ups and nothing else.
    std::array<QRgb, 256> red, green, blue;
    for (int i = 0; i < 256; ++i) {
        red[i] = QRgb(tables.red[i]) << 16;
        green[i] = QRgb(tables.green[i]) << 8;
        blue[i] = tables.blue[i];
    }
    ChangeLines(
        picture,
        [&](QRgb* colors, int count) {
            for (int i = 0; i < count; ++i)
                colors[i] = red[qRed(colors[i])] | green[qGreen(colors[i])] | blue[qBlue(colors[i])];
        },
        which);
}

void ForgetHiddenColors(QImage& picture) {
    const ConstRows rows = ReadRows(picture);
    std::atomic<bool> hides = false;
    ForEachBand(rows.Height(), [&](int first, int end) {
        for (int y = first; y < end && !hides; ++y)
            if (std::any_of(rows[y], rows[y] + rows.Width(), [](QRgb c) { return c != 0 && qAlpha(c) == 0; }))
                hides = true;
    });
    // The first pass only reads, so a picture with nothing to clear keeps sharing its memory.
    if (!hides) return;
    const Rows to = WriteRows(picture);
    ForEachRow(to.Height(), [&](int y) { ForgetHiddenColors(to[y], to.Width()); });
}

VEMO_WIDE void ForgetHiddenColors(QRgb* pixels, int count) {
    for (int i = 0; i < count; ++i) pixels[i] = pixels[i] >> 24 != 0 ? pixels[i] : 0;
}

VEMO_WIDE void WriteColors(QRgb* pixels, const QRgb* colors, int count, Pixels which) {
    const QRgb always = which == Pixels::All ? 0x00ffffff : 0;
    for (int i = 0; i < count; ++i) {
        // Alpha always comes from `pixels`: 0x80112233 with the colour 0xff445566 becomes
        // 0x80445566. A pixel of alpha 0 takes the colour only for Pixels::All.
        const QRgb mask = pixels[i] >> 24 != 0 ? 0x00ffffff : always;
        pixels[i] = (pixels[i] & ~mask) | (colors[i] & mask);
    }
}
