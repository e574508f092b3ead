/*
 * Moves the colours of a picture towards four inks, as strongly as each pixel belongs to the
 * chosen range. ShiftInks first builds one table per channel that holds the full change, then
 * moves each channel from its old value towards the table's by the pixel's weight, in parts of
 * 255. Both public functions share this path and differ only in the Kind they pass, which supplies
 * Move and Weight.
 */
#include "core/adjust/selective_color.h"

#include <algorithm>

#include "core/picture/pixel_pass.h"

namespace {

// Cyan, magenta, yellow and black, for each method.
constexpr QRgb kInks[2][4] = {{qRgb(0, 159, 230), qRgb(194, 0, 123), qRgb(255, 240, 0), qRgb(0, 0, 0)},
                              {qRgb(0, 144, 209), qRgb(175, 0, 115), qRgb(228, 215, 22), qRgb(0, 0, 0)}};

int AtLeastOne(int channel) {
    return std::max(channel, 1);
}

int NeutralWeight(int range, int r, int g, int b) {
    const int least = std::min({r, g, b});
    // The floor of 1 keeps this weight at 254 or less, even for pure black. Any range without a
    // case of its own in the switches ends up here.
    return range == InkShift::kWhites ? least : 255 - AtLeastOne(least);
}

// The two adjustments differ in what a range weighs, and in how a part of a way is rounded.
struct Adjusting {
    // One division of the whole sum: from 10 towards 0 by 100 parts is 1550 / 255 = 6, where
    // Selecting::Move gives 10 - 3 = 7.
    static int Move(int from, int to, int parts) { return (from * 255 + (to - from) * parts) / 255; }

    static int Weight(int range, int r, int g, int b) {
        switch (range) {
            case InkShift::kReds:
                return std::max(g, b);
            case InkShift::kGreens:
                return std::max(r, b);
            case InkShift::kBlues:
                return std::max(r, g);
            case InkShift::kCyans:
                // Each half is cut off by itself: g = b = 255 gives 127 + 127 = 254 and a weight
                // of 1, while magentas and yellows can reach 0.
                return 255 - (g / 2 + b / 2);
            case InkShift::kMagentas:
                return 255 - (AtLeastOne(r) + AtLeastOne(b)) / 2;
            case InkShift::kYellows:
                return 255 - (AtLeastOne(r) + AtLeastOne(g)) / 2;
            default:
                return NeutralWeight(range, r, g, b);
        }
    }
};

struct Selecting {
    static int Move(int from, int to, int parts) { return from + (to - from) * parts / 255; }

    static int Weight(int range, int r, int g, int b) {
        switch (range) {
            case InkShift::kReds:
                return r;
            case InkShift::kGreens:
                return g;
            case InkShift::kBlues:
                return b;
            case InkShift::kCyans:
                return 255 - AtLeastOne(r);
            case InkShift::kMagentas:
                return 255 - AtLeastOne(g);
            case InkShift::kYellows:
                return 255 - AtLeastOne(b);
            default:
                return NeutralWeight(range, r, g, b);
        }
    }
};

// What the four inks, one after the other, make of a channel.
template <class Kind>
ByteTable InkTable(const InkShift& shift, int (*part)(QRgb)) {
    const int amounts[] = {shift.cyan, shift.magenta, shift.yellow, shift.black};
    const QRgb* inks = kInks[shift.method == InkShift::kRelative ? 0 : 1];
    return TableOf([&](int c) {
        // Negative amounts lead away from the ink and can leave the byte range: 200 with an ink of
        // 0 and -100 gives 200 + 78 = 278, held to 255 before the next ink.
        for (int i = 0; i < 4; ++i) c = ClampToByte(Kind::Move(c, part(inks[i]), amounts[i]));
        return c;
    });
}

template <class Kind>
void ShiftInks(QImage& picture, const InkShift& shift) {
    const ChannelTables inked(InkTable<Kind>(shift, qRed), InkTable<Kind>(shift, qGreen),
                              InkTable<Kind>(shift, qBlue));
    ChangePixels(picture, [&inked, range = shift.range](QRgb c) {
        const int r = qRed(c), g = qGreen(c), b = qBlue(c), weight = Kind::Weight(range, r, g, b);
        // No clamp is needed: both values are bytes and the weight is 0 … 255, so the result lies
        // between them.
        return qRgba(Kind::Move(r, inked.red[r], weight), Kind::Move(g, inked.green[g], weight),
                     Kind::Move(b, inked.blue[b], weight), qAlpha(c));
    });
}

}  // namespace

void AdjustColor(QImage& picture, const InkShift& shift) {
    ShiftInks<Adjusting>(picture, shift);
}

void SelectiveColor(QImage& picture, const InkShift& shift) {
    ShiftInks<Selecting>(picture, shift);
}
