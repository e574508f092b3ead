/*
 * Carries an open picture from one state to the next and keeps a history for each layer. A change
 * puts previews back, replaces the layer's pixels and ends in RecordStep, which cuts the steps
 * after the current position and hands the picture and the added channels to the process-wide
 * PictureStore. GoToHistoryStep goes the other way and fetches a stored step before it touches the
 * layer. While a layer shows one channel, `picture` is that channel and `composite` the whole; the
 * two must be brought together before a step is recorded, since the history holds whole pictures.
 */
#include "core/document/document.h"

#include <QFileInfo>
#include <algorithm>
#include <utility>

#include "core/document/preview_session.h"
#include "core/document/slice_set.h"
#include "core/picture/look_alike.h"
#include "core/picture/picture_memory.h"
#include "core/vector/shape_manager.h"
#include "core/vector/text_line_manager.h"

using namespace Qt::Literals::StringLiterals;

namespace {
// Counts up over the whole process, so no two documents share a number; the first gets 0.
int s_lastSerial = -1;

// Whatever was done to the shown channel is lost here; to keep it, MergeShownChannel has to be
// called instead. A null composite marks a layer that shows no single channel, and such a layer
// keeps its picture.
void ShowWhole(CLayerImage& layer) {
    layer.shownChannel = 0;
    if (!layer.composite.isNull()) layer.picture = std::exchange(layer.composite, QImage());
}

// A channel that is as it was at the step before shares that step's picture.
std::vector<StoredChannel> KeepChannels(const CLayerImage& layer) {
    // RecordStep has already cut the list at the current position, so the last step is the one
    // this change started from.
    const std::vector<StoredChannel> former =
        layer.steps.empty() ? std::vector<StoredChannel>() : layer.steps.back().channels;
    std::vector<StoredChannel> kept;
    for (const ExtraChannel& channel : layer.extraChannels) {
        const qint64 key = channel.picture.cacheKey();
        // The key finds an untouched channel even when others before it were removed and its row
        // is another one now.
        const auto same = std::ranges::find(former, key, &StoredChannel::cacheKey);
        // The row only picks a picture to store the difference against. With two former channels,
        // a third gets none and is written whole.
        const auto previous = kept.size() < former.size() ? former[kept.size()].picture : nullptr;
        kept.push_back({channel.name,
                        same != former.end() ? same->picture
                                             : PictureStore::OfThisProcess().Keep(channel.picture, previous),
                        key});
    }
    return kept;
}

// Nothing when one of them can't be read.
std::optional<std::vector<ExtraChannel>> FetchChannels(HistoryStep& step) {
    std::vector<ExtraChannel> channels;
    for (StoredChannel& stored : step.channels) {
        channels.push_back({stored.name, PictureStore::OfThisProcess().Fetch(stored.picture)});
        if (channels.back().picture.isNull()) return {};
        // A picture read from a file has a new key. Without this line the next step would take the
        // channel for a changed one and store it again.
        stored.cacheKey = channels.back().picture.cacheKey();
    }
    return channels;
}

}  // namespace

CVEMODoc::CVEMODoc(const QImage& picture, const QString& title, ColorMode mode)
    : m_serial(++s_lastSerial),
      m_title(title),
      m_shapes(std::make_unique<CShapeManager>()),
      m_texts(std::make_unique<CTextLineManager>()),
      m_slices(std::make_unique<CSliceSet>()) {
    auto layer = std::make_unique<CLayerImage>(ToPicture(picture), u"背景"_s);
    layer->kind = LayerKind::Background;
    layer->mode = mode;
    // The first layer gets 0, which is also where a new BrushSource points: layer 0, step 0, the
    // opening step recorded below.
    layer->id = m_nextLayerId++;
    m_layers.push_back(std::move(layer));
    RecordStep(*m_layers[0], u'*' + title, StepKind::Opening);
}

CVEMODoc::~CVEMODoc() {
    // The loop runs over a copy of the list, so a session may take itself off m_previews during
    // the call. PutBackPreviews does the same.
    for (PreviewSession* preview : std::vector(m_previews)) preview->DocumentGone();
}

void CVEMODoc::SetPath(const QString& path) {
    m_path = path;
    if (!path.isEmpty()) m_title = QFileInfo(path).fileName();
}

void CVEMODoc::SetMode(ColorMode mode) {
    if (mode == Mode()) return;
    // The row of a shown channel counts by the old mode's channel names, so the channel has to go
    // before the mode changes.
    ShowComposites();
    CurrentLayer().mode = mode;
    emit ModeChanged();
    emit ChannelsChanged();
}

int CVEMODoc::IndexOf(const CLayerImage* layer) const {
    for (int i = 0; i < LayerCount(); ++i)
        if (m_layers[i].get() == layer) return i;
    return -1;
}

void CVEMODoc::SetCurrentLayer(int index) {
    // An index out of range picks the nearest layer: -1 the bottom one, LayerCount() the top one.
    index = std::clamp(index, 0, LayerCount() - 1);
    if (index == m_current) return;
    PutBackPreviews();
    ShowComposites();
    m_current = index;
    TellCurrentLayerChanged();
}

// Mode, channels and selection are read from the current layer, so listeners to each of them must
// hear when another layer takes its place.
void CVEMODoc::TellCurrentLayerChanged() {
    emit CurrentLayerChanged();
    emit ModeChanged();
    emit ChannelsChanged();
    emit SelectionChanged();
}

CLayerImage& CVEMODoc::AddLayer(std::unique_ptr<CLayerImage> layer, const QString& step) {
    PutBackPreviews();
    ShowComposites();
    layer->id = m_nextLayerId++;
    layer->steps.clear();
    // A copied layer brings the history of its original. With no steps and position -1, RecordStep
    // cuts to length 0 and makes the opening step number 0.
    layer->position = -1;
    // Comes before the conversion, or a layer copied while it showed a channel would go on with
    // that channel as its picture.
    ShowWhole(*layer);
    layer->picture = ToPicture(layer->picture);
    TakeResolution(layer->picture, Layer(0).picture);
    m_layers.push_back(std::move(layer));
    m_current = LayerCount() - 1;
    RecordStep(CurrentLayer(), step, StepKind::Opening);
    emit LayersChanged();
    TellCurrentLayerChanged();
    emit HistoryChanged();
    emit PictureChanged({});
    return CurrentLayer();
}

Status CVEMODoc::DeleteLayer(int index) {
    if (index <= 0) return Status::Failed(u"最初的图层不能删除"_s);
    if (index >= LayerCount()) return Status::Failed(u"没有这个图层"_s);
    PutBackPreviews();
    ShowComposites();
    // Sent while the layer is still in the list, so that a listener can look up its index.
    emit LayerAboutToGo(m_layers[index].get());
    // Holds the layer until the function ends: its id is needed after the erase, and pointers to
    // it stay good while the signals go out.
    const std::unique_ptr<CLayerImage> gone = std::move(m_layers[index]);
    m_layers.erase(m_layers.begin() + index);
    if (m_slices->LayerId() == gone->id) *m_slices = {};
    if (brushSource.layerId == gone->id) brushSource = {m_layers[0]->id, 0};
    // With layer 3 current, deleting layer 1 gives 2, the same layer in its new place. Deleting
    // the current layer 3 also gives 2, the one below it. Deleting a layer above the current one
    // changes nothing.
    m_current = std::clamp(m_current >= index ? m_current - 1 : m_current, 0, LayerCount() - 1);
    emit LayersChanged();
    TellCurrentLayerChanged();
    emit HistoryChanged();
    emit PictureChanged({});
    return {};
}

QRect CVEMODoc::LayerRect(int index) const {
    const CLayerImage& layer = Layer(index);
    const CLayerImage& bottom = Layer(0);
    if (index == 0) return QRect(layer.offset, layer.picture.size());
    // `free` is what the bottom layer has left over. With 800 columns below and 300 in the layer
    // it is 500: Start gives 0, Middle 250, End 500. A larger layer makes it negative and sticks
    // out: at 1000 columns, End gives -200.
    const auto place = [](Align align, int free, int own) {
        return align == Align::Start    ? 0
               : align == Align::Middle ? free / 2
               : align == Align::End    ? free
                                        : own;
    };
    const QPoint offset(place(layer.alignX, bottom.GetWidth() - layer.GetWidth(), layer.offset.x()),
                        place(layer.alignY, bottom.GetHeight() - layer.GetHeight(), layer.offset.y()));
    return QRect(bottom.offset + offset, layer.picture.size());
}

int CVEMODoc::LayerSeenAt(QPoint canvas) const {
    for (int i = LayerCount() - 1; i >= 0; --i) {
        const CLayerImage& layer = Layer(i);
        // `valid` must be asked before `pixel`, since the canvas pixel may lie outside this layer.
        const QPoint at = canvas - LayerRect(i).topLeft();
        if (layer.visible && layer.opacity > 0 && layer.picture.valid(at) &&
            qAlpha(layer.picture.pixel(at)) > 0)
            return i;
    }
    return -1;
}

QRect CVEMODoc::SlicedRect() const {
    // Slices know their layer by id, because an index shifts when a layer below is deleted.
    for (int i = 0; i < LayerCount(); ++i)
        if (Layer(i).id == m_slices->LayerId() && !m_slices->slices.empty()) return LayerRect(i);
    return {};
}

QRect CVEMODoc::Extent() const {
    // Both start null, and uniting a null rectangle with another gives the other, so the canvas
    // origin isn't drawn in.
    QRect visible, all;
    for (int i = 0; i < LayerCount(); ++i) {
        all |= LayerRect(i);
        if (Layer(i).visible) visible |= LayerRect(i);
    }
    return visible.isEmpty() ? all : visible;
}

// Saves the brush source before the list is cut. With five steps and position 1, steps 2 to 4 go:
// a marked step 3 is copied into `dropped`, whose handles keep its pictures alive, and its number
// becomes -1. That number is never above a position, so later calls leave the copy alone. A marked
// step 0 or 1 survives the cut and needs nothing.
void CVEMODoc::RecordStep(CLayerImage& layer, const QString& name, StepKind kind) {
    // The marked step stays until another one is marked.
    if (const auto marked = static_cast<size_t>(brushSource.step);
        brushSource.layerId == layer.id && brushSource.step > layer.position && marked < layer.steps.size())
        brushSource = {layer.id, -1, layer.steps[marked]};
    layer.steps.resize(layer.position + 1);
    HistoryStep step;
    step.kind = kind;
    step.name = name + u"_图层"_s + QString::number(layer.id);
    step.mode = layer.mode;
    step.blendMode = layer.blendMode;
    step.grown = layer.grown;
    step.shape = layer.shape;
    step.channels = KeepChannels(layer);
    step.deletedChannels = layer.deletedChannels;
    // The step before serves as base, so that a small change needs only a small file.
    step.picture = PictureStore::OfThisProcess().Keep(
        layer.picture, layer.steps.empty() ? PictureStore::Handle() : layer.steps.back().picture);
    layer.steps.push_back(std::move(step));
    layer.position = static_cast<int>(layer.steps.size()) - 1;
    // The next change gives the layer memory of its own, since the history holds this picture now.
    PrepareImage(layer.picture.size(), layer.picture.format());
}

void CVEMODoc::AddHistoryStep(const QString& name, StepKind kind) {
    PutBackPreviews();  // one that a signal has brought up since the change was made is no part of it
    CLayerImage& layer = CurrentLayer();
    if (layer.composite.isNull()) {
        RecordStep(layer, name, kind);
    } else {
        // A step that changes the channels themselves is about the whole layer, whatever the canvas shows.
        const bool isEdit = kind == StepKind::Edit || kind == StepKind::Blend;
        // Edit and Blend worked on the channel that is shown, so their result is merged. For the
        // other kinds the channel is dropped and the whole picture comes back.
        isEdit ? MergeShownChannel(layer) : ShowWhole(layer);
        RecordStep(layer, isEdit ? u"*通道修改_"_s + name : name, isEdit ? StepKind::Channels : kind);
        emit PictureChanged(CurrentRect());
    }
    emit HistoryChanged();
    // Looks at the kind that was recorded, not at the argument: a merged Edit has become Channels
    // above.
    if (layer.steps.back().kind == StepKind::Channels) emit ChannelsChanged();
}

// The layer's corner moves one way, and all that is measured from it the other.
void CVEMODoc::MoveCorner(CLayerImage& layer, QPoint grown) {
    if (grown.isNull()) return;
    layer.grown += grown;
    // When 10 columns are added on the left, the pixel at column 5 becomes column 15. Moving the
    // offset by -10 keeps it at the same place on the canvas.
    layer.offset -= grown;
    layer.selection.OffsetOrigin(grown);
    layer.lastSelection.OffsetOrigin(grown);
    layer.selection.seed = layer.lastSelection.seed = {-1, -1};  // that click is another pixel's
    for (Note& note : layer.notes) note.position += grown;
    if (m_slices->LayerId() == layer.id)
        for (CSliceRecord& slice : m_slices->slices) slice.rect.translate(grown);
    // Upper layers are measured from the bottom one, whose offset has just moved by -grown; adding
    // it here keeps them in place.
    if (&layer == &Layer(0))
        for (int i = 1; i < LayerCount(); ++i) Layer(i).offset += grown;
    TellSelectionChanged();
}

Status CVEMODoc::ReshapeLayer(const QString& step, const std::function<QImage(const QImage&)>& change,
                              QPoint corner, const QTransform& turn) {
    PutBackPreviews();
    CLayerImage& layer = CurrentLayer();
    // All new pictures are made before the layer is touched, so a failure in the last channel
    // still leaves everything as it was.
    const QImage picture = change(layer.WholePicture());
    bool complete = !picture.isNull();
    std::vector<ExtraChannel> channels = layer.extraChannels;
    for (ExtraChannel& channel : channels) {
        if (complete) channel.picture = change(channel.picture);
        complete = complete && !channel.picture.isNull();
    }
    if (!complete) return Status::Failed(u"图像太大或内存不够，图像没有改变"_s);
    const bool changed = LayerCount() == 1 || !LookAlike(layer.WholePicture(), picture);
    const QSizeF from = layer.WholePicture().size(), to = picture.size();
    // Without a turn, a crop with its corner at (20, 10) takes that place to (0, 0). With one, the
    // old middle goes to the origin, is turned, and goes to the new middle: for 400 × 300 turned
    // into 300 × 400, (200, 150) becomes (150, 200).
    const QTransform way = turn.isIdentity()
                               ? QTransform::fromTranslate(-corner.x(), -corner.y())
                               : QTransform::fromTranslate(-from.width() / 2, -from.height() / 2) * turn *
                                     QTransform::fromTranslate(to.width() / 2, to.height() / 2);
    const QRect before = CurrentRect();
    const bool wasChannel = layer.shownChannel != 0;
    // Clears the composite, so that AddHistoryStep records a plain step and doesn't try to merge a
    // channel.
    ShowWhole(layer);
    layer.picture = picture;
    layer.extraChannels = std::move(channels);
    layer.shape *= way;
    // Must come before the step is recorded, which stores `grown` and `shape` as they are then.
    MoveCorner(layer, -corner);
    AddHistoryStep(step);
    if (wasChannel) emit ChannelsChanged();
    if (before != CurrentRect()) emit LayersChanged();
    emit PictureChanged(before | CurrentRect());
    emit WorkDone(changed);
    return {};
}

// Brings what was done to the shown channel into the layer. When the change gave a colour channel another
// size there is nothing to merge it with, and the layer becomes what the canvas shows.
void CVEMODoc::MergeShownChannel(CLayerImage& layer) {
    const int row = std::exchange(layer.shownChannel, 0);
    const QImage edited = layer.picture;
    QImage whole = std::exchange(layer.composite, QImage());
    // Rows count the mode's own names first. With four names, row 2 gives -2, a colour channel,
    // and row 5 gives 1, the second added channel.
    const int extra = row - static_cast<int>(ChannelNames(layer.mode).size());
    if (extra < 0 && edited.size() != whole.size()) return;
    if (extra < 0)
        MergeChannel(whole, layer.mode, row, edited);
    else if (extra < static_cast<int>(layer.extraChannels.size()))
        layer.extraChannels[extra].picture = edited;
    layer.picture = whole;
}

void CVEMODoc::ShowChannel(int row) {
    PutBackPreviews();
    CLayerImage& layer = CurrentLayer();
    const int own = static_cast<int>(ChannelNames(layer.mode).size());
    if (row == layer.shownChannel || row < 0 || row >= own + static_cast<int>(layer.extraChannels.size()))
        return;
    // Going from one channel to another passes through the whole picture, from which a colour
    // channel is taken.
    ShowWhole(layer);
    if (row > 0) {
        const QImage channel = row < own ? ChannelPicture(layer.picture, layer.mode, row)
                                         : layer.extraChannels[row - own].picture;
        // If the channel can't be made, the composite stays on the canvas with row 0 shown.
        if (!channel.isNull()) {
            layer.composite = std::exchange(layer.picture, channel);
            layer.shownChannel = row;
        }
    }
    emit ChannelsChanged();
    emit PictureChanged(CurrentRect());
}

void CVEMODoc::ShowComposites() {
    for (auto& layer : m_layers) {
        // Layers without a shown channel are passed over, so in the usual case no signal goes out.
        if (layer->composite.isNull()) continue;
        PutBackPreviews();  // of the channel: they would come back as the whole picture
        ShowWhole(*layer);
        emit ChannelsChanged();
        emit PictureChanged({});
    }
}

Status CVEMODoc::GoToHistoryStep(int index, int step) {
    if (index < 0 || index >= LayerCount() || step < 0 || step >= static_cast<int>(Layer(index).steps.size()))
        return Status::Failed(u"没有这个历史步骤"_s);
    PutBackPreviews();
    CLayerImage& layer = Layer(index);
    PictureStore& store = PictureStore::OfThisProcess();
    const QImage picture = store.Fetch(layer.steps[step].picture);
    auto channels = FetchChannels(layer.steps[step]);
    // Nothing of the layer has been changed up to here.
    if (picture.isNull() || !channels) return Status::Failed(u"当前UndoBMP装载失败"_s);
    const QRect before = LayerRect(index);
    const bool changesMode = std::exchange(layer.mode, layer.steps[step].mode) != layer.steps[step].mode;
    layer.picture = picture;
    // Dropped rather than put back, because the step's picture is already the whole one.
    layer.composite = QImage();
    layer.extraChannels = std::move(*channels);
    layer.deletedChannels = layer.steps[step].deletedChannels;
    layer.shownChannel = 0;
    layer.position = step;
    layer.shape = layer.steps[step].shape;
    // The difference undoes the growth since that step: from 10 back to 0 the corner moves by -10
    // and the offset by +10. Moves by hand in between are kept.
    MoveCorner(layer, layer.steps[step].grown - layer.grown);
    // The next step that is asked for is most often a neighbour.
    if (step > 0) store.FetchAhead(layer.steps[step - 1].picture);
    if (step + 1 < static_cast<int>(layer.steps.size())) store.FetchAhead(layer.steps[step + 1].picture);
    const bool isCurrent = index == m_current;
    // Does nothing and tells nothing when the layer is current already, hence the signals that
    // follow.
    SetCurrentLayer(index);
    if (changesMode) emit ModeChanged();
    emit HistoryChanged();
    emit ChannelsChanged();
    if (!isCurrent || before != LayerRect(index)) emit LayersChanged();
    emit PictureChanged(before | LayerRect(index));
    return {};
}

void CVEMODoc::PutBackPreviews() {
    for (PreviewSession* preview : std::vector(m_previews)) preview->PutBack();
}

qint64 CVEMODoc::PictureBytes() const {
    qint64 bytes = 0;
    // The cast comes first, as the product can pass the range of int: 30000 × 30000 × 4 is 3.6
    // billion.
    for (const auto& layer : m_layers) bytes += qint64(4) * layer->GetWidth() * layer->GetHeight();
    return bytes;
}
