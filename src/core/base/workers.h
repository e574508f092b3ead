#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <mutex>
#include <system_error>
#include <thread>
#include <vector>

// Threads that do tasks beside the caller. They stand in for the toolkit's pool, which loses a task when the
// system gives it no thread, so that whoever waits for that task waits for ever. A task throws nothing.
class Workers {
  public:
    using Task = std::function<void()>;
    enum class Turn { Last, Next };

    // Threads are started as they are needed.
    explicit Workers(int most) : m_most(most) {}
    // Drops the tasks that wait, and waits for those that run.
    ~Workers();

    // False when there is no thread and none can be had.
    bool TryStart(const Task& task, Turn turn = Turn::Last);
    // Without a thread the task is done here and now.
    void Start(const Task& task, Turn turn = Turn::Last);

    void DropWaiting();
    void WaitForAll();

    // For previews and their like. The application waits for them before it goes.
    static Workers& Common();

  private:
    void Serve();

    const size_t m_most;
    std::mutex m_mutex;
    std::condition_variable m_wanted, m_done;
    std::deque<Task> m_waiting;
    std::vector<std::thread> m_threads;
    size_t m_running = 0;
    bool m_ending = false;
};

// Does `work` on a thread of its own, or here and now when none can be had. The future waits for it when it
// goes.
template <class Function>
auto RunBeside(const Function& work) {
    try {
        return std::async(std::launch::async, work);
    } catch (const std::system_error&) {
        auto result = std::async(std::launch::deferred, work);
        result.wait();
        return result;
    }
}

// The toolkit paints and converts large images on its pool, and waits for it. Called at the start, this
// gives the pool all the threads that it will ever ask for; nothing else may use it.
void SecureToolkitThreads();
