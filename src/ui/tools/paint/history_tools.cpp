/*
 * Paints from an earlier step of a layer's history. At the press, MarkedSnapshot finds the marked
 * step, has InTodaysShape fit it to the current layer and narrows it to the shown channel. The dab
 * functions keep their own copy of that snapshot for the whole stroke. Without a snapshot Prepare
 * returns an empty function.
 */
#include "ui/tools/paint/history_tools.h"

#include "core/transform/rescale.h"
#include "ui/canvas/view.h"
#include "ui/widgets/busy.h"

using namespace Qt::Literals::StringLiterals;

std::optional<Snapshot> HistoryTool::MarkedSnapshot() {
    const CVEMODoc& document = Document();
    Snapshot snapshot;
    for (int i = 0; i < document.LayerCount(); ++i) {
        const CLayerImage& layer = document.Layer(i);
        const CVEMODoc::BrushSource& source = document.brushSource;
        const size_t index = source.step;
        // A dropped step is held by the mark itself, so the index counts only without one. An
        // index past the end leaves the picture null, which is reported below.
        if (layer.id != source.layerId || (!source.dropped && index >= layer.steps.size())) continue;
        const HistoryStep& step = source.dropped ? *source.dropped : layer.steps[index];
        const QPoint apart = document.LayerRect(i).topLeft() - document.CurrentRect().topLeft();
        // The left factor applies first: undo the shape the step had, apply the layer's shape of
        // now, then shift into the current layer. A source layer at (50, 20) and a current one at
        // (30, 20) shift by (20, 0).
        snapshot = InTodaysShape(step.picture, step.shape.inverted() * layer.shape *
                                                   QTransform::fromTranslate(apart.x(), apart.y()));
    }
    if (snapshot.picture.isNull()) {
        View().Host().Tell(u"当前UndoBMP装载失败"_s);
        return {};
    }
    const int channel = document.CurrentLayer().shownChannel;
    if (channel > 0 && channel < ChannelNames(document.Mode()).size())
        snapshot.picture = ChannelPicture(snapshot.picture, document.Mode(), channel);
    return snapshot;
}

// `way` leads from the step's picture to the layer that is painted.
Snapshot HistoryTool::InTodaysShape(const PictureStore::Handle& step, const QTransform& way) {
    PictureStore& store = PictureStore::OfThisProcess();
    const QPointF moved(way.dx(), way.dy());
    const QPoint whole = moved.toPoint();
    // A shift by whole pixels needs no resampling. After a way of (20, 0) the layer's pixel (25,
    // 5) is the step's (5, 5), hence the minus. The tolerance absorbs rounding from the inverted
    // matrix.
    if (way.type() <= QTransform::TxTranslate && (moved - whole).manhattanLength() < 1e-6)
        return {store.Fetch(step), -whole};
    const QSize size = Layer().picture.size();
    // These three decide the result, so a further stroke from the same step reuses it. A new input
    // to the reshaping must be compared here too.
    if (step != m_step || way != m_way || size != m_reshaped.picture.size()) {
        const BusyCursor busy;
        const QImage earlier = store.Fetch(step);
        m_reshaped = {Reshaped(earlier, way, size), {}, way.inverted(), earlier.rect()};
        m_step = step;
        m_way = way;
    }
    return m_reshaped;
}

TipTool::DabFunction ToolHistoryBrush::Prepare(const CanvasEvent&, const QImage& tip) {
    const auto snapshot = MarkedSnapshot();
    if (!snapshot) return {};
    const int opacity = PercentToByte(Options().m_nHistoryBrushOpacity), mode = Options().m_nHistoryBrushMode;
    return [=, this, stencil = Stencil(tip, kHistoryStencil)](QPoint center) {
        return RenderHistoryBrush(Target(), stencil, center, *snapshot, opacity, mode, Settings().TakeBias());
    };
}

TipTool::DabFunction ToolArtHistoryBrush::Prepare(const CanvasEvent&, const QImage& tip) {
    const auto snapshot = MarkedSnapshot();
    if (!snapshot) return {};
    const ArtHistory art{.style = ArtStyle{Options().m_nArtHistoryStyle},
                         .opacity = PercentToByte(Options().m_nArtHistoryOpacity),
                         .area = Options().m_nArtHistoryArea,
                         .tolerance = Options().m_nArtHistoryTolerance,
                         .mode = Options().m_nArtHistoryMode};
    return [=, this, stencil = Stencil(tip)](QPoint center) {
        return RenderArtHistoryBrush(Target(), stencil, center, *snapshot, art);
    };
}
