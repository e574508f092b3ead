#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QTimer>
#include <future>

#include "core/base/work.h"
#include "core/document/preview_session.h"

class QWidget;

// A preview that keeps up with the hand: changes are worked out beside the windows, so that a slider never
// sticks, however slow the change. One is worked out at a time and one may wait, always the newest; one that
// has taken more than a moment is given up for it.
class LivePreview : public QObject {
    Q_OBJECT

  public:
    // May run on any thread: it owns all it needs, and touches nothing but the picture it is given. It leaves
    // a null picture when it had no memory.
    using Change = PreviewSession::Change;

    explicit LivePreview(CVEMODoc& document, Scope scope = Scope::SelectionBox);
    ~LivePreview() override;

    // Shows a change on the layer as soon as it is worked out.
    void Show(Change change);
    void ShowOriginal();
    // Whether a change is on the layer, or on its way there.
    bool IsShowing() const { return m_change != nullptr; }
    // What is shown is worked out anew when the selection changes: with what `now` gives, if it is set.
    void RenewWith(std::function<Change()> now) { m_now = std::move(now); }

    // Records `change`, which is what Show was given last if anything is shown, and waits for it if need be.
    // Nothing is recorded when there was no memory, or the user gave up waiting.
    Status Commit(const QString& step, Change change, QWidget* window);

    const PreviewSession& Session() const { return m_session; }

  signals:
    // As those of the session. Show goes on from what is there then.
    void Interrupted();
    void Ended();
    // What was interrupted is shown again.
    void Resumed();
    // The picture lags behind: told when that takes longer than a moment, and when it is over.
    void Late(bool late);
    // While it lags: how far the change is.
    void Progressed(int percent);

  private:
    void Renew();
    void Start();
    void Watch();
    void Take();
    void GiveUp();

    PreviewSession m_session;
    const Scope m_scope;
    Change m_change;       // what is to be seen; none: the original
    Change m_interrupted;  // what was to be seen at the last interruption
    std::function<Change()> m_now;
    std::shared_future<QImage> m_result;  // valid while a change is worked out
    bool m_waiting = false;               // m_change has not been begun
    bool m_stale = false;                 // the result no longer fits the layer
    bool m_shown = false;                 // m_change is on the layer
    std::shared_ptr<Work> m_work;         // of m_result
    bool m_late = false;
    QElapsedTimer m_sinceStart;
    QTimer m_watch;
};
