#include "core/base/rows.h"

#include <QThreadPool>
#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>

namespace {

// One spread of rows. Threads take bands until none is left; whoever comes late finds nothing to do, so
// that the caller never waits for a thread that has not begun.
struct Spread {
    int count = 0;
    int step = 1;
    const std::function<void(int, int)>* band = nullptr;
    std::atomic<int> next{0};
    std::atomic<int> done{0};
    std::mutex mutex;
    std::condition_variable finished;

    void Work() {
        for (;;) {
            const int first = next.fetch_add(step);
            if (first >= count) return;
            const int end = std::min(first + step, count);
            (*band)(first, end);
            if (done.fetch_add(end - first) + (end - first) == count) {
                std::lock_guard lock(mutex);
                finished.notify_all();
            }
        }
    }
};

// A pool of its own: a thread of the program's common pool may itself wait for rows.
QThreadPool& Pool() {
    static QThreadPool pool;
    return pool;
}

}  // namespace

void ForEachBand(int count, const std::function<void(int, int)>& band, int least) {
    if (count <= 0) return;
    const int threads = std::max(1u, std::thread::hardware_concurrency());
    least = std::max(1, least);
    const int helpers = std::min(threads, count / least) - 1;
    if (helpers <= 0) {
        band(0, count);
        return;
    }
    auto spread = std::make_shared<Spread>();
    spread->count = count;
    spread->step = std::max(least, count / (threads * 4));
    spread->band = &band;
    for (int i = 0; i < helpers; ++i) Pool().start([spread] { spread->Work(); });
    spread->Work();
    std::unique_lock lock(spread->mutex);
    spread->finished.wait(lock, [&] { return spread->done.load() == count; });
}
