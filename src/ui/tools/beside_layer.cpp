/*
 * Decides whether a click, drag or selection missed the current layer, and if so shows a hint. The
 * two public functions differ in their test against a layer's rectangle; Hint() applies it first
 * to the current layer and then, through LayerToChoose(), to the others.
 */
#include "ui/tools/beside_layer.h"

#include <functional>

#include "ui/canvas/view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kLongestName = 160;  // pixels of the window

// Halves the line until its box misses the layer, an end lies inside or the middle falls on an
// end. From (0,0) to (8,8) the whole box meets a layer at x 4 to 5, y 0 to 1, but none of the
// halves' boxes does after two rounds.
bool Crosses(QPoint from, QPoint to, const QRect& layer) {
    if (!QRect::span(from, to).intersects(layer)) return false;
    if (layer.contains(from) || layer.contains(to)) return true;
    const QPoint middle = from + (to - from) / 2;
    return middle != from && middle != to && (Crosses(from, middle, layer) || Crosses(middle, to, layer));
}

// Not the layer that is seen there: between the letters of a title that would be the photograph behind it.
QString LayerToChoose(const CVEMOView& view, const std::function<bool(const QRect&)>& cameUpon) {
    const CVEMODoc& document = *view.GetDocument();
    QStringList names;
    for (int i = 0; i < document.LayerCount(); ++i) {
        const CLayerImage& layer = document.Layer(i);
        if (i != document.CurrentIndex() && layer.visible && layer.opacity > 0 &&
            cameUpon(document.LayerRect(i)))
            names << layer.name;
    }
    // With no candidate or several, the hint speaks of the layer in general rather than guess.
    if (names.size() != 1) return u"要改的图层"_s;
    return u"“%1”"_s.arg(view.fontMetrics().elidedText(names[0], Qt::ElideMiddle, kLongestName));
}

bool Hint(CVEMOView& view, const std::function<bool(const QRect&)>& cameUpon) {
    if (cameUpon(view.GetDocument()->CurrentRect())) return false;
    view.ShowHint(
        u"这里在当前图层之外；请先在图层面板中选择%1，再试一次"_s.arg(LayerToChoose(view, cameUpon)));
    return true;
}

}  // namespace

bool HintBesideLayer(CVEMOView& view, const QRect& place) {
    return Hint(view, [&](const QRect& layer) { return layer.intersects(place); });
}

bool HintBesideLayer(CVEMOView& view, const std::vector<QPoint>& way) {
    return Hint(view, [&](const QRect& layer) {
        // The first point is paired with itself, so a single click is tested too.
        for (size_t i = 0; i < way.size(); ++i)
            if (Crosses(way[i > 0 ? i - 1 : 0], way[i], layer)) return true;
        return false;
    });
}
