#include "core/base/memory.h"

#include <malloc.h>
#include <sys/resource.h>

#include <QFile>
#include <algorithm>
#include <optional>

using namespace Qt::Literals::StringLiterals;

namespace {

QByteArrayList LinesOf(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll().split('\n') : QByteArrayList();
}

// The number after `name` in the first line that begins with it.
std::optional<qint64> NumberIn(const QString& path, const QByteArray& name = {}) {
    for (const QByteArray& line : LinesOf(path)) {
        if (!line.startsWith(name)) continue;
        bool isNumber = false;
        const qint64 number = line.mid(name.size()).simplified().split(' ').first().toLongLong(&isNumber);
        return isNumber ? std::optional(number) : std::nullopt;
    }
    return {};
}

// The files of the two versions of control groups.
struct GroupFiles {
    QString root, limit, usage;
    QByteArrayList cache;  // lines of memory.stat: counted as used, but given up when memory is wanted
};
const GroupFiles kUnified{
    u"/sys/fs/cgroup"_s, u"/memory.max"_s, u"/memory.current"_s, {"active_file ", "inactive_file "}};
const GroupFiles kSeparate{u"/sys/fs/cgroup/memory"_s,
                           u"/memory.limit_in_bytes"_s,
                           u"/memory.usage_in_bytes"_s,
                           {"total_active_file ", "total_inactive_file "}};

// What is left of `room` under the limits of the process's control group and of those around it.
qint64 RoomInGroups(const QString& system, qint64 room) {
    for (const QByteArray& line : LinesOf(system + u"/proc/self/cgroup"_s)) {
        const QString entry = QFile::decodeName(line), controllers = entry.section(u':', 1, 1);
        if (entry.isEmpty() || !(controllers.isEmpty() || controllers.split(u',').contains(u"memory")))
            continue;
        const GroupFiles& files = controllers.isEmpty() ? kUnified : kSeparate;
        // A container may see its own group at the root, whatever the path says.
        for (QString group = entry.section(u':', 2);; group.truncate(group.lastIndexOf(u'/'))) {
            const QString folder = system + files.root + group;
            if (const auto limit = NumberIn(folder + files.limit)) {
                qint64 left = *limit - NumberIn(folder + files.usage).value_or(0);
                for (const QByteArray& name : files.cache)
                    if (left < room) left += NumberIn(folder + u"/memory.stat"_s, name).value_or(0);
                room = std::min(room, left);
            }
            if (group.isEmpty()) break;
        }
    }
    return room;
}

std::optional<qint64> AddressLimit() {
    rlimit limit;
    if (getrlimit(RLIMIT_AS, &limit) != 0 || limit.rlim_cur == RLIM_INFINITY) return {};
    return static_cast<qint64>(limit.rlim_cur);
}

}  // namespace

uint64_t AvailableMemory(const QString& system) {
    constexpr int kKilobyte = 1024;
    const auto free = NumberIn(system + u"/proc/meminfo"_s, "MemAvailable:");
    if (!free) return 0;
    qint64 room = RoomInGroups(system, *free * kKilobyte);
    if (const auto limit = AddressLimit())
        room = std::min(
            room, *limit - NumberIn(system + u"/proc/self/status"_s, "VmSize:").value_or(0) * kKilobyte);
    return std::max<qint64>(1, room);
}

bool IsMemoryLeft(double bytes) {
    const uint64_t available = AvailableMemory();
    return available == 0 || bytes <= available;
}

void SpareAddresses() {
#ifdef M_ARENA_MAX
    if (AddressLimit()) mallopt(M_ARENA_MAX, 1);
#endif
}
