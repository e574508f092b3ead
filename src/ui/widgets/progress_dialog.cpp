/*
 * Keeps the windows painting while long work occupies the GUI thread. Follow, and SetPos at
 * intervals, run pending events through Breathe, while a filter on the whole application swallows
 * input and timers so that no handler starts other work in between. The constructor and the
 * destructor pair up the filter, the wait cursor and the count of running dialogs, which
 * Afterwards consults.
 */
#include "ui/widgets/progress_dialog.h"

#include <QApplication>
#include <QCloseEvent>
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include <QProgressBar>
#include <QPushButton>
#include <QTimer>
#include <QVBoxLayout>
#include <QWindow>
#include <algorithm>

#include "core/base/workers.h"
#include "ui/look/style.h"

namespace {
// A count and not a flag, because one piece of work may run inside another, each with its dialog.
int s_running = 0;
}

CProgressDlg::CProgressDlg(QWidget* parent, const QString& text)
    : QWidget(parent ? parent->window() : nullptr, Qt::Dialog | Qt::FramelessWindowHint),
      m_text(new QLabel(text)),
      m_bar(new QProgressBar) {
    setWindowModality(Qt::ApplicationModal);
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(m_text);
    rows->addWidget(m_bar);
    m_text->setVisible(!text.isEmpty());
    m_bar->setRange(0, 100);
    m_bar->setTextVisible(false);
    m_bar->setMinimumWidth(320);
    adjustSize();
    if (parent) move(parent->window()->frameGeometry().center() - rect().center());

    ++s_running;
    qApp->installEventFilter(this);
    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    show();
    Breathe();
}

CProgressDlg::~CProgressDlg() {
    // What was clicked during the last stretch of work is dropped too.
    Breathe();
    QGuiApplication::restoreOverrideCursor();
    qApp->removeEventFilter(this);
    --s_running;
}

void CProgressDlg::Afterwards(QObject* context, std::function<void()> then) {
    if (s_running == 0) return then();
    // The timer repeats: each timeout is swallowed by the filter while a dialog exists, and the
    // first one that gets through runs `then`. As a child of `context` it dies with it, and `then`
    // is not called in that case.
    auto* later = new QTimer(context);  // timers wait while work runs
    connect(later, &QTimer::timeout, context, [later, then = std::move(then)] {
        // Stopped first, since `then` may run an event loop in which the timer would fire again.
        later->stop();
        later->deleteLater();
        then();
    });
    later->start(20);
}

void CProgressDlg::OfferWayOut(std::function<void()> giveUp) {
    m_wayOut = new QPushButton(QStringLiteral("取消"));
    layout()->addWidget(m_wayOut);
    layout()->setAlignment(m_wayOut, Qt::AlignRight);
    connect(m_wayOut, &QPushButton::clicked, this, [this, giveUp = std::move(giveUp)] {
        // A disabled button ignores click(), so neither the mouse nor Esc can call giveUp twice.
        m_wayOut->setEnabled(false);
        giveUp();
    });
    m_wayOut->show();
    adjustSize();
}

void CProgressDlg::Follow(int percent) {
    // A range from 0 to 0 is Qt's way to show a busy bar without a percentage.
    m_bar->setRange(0, percent > 0 ? 100 : 0);
    m_bar->setValue(percent);
    m_bar->update();
    Breathe();
}

void CProgressDlg::SetPos(int percent) {
    percent = std::clamp(percent, 0, 100);
    const bool moved = percent != m_bar->value();
    if (moved) m_bar->setValue(percent);
    // Breathing costs time, so a changed percentage waits for 15 ms since the last breath. An
    // unchanged one still breathes after 200 ms, to keep the windows painting.
    if (moved ? m_sinceBreath.elapsed() >= 15 : m_sinceBreath.elapsed() >= 200) Breathe();
}

void CProgressDlg::Run(const std::function<void()>& work) {
    std::future<void> done = RunBeside(work);
    while (done.wait_for(std::chrono::milliseconds(30)) != std::future_status::ready) Follow(0);
    // Follow(0) left the bar in its busy range; SetPos needs the full one again.
    m_bar->setRange(0, 100);
    // Throws here whatever exception the future holds.
    done.get();
}

void CProgressDlg::Breathe() {
    // A handler run by processEvents may report progress itself; the flag keeps that from nesting
    // event loops.
    if (m_breathing) return;
    m_breathing = true;
    QApplication::processEvents(QEventLoop::ExcludeSocketNotifiers);
    m_breathing = false;
    m_sinceBreath.start();
}

bool CProgressDlg::eventFilter(QObject* watched, QEvent* event) {
    switch (event->type()) {
        case QEvent::KeyPress:
            if (m_wayOut && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape) m_wayOut->click();
            return true;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
            // A click comes to the dialog's native window first and is then sent on to the button,
            // so both must be let through.
            return watched != windowHandle() && watched != m_wayOut;
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseMove:
        case QEvent::Wheel:
        case QEvent::KeyRelease:
        case QEvent::ShortcutOverride:
        case QEvent::Shortcut:
        case QEvent::ContextMenu:
        case QEvent::TabletPress:
        case QEvent::TabletMove:
        case QEvent::TabletRelease:
        case QEvent::TouchBegin:
        case QEvent::TouchUpdate:
        case QEvent::TouchEnd:
        case QEvent::DragEnter:
        case QEvent::Drop:
            return true;
        case QEvent::Timer:
            // A timer that is not heard fires again: it is put off, not lost.
            return true;
        default:
            return QWidget::eventFilter(watched, event);
    }
}

void CProgressDlg::closeEvent(QCloseEvent* event) {
    event->ignore();
}

void CProgressDlg::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setPen(house::kLine);
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}
