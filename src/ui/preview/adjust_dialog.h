#pragma once

#include <QDialog>
#include <memory>

#include "ui/preview/live_preview.h"
#include "ui/shell/command_table.h"
#include "ui/widgets/bound_form.h"

class PictureView;
class QCheckBox;

// What a dialog is, beside its rows and its function.
struct AdjustDialogKind {
    QString title;
    QString step;              // its name in the history
    bool onThumbnail = false;  // shows what comes out in a small picture in the dialog, not on the layer; for
                               // changes that look at each pixel alone
    bool modeless = false;     // the user goes on working beside it, or picks something from the canvas
    Scope scope = Scope::SelectionBox;
};

// The dialog of an adjustment, over a layer that shows what it does. 确定 records one step, whatever the
// values; 取消 gives every byte back. A modeless one belongs to the layer that was current when it opened: it
// hides while another document is in front, pauses when something else takes the layer over, and closes with
// its layer.
class AdjustDialog : public QDialog {
    Q_OBJECT

  public:
    using Change = LivePreview::Change;

    // Whether this layer has such a dialog already; it comes to the front.
    static bool BringBack(const CommandContext& context, const AdjustDialogKind& kind);

    // `rows` fills the form; `now` gives what the dialog does with the values that the rows have now.
    static AdjustDialog* Open(const CommandContext& context, const AdjustDialogKind& kind,
                              const std::function<void(BoundForm&)>& rows,
                              const std::function<Change()>& now);

    void accept() override;
    void reject() override;

  protected:
    bool focusNextPrevChild(bool next) override;

  private:
    AdjustDialog(const CommandContext& context, const AdjustDialogKind& kind,
                 const std::function<void(BoundForm&)>& rows, const std::function<Change()>& now);

    void FitScreen();
    void Preview();
    void Pause();
    void SetPaused(bool paused);
    void TellState();
    void GoOnWorkingBeside(CVEMODoc& document);

    CMainFrame& m_frame;
    const AdjustDialogKind m_kind;
    const std::function<Change()> m_now;
    LivePreview m_preview;
    BoundForm* m_form;
    QCheckBox* m_previewBox;
    bool m_paused = false;
    bool m_late = false;
    int m_percent = 0;
    PictureView* m_thumbnail;
};

// The work of a command that opens such a dialog. `Values` is a struct of all that the user sets in it, with
//     void Rows(BoundForm& form);          one line a control, bound to the members
//     void Apply(QImage& picture) const;    what the dialog does; see LivePreview::Change
//     void Accepted(const CommandContext&);  if there is more to do once the step is recorded
// It begins as it is made: from the CommandContext, if it has a constructor for one.
template <class Values>
CommandHandler OpensDialog(const AdjustDialogKind& kind) {
    return [kind](const CommandContext& context) {
        if (AdjustDialog::BringBack(context, kind)) return;
        context.document->PutBackPreviews();  // the values may measure the layer
        std::shared_ptr<Values> values;
        if constexpr (std::is_constructible_v<Values, const CommandContext&>)
            values = std::make_shared<Values>(context);
        else
            values = std::make_shared<Values>();
        [[maybe_unused]] AdjustDialog* dialog = AdjustDialog::Open(
            context, kind, [values](BoundForm& form) { values->Rows(form); },
            [values] { return [now = *values](QImage& picture) { now.Apply(picture); }; });
        if constexpr (requires { values->Accepted(context); })
            QObject::connect(dialog, &QDialog::accepted, [values, context] { values->Accepted(context); });
    };
}
