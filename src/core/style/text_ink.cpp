/*
 * Finds the shape that layer styles follow. A text layer without a selection is traced back
 * through its history to the letters as they were before styles were laid around them, and their
 * ink becomes the selection.
 */
#include "core/style/text_ink.h"

#include <algorithm>
#include <atomic>

namespace {

bool HaveSameAlpha(const QImage& a, const QImage& b) {
    if (a.size() != b.size()) return false;
    const ConstRows rowsA = ReadRows(a), rowsB = ReadRows(b);
    std::atomic<bool> same = true;
    ForEachRow(a.height(), [&](int y) {
        // Once one row differs, the rows still to come skip their comparison.
        if (same && !std::equal(rowsA[y], rowsA[y] + a.width(), rowsB[y],
                                [](QRgb c, QRgb d) { return qAlpha(c) == qAlpha(d); }))
            same = false;
    });
    return same;
}

}  // namespace

CObjSelect ShapeToStyle(const CLayerImage& layer) {
    if (layer.kind != LayerKind::Text || layer.selection.IsValid()) return layer.selection;
    PictureStore& store = PictureStore::OfThisProcess();
    QImage letters = layer.WholePicture();
    QPoint grown = layer.grown;
    for (int step = layer.position; step > 0; --step) {
        const HistoryStep& earlier = layer.steps[step - 1];
        const QImage picture = store.Fetch(earlier.picture);
        // steps[step] is what turned the earlier picture into the later one, so its kind tells
        // whether only a style lies between them.
        const bool isKnown = layer.steps[step].kind == StepKind::Style || HaveSameAlpha(picture, letters);
        if (picture.isNull() || !isKnown) break;
        letters = picture;
        grown = earlier.grown;
    }
    // If the layer has grown by 10 now and had by 4 then, the older letters start at 6.
    CMaskBitmap ink(QRect(layer.grown - grown, letters.size()));
    const ConstRows rows = ReadRows(letters);
    ForEachRow(ink.GetHeight(), [&](int y) {
        std::transform(rows[y], rows[y] + rows.Width(), ink.GetRow(y),
                       [](QRgb color) { return qAlpha(color) > 0 ? 255 : 0; });
    });
    CObjSelect shape;
    shape.CombineWith(ink, Combine::New);
    return shape;
}
