#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <mutex>
#include <vector>

#include "core/image/picture.h"

// Changes that look at each pixel alone: one pass over the picture, rows spread over the processors.

// Which pixels a pass changes. Visible ones are those whose alpha is not 0.
enum class Pixels { All, Visible };

// Every pixel becomes `change(pixel)`. Both are a QRgb, alpha included.
template <class Change>
void ChangePixels(QImage& picture, Change&& change, Pixels which = Pixels::All) {
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        // Locals: the compiler sees that no written pixel alters them, and takes several pixels at a time.
        const auto each = change;
        const int width = rows.Width();
        QRgb* row = rows[y];
        if (which == Pixels::All) {
            for (int x = 0; x < width; ++x) row[x] = each(row[x]);
        } else {
            for (int x = 0; x < width; ++x) row[x] = qAlpha(row[x]) != 0 ? each(row[x]) : row[x];
        }
    });
}

// The same for changes that cost much more than a look-up, as those by hue do, and that give equal pixels
// equal results. Photos repeat their colours close together, so each band remembers what it has worked out.
template <class Change>
void ChangeColors(QImage& picture, Change&& change, Pixels which = Pixels::All) {
    struct Known {
        QRgb from;
        QRgb to;
    };
    const Rows rows = WriteRows(picture);
    ForEachBand(rows.Height(), [&, width = rows.Width()](int first, int end) {
        const qint64 pixels = qint64(end - first) * width;
        const int bits = std::bit_width(static_cast<uint32_t>(std::clamp<qint64>(pixels / 4, 1, 0xffff)));
        std::vector<Known> known(size_t(1) << bits, Known{0, change(0)});
        for (int y = first; y < end; ++y) {
            QRgb* row = rows[y];
            for (int x = 0; x < width; ++x) {
                const QRgb c = row[x];
                if (which == Pixels::Visible && qAlpha(c) == 0) continue;
                Known& k = known[(c * 2654435761u) >> (32 - bits)];
                if (k.from != c) k = {c, change(c)};
                row[x] = k.to;
            }
        }
    });
}

// The colour of one pixel with the alpha of another.
inline QRgb WithAlphaOf(QRgb color, QRgb other) {
    return (color & 0x00ffffff) | (other & 0xff000000);
}

// One new value for each of the 256 values of a channel.
using ByteTable = std::array<uchar, 256>;

// The table of `value(0)` … `value(255)`, each limited to 0 … 255.
template <class Value>
ByteTable TableOf(Value&& value) {
    ByteTable table;
    for (int i = 0; i < 256; ++i) table[i] = static_cast<uchar>(ClampToByte(value(i)));
    return table;
}

// A table for each colour channel; as made, it changes nothing.
struct ChannelTables {
    ChannelTables() : ChannelTables(TableOf([](int i) { return i; })) {}
    explicit ChannelTables(const ByteTable& all) : red(all), green(all), blue(all) {}

    ByteTable red;
    ByteTable green;
    ByteTable blue;
};

void ApplyTables(QImage& picture, const ChannelTables& tables, Pixels which = Pixels::All);

// Counts what comes up in a picture: `count(counts, pixel)` raises some of the N counts, which begin with 0.
template <int N, class Count>
std::array<int, N> CountPixels(const QImage& picture, Count&& count) {
    std::array<int, N> total{};
    std::mutex mutex;
    const ConstRows rows = ReadRows(picture);
    ForEachBand(rows.Height(), [&](int first, int end) {
        std::array<int, N> counts{};
        for (int y = first; y < end; ++y) {
            const QRgb* row = rows[y];
            for (int x = 0; x < rows.Width(); ++x) count(counts, row[x]);
        }
        std::lock_guard lock(mutex);
        for (int i = 0; i < N; ++i) total[i] += counts[i];
    });
    return total;
}
