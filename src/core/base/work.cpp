/*
 * Lets a long change be given up and tells its progress. Run notes the work in a thread-local
 * pointer, passes report finished rows to it, and a private exception unwinds the change back to
 * Run, which turns it into a status.
 */
#include "core/base/work.h"

#include <QScopedValueRollback>
#include <algorithm>
#include <utility>

#include "core/base/memory.h"

namespace {

struct GivenUp {};

thread_local Work* t_work = nullptr;
thread_local bool t_inPass = false;

}  // namespace

Status Work::Run(const std::function<void()>& change) {
    const QScopedValueRollback present(t_work, this);
    const QScopedValueRollback outside(t_inPass, false);
    try {
        return WhileMemoryLasts([&] {
            StopIfGivenUp();
            change();
            StopIfGivenUp();
        });
    } catch (const GivenUp&) {
        return Status::GivenUp();
    }
}

void ExpectPasses(int count) {
    // A change that is a part of a larger one leaves the count to that one.
    if (!t_work || t_inPass || t_work->m_passesDone > 0 || t_work->m_passes > 1) return;
    t_work->m_passes = std::max(1, count);
}

void StopIfGivenUp() {
    if (t_work && t_work->IsGivenUp()) throw GivenUp();
}

WorkPass::WorkPass(int count)
    : m_work(t_work), m_count(std::max(1, count)), m_outermost(!std::exchange(t_inPass, true)) {}

WorkPass::~WorkPass() {
    if (!m_outermost) return;
    t_inPass = false;
    // After the last expected pass the counts start over, so that a later change can announce its
    // own.
    if (m_work && ++m_work->m_passesDone >= m_work->m_passes) {
        m_work->m_passesDone = 0;
        m_work->m_passes = 1;
    }
}

void WorkPass::Advance(int rows) {
    if (!m_work) return;
    if (m_work->IsGivenUp()) throw GivenUp();
    if (!m_outermost) return;
    const double share = std::min(1.0, double(m_done += rows) / m_count);
    // One of two passes done and half the rows of the second give 100 * (1 + 0.5) / 2 = 75.
    m_work->m_percent = static_cast<int>(100 * (m_work->m_passesDone + share) / m_work->m_passes);
}

void WorkPass::Join(const std::function<void()>& part) const {
    // A helper thread has thread-locals of its own, so the pass lends it the work; passes begun
    // within the part are inner ones and leave the progress alone.
    const QScopedValueRollback present(t_work, m_work);
    const QScopedValueRollback inside(t_inPass, true);
    part();
}
