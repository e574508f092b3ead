#pragma once

#include <algorithm>
#include <array>
#include <mutex>

#include "core/base/wide.h"
#include "core/picture/picture.h"

// Changes that look at each pixel alone: one pass over the picture, rows spread over the processors.

// Which pixels a pass changes. Visible ones are those whose alpha is not 0.
enum class Pixels { All, Visible };

// The loop of ChangePixels: the compiler sees that no written pixel alters `change`, and takes several at a
// time.
template <class Change>
VEMO_WIDE_CALLS static void ChangeRow(QRgb* row, int width, Change change, Pixels which) {
    if (which == Pixels::All) {
        for (int x = 0; x < width; ++x) row[x] = change(row[x]);
    } else {
        for (int x = 0; x < width; ++x) row[x] = qAlpha(row[x]) != 0 ? change(row[x]) : row[x];
    }
}

// Every pixel becomes `change(pixel)`. Both are a QRgb, alpha included.
template <class Change>
void ChangePixels(QImage& picture, Change&& change, Pixels which = Pixels::All) {
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) { ChangeRow(rows[y], rows.Width(), change, which); });
}

// So many neighbouring pixels are worked on at a time where a change costs more than a look-up: enough for
// wide registers, few enough to stay in the nearest cache.
constexpr int kLine = 128;

// Gives pixels new colours; every alpha stays.
void WriteColors(QRgb* pixels, const QRgb* colors, int count, Pixels which);

// `change(colors, count)` gets copies of up to kLine pixels at a time; their alphas mean nothing.
template <class Change>
void ChangeLines(QImage& picture, Change&& change, Pixels which = Pixels::All) {
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        QRgb line[kLine];
        for (int x = 0; x < rows.Width(); x += kLine) {
            const int count = std::min(kLine, rows.Width() - x);
            std::copy_n(rows[y] + x, count, line);
            change(line, count);
            WriteColors(rows[y] + x, line, count, which);
        }
    });
}

// Transparent pixels keep their colours, so that what was rubbed out can be brought back. In files and copies
// for others they are 0.
void ForgetHiddenColors(QImage& picture);
void ForgetHiddenColors(QRgb* pixels, int count);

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
    explicit ChannelTables(const ByteTable& all) : ChannelTables(all, all, all) {}
    ChannelTables(const ByteTable& red, const ByteTable& green, const ByteTable& blue)
        : red(red), green(green), blue(blue) {}

    ByteTable red;
    ByteTable green;
    ByteTable blue;
};

void ApplyTables(QImage& picture, const ChannelTables& tables, Pixels which = Pixels::All);

// Counts what comes up in a picture: `count(counts, pixels, n)` gets up to kLine pixels at a time and raises
// some of the N counts, which begin with 0.
template <int N, class Count>
std::array<int, N> CountLines(const QImage& picture, Count&& count) {
    std::array<int, N> total{};
    std::mutex mutex;
    const ConstRows rows = ReadRows(picture);
    ForEachBand(rows.Height(), [&](int first, int end) {
        std::array<int, N> counts{};
        for (int y = first; y < end; ++y)
            for (int x = 0; x < rows.Width(); x += kLine)
                count(counts, rows[y] + x, std::min(kLine, rows.Width() - x));
        std::lock_guard lock(mutex);
        for (int i = 0; i < N; ++i) total[i] += counts[i];
    });
    return total;
}

// The same, one pixel at a time.
template <int N, class Count>
std::array<int, N> CountPixels(const QImage& picture, Count&& count) {
    return CountLines<N>(picture, [&](auto& counts, const QRgb* pixels, int n) {
        for (int i = 0; i < n; ++i) count(counts, pixels[i]);
    });
}
