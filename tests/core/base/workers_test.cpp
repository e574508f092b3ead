/*
 * The tests take away the ability to start threads, by a guard object, and check that work is
 * still done, in place or by a thread that exists already.
 */
#include "core/base/workers.h"

#include <gtest/gtest.h>

#include <atomic>

#include "no_threads.h"

namespace {

TEST(Workers, WithoutThreadsTheWorkIsDoneInPlace) {
    const NoThreads none;
    Workers workers(2);
    int done = 0;
    EXPECT_FALSE(workers.TryStart([&] { ++done; }));
    workers.Start([&] { ++done; });
    workers.WaitForAll();
    EXPECT_EQ(done, 1);

    auto result = RunBeside([] { return 7; });
    // The future must be ready at once; a deferred one would not be.
    EXPECT_EQ(result.wait_for(std::chrono::seconds(0)), std::future_status::ready);
    EXPECT_EQ(result.get(), 7);
}

TEST(Workers, TheThreadThatThereIsDoesAllInTheirTurn) {
    Workers workers(4);
    std::promise<void> begun, go;
    std::string order;
    workers.Start([&] {
        begun.set_value();
        go.get_future().wait();
    });
    // The thread has to exist before the guard is set up. It is then held, so that what follows
    // must queue.
    begun.get_future().wait();
    const NoThreads none;
    workers.Start([&] { order += "dropped"; });
    workers.DropWaiting();
    workers.Start([&] { order += 'b'; });
    // This overtakes "b", which is already waiting.
    workers.Start([&] { order += 'a'; }, Workers::Turn::Next);
    go.set_value();
    workers.WaitForAll();
    EXPECT_EQ(order, "ab");
}

}  // namespace
