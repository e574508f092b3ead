#include "ui/preview/adjust_page.h"

#include <QHideEvent>
#include <QProgressBar>
#include <QPushButton>
#include <QVBoxLayout>
#include <utility>

#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

AdjustPage::AdjustPage(CMainFrame& frame, const QString& step, Scope scope,
                       const std::function<void(BoundForm&)>& rows, const std::function<Change()>& now,
                       const std::function<void()>& reset)
    : m_frame(frame), m_step(step), m_scope(scope), m_now(now), m_progress(new QProgressBar) {
    m_progress->setTextVisible(false);
    m_progress->hide();
    auto* form = new BoundForm;
    rows(*form);
    auto* fix = new QPushButton(u"固定"_s);
    auto* cancel = new QPushButton(u"取消"_s);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(m_progress, 1);
    buttons->addStretch();
    buttons->addWidget(fix);
    buttons->addWidget(cancel);
    auto* all = new QVBoxLayout(this);
    all->addLayout(buttons);  // first, where even a low panel shows them
    all->addWidget(form);
    all->addStretch();

    connect(form, &BoundForm::Changed, this, &AdjustPage::Show);
    connect(fix, &QPushButton::clicked, this, &AdjustPage::Fix);
    connect(cancel, &QPushButton::clicked, this, [this, form, reset] {
        m_preview.reset();
        m_changed = false;
        reset();
        form->Refresh();
    });
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, [this] {
        m_preview.reset();
        m_paused = false;
    });
}

LivePreview* AdjustPage::Preview() {
    CVEMODoc* document = m_frame.ActiveDocument();
    if (m_preview && document && m_preview->Session().Layer() == &document->CurrentLayer())
        return m_preview.get();
    m_preview.reset();
    if (!document) return nullptr;
    m_preview = std::make_unique<LivePreview>(*document, m_scope);
    connect(m_preview.get(), &LivePreview::Late, m_progress, &QWidget::setVisible);
    connect(m_preview.get(), &LivePreview::Progressed, m_progress, &QProgressBar::setValue);
    connect(m_preview.get(), &QObject::destroyed, m_progress, &QWidget::hide);
    return m_preview.get();
}

void AdjustPage::Show() {
    m_changed = true;
    if (LivePreview* preview = Preview()) preview->Show(m_now());
}

void AdjustPage::Fix() {
    LivePreview* preview = Preview();
    if (!preview) return;
    // What has been recorded is not done once more.
    const Change change = m_changed ? m_now() : [](QImage&) {};
    if (const Status status = preview->Commit(m_step, change, window())) {
        m_changed = false;
    } else {
        preview->ShowOriginal();
        m_frame.Succeeded(status);
    }
}

void AdjustPage::showEvent(QShowEvent* event) {
    if (std::exchange(m_paused, false) && m_changed) Show();
    QWidget::showEvent(event);
}

void AdjustPage::hideEvent(QHideEvent* event) {
    if (!event->spontaneous() && m_preview) {
        m_paused = true;
        m_preview.reset();
    }
    QWidget::hideEvent(event);
}
