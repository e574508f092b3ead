/*
 * Runs the dialog of an adjustment: the rows change values, m_now turns these into a function on
 * pixels, and that is shown on the layer through LivePreview or on a small thumbnail in the
 * dialog. Open builds the dialog, fits and places it, and starts the first preview. From then on
 * each change of a row leads back to Preview. The preview can also be paused from outside, which
 * clears the check box, and a changed row sets it again. Accepting commits the change, rejecting
 * shows the original again.
 */
#include "ui/preview/adjust_dialog.h"

#include <QCheckBox>
#include <QPushButton>
#include <QScreen>
#include <QSignalBlocker>
#include <QStyle>
#include <QVBoxLayout>
#include <algorithm>

#include "core/transform/rescale.h"
#include "ui/canvas/beside_canvas.h"
#include "ui/canvas/view.h"
#include "ui/look/style.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/page_area.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kThumbnail(360, 240);
constexpr int kTitleBar = 40;

}  // namespace

// Finds the dialog by its object name, which the constructor sets to the step, and by the layer it
// works on. One for another layer, or one that is hidden, does not count.
bool AdjustDialog::BringBack(const CommandContext& context, const AdjustDialogKind& kind) {
    for (auto* open : context.frame.findChildren<AdjustDialog*>(kind.step, Qt::FindDirectChildrenOnly))
        if (open->isVisible() && open->m_preview.Session().Layer() == &context.document->CurrentLayer()) {
            open->activateWindow();
            return true;
        }
    return false;
}

AdjustDialog* AdjustDialog::Open(const CommandContext& context, const AdjustDialogKind& kind,
                                 const std::function<void(BoundForm&)>& rows,
                                 const std::function<Change()>& now) {
    auto* dialog = new AdjustDialog(context, kind, rows, now);
    // Fitting may change the height, so it comes before the place beside the canvas is chosen.
    dialog->FitScreen();
    MoveBeside(*dialog, *context.view, context.document->Extent());
    dialog->show();
    dialog->activateWindow();  // a modeless one is not given the keys by itself
    dialog->m_form->FocusFirst();
    dialog->Preview();
    return dialog;
}

AdjustDialog::AdjustDialog(const CommandContext& context, const AdjustDialogKind& kind,
                           const std::function<void(BoundForm&)>& rows, const std::function<Change()>& now)
    : QDialog(&context.frame),
      m_frame(context.frame),
      m_kind(kind),
      m_now(now),
      m_preview(*context.document, kind.scope),
      m_form(new BoundForm),
      m_previewBox(new QCheckBox(u"预览"_s)),
      m_thumbnail(new PictureView) {
    setObjectName(kind.step);
    setWindowTitle(kind.title);
    // Closing deletes the dialog, so the pointer that Open returns must not be used after that.
    setAttribute(Qt::WA_DeleteOnClose);
    setModal(!kind.modeless);

    auto* buttons = OkCancel(this);
    buttons->setContentsMargins({});  // the whole row keeps its distance

    rows(*m_form);
    auto* last = new QHBoxLayout;
    last->addWidget(m_previewBox);
    last->addStretch();
    last->addWidget(buttons);
    auto* all = new QVBoxLayout(this);
    all->addWidget(m_thumbnail, 1);
    all->addWidget(m_form);
    all->addSpacing(house::kGap);
    all->addLayout(last);
    setMinimumWidth(kThumbnail.width() + 2 * house::kMargin);
    m_thumbnail->setMinimumSize(kThumbnail);
    m_thumbnail->setVisible(kind.onThumbnail);
    m_previewBox->setVisible(!kind.onThumbnail);
    // Set before the connection below, so that it starts no preview; Open does this once the
    // dialog is shown. With a thumbnail the box stays hidden and unchecked.
    m_previewBox->setChecked(!kind.onThumbnail);

    connect(m_previewBox, &QCheckBox::toggled, this, &AdjustDialog::Preview);
    // A pause leaves the box unchecked, so checking it sends toggled, and that runs Preview.
    // Calling Preview alone would find the box unchecked and show the original.
    connect(m_form, &BoundForm::Changed, this, [this] {
        // Whoever moves a value after an interruption wants to go on.
        if (m_paused)
            m_previewBox->setChecked(true);
        else
            Preview();
    });
    connect(&m_preview, &LivePreview::Interrupted, this, &AdjustDialog::Pause);
    connect(&m_preview, &LivePreview::Resumed, this, [this] { SetPaused(false); });
    // The rows may measure from the selection.
    m_preview.RenewWith([this] {
        // Rows first, since m_now reads the values that the refresh may have changed.
        m_form->Refresh();
        return m_now();
    });
    connect(&m_preview, &LivePreview::Late, this, [this](bool late) {
        m_late = late;
        // A percentage left from the last calculation must not show at the start of the next.
        m_percent = 0;
        TellState();
    });
    connect(&m_preview, &LivePreview::Progressed, this, [this](int percent) {
        m_percent = percent;
        TellState();
    });
    connect(&m_preview, &LivePreview::Ended, this, &AdjustDialog::reject);
    if (kind.modeless) GoOnWorkingBeside(*context.document);
}

// On a low screen the rows scroll, and the buttons stay in sight.
void AdjustDialog::FitScreen() {
    // The size hint is right only once the style has been applied.
    ensurePolished();
    // The hint leaves out the title bar, so 40 pixels are allowed for it. With a hint of 900 on a
    // screen with 800 free, the excess is 140, and the scroll area for the rows is made that much
    // lower than its own hint.
    const int excess = sizeHint().height() + kTitleBar - m_frame.screen()->availableSize().height();
    if (excess <= 0) return;
    auto* all = static_cast<QVBoxLayout*>(layout());
    // Read before the scroll area takes the form over, as the form then leaves this layout.
    const int place = all->indexOf(m_form);
    auto* area = new PageArea(m_form);
    area->setFocusPolicy(Qt::NoFocus);  // the keys are for the rows
    const QSize size = area->sizeHint();
    area->setFixedHeight(size.height() - excess);
    // Room for the scroll bar, so that it does not narrow the rows.
    area->setMinimumWidth(size.width() + PageArea::BarWidth());
    all->insertWidget(place, area);
}

// A row that is reached from the buttons comes into sight, too.
bool AdjustDialog::focusNextPrevChild(bool next) {
    if (!QDialog::focusNextPrevChild(next)) return false;
    // Null if the rows fitted the screen and no scroll area was made.
    auto* rows = findChild<QScrollArea*>(QString(), Qt::FindDirectChildrenOnly);
    if (rows && rows->isAncestorOf(focusWidget())) rows->ensureWidgetVisible(focusWidget());
    return true;
}

void AdjustDialog::GoOnWorkingBeside(CVEMODoc& document) {
    // Without the first test, a null active document would match a session that has none, and the
    // dialog would show.
    connect(&m_frame, &CMainFrame::ActiveDocumentChanged, this,
            [this](CVEMODoc* active) { setVisible(active && active == m_preview.Session().Document()); });
    const auto name = [this] {
        if (const CLayerImage* layer = m_preview.Session().Layer())
            setWindowTitle(u"%1 - %2"_s.arg(m_kind.title, layer->name));
    };
    connect(&document, &CVEMODoc::LayersChanged, this, name);
    name();
}

// Brings what is shown in line with the rows and the check box, and ends a pause. Each call asks
// m_now for a new function, so a calculation works on the values of that moment.
void AdjustDialog::Preview() {
    m_paused = false;
    TellState();
    if (m_kind.onThumbnail) {
        // The function gets the picture in pieces, with `first` as the row where a piece begins.
        // The selection moves up by as much to meet it: for a piece that begins at row 64, it is
        // shifted by -64.
        const auto inSelection = [this, change = m_now()](QImage& rows, int first) {
            CObjSelect selection;  // without its edge, which is long
            static_cast<CMaskBitmap&>(selection) = m_preview.Session().Selection();
            selection.OffsetOrigin({0, -first});
            ApplyMasked(rows, selection, change);
        };
        m_thumbnail->SetPicture(Reduced(m_preview.Session().Picture(), kThumbnail, inSelection));
    } else if (m_previewBox->isChecked()) {
        m_preview.Show(m_now());
    } else {
        m_preview.ShowOriginal();
    }
}

void AdjustDialog::Pause() {
    SetPaused(true);
}

void AdjustDialog::SetPaused(bool paused) {
    // With its signal, the box would run Preview, which clears m_paused and so undoes the pause at
    // once.
    const QSignalBlocker quiet(m_previewBox);
    m_paused = paused;
    m_previewBox->setChecked(!paused);
    TellState();
}

void AdjustDialog::TellState() {
    // A pause outranks a running calculation in the label, and lateness counts only while the box
    // is checked. At 0 percent the text says that it is calculating; at 40 it reads 40%.
    const bool busy = m_late && m_previewBox->isChecked();
    const QString working = m_percent > 0 ? u"预览（%1%）"_s.arg(m_percent) : u"预览（正在计算）"_s;
    m_previewBox->setText(m_paused ? u"预览（已暂停）"_s : busy ? working : u"预览"_s);
}

void AdjustDialog::accept() {
    // If the commit fails, the dialog stays open, paused and with the original in view, so that
    // the user can change a value and try again or cancel.
    const Status status = m_preview.Commit(m_kind.step, m_now(), this);
    if (status) {
        QDialog::accept();
        return;
    }
    Pause();
    m_preview.ShowOriginal();
    m_frame.Succeeded(status);
}

// Escape and the close button of the window end here as well, so the layer gets its pixels back on
// these ways too.
void AdjustDialog::reject() {
    m_preview.ShowOriginal();
    QDialog::reject();
}
