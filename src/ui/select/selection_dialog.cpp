/*
 * Runs a trial on the live selection. The constructor keeps a copy of it, a timer gathers changes
 * into one Preview, and Preview ends in Try or Refuse, which write to the layer and switch the OK
 * button. Closing works out a preview that is still waiting and, unless the dialog is accepted,
 * writes the copy back.
 */
#include "ui/select/selection_dialog.h"

#include <QAbstractSpinBox>
#include <QLabel>
#include <QPushButton>
#include <QScreen>
#include <QShowEvent>
#include <QStyle>
#include <QVBoxLayout>
#include <algorithm>

#include "ui/canvas/beside_canvas.h"
#include "ui/canvas/view.h"
#include "ui/look/style.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

namespace {
constexpr int kTextWidth = 232;  // beside the buttons, for what is said most
}

SelectionDialog::SelectionDialog(const QString& title, CVEMOView& view)
    : QDialog(&view),
      m_view(view),
      m_document(*view.GetDocument()),
      m_layer(&m_document.CurrentLayer()),
      m_before(m_layer->selection),
      m_rows(new QVBoxLayout),
      m_text(new QLabel) {
    setWindowTitle(title);
    // No interval is set, so it fires as soon as waiting events are handled. Starting it again
    // while it runs still gives one Preview.
    m_soon.setSingleShot(true);
    connect(&m_soon, &QTimer::timeout, this, [this] { Preview(); });

    auto* buttons = OkCancel(this);
    buttons->setContentsMargins({});  // the whole row keeps its distance
    m_ok = buttons->button(QDialogButtonBox::Ok);

    auto* last = new QHBoxLayout;
    last->addWidget(m_text, 1);
    last->addWidget(buttons);
    auto* all = new QVBoxLayout(this);
    all->addLayout(m_rows, 1);
    all->addSpacing(house::kGap);
    all->addLayout(last);
    m_text->setMinimumWidth(kTextWidth);
    m_text->setWordWrap(true);
}

void SelectionDialog::Show(const CObjSelect& selection) {
    // The layer can leave the document while the dialog is open; its pointer must not be written
    // through then.
    if (m_document.IndexOf(m_layer) < 0) return;
    m_layer->selection = selection;
    m_document.TellSelectionChanged();
}

void SelectionDialog::Say(const QString& text) {
    m_text->setText(text);
}

void SelectionDialog::Try(const CObjSelect& selection) {
    Say({});
    m_ok->setEnabled(true);
    Show(selection);
}

void SelectionDialog::Refuse(const QString& reason) {
    Say(reason);
    m_ok->setEnabled(false);
    Show(m_before);
}

void SelectionDialog::setVisible(bool visible) {
    // The frame gets its place only while there is no window yet.
    if (visible && !testAttribute(Qt::WA_WState_Created)) MoveBeside(*this, m_view, KeepFree());
    QDialog::setVisible(visible);
}

QRect SelectionDialog::KeepFree() const {
    const QRect layer = m_document.CurrentRect();
    // The selection counts from the layer's corner: one at (5, 5) on a layer at (100, 40) keeps
    // (105, 45) free.
    return m_before.IsValid() ? m_before.GetRect().translated(layer.topLeft()) : layer;
}

void SelectionDialog::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    // The window system shows the window again, after minimizing for example; the focus stays
    // where the user left it.
    if (event->spontaneous()) return;
    if (auto* number = findChild<QAbstractSpinBox*>()) {
        number->setFocus();
        number->selectAll();
    }
}

void SelectionDialog::done(int result) {
    if (m_soon.isActive()) {
        m_soon.stop();
        // What is agreed to is what was entered last.
        if (result == Accepted) {
            // This may end in Refuse, which disables OK; the dialog then stays open with the
            // reason in view.
            Preview();
            if (!m_ok->isEnabled()) return;
        }
    }
    if (result != Accepted) Show(m_before);
    QDialog::done(result);
}
