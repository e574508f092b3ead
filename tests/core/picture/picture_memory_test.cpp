#include "core/picture/picture_memory.h"

#include <cstdlib>
#include <cstring>
#include <vector>

#include "core/process_memory.h"

// Such blocks lie between others of the program, and the C library keeps them for it.
TEST(PictureMemory, WhatIsFreeGoesBackToTheSystem) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizer brings a memory of its own";
#endif
    constexpr size_t kBlock = 20 << 20;
    std::free(std::malloc(31 << 20));  // from now on it keeps blocks of this size
    std::vector<void*> blocks, between;
    for (int i = 0; i < 10; ++i) {
        blocks.push_back(std::memset(std::malloc(kBlock), 1, kBlock));
        between.push_back(std::malloc(kBlock / 100));
    }
    const qint64 used = MegabytesHeld();
    for (void* block : blocks) std::free(block);
    DropSpareImages();
    EXPECT_LT(MegabytesHeld(), used - 150);
    for (void* block : between) std::free(block);
}
