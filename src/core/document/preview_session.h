#pragma once

#include <QObject>
#include <functional>

#include "core/document/document.h"
#include "core/select/masked.h"

// Everything that tries something on a layer goes through a session: it remembers the layer and the pixels
// that it began with, shows a change, and records one step or puts everything back. It belongs to the layer
// that was current when it began.
class PreviewSession : public QObject {
    Q_OBJECT

  public:
    using Change = std::function<void(QImage&)>;

    explicit PreviewSession(CVEMODoc& document);
    ~PreviewSession() override;  // as Cancel

    // Takes hold of the layer before there is anything to show. From then on Interrupted tells when something
    // else takes it over; Run does this by itself.
    void Begin();

    // Runs `change` on the pixels that the session began with, confined to the selection, and shows the
    // result. False when the layer is gone or there was no memory.
    bool Run(const Change& change, Scope scope = Scope::SelectionBox);

    // Shows what somebody worked out from Picture() beside the windows. False as above; null stands for no
    // memory. `change` is how it was made; see Commit.
    bool Show(const QImage& picture, const Change& change = {});

    // Runs `change` a last time (or keeps what is shown, without one) and records the step. False, and
    // nothing is recorded, when that failed. A change that gives the layer another size is made to the whole
    // picture and to the added channels, as by CVEMODoc::ReshapeLayer.
    bool Commit(const QString& step, const Change& change = {}, Scope scope = Scope::SelectionBox);

    // Puts everything back. The session can go on with another Run.
    void Cancel();

    // The layer as it was before the preview, and its selection: what a dialog measures.
    QImage Picture() const;
    const CObjSelect& Selection() const;
    CVEMODoc* Document() const { return m_document; }
    CLayerImage* Layer() const { return m_layer; }

    // A layer's own pixels, whatever is being tried on it.
    static QImage OwnPicture(const CVEMODoc& document, const CLayerImage& layer);
    // Whether the document shows, or is about to show, something that no step holds.
    static bool ShowsUnrecorded(const CVEMODoc& document);
    // Does `work` with the recorded, whole pictures. A preview that had to make way is Resumed afterwards.
    static void SetAside(CVEMODoc& document, const std::function<void()>& work);

  signals:
    // Something else took over the layer, and the pixels were put back. The next Run begins from what is
    // there.
    void Interrupted();
    // The interruption was one of SetAside, and is over: the layer is as it was before.
    void Resumed();
    // The layer or its document is gone: whoever holds the session closes.
    void Ended();

  private:
    friend class CVEMODoc;

    // The one session that holds a layer of the document, or null.
    static PreviewSession* HolderOf(const CVEMODoc& document);

    bool CommitReshaped(const QString& step);
    void PutBack();
    void DocumentGone();
    void End();

    CVEMODoc* m_document;
    CLayerImage* m_layer;
    QImage m_before;
    Change m_shown;
    bool m_holds = false;    // m_before is what the layer goes back to
    bool m_awaited = false;  // since Begin, nothing was shown
    bool m_ownDoing = false;
};
