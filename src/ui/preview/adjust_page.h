#pragma once

#include <QWidget>
#include <memory>

#include "ui/preview/live_preview.h"
#include "ui/widgets/bound_form.h"

class CMainFrame;
class QProgressBar;
class QPushButton;

// A page of a panel that changes whichever layer is current. Each change of its rows is shown on the layer,
// always from the pixels that were recorded last; while nothing is shown, using a row is enough, even if it
// keeps its value. 固定 records what is shown and is grey while nothing is, 取消 gives every byte back and
// resets the rows. What was shown and not recorded goes when another picture comes to the front, and for as
// long as the page is hidden.
class AdjustPage : public QWidget {
    Q_OBJECT

  public:
    using Change = LivePreview::Change;

    // `now` gives what the page does with the values that the rows have now; `reset` gives them back those
    // that they began with.
    AdjustPage(CMainFrame& frame, const QString& step, Scope scope,
               const std::function<void(BoundForm&)>& rows, const std::function<Change()>& now,
               const std::function<void()>& reset);

  protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

  private:
    // The preview of the current layer; null without a document.
    LivePreview* Preview();
    void Show();
    void Fix();
    void DropPreview();
    bool IsShowing() const { return m_preview && m_preview->IsShowing(); }
    void EnableFix();

    CMainFrame& m_frame;
    const QString m_step;
    const Scope m_scope;
    const std::function<Change()> m_now;
    QProgressBar* m_progress;
    QPushButton* m_fix;
    std::unique_ptr<LivePreview> m_preview;
    bool m_paused = false;  // the preview went because the page was hidden
};

// Such a page for a struct of all that the user sets on it, as OpensDialog takes it. `step` is its name in
// the history. 取消 goes back to `start`, or calls the struct's `Reset()` if it has one.
template <class Values>
AdjustPage* NewAdjustPage(CMainFrame& frame, const QString& step, Scope scope = Scope::WholePicture,
                          const Values& start = {}) {
    const auto values = std::make_shared<Values>(start);
    return new AdjustPage(
        frame, step, scope, [values](BoundForm& form) { values->Rows(form); },
        [values] { return [now = *values](QImage& picture) { now.Apply(picture); }; },
        [values, start] {
            if constexpr (requires { values->Reset(); })
                values->Reset();
            else
                *values = start;
        });
}
