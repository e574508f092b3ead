#include "core/adjust/hue_match.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>
#include <optional>

#include "core/color/hsv_line.h"

namespace {

constexpr int kSectors = 6;
constexpr int kSectorSize = 60;
constexpr int kMiddle = kSectorSize / 2;
// Neighbouring sectors go far apart, which would cut an edge into a smooth sky. So many hues lead across.
constexpr int kBridge = 30;
using Sectors = std::array<int, kSectors>;
using HueMap = std::array<int, 360>;

// Where the pixels that have no hue are counted, behind the hues.
enum { kGreys = 360, kHidden, kPlaces };

VEMO_WIDE void PlaceHueless(HsvLine& hsv, const QRgb* __restrict colors, int count) {
    for (int i = 0; i < count; ++i) {
        const int place = hsv.saturation[i] == 0 ? int(kGreys) : hsv.hue[i];
        hsv.hue[i] = colors[i] >> 24 == 0 ? int(kHidden) : place;
    }
}

struct Hues {
    std::array<int, kPlaces> counts;
    Sectors sectorCounts{};
    Sectors commonest{};  // the commonest hue of each sector

    explicit Hues(const QImage& picture)
        : counts(CountLines<kPlaces>(picture, [](auto& counts, const QRgb* colors, int count) {
              HsvLine hsv(colors, count);
              PlaceHueless(hsv, colors, count);
              for (int i = 0; i < count; ++i) ++counts[hsv.hue[i]];
          })) {
        for (int s = 0; s < kSectors; ++s) {
            const auto first = counts.begin() + s * kSectorSize;
            for (int i = 0; i < kSectorSize; ++i) sectorCounts[s] += first[i];
            commonest[s] = static_cast<int>(std::max_element(first, first + kSectorSize) - counts.begin());
        }
    }

    // A sector with less than a hundredth of the pixels is no colour of the picture, and counts as empty.
    Sectors MainSectors() const {
        const qint64 visible = std::accumulate(counts.begin(), counts.begin() + kHidden, qint64(0));
        Sectors main = sectorCounts;
        std::ranges::replace_if(
            main, [=](qint64 count) { return count * 100 < visible; }, 0);
        return main;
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

using Pairs = std::array<std::optional<Pair>, kSectors>;  // a sector without one keeps its hues

// The fullest sector goes to the reference's fullest, the next to the next. What is left when the reference
// has no more sectors joins the fullest, unless it is no colour of the picture. No pairs at all when one of
// the two has no colour.
Pairs PairSectors(const Hues& picture, const Hues& reference) {
    Pairs pairs;
    std::optional<Pair> fullest;
    Sectors own = picture.sectorCounts, wanted = reference.MainSectors();
    for (;;) {
        const Pair next{TakeFullest(own), TakeFullest(wanted)};
        if (next.own < 0 || next.wanted < 0) break;
        if (!fullest) fullest = next;
        pairs[next.own] = next;
    }
    const Sectors main = picture.MainSectors();
    for (int s = 0; s < kSectors; ++s)
        if (!pairs[s] && main[s] > 0) pairs[s] = fullest;
    return pairs;
}

// The new hue for the one at `offset` in a sector whose commonest lies at `from` and goes to `to`. Hues keep
// their distance from it; but a middle that is close to the reference's commonest hue falls together with
// that, and so does all on the way there.
int Moved(int offset, int from, int to) {
    const int goal = to % kSectorSize;
    const bool gathers = std::abs(kMiddle - goal) < std::abs(from - goal);
    const int nearest = gathers ? std::clamp(offset, std::min(from, kMiddle), std::max(from, kMiddle)) : from;
    return (to + offset - nearest + 360) % 360;
}

// The first hue of the bridge from a sector to the next: between their middles and across their border, where
// it takes the fewest pixels from their goals.
int EmptiestSpan(const Hues& hues, int sector) {
    const auto pixelsOn = [&](int first) {
        qint64 pixels = 0;
        for (int i = 1; i < kBridge; ++i)
            pixels += qint64(hues.counts[(first + i) % 360]) * std::min(i, kBridge - i);
        return pixels;
    };
    const int middle = sector * kSectorSize + kMiddle;
    int best = middle;
    for (int first = middle + 1; first < middle + kSectorSize - kBridge; ++first)
        if (pixelsOn(first) < pixelsOn(best)) best = first;
    return best;
}

// Leads evenly from one end of the bridge to the other, the short way round.
void Bridge(HueMap& map, int first) {
    const int from = map[first], way = (map[(first + kBridge) % 360] - from + 540) % 360 - 180;
    for (int i = 1; i < kBridge; ++i) map[(first + i) % 360] = (from + way * i / kBridge + 360) % 360;
}

}  // namespace

void MatchHues(QImage& picture, const QImage& reference) {
    if (picture.isNull() || reference.isNull()) return;
    const Hues own(picture), wanted(reference);
    const Pairs pairs = PairSectors(own, wanted);
    if (std::ranges::none_of(pairs, &std::optional<Pair>::has_value)) return;
    HueMap map;
    for (int hue = 0; hue < 360; ++hue) {
        const std::optional<Pair>& pair = pairs[hue / kSectorSize];
        map[hue] = pair ? Moved(hue % kSectorSize, own.commonest[pair->own] % kSectorSize,
                                wanted.commonest[pair->wanted])
                        : hue;
    }
    for (int sector = 0; sector < kSectors; ++sector) Bridge(map, EmptiestSpan(own, sector));
    ChangeLines(
        picture,
        [&](QRgb* colors, int count) {
            HsvLine hsv(colors, count);
            for (int i = 0; i < count; ++i) hsv.hue[i] = map[hsv.hue[i]];
            HsvToColors(hsv.hue, hsv.saturation, hsv.value, colors, count);
        },
        Pixels::Visible);
}
