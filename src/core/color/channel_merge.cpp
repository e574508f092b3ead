#include "core/color/channel_merge.h"

#include <algorithm>
#include <vector>

#include "core/color/channel_line.h"
#include "core/color/color_triple.h"
#include "core/picture/pixel_pass.h"

namespace {

// Each of these gives one place (1 … 3) of a row of pixels what a row of a channel picture holds.

void MergeRgb(QRgb* pixels, const QRgb* channel, int count, int place) {
    for (int x = 0; x < count; ++x) pixels[x] = WithChannel(pixels[x], place, StrongestChannel(channel[x]));
}

// A channel has 256 values, so that hues end at 255 degrees.
void MergeHsb(QRgb* pixels, const QRgb* channel, int count, int place) {
    for (int x = 0; x < count; ++x) {
        CColorTriple hsv = CColorTriple::Of(pixels[x]).RgbToHsv();
        if (place == 1) hsv.r = qRed(channel[x]);
        if (place == 2) hsv.g = qGreen(channel[x]);
        if (place == 3) hsv.b = qBlue(channel[x]);
        pixels[x] = hsv.HsvToRgb().ToRgb(qAlpha(pixels[x]));
    }
}

// As light, and then as the ink that this light takes.
void MergeCmyk(QRgb* pixels, const QRgb* channel, int count, int place) {
    MergeRgb(pixels, channel, count, place);
    const PunColorTables& tables = PunColorTables::OfThisProgram();
    for (int x = 0; x < count; ++x) {
        const InkAmounts inks = tables.At(qRed(pixels[x]), qGreen(pixels[x]), qBlue(pixels[x]));
        pixels[x] = WithChannel(pixels[x], place, InkLight(inks, ColorMode::Cmyk, place));
    }
}

// The place takes an ink of the picture as it was.
void MoveInk(QRgb* pixels, const QRgb* before, int count, int place, int row) {
    const PunColorTables& tables = PunColorTables::OfThisProgram();
    for (int x = 0; x < count; ++x) {
        const InkAmounts inks = tables.At(qRed(before[x]), qGreen(before[x]), qBlue(before[x]));
        pixels[x] = WithChannel(pixels[x], place, 255 - InkOfRow(inks, row));
    }
}

using LineMerge = void (*)(QRgb*, const QRgb*, int, int);

// How one place is filled: by an ink, by a channel picture, or not at all.
struct Pass {
    bool movesInk = false;
    LineMerge merge = nullptr;
};

Pass PassOf(ColorMode mode, MergeModel model, const MergeSource& source, int place) {
    if (model == MergeModel::Hsb) return {.merge = MergeHsb};
    const bool isInk = IsInkMode(mode) && source.added.isNull();
    if (model == MergeModel::Rgb) return isInk ? Pass{.movesInk = true} : Pass{.merge = MergeRgb};
    if (!IsInkMode(mode)) return {.merge = MergeCmyk};
    // Among inks only an exchange changes anything.
    return {.movesInk =
                isInk && source.row != place && (source.row != kBlackRow || model == MergeModel::Cmyk)};
}

void ReadSource(const MergeSource& source, ColorMode mode, const std::vector<QRgb>& before, int y,
                std::vector<QRgb>& line) {
    const int width = static_cast<int>(line.size());
    if (source.added.isNull()) return ChannelLine(before.data(), line.data(), width, mode, source.row);
    std::ranges::fill(line, 0);
    if (y < source.added.height())
        std::copy_n(ReadRows(source.added)[y], std::min(width, source.added.width()), line.begin());
}

}  // namespace

void MergeChannels(QImage& picture, ColorMode mode, MergeModel model,
                   const std::array<MergeSource, 3>& sources) {
    const Rows rows = WriteRows(picture);
    const int width = rows.Width();
    ForEachRow(rows.Height(), [&](int y) {
        const std::vector<QRgb> before(rows[y], rows[y] + width);
        std::vector<QRgb> line(width);
        for (int place = 1; place <= 3; ++place) {
            const MergeSource& source = sources[place - 1];
            const Pass pass = PassOf(mode, model, source, place);
            if (pass.movesInk) MoveInk(rows[y], before.data(), width, place, source.row);
            if (!pass.merge) continue;
            ReadSource(source, mode, before, y, line);
            pass.merge(rows[y], line.data(), width, place);
        }
    });
}

void RemoveColorChannel(QImage& picture, ColorMode mode, int row) {
    const PunColorTables& tables = PunColorTables::OfThisProgram();
    const QRgb paper = BytesOfRow(row);
    if (!IsInkMode(mode)) {
        ChangePixels(picture, [&tables, paper](QRgb c) {
            const InkAmounts inks = tables.At(qRed(c), qGreen(c), qBlue(c));
            return qRgba(255 - inks.c, 255 - inks.m, 255 - inks.y, qAlpha(c)) | paper;
        });
    } else if (row == kBlackRow) {
        // The other inks still cover most of a shadow. Black falls by up to three for each level of grey, so
        // with more than a third of it the shadows would overtake the middle tones.
        ChangePixels(picture, [&tables](QRgb c) {
            const int black = tables.At(qRed(c), qGreen(c), qBlue(c)).k / 3;
            const auto lighter = [black](int light) { return std::min(255, light + black); };
            return qRgba(lighter(qRed(c)), lighter(qGreen(c)), lighter(qBlue(c)), qAlpha(c));
        });
    } else {
        ChangePixels(picture, [paper](QRgb c) { return c | paper; });
    }
}
