/*
 * Keeps the colours of nearly transparent pixels out of a filter's result. If some alpha lies
 * below the threshold, such pixels first take the colour of a visible one nearby but keep their
 * alpha; then the filter runs, and places that are faint both before and after get their old value
 * back. A picture without such pixels goes straight to the filter.
 */
#include "core/filter/hidden_colors.h"

#include <atomic>

#include "core/filter/filter.h"
#include "core/picture/pixel_pass.h"

namespace {

constexpr int kFar = 255;  // the way of a place that has no colour yet; the longest ways all count one less

VEMO_WIDE int LeastAlpha(const QRgb* row, int width) {
    QRgb least = 0xffffffff;
    // Alpha is the top byte of a QRgb, so the smallest value also has the smallest alpha and
    // nothing needs unpacking.
    for (int x = 0; x < width; ++x) least = std::min(least, row[x]);
    return qAlpha(least);
}

bool HasHiddenPlace(const ConstRows& rows, int faintest) {
    std::atomic<bool> found = false;
    ForEachRow(rows.Height(), [&](int y) {
        // Once a row has been found, the remaining ones are skipped. The flag only ever turns
        // true, so the order of the threads doesn't matter.
        if (!found && LeastAlpha(rows[y], rows.Width()) < faintest) found = true;
    });
    return found;
}

// Colours spread along the rows and then along the columns, both ways. Each pixel keeps the one that has
// come the shortest way.
void SpreadVisibleColors(QImage& picture, int faintest) {
    CMaskBitmap ways = NewLevels(picture.size());
    const Rows rows = RowsToFilter(picture);
    const int width = rows.Width(), height = rows.Height();
    const auto offer = [](QRgb& pixel, uchar& way, QRgb color, int itsWay) {
        // Grows by one up to 254 and stays there, so a colour can still reach places farther off.
        // A neighbour at 255 has none to give: its offer is never less than the way already held.
        const int next = itsWay + (itsWay < kFar - 1);
        const bool nearer = next < way;
        pixel = nearer ? WithAlphaOf(color, pixel) : pixel;
        way = nearer ? next : way;
    };
    ForEachRow(height, [&](int y) {
        QRgb* row = rows[y];
        uchar* way = ways.GetRow(y);
        // Visible pixels start at 0, which no offer can beat, so their colours never change.
        for (int x = 0; x < width; ++x) way[x] = qAlpha(row[x]) < faintest ? kFar : 0;
        for (int x = 1; x < width; ++x) offer(row[x], way[x], row[x - 1], way[x - 1]);
        // The way back corrects the way there: a hidden pixel at 5 between visible ones at 2 and 6
        // gets way 3 from the left, then way 1 from the right.
        for (int x = width - 2; x >= 0; --x) offer(row[x], way[x], row[x + 1], way[x + 1]);
    });
    // Needs the finished rows. Threads share out the columns, as each row depends on the one
    // before it.
    ForEachBand(width, [&](int first, int end) {
        const auto hand = [&](int from, int to) {
            const QRgb* colors = rows[from];
            const uchar* theirs = ways.GetRow(from);
            QRgb* row = rows[to];
            uchar* way = ways.GetRow(to);
            for (int x = first, last = end; x < last; ++x) offer(row[x], way[x], colors[x], theirs[x]);
        };
        for (int y = 1; y < height; ++y) hand(y - 1, y);
        for (int y = height - 2; y >= 0; --y) hand(y + 1, y);
    });
}

}  // namespace

void WithoutHiddenColors(QImage& picture, const std::function<void()>& filter, int faintest) {
    if (!HasHiddenPlace(RowsToRead(picture), faintest)) return filter();
    // Must be taken before the spreading, which overwrites the hidden colours.
    const QImage before = picture;
    SpreadVisibleColors(picture, faintest);
    filter();
    // What was hidden and still is has not changed.
    const ConstRows old = RowsToRead(before);
    const Rows rows = RowsToFilter(picture);
    // The larger of the two alphas decides: a place that the filter has made visible keeps its new
    // colour, and so does one that it has faded out.
    ForEachRow(rows.Height(), [&](int y) {
        const QRgb* was = old[y];
        QRgb* row = rows[y];
        for (int x = 0, width = rows.Width(); x < width; ++x)
            row[x] = std::max(qAlpha(row[x]), qAlpha(was[x])) < faintest ? was[x] : row[x];
    });
}
