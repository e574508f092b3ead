/*
 * Lets a panel page try an adjustment on the current layer before it is recorded. The LivePreview
 * is made on demand, kept while its layer stays current, and destroyed to take back what was not
 * recorded. m_paused remembers over a hidden spell that something was shown, so that it can be
 * shown again. The fix button depends on m_preview, so EnableFix must follow whatever changes
 * that.
 */
#include "ui/preview/adjust_page.h"

#include <QHideEvent>
#include <QProgressBar>
#include <QPushButton>
#include <QVBoxLayout>
#include <utility>

#include "ui/shell/main_frame.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

AdjustPage::AdjustPage(CMainFrame& frame, const QString& step, Scope scope,
                       const std::function<void(BoundForm&)>& rows, const std::function<Change()>& now,
                       const std::function<void()>& reset)
    : m_frame(frame),
      m_step(step),
      m_scope(scope),
      m_now(now),
      m_progress(new QProgressBar),
      m_fix(new QPushButton(u"固定"_s)) {
    m_progress->setTextVisible(false);
    m_progress->hide();
    auto* form = new BoundForm;
    rows(*form);
    auto* cancel = new QPushButton(u"取消"_s);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(m_progress, 1);
    buttons->addStretch();
    buttons->addWidget(m_fix);
    buttons->addWidget(cancel);
    auto* all = new QVBoxLayout(this);
    all->addLayout(buttons);  // first, where even a low panel shows them
    all->addWidget(form);
    all->addStretch();

    connect(form, &BoundForm::Changed, this, &AdjustPage::Show);
    connect(form, &BoundForm::Finished, this, [this] {
        if (!IsShowing()) Show();
    });
    connect(m_fix, &QPushButton::clicked, this, &AdjustPage::Fix);
    // The preview goes before the values do; the refresh then brings the rows in line with the
    // values that were reset.
    connect(cancel, &QPushButton::clicked, this, [this, form, reset] {
        DropPreview();
        reset();
        form->Refresh();
    });
    // The pause is forgotten as well, or the page would apply its values to the new picture when
    // it is next shown.
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, [this] {
        DropPreview();
        m_paused = false;
    });
    EnableFix();
}

// Returns the preview that exists if it still belongs to the current layer, and otherwise replaces
// it.
LivePreview* AdjustPage::Preview() {
    CVEMODoc* document = m_frame.ActiveDocument();
    if (m_preview && document && m_preview->Session().Layer() == &document->CurrentLayer())
        return m_preview.get();
    // The old preview is gone before the next begins, so that the two never overlap.
    m_preview.reset();
    if (!document) return nullptr;
    m_preview = std::make_unique<LivePreview>(*document, m_scope);
    connect(m_preview.get(), &LivePreview::Late, m_progress, &QWidget::setVisible);
    connect(m_preview.get(), &LivePreview::Progressed, m_progress, &QProgressBar::setValue);
    // A preview destroyed in the middle of a calculation may send no further Late, which would
    // leave the bar standing.
    connect(m_preview.get(), &QObject::destroyed, m_progress, &QWidget::hide);
    for (const auto signal : {&LivePreview::Interrupted, &LivePreview::Resumed, &LivePreview::Ended})
        connect(m_preview.get(), signal, this, &AdjustPage::EnableFix);
    return m_preview.get();
}

void AdjustPage::Show() {
    if (LivePreview* preview = Preview()) preview->Show(m_now());
    EnableFix();
}

void AdjustPage::Fix() {
    if (!IsShowing()) return;
    const Status status = m_preview->Commit(m_step, m_now(), window());
    // The preview is dropped whether or not the commit succeeded; the status is kept and handed to
    // the frame afterwards.
    DropPreview();
    m_frame.Succeeded(status);
}

void AdjustPage::DropPreview() {
    m_preview.reset();
    EnableFix();
}

void AdjustPage::EnableFix() {
    // A button that goes grey would hand the keys on to 取消.
    if (!IsShowing()) m_fix->clearFocus();
    EnableIfRead(m_fix, IsShowing(), u"改变任何一项，看到效果之后才能固定"_s);
}

void AdjustPage::showEvent(QShowEvent* event) {
    // The flag is cleared as it is read, so one hiding brings the preview back once.
    if (std::exchange(m_paused, false)) Show();
    QWidget::showEvent(event);
}

void AdjustPage::hideEvent(QHideEvent* event) {
    // A spontaneous hide comes from the window system, as when the window is minimised, and leaves
    // the preview alone.
    if (!event->spontaneous() && m_preview) {
        // Asked before DropPreview, after which nothing is showing.
        m_paused = IsShowing();
        DropPreview();
    }
    QWidget::hideEvent(event);
}
