#pragma once

#include <functional>

// Spreads rows 0 … count - 1 over the processors, in bands of neighbouring rows, and returns when all are
// done. `band(first, end)` may run on any thread; it must touch nothing that another band writes.
// Few rows (fewer than `least` a band) stay on the calling thread. Calls may be nested.
// What a band throws reaches the caller. Inside a `Work` the rows count as its progress, and no band is begun
// once it is given up; bands that take long call StopIfGivenUp.
void ForEachBand(int count, const std::function<void(int first, int end)>& band, int least = 16);

// The same for bands that cost nothing to begin: they are thin while somebody may give the work up.
void ForEachThinBand(int count, const std::function<void(int first, int end)>& band, int least = 16);

// The same, one row at a time: `row(y)`.
template <class Row>
void ForEachRow(int count, Row&& row, int least = 16) {
    ForEachThinBand(
        count,
        [&row](int first, int end) {
            for (int y = first; y < end; ++y) row(y);
        },
        least);
}
