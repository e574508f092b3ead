/*
 * Hands out the memory of large images and keeps a few freed blocks for the next ones. TakeImage
 * gets a block from Take, either a free one that fits or a new one; when the last copy of the
 * image goes, Qt calls GiveBack, and Keep puts the block on the list again. PrepareImage adds
 * blocks to that list from a worker thread. The list and its limit are shared by all threads, so
 * they are used only under the mutex.
 */
#include "core/picture/picture_memory.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <vector>

#ifdef __linux__
#include <malloc.h>
#include <sys/mman.h>
#endif

#include "core/base/memory.h"
#include "core/base/workers.h"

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
    size_t most = kMostKept;
};
Free& FreeBlocks() {
    static Free* blocks = new Free;
    return *blocks;
}

// In large pages where the system has them: most of what new memory costs is the first touch of each page.
void* NewMemory(size_t size) {
#ifdef __linux__
    constexpr size_t kPage = 2 << 20;
    // aligned_alloc wants a multiple of the alignment, so 5 MB become 6 MB. The block can still go
    // to std::free, as one from malloc can.
    void* memory = std::aligned_alloc(kPage, (size + kPage - 1) / kPage * kPage);
    if (memory) madvise(memory, size, MADV_HUGEPAGE);
    return memory;
#else
    return std::malloc(size);
#endif
}

void Keep(const Block& block) {
    // The oldest block leaves when the list is over its limit; with a limit of 0 that is the very
    // block just added. It is freed after the lock is released, and freeing a null pointer does
    // nothing.
    Block surplus{nullptr, 0};
    {
        Free& free = FreeBlocks();
        std::lock_guard lock(free.mutex);
        free.blocks.push_back(block);
        if (free.blocks.size() > free.most) {
            surplus = free.blocks.front();
            free.blocks.erase(free.blocks.begin());
        }
    }
    std::free(surplus.memory);
}

void GiveBack(void* info) {
    Block* block = static_cast<Block*>(info);
    Keep(*block);
    delete block;
}

bool Fits(const Block& block, size_t size) {
    // At most a quarter may be wasted: a request for 8 MB accepts blocks from 8 to 10 MB.
    return block.size >= size && block.size <= size + size / 4;
}

Block Take(size_t size) {
    {
        Free& free = FreeBlocks();
        std::lock_guard lock(free.mutex);
        for (auto block = free.blocks.rbegin(); block != free.blocks.rend(); ++block) {
            if (!Fits(*block, size)) continue;
            const Block found = *block;
            // A reverse iterator's base() lies one element further on, so only the base of the
            // next one points at the block found.
            free.blocks.erase(std::next(block).base());
            return found;
        }
    }
    return {NewMemory(size), size};
}

qsizetype StepOf(int width, QImage::Format format) {
    const qsizetype depth = QImage::toPixelFormat(format).bitsPerPixel();
    // Rows are padded to whole 4 bytes: 3 pixels of 24 bits are 72 bits, which take 12 bytes.
    return (width * depth + 31) / 32 * 4;
}

}  // namespace

QImage TakeImage(const QSize& size, QImage::Format format) {
    const qsizetype step = StepOf(size.width(), format);
    const size_t bytes = static_cast<size_t>(step) * size.height();
    if (bytes < kSmall) return QImage(size, format);
    const Block block = Take(bytes);
    if (!block.memory) return {};
    auto* info = new Block(block);
    QImage image(static_cast<uchar*>(block.memory), size.width(), size.height(), step, format, GiveBack,
                 info);
    // A null image never calls its cleanup function, so the block is returned here.
    if (image.isNull()) GiveBack(info);
    return image;
}

void PrepareImage(const QSize& size, QImage::Format format, int count) {
    const size_t bytes = static_cast<size_t>(StepOf(size.width(), format)) * size.height();
    if (bytes < kSmall) return;
    {
        Free& free = FreeBlocks();
        std::lock_guard lock(free.mutex);
        const auto fits = [bytes](const Block& block) { return Fits(block, bytes); };
        // Only what is lacking gets made: if two are wanted and one free block fits, one job is
        // started.
        count -= static_cast<int>(std::count_if(free.blocks.begin(), free.blocks.end(), fits));
    }
    for (; count > 0; --count)
        Workers::Common().TryStart([bytes] {
            // It is a comfort, and must leave room for what is needed.
            if (!IsMemoryLeft(4.0 * bytes)) return;
            const Block block{NewMemory(bytes), bytes};
            if (!block.memory) return;
            // Touching every page now spares the later writer that cost.
            std::memset(block.memory, 0, bytes);
            Keep(block);
        });
}

void DropSpareImages() {
    {
        Free& free = FreeBlocks();
        std::lock_guard lock(free.mutex);
        for (const Block& block : free.blocks) std::free(block.memory);
        free.blocks.clear();
    }
#ifdef __GLIBC__
    malloc_trim(0);  // the C library keeps what was freed, in blocks of up to 32 MB
#endif
}

void KeepSpareImages(bool keep) {
    {
        Free& free = FreeBlocks();
        std::lock_guard lock(free.mutex);
        free.most = keep ? kMostKept : 0;
    }
    // The limit is already 0 here, so a block that comes back meanwhile is freed at once. The lock
    // has to be released first, because DropSpareImages takes the same mutex.
    if (!keep) DropSpareImages();
}
