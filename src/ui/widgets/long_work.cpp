/*
 * Starts a change beside the caller and waits for it, with a progress window if it takes long.
 */
#include "ui/widgets/long_work.h"

#include "core/base/workers.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/progress_dialog.h"

using namespace Qt::Literals::StringLiterals;

Status RunLong(QWidget* window, const std::function<void()>& change, const QString& text) {
    Work work;
    std::future<Status> status = RunBeside([&] { return work.Run(change); });
    const auto isOver = [&status](int milliseconds) {
        return status.wait_for(std::chrono::milliseconds(milliseconds)) == std::future_status::ready;
    };
    // The work refers to `work` and `change` on this stack, so nothing may return before it has
    // ended.
    WaitLong(window, work, isOver, text);
    return status.get();
}

void WaitLong(QWidget* window, Work& work, const std::function<bool(int)>& isOver, const QString& text) {
    constexpr int kMoment = 300, kBreath = 20;  // milliseconds
    if (Busily([&] { return isOver(kMoment); })) return;
    CProgressDlg progress(window, text.isEmpty() ? u"正在计算..."_s : text);
    // Giving up doesn't end the wait: the loop goes on until isOver says so.
    progress.OfferWayOut([&work] { work.GiveUp(); });
    while (!isOver(kBreath)) progress.Follow(work.Percent());
}
