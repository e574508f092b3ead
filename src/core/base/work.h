#pragma once

#include <atomic>
#include <functional>

#include "core/base/status.h"

// A slow change that somebody waits for: they can ask how far it is, and give it up. The change itself need
// not think of it: ForEachRow and its kin count their rows, and end it by an exception when it is wanted no
// more.
class Work {
  public:
    // Does `change` on this thread. Fails when it was given up (without a reason) or ran out of memory.
    Status Run(const std::function<void()>& change);

    // From any thread.
    void GiveUp() { m_givenUp = true; }
    bool IsGivenUp() const { return m_givenUp; }
    int Percent() const { return m_percent; }

  private:
    friend class WorkPass;
    friend void ExpectPasses(int count);

    std::atomic<bool> m_givenUp = false;
    std::atomic<int> m_percent = 0;
    int m_passes = 1;
    int m_passesDone = 0;
};

// For a change of several slow passes (calls of ForEachRow and its kin, or WorkPass), so that its progress
// goes from 0 to 100 once. Without it each pass is shown by itself.
void ExpectPasses(int count);

// Ends the present change by an exception if it was given up. For long loops inside one band.
void StopIfGivenUp();

// One pass of the present change, if there is one. A loop that can't be spread over the processors has its
// own:
//
//     WorkPass pass(height);
//     for (int y = 0; y < height; ++y) { ...; pass.Advance(); }
class WorkPass {
  public:
    explicit WorkPass(int count);
    ~WorkPass();
    WorkPass(const WorkPass&) = delete;
    WorkPass& operator=(const WorkPass&) = delete;

    // Counts rows as done; may end the change as StopIfGivenUp does.
    void Advance(int rows = 1);

    bool IsWatched() const { return m_work != nullptr; }
    // Does a part of the pass on whatever thread calls.
    void Join(const std::function<void()>& part) const;

  private:
    Work* const m_work;
    const int m_count;
    const bool m_outermost;  // passes inside a pass are not counted
    std::atomic<int> m_done = 0;
};
