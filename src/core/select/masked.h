#pragma once

#include <QImage>
#include <functional>

#include "core/picture/mix_colors.h"
#include "core/picture/picture.h"
#include "core/select/obj_select.h"

// How strongly a mask value lets a change through, 0 … 255: up to 128 not at all, 129 to 254 by 2m - 256,
// 255 wholly.
inline int MaskWeight(int mask) {
    return mask <= 128 ? 0 : mask == 255 ? 255 : 2 * mask - 256;
}

// `now` moved towards `wanted` by the weight of a mask value. In between the alpha is kept.
inline QRgb MixByMask(QRgb now, QRgb wanted, int mask) {
    if (mask == 255) return wanted;
    const int weight = MaskWeight(mask);
    return weight == 0 ? now : MixColorsRoundedBack(now, wanted, weight);
}

// The same for what may have changed the alpha, such as paint, or a turn that moves the edge of a cut-out:
// colour and alpha then move together, so that paint laid on an empty place fades out with the selection. A
// change of the alpha alone leaves the colour exactly as it is.
inline QRgb MixPaintByMask(QRgb now, QRgb wanted, int mask) {
    const int before = qAlpha(now), after = qAlpha(wanted);
    if (mask == 255 || before == after) return MixByMask(now, wanted, mask);
    const int w = MaskWeight(mask);
    const int alpha = before + (after - before) * w / 255;
    if (w == 0 || alpha == 0) return now;
    if (WithAlphaOf(wanted, now) == now) return WithAlpha(now, alpha);
    const auto mix = [=](int o, int p) { return (o * before * (255 - w) + p * after * w) / (alpha * 255); };
    return qRgba(std::min(255, mix(qRed(now), qRed(wanted))), std::min(255, mix(qGreen(now), qGreen(wanted))),
                 std::min(255, mix(qBlue(now), qBlue(wanted))), alpha);
}

// The weights of a selection for single pixels of its layer; everything is open without a selection.
class SelectionGate {
  public:
    explicit SelectionGate(const CObjSelect& selection)
        : m_selection(selection), m_open(!selection.IsValid()) {}

    // The mask value at a layer pixel.
    int MaskAt(int x, int y) const { return m_open ? 255 : m_selection.ValueAt(x, y); }

  private:
    const CObjSelect& m_selection;
    bool m_open;
};

// What a change is given to work on when there is a selection.
enum class Scope {
    SelectionBox,  // a copy of the selection's bounding box: cheapest, right for whatever looks at each pixel
                   // alone
    WholePicture,  // a copy of the whole picture: for changes that look at neighbours or at places
    Unconfined     // the picture itself, with or without a selection: for changes that paint beside the
                   // selection or give the layer another size, and mind the selection themselves
};

// Runs `change` on the picture, confined to the selection: without one on the picture itself, else on a copy
// that is written back by the mask. Every command, preview and dialog goes through here. The size of the
// picture that `change` is given must stay, unless it works on the picture itself. False when there was no
// memory.
bool ApplyMasked(QImage& picture, const CObjSelect& selection, const std::function<void(QImage&)>& change,
                 Scope scope = Scope::SelectionBox);

// The write-back alone: `changed` is the picture as a change would have it, its top-left corner at `place`.
void WriteBackMasked(QImage& picture, const CObjSelect& selection, const QImage& changed, QPoint place = {});

// The same for paint, in a part of the picture: it becomes `before` with what the selection lets through of
// `painted`.
void WriteBackPaint(QImage& picture, const CObjSelect& selection, const QImage& before, const QImage& painted,
                    const QRect& part);

// Takes the paint away again, in a part of the picture, where the selection lets nothing of it through.
void PutBackUnselected(QImage& painted, const CObjSelect& selection, const QImage& before, const QRect& part);
