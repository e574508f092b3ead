/*
 * A small imitation of the proc and sys trees is built in a temporary folder for each case, and
 * the function is pointed at it as its root. The expected number is the smallest room that the
 * machine or a memory group leaves, in bytes.
 */
#include "core/base/memory.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <map>

namespace {

TEST(Memory, TheTightestLimitCounts) {
    using Files = std::map<std::string, std::string>;
    // The names have no leading slash because they are joined to the temporary root.
    const std::string v2 = "sys/fs/cgroup/", v1 = v2 + "memory/", own = "proc/self/cgroup";
    const struct {
        const char* what;
        Files files;
        uint64_t available;
    } cases[] = {
        {"no limit", {{own, "0::/a\n"}, {v2 + "a/memory.max", "max\n"}}, 1024000},
        {"a container's own group",
         {{own, "0::/\n"}, {v2 + "memory.max", "5000\n"}, {v2 + "memory.current", "2000\n"}},
         3000},
        {"a group further out, with files that it can drop",
         {{own, "0::/a/b\n"},
          {v2 + "a/b/memory.max", "9000\n"},
          {v2 + "a/memory.max", "5000\n"},
          {v2 + "a/memory.current", "4900\n"},
          {v2 + "a/memory.stat", "anon 4000\ninactive_file 600\nactive_file 300\n"}},
         1000},
        {"the older groups, mounted at the container's",
         {{own, "5:cpu:/\n4:memory:/box/1\n"},
          {v1 + "memory.limit_in_bytes", "5000\n"},
          {v1 + "memory.usage_in_bytes", "1000\n"}},
         4000},
        {"nothing left is not the same as not known",
         {{own, "0::/\n"}, {v2 + "memory.max", "5000\n"}, {v2 + "memory.current", "5100\n"}},
         1},
    };
    // The case is copied, since the shared meminfo file is added to it. Its 1000 kB are 1024000
    // bytes, which count when no group is tighter. In the third case the outer group leaves 5000 -
    // 4900 = 100, and 600 + 300 of droppable files make it 1000.
    for (auto [what, files, available] : cases) {
        const QTemporaryDir system;
        files["proc/meminfo"] = "MemTotal: 4000 kB\nMemAvailable:    1000 kB\n";
        for (const auto& [name, text] : files) {
            QFile file(system.filePath(QString::fromStdString(name)));
            QDir().mkpath(QFileInfo(file).path());
            ASSERT_TRUE(file.open(QIODevice::WriteOnly));
            file.write(text.c_str());
        }
        EXPECT_EQ(AvailableMemory(system.path()), available) << what;
    }
}

}  // namespace
