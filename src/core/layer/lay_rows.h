#pragma once

#include <QImage>
#include <functional>

#include "core/blend/modes.h"
#include "core/select/obj_select.h"

// How colours are laid on a layer.
struct Laying {
    enum Way {
        Paint,  // shows on empty places too, and fades out with the selection
        Tint    // keeps every alpha, and changes all pixels that are selected at all alike
    };
    Way way = Paint;
    Blend mode = Blend::Normal;
    int opacity = 255;
};

// Gives the colours of row `y` for the `count` columns from `x` on; their alpha is how much they cover.
// Called for several rows at a time.
using RowSource = std::function<void(int x, int y, int count, QRgb* colors)>;

// Lays colours on the part of `area` that lies in the picture and, if there is one, in the selection.
void LayRows(QImage& picture, const QRect& area, const CObjSelect& selection, const Laying& laying,
             const RowSource& source);

RowSource ColorRows(QRgb color);
// Of a picture whose top left corner lies at `place`; it must outlive the source, and hold the whole area.
RowSource PictureRows(const QImage& picture, QPoint place);

// The part of a picture that a selection may reach: all of it without one.
inline QRect SelectedArea(const QImage& picture, const CObjSelect& selection) {
    return selection.IsValid() ? selection.GetRect() & picture.rect() : picture.rect();
}
