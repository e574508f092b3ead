#pragma once

#include <QTransform>

#include "core/brush/round_dab.h"

// What the history brushes paint from: an earlier picture of any size, and the way from a pixel of the layer
// to the one of it that lies at the same place of the canvas.
struct Snapshot {
    QImage picture;
    QPoint offset;
    // A picture that was turned or scaled since: where its pixels lay, and the frame that it filled then.
    QTransform back;
    QRectF frame;

    // Whether a pixel lay wholly in the earlier picture, and not beside it or on its edge.
    bool Held(QPoint at) const {
        constexpr double kRounding = 0.01;
        const QRectF pixel(at.x() + kRounding, at.y() + kRounding, 1 - 2 * kRounding, 1 - 2 * kRounding);
        return frame.isNull() || frame.contains(back.mapRect(pixel));
    }
};

constexpr StencilRule kHistoryStencil{.darkest = 2};

// Brings the snapshot back, its alpha too: by the opacity (0 … 255) at the centre, less towards the rim. What
// has come to lie beside it since stays. The mode is a row of ModeList::Pixel, the bias a dab's own.
QRect RenderHistoryBrush(const StrokeTarget& target, const Stencil& stencil, QPoint center,
                         const Snapshot& snapshot, int opacity, int mode, int bias);

enum class ArtStyle { Soft, Hard, Hollow, Flat, Blocks };

struct ArtHistory {
    ArtStyle style = ArtStyle::Soft;
    int opacity = 255;
    int area = 0;  // side of the square that is searched; at least the tip's
    int tolerance = 32;
    int mode = 0;
};

// Looks for edges in the snapshot around the centre, and lays a stamp of its colour on each.
QRect RenderArtHistoryBrush(const StrokeTarget& target, const Stencil& stencil, QPoint center,
                            const Snapshot& snapshot, const ArtHistory& art);
