/*
 * Marks where the saturation, cut into coarse steps, changes between neighbouring pixels. The
 * contrast is stretched first, on the function's own copy, and two rows of steps are kept while
 * going up.
 */
#include "core/effect/outline_image.h"

#include <vector>

#include "core/adjust/luminance.h"
#include "core/color/color_triple.h"
#include "core/picture/picture.h"

QImage CreateOutlineImage(QImage picture) {
    AutoContrast(picture);
    const int width = picture.width(), height = picture.height();
    QImage outline = NewPicture(width, height, qRgb(0, 0, 0));
    if (outline.isNull()) return outline;
    // Rows count from the bottom: the partners of a pixel are its left neighbour and the one below it.
    const ConstRows from = ReadRows(picture).FromBottom();
    const Rows to = WriteRows(outline).FromBottom();
    // Up to 255 this gives steps 0 to 4. Saturations 60, 70, 120 and 130 become 0, 1, 1 and 2, so
    // the second and fourth pixel turn white.
    const auto step = [](QRgb c) { return CColorTriple::Of(c).RgbToHsv().g / 63; };
    std::vector<int> below(width), here(width);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) here[x] = step(from[y][x]);
        for (int x = 0; x < width; ++x)
            if ((x > 0 && here[x - 1] != here[x]) || (y > 0 && below[x] != here[x]))
                to[y][x] = qRgb(255, 255, 255);
        std::swap(below, here);
    }
    return outline;
}
