/*
 * Works out changes of a layer on a worker and puts the results on the layer through a session.
 * Show notes the newest change; Renew starts it, or lets it wait while an older one is still
 * worked out. Take collects a result and starts the change that waited. Commit goes through the
 * same steps but waits for the end, then records. A valid m_result means that work is under way,
 * and the flags tell how it stands to m_change.
 */
#include "ui/preview/live_preview.h"

#include <QCoreApplication>
#include <QPointer>
#include <chrono>
#include <utility>

#include "core/base/workers.h"
#include "ui/widgets/long_work.h"

using namespace std::chrono_literals;

// Milliseconds. A quick change is finished and shown, so that the picture follows a moving slider.
constexpr int kQuick = 100;
constexpr int kMoment = 300;
constexpr auto kFrame = 15ms;

LivePreview::LivePreview(CVEMODoc& document, Scope scope) : m_session(document), m_scope(scope) {
    m_watch.setInterval(kQuick / 2);
    connect(&m_watch, &QTimer::timeout, this, &LivePreview::Watch);
    connect(&m_session, &PreviewSession::Interrupted, this, [this] {
        // Kept before GiveUp, which clears m_change; Resumed shows it again.
        m_interrupted = m_change;
        GiveUp();
        emit Interrupted();
    });
    connect(&m_session, &PreviewSession::Resumed, this, [this] {
        if (!m_interrupted) return;
        Show(std::exchange(m_interrupted, nullptr));
        emit Resumed();
    });
    connect(&m_session, &PreviewSession::Ended, this, [this] {
        GiveUp();
        emit Ended();
    });
    connect(&document, &CVEMODoc::SelectionChanged, this, [this] {
        if (!m_change) return;
        if (m_now) m_change = m_now();
        m_stale = true;
        Renew();
    });
}

LivePreview::~LivePreview() {
    // The worker is not waited for: it holds its own picture and shares the Work, and its call
    // back finds the QPointer empty.
    GiveUp();
}

void LivePreview::Show(Change change) {
    m_change = std::move(change);
    Renew();
}

void LivePreview::ShowOriginal() {
    GiveUp();
    m_session.Cancel();
}

Status LivePreview::Commit(const QString& step, Change change, QWidget* window) {
    if (const CLayerImage* layer = m_session.Layer(); layer && m_scope != Scope::Unconfined)
        if (Status status = layer->CheckSelection(); !status) return status;
    // After GiveUp an old result may still be under way with no m_change; that one does not count,
    // and `change` has to be shown first.
    const bool onItsWay = m_change && m_result.valid();
    if (!m_shown && !onItsWay) Show(std::move(change));
    // Take may start the change that waited, which makes m_result valid again, so this can go
    // round more than once.
    while (m_result.valid()) {
        const std::shared_ptr<Work> work = m_work;
        const auto isOver = [result = m_result](int milliseconds) {
            return result.wait_for(std::chrono::milliseconds(milliseconds)) == std::future_status::ready;
        };
        const bool superseded = m_waiting;
        if (superseded) work->GiveUp();
        WaitLong(window, *work, isOver);
        // Superseded work was given up just above, to make way for the newest change. Otherwise it
        // was the user who gave up, and the original comes back.
        if (!superseded && work->IsGivenUp()) {
            ShowOriginal();
            return Status::GivenUp();
        }
        Take();
    }
    // Read before GiveUp, which resets it.
    const bool shown = m_shown;
    GiveUp();
    return shown && m_session.Commit(step) ? Status() : Status::NoMemory();
}

void LivePreview::GiveUp() {
    m_change = nullptr;
    m_waiting = m_shown = false;
    // m_result stays valid until the worker is done; Take then drops the picture because it is
    // stale.
    m_stale = true;
    if (m_work) m_work->GiveUp();
}

void LivePreview::Renew() {
    m_session.Begin();
    m_waiting = true;
    m_shown = false;
    if (m_result.valid()) return Watch();
    Start();
    // What is ready within a frame is seen together with the control that changed it.
    if (m_result.wait_for(kFrame) == std::future_status::ready) Take();
}

void LivePreview::Start() {
    m_waiting = m_stale = false;
    m_sinceStart.start();
    m_watch.start();
    m_work = std::make_shared<Work>();
    const auto task = std::make_shared<std::packaged_task<QImage()>>(
        [work = m_work, change = m_change, picture = m_session.Picture(), selection = m_session.Selection(),
         scope = m_scope]() mutable {
            bool done = false;
            const Status status = work->Run([&] { done = ApplyMasked(picture, selection, change, scope); });
            return status && done ? std::move(picture) : QImage();
        });
    m_result = task->get_future().share();
    Workers::Common().Start([task, preview = QPointer(this)] {
        (*task)();
        QMetaObject::invokeMethod(qApp, [preview] {
            if (preview) preview->Take();
        });
    });
}

void LivePreview::Watch() {
    const qint64 taken = m_sinceStart.elapsed();
    // Work that a newer change waits for gets 100 ms: at 40 ms it goes on, and a later tick of the
    // 50 ms timer gives it up. Stale work is given up at once, as its picture would not be shown.
    if (m_waiting && (m_stale || taken >= kQuick)) m_work->GiveUp();
    if (taken < kMoment || m_work->IsGivenUp()) return;
    if (!std::exchange(m_late, true)) emit Late(true);
    emit Progressed(m_work->Percent());
}

void LivePreview::Take() {
    // Somebody may have waited for this result and taken it already.
    if (!m_result.valid() || m_result.wait_for(0s) != std::future_status::ready) return;
    const QImage picture = m_result.get();
    m_result = {};
    m_shown = !m_stale && m_session.Show(picture, m_change);
    // m_late is reset only when nothing waits any more, so a row of slow changes is told as one
    // delay.
    if (m_waiting) {
        Start();
    } else {
        m_watch.stop();
        m_late = false;
        emit Late(false);
    }
}
