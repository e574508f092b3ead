#include "core/file/decoder_process.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <QElapsedTimer>
#include <algorithm>
#include <climits>
#include <span>
#include <vector>

#include "core/base/folders.h"
#include "core/base/memory.h"
#include "core/base/work.h"
#include "core/color/icc_transform.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

// The helper is handed three open files: the picture's, a pipe for its reports, and shared memory in which it
// leaves the pixels and, behind them, the profile. Nothing that it says is believed.

namespace {

enum Argument { kFile = 1, kPipe, kMemory, kExtension, kHow, kWithinWidth, kWithinHeight, kArguments };

struct Report {
    enum Kind : int { Ahead, Done, Failed };

    int kind = Failed;
    qint64 pixelsAhead = 0;
    int width = 0, height = 0;
    int dotsPerMeterX = 0, dotsPerMeterY = 0;
    int fileWidth = 0, fileHeight = 0;
    int bitsPerPixel = 0;
    int isCmyk = 0;
    int profileBytes = 0;
    char reason[256] = {};
};
static_assert(sizeof(Report) <= PIPE_BUF, "so that it arrives in one piece");

// What a sound file can need. Time is that of the processors: a busy machine damages no file.
struct Allowance {
    qint64 fileBytes = 0;
    qint64 pixels = 0;

    // Even a picture of one colour takes some bytes for every million pixels.
    bool IsBelievable() const { return pixels >= 0 && pixels <= 50'000'000 + 250'000 * fileBytes; }
    qint64 Milliseconds() const { return 1000 + fileBytes / 500 + pixels / 3000; }
    qint64 Memory() const { return (256 << 20) + 4 * fileBytes + 64 * pixels; }
    // For a helper that waits instead of working.
    qint64 MillisecondsOnTheClock() const { return 20 * Milliseconds(); }
};

class Descriptor {
  public:
    explicit Descriptor(int number) : m_number(number) {}
    ~Descriptor() { Close(); }
    Q_DISABLE_COPY_MOVE(Descriptor)

    operator int() const { return m_number; }
    void Close() {
        if (m_number >= 0) close(std::exchange(m_number, -1));
    }

  private:
    int m_number;
};

// The running helper; it ends with this object.
class Helper {
  public:
    Helper(const QString& program, int file, int pipe, int memory, const DecodeRequest& request) {
        const auto number = [](int value) { return QByteArray::number(value); };
        QByteArray words[kArguments] = {QFile::encodeName(program),
                                        number(file),
                                        number(pipe),
                                        number(memory),
                                        request.extension.toUtf8(),
                                        number(request.how),
                                        number(request.within.width()),
                                        number(request.within.height())};
        std::vector<char*> arguments;
        for (QByteArray& word : words) arguments.push_back(word.data());
        arguments.push_back(nullptr);

        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        for (const int kept : {file, pipe, memory}) posix_spawn_file_actions_adddup2(&actions, kept, kept);
        if (posix_spawn(&m_id, arguments[0], &actions, nullptr, arguments.data(), environ) != 0) m_id = 0;
        posix_spawn_file_actions_destroy(&actions);
    }
    ~Helper() {
        if (!HasStarted()) return;
        kill(m_id, SIGKILL);
        while (waitpid(m_id, nullptr, 0) < 0 && errno == EINTR) continue;
    }
    Q_DISABLE_COPY_MOVE(Helper)

    bool HasStarted() const { return m_id > 0; }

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
    pid_t m_id = 0;
};

// Waits for the report that the picture is done.
Result<Report> Watch(const Helper& helper, int pipe, qint64 fileBytes) {
    constexpr int kGlance = 10;  // milliseconds
    const qint64 available = qint64(AvailableMemory());
    Allowance allowance{fileBytes};
    QElapsedTimer clock;
    clock.start();
    for (;;) {
        StopIfGivenUp();
        if (pollfd wanted{pipe, POLLIN, 0}; poll(&wanted, 1, kGlance) > 0) {
            Report report;
            if (read(pipe, &report, sizeof report) != sizeof report) return DamagedFile();
            if (report.kind == Report::Done) return report;
            if (report.kind != Report::Ahead) {
                const QString reason =
                    QString::fromUtf8(report.reason, qstrnlen(report.reason, sizeof report.reason));
                return reason.isEmpty() ? DamagedFile() : Status::Failed(reason);
            }
            allowance.pixels = std::min(report.pixelsAhead, kMaxPictureArea);
        }
        const qint64 memory = helper.Memory();
        if (!allowance.IsBelievable() || memory > allowance.Memory() ||
            helper.Milliseconds() > allowance.Milliseconds() ||
            clock.hasExpired(allowance.MillisecondsOnTheClock()))
            return DamagedFile();
        if (available > 0 && memory > available) return NoMemoryToOpen();
    }
}

qint64 BytesOf(const QSize& size) {
    return qint64(sizeof(QRgb)) * size.width() * size.height();
}

uchar* Mapped(int memory, const QSize& size) {
    void* start = mmap(nullptr, BytesOf(size), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_POPULATE, memory, 0);
    return start == MAP_FAILED ? nullptr : static_cast<uchar*>(start);
}

// The shared memory becomes the picture's own, without a copy.
QImage MappedPicture(int memory, const QSize& size) {
    using Mapping = std::span<uchar>;
    uchar* const start = Mapped(memory, size);
    if (!start) return {};
    const auto unmap = [](void* info) {
        const std::unique_ptr<Mapping> mapping(static_cast<Mapping*>(info));
        munmap(mapping->data(), mapping->size());
    };
    return QImage(start, size.width(), size.height(), QImage::Format_ARGB32, unmap,
                  new Mapping(start, BytesOf(size)));
}

Result<LoadedPicture> Receive(const Report& report, int memory, bool withPixels) {
    if (!IsPictureSize(report.fileWidth, report.fileHeight) || report.profileBytes < 0 ||
        report.profileBytes > kLargestProfile || (withPixels && !IsPictureSize(report.width, report.height)))
        return DamagedFile();
    const qint64 pixelBytes = withPixels ? BytesOf({report.width, report.height}) : 0;
    struct stat facts;
    if (fcntl(memory, F_ADD_SEALS, F_SEAL_SHRINK) != 0 || fstat(memory, &facts) != 0 ||
        facts.st_size != pixelBytes + report.profileBytes)
        return DamagedFile();

    LoadedPicture loaded{.isCmyk = report.isCmyk != 0,
                         .bitsPerPixel = report.bitsPerPixel,
                         .fileSize = QSize(report.fileWidth, report.fileHeight)};
    loaded.iccProfile.resize(report.profileBytes);
    if (pread(memory, loaded.iccProfile.data(), report.profileBytes, pixelBytes) != report.profileBytes)
        return DamagedFile();
    if (!withPixels) return loaded;
    loaded.picture = MappedPicture(memory, QSize(report.width, report.height));
    if (loaded.picture.isNull()) return NoMemoryToOpen();
    if (report.dotsPerMeterX > 0) loaded.picture.setDotsPerMeterX(report.dotsPerMeterX);
    if (report.dotsPerMeterY > 0) loaded.picture.setDotsPerMeterY(report.dotsPerMeterY);
    return loaded;
}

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

// The helper's end of pipe and shared memory.
class Sender : public DecodeHost {
  public:
    Sender(int pipe, int memory) : m_pipe(pipe), m_memory(memory) {}

    void Expect(qint64 pixels) override { Tell({Report::Ahead, pixels}); }

    // The first one lies in the shared memory from the start. It is never unmapped, so that its address stays
    // its own.
    QImage ResultPicture(const QSize& size) override {
        if (m_inPlace) return DecodeHost::ResultPicture(size);
        if (ftruncate(m_memory, BytesOf(size)) != 0) return {};
        m_inPlace = Mapped(m_memory, size);
        return m_inPlace ? QImage(m_inPlace, size.width(), size.height(), QImage::Format_ARGB32) : QImage();
    }

    void Send(const Result<LoadedPicture>& loaded) const {
        Tell(loaded ? Share(*loaded) : FailureReport(loaded.GetStatus()));
    }

  private:
    void Tell(const Report& report) const {
        if (write(m_pipe, &report, sizeof report) != sizeof report) _exit(EXIT_FAILURE);
    }

    bool Put(const void* bytes, qint64 count, qint64 place) const {
        for (qint64 done = 0; done < count;) {
            const qint64 more =
                pwrite(m_memory, static_cast<const char*>(bytes) + done, count - done, place + done);
            if (more <= 0) return false;
            done += more;
        }
        return true;
    }

    Report Share(const LoadedPicture& loaded) const {
        const QImage& picture = loaded.picture;
        const QByteArray profile =
            loaded.iccProfile.size() <= kLargestProfile ? loaded.iccProfile : QByteArray();
        const qint64 bytes = picture.sizeInBytes();
        if (ftruncate(m_memory, bytes + profile.size()) != 0 ||
            (picture.constBits() != m_inPlace && !Put(picture.constBits(), bytes, 0)) ||
            !Put(profile.constData(), profile.size(), bytes))
            return FailureReport(NoMemoryToOpen());
        return {.kind = Report::Done,
                .width = picture.width(),
                .height = picture.height(),
                .dotsPerMeterX = picture.dotsPerMeterX(),
                .dotsPerMeterY = picture.dotsPerMeterY(),
                .fileWidth = loaded.fileSize.width(),
                .fileHeight = loaded.fileSize.height(),
                .bitsPerPixel = loaded.bitsPerPixel,
                .isCmyk = loaded.isCmyk,
                .profileBytes = int(profile.size())};
    }

    const int m_pipe, m_memory;
    uchar* m_inPlace = nullptr;
};

}  // namespace

Result<LoadedPicture> DecodeApart(QFile& file, const DecodeRequest& request) {
    const QString program = DataPath(u"vemo_decoder"_s);
    const Status notStarted = Status::Failed(u"无法启动解码程序（%1）"_s.arg(program));
    const Descriptor memory(memfd_create("picture", MFD_CLOEXEC | MFD_ALLOW_SEALING));
    int ends[2];
    if (memory < 0 || pipe2(ends, O_CLOEXEC) != 0) return notStarted;
    const Descriptor ourEnd(ends[0]);
    Descriptor itsEnd(ends[1]);

    const Helper helper(program, file.handle(), itsEnd, memory, request);
    if (!helper.HasStarted()) return notStarted;
    itsEnd.Close();  // so that the pipe ends when the helper does
    const Result<Report> report = Watch(helper, ourEnd, file.size());
    if (!report) return report.GetStatus();
    return Receive(*report, memory, request.how != DecodeRequest::InfoOnly);
}

int ServeDecoding(int argc, char** argv) {
    const auto number = [argv](Argument which) { return QByteArray(argv[which]).toInt(); };
    QFile file;
    if (argc != kArguments || !file.open(number(kFile), QIODevice::ReadOnly) || !file.seek(0))
        return EXIT_FAILURE;
    BeExpendable();
    const DecodeRequest request{QString::fromUtf8(argv[kExtension]), DecodeRequest::How(number(kHow)),
                                QSize(number(kWithinWidth), number(kWithinHeight))};
    Sender sender(number(kPipe), number(kMemory));
    sender.Send(DecodePicture(file, request, sender));
    _exit(EXIT_SUCCESS);  // nothing is worth tidying up
}
