/*
 * Gives out large images whose memory is recycled, so that repeated work on big pictures need not
 * allocate each time. TakeImage gets a block from Take, and GiveBack returns it to the free list
 * once the last image sharing it is gone. A mutex guards the list, as images may come and go on
 * several threads. The pixels begin undefined, often with the remains of an earlier picture.
 */
#include "core/image/picture_memory.h"

#include <cstdlib>
#include <mutex>
#include <vector>

namespace {

constexpr size_t kSmall = 4 << 20;  // smaller images are left to the toolkit
constexpr size_t kMostKept = 3;

struct Block {
    void* memory;
    size_t size;
};

// Blocks that are free at the moment. It is never destroyed: images may outlive everything else.
struct Free {
    std::mutex mutex;
    std::vector<Block> blocks;
};
Free& FreeBlocks() {
    static Free* blocks = new Free;
    return *blocks;
}

void GiveBack(void* info) {
    Block* block = static_cast<Block*>(info);
    Block surplus{nullptr, 0};
    {
        Free& free = FreeBlocks();
        std::lock_guard lock(free.mutex);
        free.blocks.push_back(*block);
        if (free.blocks.size() > kMostKept) {
            surplus = free.blocks.front();
            free.blocks.erase(free.blocks.begin());
        }
    }
    // Freed after the lock is released. Without a surplus this is free(nullptr), which does
    // nothing.
    std::free(surplus.memory);
    delete block;
}

Block Take(size_t size) {
    {
        Free& free = FreeBlocks();
        std::lock_guard lock(free.mutex);
        for (auto block = free.blocks.rbegin(); block != free.blocks.rend(); ++block) {
            // A block may be up to a quarter too large: a request for 8 MiB accepts 8 … 10 MiB.
            if (block->size < size || block->size > size + size / 4) continue;
            const Block found = *block;
            free.blocks.erase(std::next(block).base());
            return found;
        }
    }
    return {std::malloc(size), size};
}

}  // namespace

QImage TakeImage(const QSize& size, QImage::Format format) {
    const qsizetype depth = QImage::toPixelFormat(format).bitsPerPixel();
    // Rows are padded to whole 32-bit units: 3 pixels of 24 bits are 72 bits and take 12 bytes.
    const qsizetype step = (size.width() * depth + 31) / 32 * 4;
    const size_t bytes = static_cast<size_t>(step) * size.height();
    if (bytes < kSmall) return QImage(size, format);
    const Block block = Take(bytes);
    if (!block.memory) return {};
    auto* info = new Block(block);
    QImage image(static_cast<uchar*>(block.memory), size.width(), size.height(), step, format, GiveBack, info);
    // A null image does not call GiveBack, so the block would leak.
    if (image.isNull()) GiveBack(info);
    return image;
}
