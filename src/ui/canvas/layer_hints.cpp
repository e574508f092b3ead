/*
 * Words the hints for work that showed no effect because of the current layer, its selection or
 * the page's edge. Both forms of HintBesideLayer turn a place or a way into a test on a layer's
 * rectangle; Hint puts it to the current layer first and, if that fails, LayerToChoose puts it to
 * the others to find a name. The view has to have a document in all of these functions.
 */
#include "ui/canvas/layer_hints.h"

#include <functional>

#include "core/picture/look_alike.h"
#include "core/picture/picture.h"
#include "ui/canvas/view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kLongestName = 160;  // pixels of the window

// Halves the line until a piece has an end in the layer or its surrounding rectangle misses it.
// From (0,0) to (8,8) that rectangle meets a layer with x 5 to 8 and y 0 to 2, but those of the
// halves, split at (4,4), do not: false. It stops once the rounded middle falls on an end.
bool Crosses(QPoint from, QPoint to, const QRect& layer) {
    if (!QRect::span(from, to).intersects(layer)) return false;
    if (layer.contains(from) || layer.contains(to)) return true;
    const QPoint middle = from + (to - from) / 2;
    return middle != from && middle != to && (Crosses(from, middle, layer) || Crosses(middle, to, layer));
}

bool IsSeen(const CLayerImage& layer) {
    return layer.visible && layer.opacity > 0;
}

// Not the layer that is seen there: between the letters of a title that would be the photograph behind it.
QString LayerToChoose(const CVEMOView& view, const std::function<bool(const QRect&)>& cameUpon) {
    const CVEMODoc& document = *view.GetDocument();
    QStringList names;
    for (int i = 0; i < document.LayerCount(); ++i) {
        const CLayerImage& layer = document.Layer(i);
        if (i != document.CurrentIndex() && IsSeen(layer) && cameUpon(document.LayerRect(i)))
            names << QuotedName(view, layer);
    }
    // A name is given if exactly one other visible layer fits; with none or several the hint stays
    // general.
    return names.size() == 1 ? names[0] : u"要改的图层"_s;
}

bool Hint(CVEMOView& view, const std::function<bool(const QRect&)>& cameUpon) {
    if (cameUpon(view.GetDocument()->CurrentRect())) return false;
    view.ShowHint(
        u"这里在当前图层之外；请先在图层面板中选择%1，再试一次"_s.arg(LayerToChoose(view, cameUpon)));
    return true;
}

}  // namespace

QString QuotedName(const CVEMOView& view, const CLayerImage& layer) {
    return u"“%1”"_s.arg(view.fontMetrics().elidedText(layer.name, Qt::ElideMiddle, kLongestName));
}

QString CurrentAmongSeveral(const CVEMOView& view) {
    const CVEMODoc& document = *view.GetDocument();
    return document.LayerCount() > 1 ? u"图层"_s + QuotedName(view, document.CurrentLayer()) : QString();
}

bool HintBesideLayer(CVEMOView& view, const QRect& place) {
    return Hint(view, [&](const QRect& layer) { return layer.intersects(place); });
}

bool HintBesideLayer(CVEMOView& view, const std::vector<QPoint>& way) {
    return Hint(view, [&](const QRect& layer) {
        // The first point is paired with itself, so a click that left a single point is tested
        // too.
        for (size_t i = 0; i < way.size(); ++i)
            if (Crosses(way[i > 0 ? i - 1 : 0], way[i], layer)) return true;
        return false;
    });
}

void HintOutcome(CVEMOView& view, Outcome outcome) {
    const CVEMODoc& document = *view.GetDocument();
    const CLayerImage& layer = document.CurrentLayer();
    // A hidden layer goes before any outcome, even Changed, as the user sees nothing of that
    // either. In a document of one layer neither hiding nor Unchanged brings a hint, since there
    // is no other layer to choose.
    const bool mayMeanAnother = document.LayerCount() > 1, isHidden = mayMeanAnother && !IsSeen(layer);
    if (isHidden || (mayMeanAnother && outcome == Outcome::Unchanged))
        view.ShowHint(u"当前图层%1%2；要改别的图层，请先在图层面板中选择它"_s.arg(
            QuotedName(view, layer), isHidden ? u"是隐藏的或全透明的，看不到改动"_s : u"没有变化"_s));
    else if (outcome == Outcome::KeptOut)
        view.ShowHint(u"这里在选区之外；要画在这里，请先用 Ctrl+D 取消选区"_s);
    else if (outcome == Outcome::CutOff)
        view.ShowHint(u"投影和发光只画到页面边缘，移动图层后会看到切口；请先移好图层，再加样式"_s);
}

void HintEmptySource(CVEMOView& view, const QRect& place) {
    const CVEMODoc& document = *view.GetDocument();
    const CLayerImage& layer = document.CurrentLayer();
    // From the canvas to the layer's own picture: with the layer at (30,20), a place at (50,60) is
    // read at (20,40).
    const QImage part = CopyRect(layer.picture, place.translated(-document.CurrentRect().topLeft()));
    // The order counts: a place beside the layer gets its own hint there, and returning keeps the
    // one below from replacing it.
    if (HintBesideLayer(view, place) || ShowsBeside(part, {})) return;
    const QString text = u"当前图层%1在这里是空的，没有可以复制的内容"_s.arg(QuotedName(view, layer));
    view.ShowHint(document.LayerCount() > 1 ? text + u"；要复制别的图层，请先在图层面板中选择它"_s : text);
}

QString WhoseSelection(const CVEMOView& view) {
    const CVEMODoc& document = *view.GetDocument();
    QStringList names;
    for (int i = 0; i < document.LayerCount(); ++i)
        if (const CLayerImage& layer = document.Layer(i); layer.visible && layer.selection.IsValid())
            names << QuotedName(view, layer);
    // A selection of the current layer ends this, so the names that are left are those of other
    // layers.
    if (names.isEmpty() || document.CurrentLayer().selection.IsValid()) return {};
    return u"图上的选区属于别的图层%1；要使用或取消它，请先在图层面板中选择那个图层"_s.arg(names.join(u'、'));
}

QString NeedsSelection(const CVEMOView& view) {
    const QString whose = WhoseSelection(view);
    return u"必须先建立选区"_s + (whose.isEmpty() ? QString() : u"\n\n"_s + whose + u"。"_s);
}
