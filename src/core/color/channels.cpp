#include "core/color/channels.h"

#include <algorithm>
#include <array>

#include "core/color/pun_color.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The one value of a channel picture that says something: the light that the channel lets through.
// It stands in the red byte for R and C, green for G and M, blue for B and Y, in all three for K.
int ValueOf(QRgb color, ColorMode mode, int row, const PunColorTables& tables) {
    if (!IsInkMode(mode)) return row == 1 ? qRed(color) : row == 2 ? qGreen(color) : qBlue(color);
    const InkAmounts inks = tables.At(qRed(color), qGreen(color), qBlue(color));
    if (row == 4) return 255 - inks.k;
    const int ink = row == 1 ? inks.c : row == 2 ? inks.m : inks.y;
    return std::max(0, 255 - ink - (mode == ColorMode::Cmyk ? inks.k : 0));
}

bool IsColorChannel(ColorMode mode, int row) {
    return row > 0 && row < ChannelNames(mode).size();
}

int Scaled(int value, double by) {
    return ClampToByte(value + value * by);
}

}  // namespace

const ColorModeInfo& InfoOf(ColorMode mode) {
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
         u"转为多通道图-不支持保存"_s,
         u"*多通道"_s,
         {u"多通道"_s, u"C"_s, u"M"_s, u"Y"_s}},
    }};
    return modes[static_cast<size_t>(mode)];
}

QImage ChannelPicture(const QImage& composite, ColorMode mode, int row) {
    if (row == 0) return composite;
    if (!IsColorChannel(mode, row)) return {};
    QImage picture = NewPicture(composite.width(), composite.height());
    if (picture.isNull()) return {};
    const PunColorTables& tables = PunColorTables::OfThisProgram();
    const ConstRows from = ReadRows(composite);
    const Rows to = WriteRows(picture);
    const int rest = IsInkMode(mode) ? 255 : 0;
    ForEachRow(from.Height(), [&](int y) {
        for (int x = 0; x < from.Width(); ++x) {
            const int value = ValueOf(from[y][x], mode, row, tables);
            const auto byte = [&](int channel) { return row == channel || row == 4 ? value : rest; };
            to[y][x] = qRgba(byte(1), byte(2), byte(3), qAlpha(from[y][x]));
        }
    });
    return picture;
}

bool MergeChannel(QImage& composite, ColorMode mode, int row, const QImage& edited) {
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
                // The light that an ink lets through scales the colour below it. Where there was none, or it
                // would more than double, the pixel stays.
                const int before = ValueOf(pixel, mode, row, tables);
                if (wanted == before || before == 0 || wanted >= 2 * before) continue;
                const double by = static_cast<double>(wanted - before) / before;
                if (row == 1 || row == 4) r = Scaled(r, by);
                if (row == 2 || row == 4) g = Scaled(g, by);
                if (row == 3 || row == 4) b = Scaled(b, by);
            }
            pixel = qRgba(r, g, b, qAlpha(pixel));
        }
    });
    return true;
}
