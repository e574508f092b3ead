#include "core/file/decoder_process.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <QElapsedTimer>
#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include "core/base/folders.h"
#include "core/base/memory.h"
#include "core/base/work.h"
#include "core/base/workers.h"
#include "core/color/icc_transform.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

// The helper starts with two open files, a line and shared memory, and waits on the line for its order and
// the picture's file. The pixels go band by band through a few slots of that memory into a picture of the
// program's own, and the profile lies behind the slots. A whole picture in shared memory would have small
// pages, and touching those in both processes costs more than decoding a JPEG. Nothing that the helper says
// is believed.

namespace {

enum Argument { kLine = 1, kMemory, kArguments };

struct Order {
    char extension[16] = {};
    int how = DecodeRequest::Whole;
    int withinWidth = 0, withinHeight = 0;
    int withProfile = 0;
};

// An order as it travels, with one open file.
struct Letter {
    Letter() = default;
    Q_DISABLE_COPY_MOVE(Letter)

    Order order;
    alignas(cmsghdr) char enclosure[CMSG_SPACE(sizeof(int))] = {};
    iovec text{&order, sizeof order};
    msghdr message{
        .msg_iov = &text, .msg_iovlen = 1, .msg_control = enclosure, .msg_controllen = sizeof enclosure};
};

constexpr int kSlots = 4;
constexpr qint64 kSlotBytes = 256 << 10, kAllSlotBytes = kSlots * kSlotBytes;
static_assert(kSlotBytes >= kMaxPictureSide * qint64(sizeof(QRgb)));

int RowsInSlot(const QSize& size) {
    return int(kSlotBytes / (sizeof(QRgb) * size.width()));
}

struct Report {
    enum Kind : int {
        Failed,
        Ahead,   // what the file announces
        Trying,  // the helper is busy with the profile until its next report
        Tried,
        Picture,  // begins, or begins again
        Band,     // lies in the next slot; answered by one byte when that is free again
        Done
    };

    int kind = Failed;
    int width = 0, height = 0;  // of the file, but for Picture
    int dotsPerMeterX = 0, dotsPerMeterY = 0;
    int bitsPerPixel = 0;
    int isCmyk = 0;
    int hasDamagedProfile = 0;
    int isCutOff = 0;
    int hasMorePages = 0;
    int profileBytes = 0;
    int isLight = 0;
    qint64 pixelsAhead = 0;
    char reason[256] = {};
};

// What a sound file can need. Time is that of the processors: a busy machine damages no file.
struct Allowance {
    static constexpr int kMillisecondsForProfile = 1000;
#ifdef __SANITIZE_ADDRESS__
    static constexpr int kSlowness = 5;  // of a helper whose every access is watched
#else
    static constexpr int kSlowness = 1;
#endif

    qint64 fileBytes = 0;
    qint64 pixels = 0;
    bool isLight = false;
    bool hasProfile = false;

    // Even a picture of one colour takes some bytes for every million pixels.
    bool IsBelievable(const QSize& size) const {
        const qint64 most = std::min<qint64>(50'000'000 + 250'000 * fileBytes, kMaxPictureArea);
        return pixels >= 0 && pixels <= most &&
               (size.isEmpty() ||
                (IsPictureSize(size.width(), size.height()) && qint64(size.width()) * size.height() <= most));
    }
    qint64 Milliseconds() const {
        return 1000 + kSlowness * (fileBytes / 500 + pixels / (isLight ? 500 : 3000)) +
               (hasProfile ? kMillisecondsForProfile : 0);
    }
    qint64 Memory() const {
        return (256 << 20) + 4 * fileBytes + 64 * pixels;
    }
    // For a helper that waits instead of working.
    qint64 MillisecondsOnTheClock() const {
        return 20 * Milliseconds();
    }
};

class Descriptor {
  public:
    explicit Descriptor(int number = -1) : m_number(number) {}
    ~Descriptor() { Reset(); }
    Q_DISABLE_COPY_MOVE(Descriptor)

    operator int() const { return m_number; }
    void Reset(int number = -1) {
        if (m_number >= 0) close(m_number);
        m_number = number;
    }

  private:
    int m_number;
};

// The running helper, for one file. It ends with this object, or with the thread that made it.
class Helper {
  public:
    explicit Helper(const QString& program)
        : m_memory(memfd_create("picture", MFD_CLOEXEC | MFD_ALLOW_SEALING)) {
        int ends[2];
        if (m_memory < 0 || socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0) return;
        m_line.Reset(ends[0]);
        const Descriptor itsEnd(ends[1]);  // not kept here, so that the line ends when the helper does
        QByteArray words[kArguments] = {QFile::encodeName(program), QByteArray::number(itsEnd),
                                        QByteArray::number(m_memory)};
        std::vector<char*> arguments;
        for (QByteArray& word : words) arguments.push_back(word.data());
        arguments.push_back(nullptr);
        // Large pages for the bitmaps that the libraries take for themselves.
        char largePages[] = "GLIBC_TUNABLES=glibc.malloc.hugetlb=1";
        std::vector<char*> environment;
        for (char** entry = environ; *entry; ++entry) environment.push_back(*entry);
        environment.insert(environment.end(), {largePages, nullptr});

        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        for (const int kept : {int(itsEnd), int(m_memory)})
            posix_spawn_file_actions_adddup2(&actions, kept, kept);
        if (posix_spawn(&m_id, arguments[0], &actions, nullptr, arguments.data(), environment.data()) != 0)
            m_id = 0;
        posix_spawn_file_actions_destroy(&actions);
    }
    ~Helper() {
        Kill();
        while (m_id > 0 && waitpid(m_id, nullptr, 0) < 0 && errno == EINTR) continue;
    }
    Q_DISABLE_COPY_MOVE(Helper)

    // False when it has not started, or is dead already.
    bool Ask(int file, const DecodeRequest& request, bool withProfile) const {
        Letter letter;
        letter.order = {{}, request.how, request.within.width(), request.within.height(), withProfile};
        qstrncpy(letter.order.extension, request.extension.toUtf8().constData(),
                 sizeof letter.order.extension);
        cmsghdr* enclosed = CMSG_FIRSTHDR(&letter.message);
        enclosed->cmsg_len = CMSG_LEN(sizeof file);
        enclosed->cmsg_level = SOL_SOCKET;
        enclosed->cmsg_type = SCM_RIGHTS;
        std::memcpy(CMSG_DATA(enclosed), &file, sizeof file);
        return m_id > 0 && sendmsg(m_line, &letter.message, MSG_NOSIGNAL) == sizeof(Order);
    }

    void Kill() const {
        if (m_id > 0) kill(m_id, SIGKILL);
    }

    int Line() const { return m_line; }
    int SharedMemory() const { return m_memory; }

    qint64 Milliseconds() const {
        clockid_t clock;
        timespec time;
        if (clock_getcpuclockid(m_id, &clock) != 0 || clock_gettime(clock, &time) != 0) return 0;
        return time.tv_sec * 1000 + time.tv_nsec / 1'000'000;
    }

    // What it has touched. A limit on addresses would also count what threads and sanitizers only reserve.
    qint64 Memory() const {
        QFile file(u"/proc/%1/statm"_s.arg(m_id));
        if (!file.open(QIODevice::ReadOnly)) return 0;
        return file.readLine().split(' ').value(1).toLongLong() * sysconf(_SC_PAGESIZE);
    }

  private:
    const Descriptor m_memory;
    Descriptor m_line;
    pid_t m_id = 0;
};

QString HelperPath() {
    return DataPath(u"vemo_decoder"_s);
}

// The helper that is started ahead, while there is a DecoderInWaiting.
class Reserve {
  public:
    static Reserve& Get() {
        static Reserve* const reserve = new Reserve;
        return *reserve;
    }

    void Want(bool wanted) {
        m_isWanted = wanted;
        Take();
        Renew();
    }

    std::shared_ptr<Helper> Take() {
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_helper, nullptr);
    }

    // Nobody waits for the end of the `used` one either. The common threads outlive any helper.
    void Renew(std::shared_ptr<Helper> used = {}) {
        if (used) used->Kill();
        if (!m_isWanted) return;
        Workers::Common().TryStart([this, used = std::move(used)] {
            const std::lock_guard lock(m_mutex);
            if (m_isWanted && !m_helper)
                (void)WhileMemoryLasts([this] { m_helper = std::make_shared<Helper>(HelperPath()); });
        });
    }

  private:
    std::atomic<bool> m_isWanted = false;
    std::mutex m_mutex;
    std::shared_ptr<Helper> m_helper;
};

uchar* MappedSlots(int memory, int access) {
    void* start = mmap(nullptr, kAllSlotBytes, access, MAP_SHARED, memory, 0);
    return start == MAP_FAILED ? nullptr : static_cast<uchar*>(start);
}

// The program's end of line and shared memory.
class Receiver {
  public:
    Receiver(const Helper& helper, qint64 fileBytes, const DecodeRequest& request)
        : m_helper(helper),
          m_line(helper.Line()),
          m_memory(helper.SharedMemory()),
          m_request(request),
          m_allowance{fileBytes} {
        m_clock.start();
    }
    ~Receiver() {
        if (m_slots) munmap(m_slots, kAllSlotBytes);
    }
    Q_DISABLE_COPY_MOVE(Receiver)

    Result<LoadedPicture> Receive() {
        constexpr int kGlance = 10;  // milliseconds
        for (qint64 nextGlance = kGlance;;) {
            StopIfGivenUp();
            if (ReportComes(kGlance)) {
                Report report;
                if (read(m_line, &report, sizeof report) != sizeof report) return DamagedFile();
                m_endOfTrial.reset();
                if (report.kind == Report::Done) return Finish(report);
                if (const Status status = Hear(report); !status) return status;
            }
            if (m_clock.elapsed() < nextGlance) continue;
            if (const Status status = Glance(); !status) return status;
            nextGlance = m_clock.elapsed() + kGlance;
        }
    }

    bool EndedInProfile() const { return m_endOfTrial.has_value(); }

  private:
    bool ReportComes(int milliseconds) const {
        // Woken by the helper for every band, this thread would be drawn to its processor and take turns with
        // it.
        constexpr int kNap = 100;  // microseconds
        pollfd wanted{m_line, POLLIN, 0};
        if (m_bandsDone > 0 && poll(&wanted, 1, 0) == 0) usleep(kNap);
        return poll(&wanted, 1, milliseconds) > 0;
    }

    Status Glance() const {
        const qint64 memory = m_helper.Memory();
        if (memory > m_allowance.Memory() ||
            m_helper.Milliseconds() > m_endOfTrial.value_or(m_allowance.Milliseconds()) ||
            m_clock.hasExpired(m_allowance.MillisecondsOnTheClock()))
            return DamagedFile();
        const qint64 received = m_rowsDone * m_picture.bytesPerLine();
        return m_available > 0 && memory + received > m_available ? NoMemoryToOpen() : Status();
    }

    Status Hear(const Report& report) {
        switch (report.kind) {
            case Report::Ahead:
                m_announced = QSize(report.width, report.height);
                m_allowance.pixels = report.pixelsAhead;
                m_allowance.isLight = report.isLight != 0;
                return m_allowance.IsBelievable(m_announced) ? Status() : DamagedFile();
            case Report::Trying:
                m_endOfTrial = m_helper.Milliseconds() + Allowance::kMillisecondsForProfile;
                return {};
            case Report::Tried:
                m_allowance.hasProfile = true;
                return {};
            case Report::Picture:
                return BeginPicture(report);
            case Report::Band:
                return TakeBand();
            default: {
                const QString reason =
                    QString::fromUtf8(report.reason, qstrnlen(report.reason, sizeof report.reason));
                return reason.isEmpty() ? DamagedFile() : Status::Failed(reason);
            }
        }
    }

    // Standing upright may have turned it.
    bool IsAnnounced(const QSize& size) const {
        return IsPictureSize(size.width(), size.height()) &&
               (size == m_announced || size == m_announced.transposed());
    }

    bool IsWanted(const QSize& size) const {
        if (m_request.how == DecodeRequest::Whole) return IsAnnounced(size);
        const auto fits = [&size](const QSize& room) { return size.boundedTo(room) == size; };
        return !size.isEmpty() && fits(m_request.within.expandedTo({1, 1})) &&
               (fits(m_announced) || fits(m_announced.transposed()));
    }

    Status BeginPicture(const Report& report) {
        const QSize size(report.width, report.height);
        struct stat facts;
        if (!IsWanted(size) || fcntl(m_memory, F_ADD_SEALS, F_SEAL_SHRINK) != 0 ||
            fstat(m_memory, &facts) != 0 || facts.st_size < kAllSlotBytes)
            return DamagedFile();
        if (!m_slots) m_slots = MappedSlots(m_memory, PROT_READ);
        m_rowsDone = m_bandsDone = 0;
        m_picture = {};  // so that the memory of a first try serves again
        m_picture = TakeImage(size, QImage::Format_ARGB32);
        if (!m_slots || m_picture.isNull()) return NoMemoryToOpen();
        if (report.dotsPerMeterX > 0) m_picture.setDotsPerMeterX(report.dotsPerMeterX);
        if (report.dotsPerMeterY > 0) m_picture.setDotsPerMeterY(report.dotsPerMeterY);
        return {};
    }

    Status TakeBand() {
        if (m_rowsDone == m_picture.height()) return DamagedFile();
        const int rows = std::min(RowsInSlot(m_picture.size()), m_picture.height() - m_rowsDone);
        std::memcpy(m_picture.scanLine(m_rowsDone), m_slots + m_bandsDone++ % kSlots * kSlotBytes,
                    rows * m_picture.bytesPerLine());
        m_rowsDone += rows;
        return send(m_line, "", 1, MSG_NOSIGNAL | MSG_DONTWAIT) == 1 ? Status() : DamagedFile();
    }

    Result<LoadedPicture> Finish(const Report& report) {
        const QSize fileSize(report.width, report.height);
        const bool isComplete = m_rowsDone == m_picture.height() && IsWanted(m_picture.size());
        if (!isComplete || !IsAnnounced(fileSize) || report.profileBytes < 0 ||
            report.profileBytes > kLargestProfile)
            return DamagedFile();
        QByteArray profile(report.profileBytes, Qt::Uninitialized);
        if (pread(m_memory, profile.data(), profile.size(), kAllSlotBytes) != profile.size())
            return DamagedFile();
        return LoadedPicture{.picture = std::move(m_picture),
                             .iccProfile = profile,
                             .isCmyk = report.isCmyk != 0,
                             .bitsPerPixel = report.bitsPerPixel,
                             .fileSize = fileSize,
                             .hasDamagedProfile = report.hasDamagedProfile != 0,
                             .isCutOff = report.isCutOff != 0,
                             .hasMorePages = report.hasMorePages != 0};
    }

    const Helper& m_helper;
    const int m_line, m_memory;
    const DecodeRequest& m_request;
    const qint64 m_available = qint64(AvailableMemory());
    Allowance m_allowance;
    QElapsedTimer m_clock;
    std::optional<qint64> m_endOfTrial;  // in the helper's time
    QSize m_announced;
    uchar* m_slots = nullptr;
    QImage m_picture;
    int m_rowsDone = 0, m_bandsDone = 0;
};

// The helper goes with the program, before it when memory runs out, and without a word or a trace.
void BeExpendable() {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (QFile rank(u"/proc/self/oom_score_adj"_s); rank.open(QIODevice::WriteOnly)) rank.write("1000");
    const rlimit none{0, 0};
    setrlimit(RLIMIT_CORE, &none);
    dup2(Descriptor(open("/dev/null", O_WRONLY)), STDERR_FILENO);
}

Report FailureReport(const Status& status) {
    Report report;
    qstrncpy(report.reason, status.Reason().toUtf8().constData(), sizeof report.reason);
    return report;
}

// Gives the whole large pages among these bytes back to the system.
void Forget(const void* from, const void* end) {
    constexpr uintptr_t kPage = 2 << 20;
    const uintptr_t first = (uintptr_t(from) + kPage - 1) / kPage * kPage,
                    last = uintptr_t(end) / kPage * kPage;
    if (first < last) madvise(reinterpret_cast<void*>(first), last - first, MADV_DONTNEED);
}

// The helper's end of line and shared memory.
class Sender : public DecodeHost {
  public:
    Sender(int line, int memory, bool withProfile)
        : m_line(line), m_memory(memory), m_withProfile(withProfile) {}

    void Expect(const Announcement& ahead) override {
        Tell({.kind = Report::Ahead,
              .width = ahead.size.width(),
              .height = ahead.size.height(),
              .isLight = ahead.isLight,
              .pixelsAhead = std::min(ahead.pixels, kMaxPictureArea)});
    }

    bool IsProfileUsable(const QByteArray& profile) override {
        if (!m_withProfile) return false;
        Tell({Report::Trying});
        const bool isUsable = DecodeHost::IsProfileUsable(profile);
        Tell({Report::Tried});
        return isUsable;
    }

    NextRow TakeRows(const QSize& size, const QSize& dotsPerMeter) override {
        if (!m_slots && ftruncate(m_memory, kAllSlotBytes) == 0)
            m_slots = MappedSlots(m_memory, PROT_READ | PROT_WRITE);
        if (!m_slots) return {};
        WaitForSlots(kSlots);
        Tell({Report::Picture, size.width(), size.height(), dotsPerMeter.width(), dotsPerMeter.height()});
        m_rows = 0;
        return [this, width = size.width(), rowsInSlot = RowsInSlot(size)] {
            const int band = m_rows / rowsInSlot, row = m_rows++ % rowsInSlot;
            if (band > 0 && row == 0) SendBand();
            return reinterpret_cast<QRgb*>(m_slots + band % kSlots * kSlotBytes) + row * width;
        };
    }

    void Send(const Result<LoadedPicture>& loaded) {
        const Report report = loaded ? Share(*loaded) : FailureReport(loaded.GetStatus());
        WaitForSlots(kSlots);  // an answer that is left unread would break the line before the report is read
        Tell(report);
    }

  private:
    void Tell(const Report& report) const {
        if (write(m_line, &report, sizeof report) != sizeof report) _exit(EXIT_FAILURE);
    }

    void WaitForSlots(int count) {
        for (char answer; m_freeSlots < count; ++m_freeSlots)
            if (read(m_line, &answer, 1) != 1) _exit(EXIT_FAILURE);
    }

    void SendBand() {
        Tell({Report::Band});
        --m_freeSlots;
        WaitForSlots(1);
    }

    // What has been sent is forgotten, so that a large picture is never there twice.
    bool SendRows(const QImage& picture) {
        constexpr qint64 kMostKept = 64 << 20;
        const NextRow nextRow = TakeRows(picture.size(), {picture.dotsPerMeterX(), picture.dotsPerMeterY()});
        if (!nextRow) return false;
        const ConstRows rows = ReadRows(picture);
        for (int y = 0, kept = 0; y < rows.Height(); ++y) {
            std::copy_n(rows[y], rows.Width(), nextRow());
            if ((y - kept) * picture.bytesPerLine() > kMostKept)
                Forget(rows[std::exchange(kept, y)], rows[y]);
        }
        return true;
    }

    Report Share(const LoadedPicture& loaded) {
        const QByteArray& profile = loaded.iccProfile;
        if ((!loaded.picture.isNull() && !SendRows(loaded.picture)) ||
            pwrite(m_memory, profile.constData(), profile.size(), kAllSlotBytes) != profile.size())
            return FailureReport(NoMemoryToOpen());
        if (m_rows > 0) SendBand();
        return {.kind = Report::Done,
                .width = loaded.fileSize.width(),
                .height = loaded.fileSize.height(),
                .bitsPerPixel = loaded.bitsPerPixel,
                .isCmyk = loaded.isCmyk,
                .hasDamagedProfile = loaded.hasDamagedProfile,
                .isCutOff = loaded.isCutOff,
                .hasMorePages = loaded.hasMorePages,
                .profileBytes = int(profile.size())};
    }

    const int m_line, m_memory;
    const bool m_withProfile;
    uchar* m_slots = nullptr;
    int m_freeSlots = kSlots;
    int m_rows = 0;  // that have been given a place
};

}  // namespace

DecoderInWaiting::DecoderInWaiting() {
    Reserve::Get().Want(true);
}

DecoderInWaiting::~DecoderInWaiting() {
    Reserve::Get().Want(false);
}

Result<LoadedPicture> DecodeApart(QFile& file, const DecodeRequest& request) {
    // A profile that ends the helper does not cost the picture: a second helper leaves it out.
    for (bool withProfile = true;; withProfile = false) {
        std::shared_ptr<Helper> helper = Reserve::Get().Take();
        if (!helper || !helper->Ask(file.handle(), request, withProfile)) {
            helper = std::make_shared<Helper>(HelperPath());
            if (!helper->Ask(file.handle(), request, withProfile))
                return Status::Failed(u"无法启动解码程序（%1）"_s.arg(HelperPath()));
        }
        Receiver receiver(*helper, file.size(), request);
        Result<LoadedPicture> loaded = receiver.Receive();
        Reserve::Get().Renew(std::move(helper));
        if (!withProfile || !receiver.EndedInProfile()) return loaded;
    }
}

int ServeDecoding(int argc, char** argv) {
    if (argc != kArguments) return EXIT_FAILURE;
    const int line = std::atoi(argv[kLine]);
    BeExpendable();
    Letter letter;
    if (recvmsg(line, &letter.message, 0) != sizeof(Order) || !CMSG_FIRSTHDR(&letter.message))
        return EXIT_FAILURE;
    int number;
    std::memcpy(&number, CMSG_DATA(CMSG_FIRSTHDR(&letter.message)), sizeof number);
    QFile file;
    if (!file.open(number, QIODevice::ReadOnly) || !file.seek(0)) return EXIT_FAILURE;
    const Order& order = letter.order;
    const DecodeRequest request{QString::fromUtf8(order.extension), DecodeRequest::How(order.how),
                                QSize(order.withinWidth, order.withinHeight)};
    Sender sender(line, std::atoi(argv[kMemory]), order.withProfile != 0);
    sender.Send(DecodePicture(file, request, sender));
    _exit(EXIT_SUCCESS);  // nothing is worth tidying up
}
