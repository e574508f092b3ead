/*
 * Describes the colour modes in one table, and takes single channels out of a picture and back in.
 * ChannelPicture draws a row of the channel list with ChannelLine; once that picture is edited,
 * MergeChannel carries it into the composite. A channel of light is simply replaced, while an ink
 * has no byte of its own, so its change is measured with InkLight and applied as a factor. Rows
 * index the mode's channel list, where row 0 is the composite.
 */
#include "core/color/channels.h"

#include <algorithm>
#include <array>

#include "core/color/channel_line.h"
#include "core/color/pun_color.h"
#include "core/picture/picture.h"
#include "core/picture/picture_memory.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// In the shadows inks let next to no light through. Measured against that, the smallest change would be a
// leap.
constexpr int kLeastLight = 64;

// Gray and Duotone list nothing but their composite, so no row passes for them.
bool IsColorChannel(ColorMode mode, int row) {
    return row > 0 && row < ChannelNames(mode).size();
}

int Scaled(int value, double by) {
    return ClampToByte(value + value * by);
}

}  // namespace

const ColorModeInfo& InfoOf(ColorMode mode) {
    // Looked up by the enum's value, so the entries must stand in the order of ColorMode.
    static const std::array<ColorModeInfo, kColorModeCount> modes = {{
        {ColorMode::Gray, u"灰度"_s, u"转为灰度图"_s, u"灰度"_s, {u"灰度"_s}},
        {ColorMode::Duotone, u"双色调"_s, u"转为多个色调的混合色调图"_s, u"双色调"_s, {u"双色调"_s}},
        {ColorMode::Rgb, u"RGB颜色"_s, u"转为RGB模式的图"_s, u"*RGB色"_s, {u"RGB"_s, u"R"_s, u"G"_s, u"B"_s}},
        {ColorMode::Cmyk,
         u"CMYK颜色"_s,
         u"转为CMYK模式的图"_s,
         u"*CMYK色"_s,
         {u"CMYK"_s, u"C"_s, u"M"_s, u"Y"_s, u"K"_s}},
        {ColorMode::Multichannel,
         u"多通道"_s,
         u"转为多通道图"_s,
         u"*多通道"_s,
         {u"多通道"_s, u"C"_s, u"M"_s, u"Y"_s}},
    }};
    return modes[static_cast<size_t>(mode)];
}

QImage ChannelPicture(const QImage& composite, ColorMode mode, int row) {
    if (row == 0) return composite;
    if (!IsColorChannel(mode, row)) return {};
    QImage picture = TakeImage(composite.size(), composite.format());
    if (picture.isNull()) return {};
    // TakeImage is given only size and format, so the resolution has to be carried over
    // separately.
    picture.setDotsPerMeterX(composite.dotsPerMeterX());
    picture.setDotsPerMeterY(composite.dotsPerMeterY());
    const ConstRows from = ReadRows(composite);
    const Rows to = WriteRows(picture);
    ForEachRow(from.Height(), [&](int y) { ChannelLine(from[y], to[y], from.Width(), mode, row); });
    return picture;
}

bool MergeChannel(QImage& composite, ColorMode mode, int row, const QImage& edited) {
    // Refused before any row is opened for writing, so the composite stays untouched.
    if (!IsColorChannel(mode, row) || composite.size() != edited.size()) return false;
    const PunColorTables& tables = PunColorTables::OfThisProgram();
    const ConstRows from = ReadRows(edited);
    const Rows to = WriteRows(composite);
    const bool inks = IsInkMode(mode);
    ForEachRow(from.Height(), [&](int y) {
        for (int x = 0; x < from.Width(); ++x) {
            QRgb& pixel = to[y][x];
            const QRgb e = from[y][x];
            const int wanted = row == 1 ? qRed(e) : row == 2 ? qGreen(e) : qBlue(e);
            int r = qRed(pixel), g = qGreen(pixel), b = qBlue(pixel);
            if (!inks) {
                (row == 1 ? r : row == 2 ? g : b) = wanted;
            } else {
                // The light that an ink lets through scales the colour below it, to its double at most.
                const int before = InkLight(tables.At(r, g, b), mode, row);
                if (wanted == before) continue;
                // From 200 down to 100 gives -0.5, which halves the colour. From 10 up to 20
                // divides by 64 instead of 10 and gives about 0.16, not a doubling.
                const double by =
                    std::min(1.0, static_cast<double>(wanted - before) / std::max(before, kLeastLight));
                // Cyan, magenta and yellow each hold back one light, red, green or blue; black
                // holds back all three.
                if (row == 1 || row == kBlackRow) r = Scaled(r, by);
                if (row == 2 || row == kBlackRow) g = Scaled(g, by);
                if (row == 3 || row == kBlackRow) b = Scaled(b, by);
            }
            pixel = qRgba(r, g, b, qAlpha(pixel));
        }
    });
    return true;
}
