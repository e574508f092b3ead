/*
 * Folds a list of inks into one colour from first to last, so later inks weigh more: of three, the
 * last counts about half and the first two about a quarter each.
 */
#include "core/color/duotone.h"

#include <algorithm>
#include <numeric>

namespace {

QRgb MixTwo(QRgb a, QRgb b) {
    const auto each = [=](auto mix) {
        return qRgb(mix(qRed(a), qRed(b)), mix(qGreen(a), qGreen(b)), mix(qBlue(a), qBlue(b)));
    };
    // Whole numbers: 255 mixed with 0 gives 128, but 0 with 255 gives 127.
    const QRgb half = each([](int first, int second) { return second + (first - second) * 128 / 255; });
    // The faintest colour does not vanish in black.
    return half != qRgb(0, 0, 0) ? half : each([](int first, int second) { return std::max(first, second); });
}

}  // namespace

QRgb MixInks(std::span<const QRgb> inks) {
    return inks.empty() ? qRgb(0, 0, 0) : std::accumulate(inks.begin() + 1, inks.end(), inks.front(), MixTwo);
}
