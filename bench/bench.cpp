/*
 * Registers rows with Google Benchmark, times each by turns with something to compare it by and
 * prints the results as a table. Group sets the title that Add puts before a row's name; Change
 * and Row both end in Add. When the library runs a row, Add's lambda collects the least times
 * through Run and leaves them in named counters, which Table reads back, judges against the limits
 * and prints. Rows share one canvas, so they must not run at the same moment.
 */
#include "bench.h"

#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <QGuiApplication>
#include <algorithm>
#include <cstdio>
#include <ctime>

#include "core/base/random.h"

namespace {

constexpr int kMostRuns = 15;
constexpr double kLongEnough = 1500;  // milliseconds for one row; it is run once at least

std::string s_group;

// In milliseconds. The time of all processors together is what rows are compared by: unlike the time that
// passes, it hardly depends on what else the machine is doing.
struct Time {
    double passed = 0;
    double processors = 0;
};

// A clock reading of 2 s and 500,000,000 ns becomes 2000 + 500 = 2500 ms. RUSAGE_CHILDREN counts
// child processes only once they have ended and been waited for, so a helper that still runs is
// not in `processors`.
Time Now() {
    const auto read = [](clockid_t clock) {
        timespec time;
        clock_gettime(clock, &time);
        return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
    };
    rusage helpers;
    getrusage(RUSAGE_CHILDREN, &helpers);
    const auto spent = [](const timeval& time) { return time.tv_sec * 1e3 + time.tv_usec / 1e3; };
    return {read(CLOCK_MONOTONIC),
            read(CLOCK_PROCESS_CPUTIME_ID) + spent(helpers.ru_utime) + spent(helpers.ru_stime)};
}

// The least of all runs.
void Run(const Work& work, Time& best) {
    const Time start = Now();
    work();
    const Time end = Now(), time{end.passed - start.passed, end.processors - start.processors};
    // A passed time of 0 means that nothing has been measured yet. The two minima are taken apart
    // and may come from different runs.
    best = best.passed == 0
               ? time
               : Time{std::min(best.passed, time.passed), std::min(best.processors, time.processors)};
}

// The picture that is changed and copied into; its memory is in use from the first copy on.
QImage& Canvas() {
    static QImage canvas = NewPicture(kWidth, kHeight);
    return canvas;
}

void Add(const std::string& name, const Most& most, const Work& work, const Work& prepare,
         const Measure& beside) {
    const auto run = [=](benchmark::State& state) {
        Time best, measure;
        for (auto _ : state) {
            // Comparison and preparation use up this time too. If one turn takes 200 ms, turns
            // begin at 0, 200 and so on up to 1400 ms, which makes 8; at 50 ms the limit of 15
            // ends the loop after 750 ms.
            const double end = Now().passed + kLongEnough;
            for (int i = 0; i < kMostRuns && (i == 0 || Now().passed < end); ++i) {
                // The comparison comes first because a copy of the photo also puts the canvas back
                // as it was; `prepare` follows it so that the work finds what was prepared.
                Run(beside.work, measure);
                if (prepare) prepare();
                Run(work, best);
            }
            state.SetIterationTime(best.passed / 1000);
        }
        // These names must match those that Table asks for, as `at` throws on a name that is not
        // there.
        state.counters["milliseconds"] = best.passed;
        state.counters["times"] =
            beside.byTheClock ? best.passed / measure.passed : best.processors / measure.processors;
        state.counters["most times"] = most.times;
        state.counters["most milliseconds"] = most.milliseconds;
        state.SetLabel(beside.name);
    };
    benchmark::RegisterBenchmark((s_group + '/' + name).c_str(), run)->UseManualTime()->Iterations(1);
}

std::string Number(double value) {
    char text[32];
    std::snprintf(text, sizeof text, value < 10 ? "%.1f" : "%.0f", value);
    return text;
}

// Chinese characters are two places wide.
std::string Padded(const std::string& text, int width) {
    // The %s of printf pads by bytes, and a Chinese character mostly takes three in UTF-8. Two
    // such characters with a width of 30 leave 30 - 4 = 26 spaces.
    for (const QChar c : QString::fromStdString(text)) width -= c.unicode() >= 0x2e80 ? 2 : 1;
    return text + std::string(std::max(0, width), ' ');
}

class Table : public benchmark::BenchmarkReporter {
  public:
    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            const std::string& whole = run.run_name.function_name;
            // Only the first slash divides, so a row's name may hold others but a group's title
            // may not.
            const size_t slash = whole.find('/');
            if (whole.substr(0, slash) != m_group) {
                m_group = whole.substr(0, slash);
                std::printf("\n%s\n", m_group.c_str());
            }
            const auto value = [&](const char* name) { return run.counters.at(name).value; };
            const double time = value("milliseconds"), times = value("times");
            const double mostTimes = value("most times"), mostTime = value("most milliseconds");
            std::string limit;
            if (mostTimes > 0) limit = "at most " + Number(mostTimes);
            if (mostTime > 0) limit = "at most " + Number(mostTime) + " ms";
            const bool isSlow = (mostTimes > 0 && times > mostTimes) || (mostTime > 0 && time > mostTime);
            std::printf("  %s %7s ms %7s x %-6s %-15s %s\n", Padded(whole.substr(slash + 1), 30).c_str(),
                        Number(time).c_str(), Number(times).c_str(), run.report_label.c_str(), limit.c_str(),
                        isSlow ? "TOO SLOW" : "");
            std::fflush(stdout);
        }
    }

  private:
    std::string m_group;
};

}  // namespace

// Numbers run from 0 to 7; `at` throws for others. The vector never grows, so the references
// handed out stay valid.
const QImage& Photo(int number) {
    static std::vector<QImage> photos(8);
    QImage& photo = photos.at(number);
    if (!photo.isNull()) return photo;
    photo = NewPicture(kWidth, kHeight);
    const Rows rows = WriteRows(photo);
    ForEachRow(kHeight, [&](int y) {
        Random random = Random(number).ForRow(y);
        for (int x = 0; x < kWidth; ++x) {
            // The parts reach at most 59 + 179 + 11 = 249, so the sum fits a channel. For photo 1
            // at x = 950, y = 0 and a period of 1900, the slope is 950 * 90 / 1900 = 45.
            const auto channel = [&](int period) {
                const int across = x * number / period, down = y * number / period;
                const int slope = (x * number % period + y * number % period) * 90 / period;
                return (across * 37 + down * 91) % 60 + slope + random.Below(12);
            };
            rows[y][x] = qRgb(channel(1900), channel(1300), channel(2300));
        }
    });
    return photo;
}

void CopyPhoto(QImage& to) {
    const ConstRows from = ReadRows(Photo());
    const Rows rows = WriteRows(to);
    ForEachRow(kHeight, [&](int y) { std::copy_n(from[y], kWidth, rows[y]); });
}

void Group(const std::string& title) {
    s_group = title;
}

void Change(const std::string& name, const Most& most, const std::function<void(QImage&)>& change) {
    // The copy that it is measured by is the one that it works on.
    Add(name, most, [=] { change(Canvas()); }, {}, {"copy", [] { CopyPhoto(Canvas()); }});
}

void Row(const std::string& name, const Most& most, const Work& work, const Work& prepare,
         const Measure& beside) {
    Add(name, most, work, prepare, beside.work ? beside : Measure{"copy", [] { CopyPhoto(Canvas()); }});
}

void Must(bool done) {
    if (!done) qFatal("what was to be timed failed");
}

int main(int argc, char** argv) {
    QGuiApplication app(argc, argv);
    // Takes the library's own options, such as --benchmark_filter, out of argv; it has to come
    // before the benchmarks are run.
    benchmark::Initialize(&argc, argv);
    AddRows();
    Table table;
    benchmark::RunSpecifiedBenchmarks(&table);
}
