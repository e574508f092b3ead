/*
 * Prepares both operands, blends the source over the merge picture at the merge picture's size,
 * and copies the stretched outcome into the target through a byte mask. The target's own pixels
 * take no part in the blend. They survive only in bytes or pixels that the last loop passes over.
 */
#include "core/effect/apply_image.h"

#include "core/adjust/recolor.h"
#include "core/blend/mode_functions.h"
#include "core/picture/mix_colors.h"
#include "core/picture/picture.h"
#include "core/transform/rescale.h"

namespace {

QImage PictureOf(const ApplyOperand& operand) {
    // A part wholly outside the picture also ends up empty here, and then the whole picture is
    // taken.
    const QRect part = operand.part & operand.picture.rect();
    QImage picture = part.isEmpty() ? operand.picture : CopyRect(operand.picture, part);
    if (operand.channel < ChannelNames(operand.mode).size())
        picture = ChannelPicture(picture, operand.mode, operand.channel);
    if (operand.invert) Invert(picture);
    return picture;
}

// Where the upper picture is fainter than the lower one, it counts that much less: a soft edge stays soft.
void WeighByAlpha(QImage& blended, const QImage& lower, const QImage& upper) {
    const ConstRows s = ReadRows(upper), d = ReadRows(lower);
    const Rows rows = WriteRows(blended);
    ForEachRow(rows.Height(), [&](int y) {
        QRgb* row = rows[y];
        const QRgb *above = s[y], *below = d[y];
        for (int x = 0, width = rows.Width(); x < width; ++x) {
            const int has = qAlpha(above[x]), full = qAlpha(below[x]);
            // `full` is above `has`, so it can't be zero. An alpha of 64 over 128 gives the blend
            // a share of 64 * 255 / 128 = 127, about half.
            if (has < full) row[x] = MixColors(below[x], row[x], has * 255 / full);
        }
    });
}

// Null without memory.
QImage Blended(const ApplyOperand& source, const ApplyOperand& merge, Blend mode, int opacity) {
    QImage lower = PictureOf(merge);
    if (mode == Blend::None) return lower;
    QImage upper = Rescale(PictureOf(source), lower.size(), Resampling::Box);
    if (upper.isNull()) return {};
    // The blend writes into `lower`, so the weighing needs this copy of what was there.
    const QImage before = lower;
    ImageBlend{mode}(upper, lower, {.t = PercentToByte(100 - opacity)});
    if (!lower.isNull()) WeighByAlpha(lower, before, upper);
    return lower;
}

}  // namespace

void ApplyImage(QImage& target, const ApplyOperand& source, const ApplyOperand& merge, Blend mode,
                int opacity) {
    // Leaving here also keeps added channels and inks away from the four masks below.
    if (!merge.CanBeWritten()) return;
    const QImage result = Rescale(Blended(source, merge, mode, opacity), target.size(), Resampling::Box);
    if (result.isNull()) target = QImage();
    constexpr QRgb kBytesOfChannel[] = {0xffffffff, 0xff0000, 0xff00, 0xff};
    const QRgb taken = kBytesOfChannel[merge.channel];
    const ConstRows from = ReadRows(result);
    const Rows to = WriteRows(target);
    ForEachRow(to.Height(), [&](int y) {
        // For red, 0xff102030 and 0xff405060 give 0xff402030. A single colour skips fully
        // transparent pixels; the composite overwrites them, alpha included.
        for (int x = 0; x < to.Width(); ++x)
            if (merge.channel == 0 || qAlpha(to[y][x]) != 0)
                to[y][x] = (to[y][x] & ~taken) | (from[y][x] & taken);
    });
}
