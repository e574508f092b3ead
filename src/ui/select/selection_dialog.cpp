#include "ui/select/selection_dialog.h"

#include <QAbstractSpinBox>
#include <QDialogButtonBox>
#include <QLabel>
#include <QPushButton>
#include <QScreen>
#include <QShowEvent>
#include <QStyle>
#include <QVBoxLayout>

#include "ui/adjust/window_place.h"
#include "ui/shell/view.h"

using namespace Qt::Literals::StringLiterals;

SelectionDialog::SelectionDialog(const QString& title, CVEMOView& view)
    : QDialog(&view),
      m_view(view),
      m_document(*view.GetDocument()),
      m_layer(&m_document.CurrentLayer()),
      m_before(m_layer->selection),
      m_rows(new QVBoxLayout),
      m_reason(new QLabel) {
    setWindowTitle(title);
    m_soon.setSingleShot(true);
    connect(&m_soon, &QTimer::timeout, this, [this] { Preview(); });

    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    m_ok = buttons->button(QDialogButtonBox::Ok);
    m_ok->setText(u"确定"_s);
    buttons->button(QDialogButtonBox::Cancel)->setText(u"取消"_s);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* all = new QVBoxLayout(this);
    all->addLayout(m_rows, 1);
    all->addWidget(m_reason);
    all->addWidget(buttons);
    m_reason->setMinimumWidth(320);
    m_reason->setMinimumHeight(m_reason->fontMetrics().height());
}

void SelectionDialog::Show(const CObjSelect& selection) {
    if (m_document.IndexOf(m_layer) < 0) return;
    m_layer->selection = selection;
    m_document.TellSelectionChanged();
}

void SelectionDialog::Try(const CObjSelect& selection) {
    m_reason->clear();
    m_ok->setEnabled(true);
    Show(selection);
}

void SelectionDialog::Refuse(const QString& reason) {
    m_reason->setText(reason);
    m_ok->setEnabled(false);
    Show(m_before);
}

// Beside the selection, which is what the user looks at.
void SelectionDialog::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    if (event->spontaneous()) return;
    if (auto* number = findChild<QAbstractSpinBox*>()) {
        number->setFocus();
        number->selectAll();
    }
    const QPoint layer = m_document.CurrentRect().topLeft();
    const QRect place = m_before.IsValid() ? m_before.GetRect().translated(layer) : m_document.CurrentRect();
    const QWidget* window = m_view.viewport();
    const QRect seen = m_view.Map().ToView(QRectF(place)).toAlignedRect() & window->rect();
    const QSize size = sizeHint() + QSize(0, style()->pixelMetric(QStyle::PM_TitleBarHeight));
    move(PlaceBeside(seen.translated(window->mapToGlobal(QPoint())), size,
                     m_view.screen()->availableGeometry()));
}

void SelectionDialog::done(int result) {
    if (m_soon.isActive()) {
        m_soon.stop();
        // What is agreed to is what was entered last.
        if (result == Accepted) {
            Preview();
            if (!m_ok->isEnabled()) return;
        }
    }
    if (result != Accepted) Show(m_before);
    QDialog::done(result);
}
