#pragma once

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <QFile>

// What this process takes, in bytes: addresses, and memory of the system.
enum class Takes { Addresses, Memory };
inline qint64 BytesTaken(Takes what) {
    QFile pages(QStringLiteral("/proc/self/statm"));
    EXPECT_TRUE(pages.open(QIODevice::ReadOnly));
    return pages.readAll().split(' ').value(static_cast<int>(what)).toLongLong() * getpagesize();
}
inline qint64 MegabytesHeld() {
    return BytesTaken(Takes::Memory) >> 20;
}

// While it lives, the process gets only so many more megabytes of addresses.
class AddressLimit {
  public:
    explicit AddressLimit(int megabytes) {
        getrlimit(RLIMIT_AS, &m_usual);
        const rlim_t most = BytesTaken(Takes::Addresses) + (qint64(megabytes) << 20);
        const rlimit tight{most, m_usual.rlim_max};
        EXPECT_EQ(setrlimit(RLIMIT_AS, &tight), 0);
    }
    ~AddressLimit() { setrlimit(RLIMIT_AS, &m_usual); }
    AddressLimit(const AddressLimit&) = delete;
    AddressLimit& operator=(const AddressLimit&) = delete;

  private:
    rlimit m_usual;
};
