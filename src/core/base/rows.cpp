#include "core/base/rows.h"

#include <QThread>
#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <utility>

#include "core/base/memory.h"
#include "core/base/work.h"
#include "core/base/workers.h"

namespace {

// One spread of rows. Threads take bands until none is left; whoever comes late finds nothing to do, so
// that the caller never waits for a thread that has not begun.
struct Spread {
    int count = 0;
    int step = 1;
    const std::function<void(int, int)>* band = nullptr;
    WorkPass* pass = nullptr;
    std::atomic<int> next{0};
    std::atomic<int> done{0};
    std::atomic<bool> failed{false};
    std::exception_ptr failure;  // the first one
    std::mutex mutex;
    std::condition_variable finished;

    void TakeBands() {
        for (;;) {
            const int first = next.fetch_add(step);
            if (first >= count) return;
            const int end = std::min(first + step, count);
            if (!failed) DoBand(first, end);
            if (done.fetch_add(end - first) + (end - first) == count) {
                std::lock_guard lock(mutex);
                finished.notify_all();
            }
        }
    }

    void DoBand(int first, int end) {
        try {
            pass->Join([&] { (*band)(first, end); });
            pass->Advance(end - first);
        } catch (...) {
            if (!failed.exchange(true)) failure = std::current_exception();
        }
    }
};

// A pool of its own: a thread of the program's common pool may itself wait for rows. It is never destroyed,
// because the history may still be reading while the program ends.
Workers& Pool() {
    static Workers* const pool = new Workers(QThread::idealThreadCount());
    return *pool;
}

void SpreadRows(int count, const std::function<void(int, int)>& band, int least, bool thin) {
    if (count <= 0) return;
    static const int threads = QThread::idealThreadCount();
    least = std::max(1, least);
    const int helpers = std::min(threads, count / least) - 1;
    StopIfGivenUp();
    WorkPass pass(count);
    if (helpers <= 0) {
        band(0, count);
        return;
    }
    auto spread = std::make_shared<Spread>();
    spread->count = count;
    spread->step = thin && pass.IsWatched() ? std::max((least + 1) / 2, count / (threads * 64))
                                            : std::max(least, count / (threads * 4));
    spread->band = &band;
    spread->pass = &pass;
    // Whatever helpers can't be had, the caller must not leave while the others work.
    (void)WhileMemoryLasts([&] {
        for (int i = 0; i < helpers; ++i) Pool().TryStart([spread] { spread->TakeBands(); });
    });
    spread->TakeBands();
    std::unique_lock lock(spread->mutex);
    spread->finished.wait(lock, [&] { return spread->done.load() == count; });
    if (spread->failure) std::rethrow_exception(std::exchange(spread->failure, nullptr));
}

}  // namespace

void ForEachBand(int count, const std::function<void(int, int)>& band, int least) {
    SpreadRows(count, band, least, false);
}

void ForEachThinBand(int count, const std::function<void(int, int)>& band, int least) {
    SpreadRows(count, band, least, true);
}
