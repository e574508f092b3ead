#include "ui/adjust/live_preview.h"

#include <QCoreApplication>
#include <QPointer>
#include <QThreadPool>
#include <chrono>

#include "ui/shell/busy.h"
#include "ui/widgets/progress_dialog.h"

using namespace Qt::Literals::StringLiterals;
using namespace std::chrono_literals;

LivePreview::LivePreview(CVEMODoc& document, Scope scope) : m_session(document), m_scope(scope) {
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

bool LivePreview::Commit(const QString& step, QWidget* window) {
    while (m_result.valid()) {
        Wait(window);
        Take();
    }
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

QRect LivePreview::Area() const {
    const QRect all = m_session.Picture().rect();
    const CObjSelect& selection = m_session.Selection();
    return selection.IsValid() && m_scope == Scope::SelectionBox ? selection.GetRect() & all : all;
}

void LivePreview::Start() {
    m_waiting = m_stale = false;
    const auto work = std::make_shared<std::packaged_task<QImage()>>(
        [change = m_change, picture = m_session.Picture(), area = Area()]() mutable {
            QImage part = CopyRect(picture, area);
            picture = QImage();
            if (!part.isNull()) change(part);
            return part;
        });
    m_result = work->get_future().share();
    QThreadPool::globalInstance()->start(
        [work, preview = QPointer(this)] {
            (*work)();
            QMetaObject::invokeMethod(qApp, [preview] {
                if (preview) preview->Take();
            });
        },
        1);
}

void LivePreview::Wait(QWidget* window) {
    const BusyCursor busy;
    if (m_result.wait_for(300ms) == std::future_status::ready) return;
    CProgressDlg(window, u"正在计算..."_s).Run([result = m_result] { result.wait(); });
}

void LivePreview::Take() {
    // Somebody may have waited for this result and taken it already.
    if (!m_result.valid() || m_result.wait_for(0s) != std::future_status::ready) return;
    const QImage part = m_result.get();
    m_result = {};
    m_shown = !m_stale && m_session.Run([&part](QImage& picture) { picture = part; }, m_scope);
    if (m_waiting) Start();
}
