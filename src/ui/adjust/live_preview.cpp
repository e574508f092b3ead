/*
 * Calculates an adjustment on a pool thread and shows it through the preview session, with one
 * calculation running at a time. Renew starts the stored change or, if a result is still on its
 * way, leaves it waiting. Take collects the result on the application's thread and starts the
 * waiting change. Commit goes through the same steps but blocks until nothing is left to collect.
 */
#include "ui/adjust/live_preview.h"

#include <QCoreApplication>
#include <QPointer>
#include <QThreadPool>
#include <chrono>

#include "ui/shell/busy.h"
#include "ui/widgets/progress_dialog.h"

using namespace Qt::Literals::StringLiterals;
using namespace std::chrono_literals;

constexpr auto kMoment = 300ms;

LivePreview::LivePreview(CVEMODoc& document, Scope scope) : m_session(document), m_scope(scope) {
    m_moment.setSingleShot(true);
    m_moment.setInterval(kMoment);
    connect(&m_moment, &QTimer::timeout, this, [this] { emit Late(true); });
    connect(&m_session, &PreviewSession::Interrupted, this, [this] {
        GiveUp();
        emit Interrupted();
    });
    connect(&m_session, &PreviewSession::Ended, this, [this] {
        GiveUp();
        emit Ended();
    });
    connect(&document, &CVEMODoc::SelectionChanged, this, [this] {
        if (!m_change) return;
        m_stale = true;
        Renew();
    });
}

void LivePreview::Show(Change change) {
    m_change = std::move(change);
    Renew();
}

void LivePreview::ShowOriginal() {
    GiveUp();
    m_session.Cancel();
}

bool LivePreview::Commit(const QString& step, Change change, QWidget* window) {
    // A change that is shown or being calculated is used as it is; the one passed in only counts
    // when there is neither.
    const bool onItsWay = m_change && m_result.valid();
    if (!m_shown && !onItsWay) Show(std::move(change));
    // Take may start a waiting change, which makes m_result valid again.
    while (m_result.valid()) {
        Wait(window);
        Take();
    }
    // Read before GiveUp, which clears m_shown.
    const bool shown = m_shown;
    GiveUp();
    return shown && m_session.Commit(step);
}

void LivePreview::GiveUp() {
    m_change = nullptr;
    m_waiting = m_shown = false;
    m_stale = true;
}

void LivePreview::Renew() {
    m_session.Begin();
    m_waiting = true;
    m_shown = false;
    if (!m_result.valid()) Start();
}

void LivePreview::Start() {
    m_waiting = m_stale = false;
    m_moment.start();
    // The task can't be copied, so a shared pointer lets the lambda for the pool hold it.
    const auto work = std::make_shared<std::packaged_task<QImage()>>(
        [change = m_change, picture = m_session.Picture(), selection = m_session.Selection(),
         scope = m_scope]() mutable {
            try {
                if (ApplyMasked(picture, selection, change, scope)) return std::move(picture);
            } catch (const std::bad_alloc&) {
            }
            return QImage();
        });
    m_result = work->get_future().share();
    QThreadPool::globalInstance()->start(
        [work, preview = QPointer(this)] {
            (*work)();
            // The preview may be gone by the time the work ends, so it is looked up only on the
            // application's thread.
            QMetaObject::invokeMethod(qApp, [preview] {
                if (preview) preview->Take();
            });
        },
        1);
}

void LivePreview::Wait(QWidget* window) {
    const BusyCursor busy;
    if (m_result.wait_for(kMoment) == std::future_status::ready) return;
    CProgressDlg(window, u"正在计算..."_s).Run([result = m_result] { result.wait(); });
}

void LivePreview::Take() {
    // Somebody may have waited for this result and taken it already.
    if (!m_result.valid() || m_result.wait_for(0s) != std::future_status::ready) return;
    const QImage picture = m_result.get();
    m_result = {};
    // A result overtaken by a newer change is still shown, but not one from before a new selection
    // or GiveUp.
    m_shown = !m_stale && m_session.Show(picture);
    if (m_waiting) {
        Start();
    } else {
        m_moment.stop();
        emit Late(false);
    }
}
