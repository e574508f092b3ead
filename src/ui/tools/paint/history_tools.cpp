#include "ui/tools/paint/history_tools.h"

#include "core/brush/history_brush.h"
#include "ui/canvas/view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The marked step, in the channel that is being painted. The user is told when it can't be read.
std::optional<Snapshot> MarkedSnapshot(const CVEMOView& view) {
    const CVEMODoc& document = *view.GetDocument();
    Snapshot snapshot;
    for (int i = 0; i < document.LayerCount(); ++i) {
        const CLayerImage& layer = document.Layer(i);
        const size_t step = document.brushSource.step;
        if (layer.id != document.brushSource.layerId || step >= layer.steps.size()) continue;
        snapshot.picture = PictureStore::OfThisProcess().Fetch(layer.steps[step].picture);
        snapshot.offset = document.CurrentRect().topLeft() - document.LayerRect(i).topLeft();
        snapshot.offset -= layer.grown - layer.steps[step].grown;
    }
    if (snapshot.picture.isNull()) {
        view.Host().Tell(u"当前UndoBMP装载失败"_s);
        return {};
    }
    const int channel = document.CurrentLayer().shownChannel;
    if (channel > 0 && channel < ChannelNames(document.Mode()).size())
        snapshot.picture = ChannelPicture(snapshot.picture, document.Mode(), channel);
    return snapshot;
}

}  // namespace

TipTool::DabFunction ToolHistoryBrush::Prepare(const CanvasEvent&, const QImage& tip) {
    const auto snapshot = MarkedSnapshot(View());
    if (!snapshot) return {};
    const int opacity = PercentToByte(Options().m_nHistoryBrushOpacity), mode = Options().m_nHistoryBrushMode;
    return [=, this, stencil = Stencil(tip, kHistoryStencil)](QPoint center) {
        return RenderHistoryBrush(Target(), stencil, center, *snapshot, opacity, mode);
    };
}

TipTool::DabFunction ToolArtHistoryBrush::Prepare(const CanvasEvent&, const QImage& tip) {
    const auto snapshot = MarkedSnapshot(View());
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
