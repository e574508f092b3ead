#include "core/color/channel_line.h"

void ChannelLine(const QRgb* from, QRgb* to, int count, ColorMode mode, int row) {
    if (!IsInkMode(mode)) {
        const QRgb kept = BytesOfRow(row) | 0xff000000;
        for (int x = 0; x < count; ++x) to[x] = from[x] & kept;
        return;
    }
    // The tables are larger than any cache: in a loop of their own many look-ups are under way at a time.
    const PunColorTables& tables = PunColorTables::OfThisProgram();
    constexpr int kPart = 256;
    InkAmounts inks[kPart];
    for (int first = 0; first < count; first += kPart, from += kPart, to += kPart) {
        const int part = std::min(kPart, count - first);
        for (int x = 0; x < part; ++x) inks[x] = tables.At(qRed(from[x]), qGreen(from[x]), qBlue(from[x]));
        for (int x = 0; x < part; ++x)
            to[x] = WithChannel(from[x] | 0xffffff, row, InkLight(inks[x], mode, row));
    }
}
