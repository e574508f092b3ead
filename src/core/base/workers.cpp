/*
 * Runs queued tasks on threads that are added up to a limit. TryStart queues a task and wakes a
 * thread in Serve, which takes from the front and signals m_done after each task; WaitForAll
 * sleeps on that signal. One mutex guards the queue and the counts. The last function fills Qt's
 * global pool instead and shares nothing with the class.
 */
#include "core/base/workers.h"

#include <QCoreApplication>
#include <QSemaphore>
#include <QThreadPool>
#include <algorithm>
#include <memory>

Workers::~Workers() {
    DropWaiting();
    {
        const std::lock_guard lock(m_mutex);
        m_ending = true;
    }
    m_wanted.notify_all();
    for (std::thread& thread : m_threads) thread.join();
}

bool Workers::TryStart(const Task& task, Turn turn) {
    const std::lock_guard lock(m_mutex);
    // Waiting tasks count as claims on threads: with 3 threads, 2 running and 1 waiting, the next
    // task asks for a fourth.
    const bool allBusy = m_running + m_waiting.size() >= m_threads.size();
    try {
        if (allBusy && m_threads.size() < m_most) m_threads.emplace_back(&Workers::Serve, this);
    } catch (const std::system_error&) {
        if (m_threads.empty()) return false;
    }
    m_waiting.insert(turn == Turn::Next ? m_waiting.begin() : m_waiting.end(), task);
    m_wanted.notify_one();
    return true;
}

void Workers::Start(const Task& task, Turn turn) {
    if (!TryStart(task, turn)) task();
}

void Workers::DropWaiting() {
    std::deque<Task> dropped;  // what they hold is let go outside the lock
    const std::lock_guard lock(m_mutex);
    dropped.swap(m_waiting);
    m_done.notify_all();
}

void Workers::WaitForAll() {
    std::unique_lock lock(m_mutex);
    m_done.wait(lock, [this] { return m_running == 0 && m_waiting.empty(); });
}

void Workers::Serve() {
    std::unique_lock lock(m_mutex);
    for (;;) {
        m_wanted.wait(lock, [this] { return m_ending || !m_waiting.empty(); });
        // An empty queue here means that m_ending is set, so tasks still queued are done first.
        if (m_waiting.empty()) return;
        Task task = std::move(m_waiting.front());
        m_waiting.pop_front();
        // Counted under the lock that took it from the queue, or WaitForAll could find nothing
        // waiting or running.
        ++m_running;
        lock.unlock();
        task();
        // Lets go of what the task holds before it counts as done, and outside the lock.
        task = nullptr;
        lock.lock();
        --m_running;
        m_done.notify_all();
    }
}

Workers& Workers::Common() {
    // More than ever run at once, so that no preview waits for another, however few the processors are.
    constexpr int kMost = 16;
    static Workers* const workers = [] {
        qAddPostRoutine([] { Common().WaitForAll(); });
        return new Workers(kMost);
    }();
    return *workers;
}

void SecureToolkitThreads() {
    constexpr int kMost = 8;
    constexpr uint kStack = 1 << 20;
    QThreadPool& pool = *QThreadPool::globalInstance();
    const int count = std::min(kMost, QThread::idealThreadCount());
    pool.setMaxThreadCount(count);
    pool.setStackSize(kStack);
    pool.setExpiryTimeout(-1);
    // Each task holds its thread until all have one.
    const auto go = std::make_shared<QSemaphore>();
    // The tasks share ownership of the semaphore, as this function returns without waiting for
    // them.
    for (int i = 0; i < count; ++i) pool.start([go] { go->acquire(); });
    go->release(count);
}
