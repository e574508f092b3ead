/*
 * Gives the style tests common colours, a common square and short ways to select and to style.
 */
#pragma once

#include <gtest/gtest.h>

#include "core/promises.h"
#include "core/style/layer_styles.h"

constexpr QRgb kWhite = qRgb(255, 255, 255), kBlack = qRgb(0, 0, 0);
constexpr QRect kSquare(30, 30, 40, 40);
constexpr QRect kAnywhere(-1000, -1000, 3000, 3000);

/* The rectangles are united, so they may overlap; an empty list leaves the selection as it was
   constructed. */
inline CObjSelect Selected(const std::vector<QRect>& rects) {
    CObjSelect selection;
    for (const QRect& rect : rects) selection.SelectRect(rect, Combine::Add, kAnywhere);
    return selection;
}

inline QImage Styled(const QImage& picture, const CObjSelect& selection, const LayerStyles& styles) {
    return ApplyLayerStyles(picture, selection, styles, picture.rect());
}
