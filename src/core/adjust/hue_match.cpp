#include "core/adjust/hue_match.h"

#include <algorithm>
#include <cstdlib>

#include "core/color/hsv_line.h"

namespace {

constexpr int kSectors = 6;
constexpr int kSectorSize = 60;
using Sectors = std::array<int, kSectors>;

struct Hues {
    std::array<int, 360> counts;
    Sectors sectorCounts{};
    Sectors commonest{};  // the commonest hue of each sector

    explicit Hues(const QImage& picture)
        : counts(CountLines<360>(picture, [](auto& counts, const QRgb* colors, int count) {
              const HsvLine hsv(colors, count);
              for (int i = 0; i < count; ++i) ++counts[hsv.hue[i]];
          })) {
        for (int s = 0; s < kSectors; ++s) {
            const auto first = counts.begin() + s * kSectorSize;
            for (int i = 0; i < kSectorSize; ++i) sectorCounts[s] += first[i];
            commonest[s] = static_cast<int>(std::max_element(first, first + kSectorSize) - counts.begin());
        }
    }
};

// Takes the fullest sector that is left; -1 when the rest is empty.
int TakeFullest(Sectors& counts) {
    const auto fullest = std::max_element(counts.begin(), counts.end());
    if (*fullest == 0) return -1;
    *fullest = 0;
    return static_cast<int>(fullest - counts.begin());
}

// Where the hues of a sector go.
struct Pair {
    int own;     // the sector whose commonest hue is moved; the sector itself unless the reference ran out
    int wanted;  // the sector of the reference
};

// The fullest sector goes to the reference's fullest, the next to the next. What is left when the reference
// has no more sectors joins the fullest.
std::array<Pair, kSectors> PairSectors(const Hues& picture, const Hues& reference) {
    Sectors own = picture.sectorCounts, wanted = reference.sectorCounts;
    const Pair fullest{TakeFullest(own), TakeFullest(wanted)};
    std::array<Pair, kSectors> pairs;
    pairs.fill(fullest);
    for (;;) {
        const Pair next{TakeFullest(own), TakeFullest(wanted)};
        if (next.own < 0 || next.wanted < 0) return pairs;
        pairs[next.own] = next;
    }
}

}  // namespace

void MatchHues(QImage& picture, const QImage& reference) {
    if (picture.isNull() || reference.isNull()) return;
    const Hues own(picture), wanted(reference);
    const auto pairs = PairSectors(own, wanted);
    std::array<int, 360> map;
    for (int hue = 0; hue < 360; ++hue) {
        const Pair pair = pairs[hue / kSectorSize];
        const int offset = hue % kSectorSize;
        const int from = own.commonest[pair.own] % kSectorSize;
        const int to = wanted.commonest[pair.wanted];
        // Hues close to the reference's commonest one fall together with it, the others keep their distance.
        const bool apart =
            std::abs(pair.wanted * kSectorSize + offset - to) >= std::abs(to % kSectorSize - from);
        map[hue] = ((apart ? to + offset - from : to) + 360) % 360;
    }
    ChangeLines(
        picture,
        [&](QRgb* colors, int count) {
            HsvLine hsv(colors, count);
            for (int i = 0; i < count; ++i) hsv.hue[i] = map[hsv.hue[i]];
            HsvToColors(hsv.hue, hsv.saturation, hsv.value, colors, count);
        },
        Pixels::Visible);
}
