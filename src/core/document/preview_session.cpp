#include "core/document/preview_session.h"

#include <QScopedValueRollback>
#include <algorithm>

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

void PreviewSession::Begin() {
    if (!m_layer || m_holds) return;
    m_document->PutBackPreviews();
    m_before = m_layer->picture;
    m_holds = true;
}

bool PreviewSession::Run(const Change& change, Scope scope) {
    if (!m_layer) return false;
    Begin();
    QImage picture = m_before;
    return ApplyMasked(picture, m_layer->selection, change, scope) && Show(picture);
}

bool PreviewSession::Show(const QImage& picture) {
    if (!m_layer || picture.isNull()) return false;
    Begin();
    const int index = m_document->IndexOf(m_layer);
    const QRect former = m_document->LayerRect(index);
    m_layer->picture = picture;
    emit m_document->PictureChanged(former | m_document->LayerRect(index));
    return true;
}

bool PreviewSession::Commit(const QString& step, const Change& change, Scope scope) {
    if (!m_layer || (change && !Run(change, scope))) return false;
    m_holds = false;
    m_before = QImage();
    const QScopedValueRollback own(m_ownDoing, true);
    m_document->SetCurrentLayer(m_document->IndexOf(m_layer));
    m_document->AddHistoryStep(step);
    return true;
}

void PreviewSession::Cancel() {
    const QScopedValueRollback own(m_ownDoing, true);
    PutBack();
}

void PreviewSession::PutBack() {
    if (!m_holds || !m_layer) return;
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
    if (!m_layer) return;
    m_layer = nullptr;
    m_before = QImage();
    emit Ended();
}
