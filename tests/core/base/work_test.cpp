/*
 * These tests run loops over rows inside and outside a unit of work, and check how failure, giving
 * up and progress pass between the two.
 */
#include "core/base/work.h"

#include <gtest/gtest.h>

#include "core/base/rows.h"

namespace {

TEST(Work, WhatARowThrowsReachesTheCaller) {
    // The first, a middle and the last row fail in turn. Without a unit of work the exception
    // comes through; within one it becomes a status.
    for (const int failing : {0, 500, 999}) {
        const auto row = [failing](int y) {
            if (y == failing) throw std::bad_alloc();
        };
        EXPECT_THROW(ForEachRow(1000, row), std::bad_alloc);
        EXPECT_EQ(Work().Run([&] { ForEachRow(1000, row); }).Reason(), Status::NoMemory().Reason());
    }
}

TEST(Work, EndsSoonWhenItIsGivenUp) {
    Work work;
    // Rows may run on several threads, so the count is atomic.
    std::atomic<int> rows = 0;
    bool wentOn = false;
    const Status status = work.Run([&] {
        ForEachRow(100000, [&](int) {
            ++rows;
            work.GiveUp();
        });
        wentOn = true;
    });
    EXPECT_FALSE(status);
    EXPECT_TRUE(status.Reason().isEmpty());
    EXPECT_FALSE(wentOn);
    EXPECT_LT(rows, 5000);
    EXPECT_NO_THROW(ForEachRow(1000, [](int) {}));  // the next one knows nothing of it
}

TEST(Work, CountsItsPassesButNotThoseInsideThem) {
    Work work;
    EXPECT_TRUE(work.Run([&] {
        ExpectPasses(2);
        {
            WorkPass pass(10);
            ForEachRow(1000, [](int) {});
            pass.Advance(5);
            // Half of the first of two passes is a quarter. The 1000 rows inside it add nothing.
            EXPECT_EQ(work.Percent(), 25);
        }
        ForEachRow(1000, [](int) {});
        EXPECT_GT(work.Percent(), 50);
    }));
}

}  // namespace
