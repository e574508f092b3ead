/*
 * Docks a panel that makes the current layer imitate a reference picture. The form writes into
 * m_referencePath and m_options, and no picture is changed until the user tries or applies. Both
 * ways go through Prepare, which reads the reference, fixes it and the options in m_reference and
 * m_tried, and makes a LivePreview unless the present one still fits. Imitation then wraps those
 * fixed values into the change that the preview shows or commits. Dropping m_preview is how a
 * trial ends.
 */
#include "ui/imitate/imitation_panel.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QDockWidget>
#include <QFileInfo>
#include <QHideEvent>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QScrollArea>

#include "core/imitate/imitation.h"
#include "ui/file/file_open_dialog.h"
#include "ui/imitate/aspect_rows.h"
#include "ui/look/icons.h"
#include "ui/look/style.h"
#include "ui/preview/live_preview.h"
#include "ui/shell/command_id.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/long_work.h"

using namespace Qt::Literals::StringLiterals;

namespace {

const QString kPanelName = u"ImitationPanel"_s;

// What was tried and not kept goes when the panel is hidden or another picture comes to the front. The
// reference, the check boxes and the options stay.
class CPicFilterDlg : public QWidget {
  public:
    explicit CPicFilterDlg(CMainFrame& frame);

  protected:
    void hideEvent(QHideEvent* event) override;

  private:
    void AddReferenceRow();
    void AddAspectRow(const AspectRow& aspect);
    QWidget* IdleNote();
    QLayout* Buttons();

    void OnPickReference();
    void OnTry();
    void OnApply();
    void Close();
    // Makes ready what 试一下 and 完成 need; false when there is nothing to do, and the user knows why.
    bool Prepare();
    LivePreview::Change Imitation() const;

    CMainFrame& m_frame;
    BoundForm* m_form;
    QProgressBar* m_progress;
    QString m_referencePath;
    ImitationOptions m_options;
    ReferenceReader m_reader;
    // The preview, and what it shows if it shows anything.
    std::unique_ptr<LivePreview> m_preview;
    ReferenceReader::Reference m_reference;
    ImitationOptions m_tried;
};

CPicFilterDlg::CPicFilterDlg(CMainFrame& frame)
    : m_frame(frame), m_form(new BoundForm), m_progress(new QProgressBar) {
    AddReferenceRow();
    for (const AspectRow& aspect : AspectRows()) AddAspectRow(aspect);
    m_form->Gap();
    m_progress->setTextVisible(false);
    m_progress->hide();

    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(QMargins() + house::kGap);
    all->addWidget(m_form);
    all->addLayout(Buttons());
    all->addWidget(m_progress);
    all->addWidget(IdleNote());
    all->addStretch();
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, [this] { m_preview.reset(); });
}

void CPicFilterDlg::AddReferenceRow() {
    auto* pick = new QPushButton(u"挑选被模仿图"_s);
    connect(pick, &QPushButton::clicked, this, &CPicFilterDlg::OnPickReference);
    auto* name = new QLabel;
    // A file name may contain characters that look like markup and must be shown as they are.
    name->setTextFormat(Qt::PlainText);
    // Lets a long file name be cut off instead of widening the panel.
    name->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    auto* row = new QWidget;
    auto* both = new QHBoxLayout(row);
    both->setContentsMargins({});
    both->addWidget(pick);
    both->addWidget(name, 1);
    m_form->Add(row);
    m_form->Follow([this, name] {
        name->setText(m_referencePath.isEmpty() ? u"还没有挑选"_s : QFileInfo(m_referencePath).fileName());
    });
}

void CPicFilterDlg::AddAspectRow(const AspectRow& aspect) {
    // The slots below keep this reference, which is good because m_options lives as long as the
    // panel; the table rows they keep are static.
    AspectOptions& options = m_options.*aspect.options;
    auto* check = new QCheckBox(aspect.name);
    connect(check, &QCheckBox::toggled, this, [this, &options](bool on) {
        options.on = on;
        m_form->Refresh();
    });
    auto* button = new QPushButton(aspect.name + u"选项"_s);
    connect(button, &QPushButton::clicked, this, [this, &aspect, &options] {
        AskAspectOptions(this, aspect, options);
        m_form->Refresh();
    });
    auto* row = new QWidget;
    auto* both = new QHBoxLayout(row);
    both->setContentsMargins({});
    both->addWidget(check, 1);
    both->addWidget(button, 1);
    if (!aspect.group.isEmpty()) m_form->Heading(aspect.group);
    m_form->Add(row);
    m_form->Follow([button, &aspect, &options] { button->setToolTip(aspect.modes[options.mode]); });
}

// Three aspects begin with a mode that changes nothing, and would seem broken.
QWidget* CPicFilterDlg::IdleNote() {
    auto* note = new QLabel(this);
    note->setWordWrap(true);
    // With light and step checked and both at mode 0, names holds the two quoted names one after
    // the other. With no such aspect it is empty and the note is hidden.
    m_form->Follow([this, note] {
        QString names;
        for (const AspectRow& aspect : AspectRows()) {
            const AspectOptions& options = m_options.*aspect.options;
            if (options.on && aspect.IsIdle(options)) names += u"“%1”"_s.arg(aspect.name);
        }
        note->setText(names + u"的方式是“正常”，不会改变图像。请在选项里另选一种。"_s);
        note->setHidden(names.isEmpty());
    });
    return note;
}

QLayout* CPicFilterDlg::Buttons() {
    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    const auto add = [&](const QString& text, void (CPicFilterDlg::*work)()) {
        auto* button = new QPushButton(text);
        connect(button, &QPushButton::clicked, this, work);
        buttons->addWidget(button);
    };
    add(u"试一下"_s, &CPicFilterDlg::OnTry);
    add(u"完成"_s, &CPicFilterDlg::OnApply);
    add(u"取消"_s, &CPicFilterDlg::Close);
    return buttons;
}

void CPicFilterDlg::OnPickReference() {
    // A cancelled choice keeps the earlier reference. A preview on show stays as it is until
    // Prepare notices the new one.
    m_referencePath = AskPictureToOpen(this).value_or(m_referencePath);
    m_form->Refresh();
}

bool CPicFilterDlg::Prepare() {
    CVEMODoc* document = m_frame.ActiveDocument();
    if (!document) return false;
    // Starts as given up, so that it holds a status before the work has filled it. The status of
    // the long run is checked first, then that of the reading.
    Result<ReferenceReader::Reference> read = Status::GivenUp();
    const bool usable =
        m_frame.Succeeded(RunLong(window(), [&] { read = m_reader.Read(m_referencePath); })) &&
        m_frame.Succeeded(read.GetStatus());
    // The order matters: read is dereferenced only if usable, and the session is asked only if
    // there is a preview. Comparing the layer's address makes a switch to another layer count as a
    // change.
    const bool same = usable && *read == m_reference && m_options == m_tried && m_preview &&
                      m_preview->Session().Layer() == &document->CurrentLayer();
    if (same) return true;

    // The old preview goes before the new one is made, so that the panel never has two on the
    // document at once. On failure none is left showing an outdated result.
    m_preview.reset();
    if (!usable) return false;
    m_reference = *read;
    m_tried = m_options;
    m_preview = std::make_unique<LivePreview>(*document);
    connect(m_preview.get(), &LivePreview::Late, m_progress, &QWidget::setVisible);
    connect(m_preview.get(), &LivePreview::Progressed, m_progress, &QProgressBar::setValue);
    // A preview dropped halfway may send no further Late, and the bar would stay.
    connect(m_preview.get(), &QObject::destroyed, m_progress, &QWidget::hide);
    return true;
}

LivePreview::Change CPicFilterDlg::Imitation() const {
    // The reference and options are copied into the change, so later edits in the panel cannot
    // reach work that uses it. Prepare must have set both before.
    return [reference = m_reference, options = m_tried](QImage& picture) {
        ImitatePicture(picture, *reference, options);
    };
}

void CPicFilterDlg::OnTry() {
    if (Prepare()) m_preview->Show(Imitation());
}

void CPicFilterDlg::OnApply() {
    // A failed commit leaves the panel open with its settings.
    if (Prepare() && m_frame.Succeeded(m_preview->Commit(u"仿图特效"_s, Imitation(), window()))) Close();
}

void CPicFilterDlg::Close() {
    m_preview.reset();
    m_frame.Panel(kPanelName)->close();
}

void CPicFilterDlg::hideEvent(QHideEvent* event) {
    // A spontaneous hide comes from the window system, for instance when the window is minimised;
    // the trial survives that.
    if (!event->spontaneous()) m_preview.reset();
    QWidget::hideEvent(event);
}

}  // namespace

void AddImitationPanel(CMainFrame& frame) {
    auto* scroll = new QScrollArea;
    scroll->setWidget(new CPicFilterDlg(frame));
    // Lets the form follow the width of the dock; without it the scroll area would leave the panel
    // at its own size.
    scroll->setWidgetResizable(true);
    scroll->setFrameShape(QFrame::NoFrame);
    frame.AddPanel(kPanelName, u"仿图滤镜"_s, NamedIcon(u"color-management"_s), scroll,
                   CMainFrame::PanelPlace::Shared);
    frame.Commands().Handle(kImitationPanel, [&frame](const CommandContext&) {
        frame.ShowPanel(kPanelName);
        frame.ShowHelp(u"滤镜-仿图"_s);
    });
}
