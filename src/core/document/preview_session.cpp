/*
 * Tries changes on one layer by swapping its picture while m_before keeps the old pixels, until
 * Commit records a step or PutBack restores them. Each session sits in the document's list of
 * previews, and Begin has the others put back before it takes hold, so that HolderOf needs to find
 * only one. Run computes from m_before and hands the result to Show, which swaps it in and tells
 * the document. While m_holds is set, m_layer is not null; End and its callers keep that order.
 */
#include "core/document/preview_session.h"

#include <QPointer>
#include <QScopedValueRollback>
#include <algorithm>

#include "core/base/work.h"
#include "core/document/worth_a_step.h"

// The layer is fixed here and doesn't follow later changes of the current one. When it is about to
// go, m_holds is cleared before End, so no pixels are put back into a layer that is being removed.
PreviewSession::PreviewSession(CVEMODoc& document)
    : m_document(&document), m_layer(&document.CurrentLayer()) {
    document.PutBackPreviews();
    document.m_previews.push_back(this);
    connect(&document, &CVEMODoc::LayerAboutToGo, this, [this](CLayerImage* layer) {
        if (layer != m_layer) return;
        m_holds = false;
        End();
    });
}

// Signals are blocked first, so that PutBack can't send Interrupted from a session that is half
// gone. After DocumentGone the pointer is null and the list is left alone.
PreviewSession::~PreviewSession() {
    blockSignals(true);
    PutBack();
    if (m_document) std::erase(m_document->m_previews, this);
}

QImage PreviewSession::Picture() const {
    return m_holds ? m_before : m_layer ? m_layer->picture : QImage();
}

const CObjSelect& PreviewSession::Selection() const {
    static const CObjSelect nothing;
    return m_layer ? m_layer->selection : nothing;
}

PreviewSession* PreviewSession::HolderOf(const CVEMODoc& document) {
    const auto holder = std::ranges::find(document.m_previews, true, &PreviewSession::m_holds);
    return holder == document.m_previews.end() ? nullptr : *holder;
}

QImage PreviewSession::OwnPicture(const CVEMODoc& document, const CLayerImage& layer) {
    const PreviewSession* holder = HolderOf(document);
    return holder && holder->m_layer == &layer ? holder->m_before : layer.picture;
}

bool PreviewSession::ShowsUnrecorded(const CVEMODoc& document) {
    const PreviewSession* holder = HolderOf(document);
    // The images are compared by their pixels, so a preview that altered nothing doesn't count as
    // unrecorded.
    return holder && (holder->m_awaited || holder->m_layer->picture != holder->m_before);
}

void PreviewSession::SetAside(CVEMODoc& document, const std::function<void()>& work) {
    // A guarded pointer, because `work` may destroy the session. The channel is read now, before
    // ShowComposites, to be shown again at the end.
    const QPointer<PreviewSession> holder = HolderOf(document);
    const int channel = holder ? holder->m_layer->shownChannel : 0;
    document.PutBackPreviews();
    document.ShowComposites();
    work();
    if (!holder || !holder->m_layer) return;
    if (channel != 0) document.ShowChannel(channel);
    emit holder->Resumed();
}

void PreviewSession::Begin() {
    m_awaited = true;
    // A second call keeps m_before as it is; taking the picture again would make the preview
    // itself the starting point.
    if (!m_layer || m_holds) return;
    m_document->PutBackPreviews();
    m_before = m_layer->picture;
    m_holds = true;
}

bool PreviewSession::Run(const Change& change, Scope scope) {
    if (!m_layer) return false;
    Begin();
    // Each run starts from m_before and not from what is shown: brightening by 10 and then by 20
    // gives 20, not 30. The copy shares its pixels until `change` writes to it.
    QImage picture = m_before;
    bool done = false;
    const Status status = Work().Run([&] { done = ApplyMasked(picture, m_layer->selection, change, scope); });
    return status && done && Show(picture, change);
}

bool PreviewSession::Show(const QImage& picture, const Change& change) {
    if (!m_layer || picture.isNull()) return false;
    Begin();
    const int index = m_document->IndexOf(m_layer);
    // Taken before the swap, since the change may give the layer another size. A layer that
    // shrinks from 100 to 60 pixels must have the 40 it leaves repainted too.
    const QRect former = m_document->LayerRect(index);
    m_layer->picture = picture;
    m_shown = change;
    m_awaited = false;
    emit m_document->PictureChanged(former | m_document->LayerRect(index));
    return true;
}

bool PreviewSession::Commit(const QString& step, const Change& change, Scope scope) {
    if (!m_layer || (change && !Run(change, scope))) return false;
    // Keeps PutBack from sending Interrupted for what the session does itself.
    const QScopedValueRollback own(m_ownDoing, true);
    const bool reshaped = m_holds && m_before.size() != m_layer->picture.size();
    if (reshaped && (m_layer->shownChannel != 0 || !m_layer->extraChannels.empty()))
        return CommitReshaped(step);
    const bool changed = reshaped || m_document->LayerCount() == 1 ||
                         IsWorthAStep(*m_layer, m_before, m_layer->picture, m_before.rect());
    // The hold ends before the step is recorded; otherwise OwnPicture would still hand out the old
    // pixels, and a PutBack on the way would undo the change.
    m_holds = false;
    m_before = QImage();
    m_document->SetCurrentLayer(m_document->IndexOf(m_layer));
    m_document->AddHistoryStep(step);
    if (reshaped) m_document->TellLayersChanged();
    m_document->TellWorkDone(changed);
    return true;
}

bool PreviewSession::CommitReshaped(const QString& step) {
    // Both are copied first, because PutBack clears m_before and replaces the layer's picture.
    const QImage before = m_before, shown = m_layer->picture;
    PutBack();
    m_document->SetCurrentLayer(m_document->IndexOf(m_layer));
    const auto reshape = [&](QImage picture) {
        // Images that share their pixels have the same key, so the layer's own picture is
        // recognised and gets the result already on show. Any other picture goes through m_shown,
        // and without one the answer is null.
        if (picture.cacheKey() == before.cacheKey()) return shown;
        return m_shown && Work().Run([&] { m_shown(picture); }) ? picture : QImage();
    };
    return m_document->ReshapeLayer(step, reshape).Ok();
}

void PreviewSession::Cancel() {
    const QScopedValueRollback own(m_ownDoing, true);
    PutBack();
}

void PreviewSession::PutBack() {
    if (!m_holds || !m_layer) return;
    // Cleared before any signal, so that a listener that comes back here finds nothing to do.
    // Interrupted goes last, when the old pixels are in place and a new Run can begin from them.
    m_holds = false;
    const int index = m_document->IndexOf(m_layer);
    const QRect former = m_document->LayerRect(index);
    m_layer->picture = m_before;
    m_before = QImage();
    emit m_document->PictureChanged(former | m_document->LayerRect(index));
    if (!m_ownDoing) emit Interrupted();
}

void PreviewSession::DocumentGone() {
    m_holds = false;
    End();
    m_document = nullptr;
}

void PreviewSession::End() {
    // With the layer already null nothing is sent, so Ended comes once.
    if (!m_layer) return;
    m_layer = nullptr;
    m_before = QImage();
    emit Ended();
}
