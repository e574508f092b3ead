/*
 * Drives scanners through the SANE library and turns their raw frames into QImages. SaneSystem
 * starts the library, lists devices and opens them; a SaneScanner owns its handle until it is
 * destroyed, which must happen before the system ends. Options are looked up by name on each call,
 * because changing one may activate or remove others. A scan starts a frame, checks its parameters
 * and reads its rows, until the last frame is in. It can be repeated for the next sheet of a
 * feeder; Finish() ends such a series, and a failing scan ends it by itself.
 */
#include <sane/sane.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <map>

#include "core/picture/picture.h"
#include "ui/devices/scanner.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// SANE_STATUS_UNSUPPORTED also ends in the default case: Set() starts from it, and Open() uses it
// when the library did not start. The text then carries SANE's own wording.
QString ReasonOf(SANE_Status status) {
    switch (status) {
        case SANE_STATUS_DEVICE_BUSY:
            return u"设备正忙，请稍后再试"_s;
        case SANE_STATUS_JAMMED:
            return u"送纸器卡纸"_s;
        case SANE_STATUS_NO_DOCS:
            return u"送纸器中没有纸张"_s;
        case SANE_STATUS_COVER_OPEN:
            return u"扫描仪盖板没有合上"_s;
        case SANE_STATUS_NO_MEM:
            return u"内存不够，扫描没有完成"_s;
        case SANE_STATUS_ACCESS_DENIED:
            return u"没有使用该设备的权限"_s;
        case SANE_STATUS_INVAL:
            return u"找不到该设备，请检查连接和电源"_s;
        default:
            return u"设备没有响应（%1）"_s.arg(QString::fromLatin1(sane_strstatus(status)));
    }
}

// The options that every scanner calls by these names, in the order of ScanSetting::Name.
constexpr std::array kNames = {"source", "mode", "resolution", "brightness", "contrast",
                               "tl-x",   "tl-y", "br-x",       "br-y"};

// Devices speak English; these are the words that most of them use.
QString Translated(const QString& word) {
    static const std::map<QString, QString> words = {
        {u"Color"_s, u"彩色"_s},
        {u"Gray"_s, u"灰度"_s},
        {u"Grayscale"_s, u"灰度"_s},
        {u"Lineart"_s, u"黑白"_s},
        {u"Binary"_s, u"黑白"_s},
        {u"Halftone"_s, u"半色调"_s},
        {u"Flatbed"_s, u"平板"_s},
        {u"ADF"_s, u"自动送纸器"_s},
        {u"Automatic Document Feeder"_s, u"自动送纸器"_s},
        {u"ADF Front"_s, u"自动送纸器（正面）"_s},
        {u"ADF Back"_s, u"自动送纸器（背面）"_s},
        {u"ADF Duplex"_s, u"自动送纸器（双面）"_s},
    };
    // An unknown word is shown as the device wrote it. Translations are for display only: Set()
    // gets a row number and sends the device's own word.
    const auto found = words.find(word);
    return found == words.end() ? word : found->second;
}

QString UnitOf(SANE_Unit unit) {
    switch (unit) {
        case SANE_UNIT_MM:
            return u"毫米"_s;
        case SANE_UNIT_PIXEL:
            return u"像素"_s;
        case SANE_UNIT_DPI:
            return u"dpi"_s;
        case SANE_UNIT_PERCENT:
            return u"%"_s;
        default:
            return {};
    }
}

class SaneScanner : public Scanner {
  public:
    explicit SaneScanner(SANE_Handle handle) : m_handle(handle) {
        // Pictures have 8 bits a channel; there is no use in more, and 1 bit is for the black-and-white mode.
        ForEachOption("depth", [this](SANE_Int option, const SANE_Option_Descriptor& about) {
            // Only a single word fits the variable passed below. The status is not looked at,
            // since PutLine() can convert 1, 8 and 16 bits, whichever the device ends up sending.
            if (about.type != SANE_TYPE_INT || about.size != sizeof(SANE_Word)) return;
            SANE_Word depth = 8;
            sane_control_option(m_handle, option, SANE_ACTION_SET_VALUE, &depth, nullptr);
        });
    }
    ~SaneScanner() override {
        // Ends a scan that may still be under way before its handle is closed.
        sane_cancel(m_handle);
        sane_close(m_handle);
    }

    std::vector<ScanSetting> Settings() const override {
        std::vector<ScanSetting> settings;
        for (size_t name = 0; name < kNames.size(); ++name)
            ForEachOption(kNames[name], [&](SANE_Int option, const SANE_Option_Descriptor& about) {
                ScanSetting setting{static_cast<ScanSetting::Name>(name)};
                // Options that Read() cannot express as a list or a range are left out.
                if (Read(option, about, setting)) settings.push_back(setting);
            });
        return settings;
    }

    Status Set(ScanSetting::Name name, double value) override {
        // This remains when the device has no active and settable option of that name, so the call
        // fails.
        SANE_Status status = SANE_STATUS_UNSUPPORTED;
        ForEachOption(kNames[name], [&](SANE_Int option, const SANE_Option_Descriptor& about) {
            // Zeroed and at least one word long: a number fits, and a text, cut to one byte less
            // than the buffer, still ends in a null.
            std::vector<char> bytes(std::max<size_t>(about.size, sizeof(SANE_Word)));
            if (about.type == SANE_TYPE_STRING) {
                const QByteArray text = Words(about).value(static_cast<int>(value)).toUtf8();
                std::memcpy(bytes.data(), text.constData(), std::min<size_t>(text.size(), bytes.size() - 1));
            } else {
                // For a list the value is a row, as Read() reports it: row 2 of 75, 150, 300
                // becomes 300. A row outside the list becomes 0.
                if (about.constraint_type == SANE_CONSTRAINT_WORD_LIST)
                    value = Numbers(about).value(static_cast<int>(value));
                // SANE's fixed-point numbers have 16 fraction bits, so 1.5 goes out as 98304.
                const SANE_Word word =
                    about.type == SANE_TYPE_FIXED ? SANE_FIX(value) : static_cast<SANE_Word>(value);
                std::memcpy(bytes.data(), &word, sizeof word);
            }
            status = sane_control_option(m_handle, option, SANE_ACTION_SET_VALUE, bytes.data(), nullptr);
        });
        return status == SANE_STATUS_GOOD ? Status() : Status::Failed(ReasonOf(status));
    }

    bool IsFed() const override {
        bool fed = false;
        ForEachOption("source", [&](SANE_Int option, const SANE_Option_Descriptor& about) {
            // The device's own word is tested, not its translation. Without a source option the
            // answer stays false.
            const QString source = Text(option, about);
            fed = source.contains(u"ADF"_s, Qt::CaseInsensitive) ||
                  source.contains(u"Feeder"_s, Qt::CaseInsensitive);
        });
        return fed;
    }

    // Gives one picture per call. Success with a null image means that the feeder ran empty after
    // at least one sheet. The picture lives across the loop, so that separate colour frames land
    // in the same pixels.
    Result<QImage> Scan(const std::function<bool(int)>& progress) override {
        QImage picture;
        SANE_Parameters about{};
        // Some devices send red, green and blue one after the other.
        do {
            if (const SANE_Status status = sane_start(m_handle); status != SANE_STATUS_GOOD) {
                // This must be worked out before Finish(), which sets m_taken to 0. An empty
                // feeder is an error at the first sheet and the normal end after it.
                const bool isLast = status == SANE_STATUS_NO_DOCS && m_taken > 0;
                Finish();
                if (isLast) return QImage();
                return Result<QImage>::Failed(ReasonOf(status));
            }
            if (const SANE_Status status = sane_get_parameters(m_handle, &about); status != SANE_STATUS_GOOD)
                return Stop(ReasonOf(status));
            const qint64 samples = about.format == SANE_FRAME_RGB ? 3 : 1;
            // Bits are rounded up to whole bytes: 2550 pixels need 319 bytes at 1 bit, and 7650 as
            // RGB with 8 bits. With shorter lines PutLine() would read past the buffer. The number
            // of lines may be -1 for an unknown length, hence the max below.
            const qint64 needed = (about.pixels_per_line * samples * about.depth + 7) / 8;
            if (!IsPictureSize(about.pixels_per_line, std::max(1, about.lines)) ||
                about.bytes_per_line < needed || (about.depth != 1 && about.depth != 8 && about.depth != 16))
                return Stop(u"设备给出的图像格式不受支持"_s);
            if (const QString reason = ReadFrame(about, picture, progress); !reason.isNull())
                return Stop(reason);
        } while (!about.last_frame);
        ++m_taken;
        if (picture.isNull()) return Stop(u"设备没有给出图像"_s);
        return picture;
    }

    void Finish() override {
        m_taken = 0;
        sane_cancel(m_handle);
    }

  private:
    Result<QImage> Stop(const QString& reason) {
        Finish();
        return Result<QImage>::Failed(reason);
    }

    // Calls `use` at most once, for the first option of this name that is active and settable.
    // Option 0 holds the number of options, so the search starts at 1; a null descriptor ends it.
    template <class Use>
    void ForEachOption(const char* name, Use&& use) const {
        for (SANE_Int i = 1; const SANE_Option_Descriptor* about = sane_get_option_descriptor(m_handle, i);
             ++i)
            if (about->name && std::strcmp(about->name, name) == 0 && SANE_OPTION_IS_ACTIVE(about->cap) &&
                SANE_OPTION_IS_SETTABLE(about->cap)) {
                use(i, *about);
                return;
            }
    }

    static QStringList Words(const SANE_Option_Descriptor& about) {
        QStringList words;
        // The list ends with a null pointer. Any other constraint gives no words, which makes
        // Read() reject the option.
        if (about.constraint_type == SANE_CONSTRAINT_STRING_LIST)
            for (const SANE_String_Const* word = about.constraint.string_list; *word; ++word)
                words.append(QString::fromUtf8(*word));
        return words;
    }
    // Needs a word-list constraint, which the callers check. Element 0 holds the count: 3, 75,
    // 150, 300 gives three numbers.
    static QList<double> Numbers(const SANE_Option_Descriptor& about) {
        QList<double> numbers;
        for (SANE_Word i = 1; i <= about.constraint.word_list[0]; ++i) {
            const SANE_Word word = about.constraint.word_list[i];
            numbers.append(about.type == SANE_TYPE_FIXED ? SANE_UNFIX(word) : word);
        }
        return numbers;
    }

    QString Text(SANE_Int option, const SANE_Option_Descriptor& about) const {
        if (about.type != SANE_TYPE_STRING || about.size <= 0) return {};
        // One byte more than the option's size, so the text is terminated even if the device fills
        // all of it.
        std::vector<char> bytes(static_cast<size_t>(about.size) + 1);
        if (sane_control_option(m_handle, option, SANE_ACTION_GET_VALUE, bytes.data(), nullptr) !=
            SANE_STATUS_GOOD)
            return {};
        return QString::fromUtf8(bytes.data());
    }

    // Fills in the present value and the choices. For lists the value becomes the row of the
    // current entry, or 0 if the list lacks it; for ranges it is the number itself. False means
    // there is nothing to choose: an empty list, a range whose low end is not below its high end,
    // no constraint, or a value that cannot be read.
    bool Read(SANE_Int option, const SANE_Option_Descriptor& about, ScanSetting& setting) const {
        setting.unit = UnitOf(about.unit);
        if (about.type == SANE_TYPE_STRING) {
            const QStringList words = Words(about);
            for (const QString& word : words) setting.items.append(Translated(word));
            setting.value = std::max<qsizetype>(0, words.indexOf(Text(option, about)));
            return !words.isEmpty();
        }
        if ((about.type != SANE_TYPE_INT && about.type != SANE_TYPE_FIXED) || about.size != sizeof(SANE_Word))
            return false;
        SANE_Word word = 0;
        if (sane_control_option(m_handle, option, SANE_ACTION_GET_VALUE, &word, nullptr) != SANE_STATUS_GOOD)
            return false;
        const auto number = [&](SANE_Word w) { return about.type == SANE_TYPE_FIXED ? SANE_UNFIX(w) : w; };
        setting.value = number(word);
        if (about.constraint_type == SANE_CONSTRAINT_RANGE) {
            setting.low = number(about.constraint.range->min);
            setting.high = number(about.constraint.range->max);
            return setting.low < setting.high;
        }
        if (about.constraint_type != SANE_CONSTRAINT_WORD_LIST) return false;
        const QList<double> numbers = Numbers(about);
        for (const double n : numbers) setting.items.append(QString::number(n));
        setting.value = std::max<qsizetype>(0, numbers.indexOf(setting.value));
        return !numbers.isEmpty();
    }

    // Reads the rows of one frame into the picture. Null when all went well.
    QString ReadFrame(const SANE_Parameters& about, QImage& picture,
                      const std::function<bool(int)>& progress) {
        std::vector<SANE_Byte> line(about.bytes_per_line);
        size_t filled = 0;
        int y = 0;
        // No percentage is -2, so the first read always reports, even when the length is unknown
        // and the percentage is -1.
        int told = -2;
        for (;;) {
            SANE_Int got = 0;
            const SANE_Status status =
                sane_read(m_handle, line.data() + filled, static_cast<SANE_Int>(line.size() - filled), &got);
            if (status == SANE_STATUS_EOF) break;
            if (status != SANE_STATUS_GOOD) return ReasonOf(status);
            // A read may bring only part of a row, say 4000 of 7650 bytes and then the other 3650.
            // The row is used once it is full.
            filled += got;
            const int percent =
                about.lines > 0 ? std::min(100, static_cast<int>(100LL * y / about.lines)) : -1;
            // Reads that bring nothing report too, so that a scan can be cancelled while the
            // device is still waiting.
            if (percent != told || got == 0) {
                if (!progress(told = percent)) return u"扫描已经取消"_s;
            }
            if (filled < line.size()) continue;
            filled = 0;
            // Rows that an earlier colour frame made are reused; the picture grows only past them.
            if (y >= picture.height() && !Grow(about, picture, y)) return u"内存不够，扫描没有完成"_s;
            PutLine(about, line.data(), reinterpret_cast<QRgb*>(picture.scanLine(y)));
            ++y;
        }
        // What the device promised and did not send is no part of the picture.
        if (y > 0 && y < picture.height() && about.last_frame)
            picture = picture.copy(0, 0, picture.width(), y);
        return {};
    }

    // Hand-held devices do not know beforehand how long the picture will be.
    static bool Grow(const SANE_Parameters& about, QImage& picture, int rows) {
        // The first call takes the announced length, but at least 512 rows; after that the height
        // doubles, 512, 1024, 2048. ReadFrame() cuts off the surplus after the last frame.
        const int height = std::max(about.lines, rows == 0 ? 512 : rows * 2);
        if (!IsPictureSize(about.pixels_per_line, height)) return false;
        QImage larger = NewPicture(about.pixels_per_line, height, qRgb(255, 255, 255));
        if (larger.isNull()) return false;
        for (int y = 0; y < rows; ++y)
            std::memcpy(larger.scanLine(y), picture.constScanLine(y), picture.width() * 4);
        picture = larger;
        return true;
    }

    static void PutLine(const SANE_Parameters& about, const SANE_Byte* line, QRgb* to) {
        const auto sample = [&](int i) -> int {
            if (about.depth == 8) return line[i];
            // Eight pixels share a byte, the leftmost in the highest bit, and a set bit is black.
            // Sample 10 is in byte 1, shifted right by 5.
            if (about.depth == 1) return (line[i / 8] >> (7 - i % 8)) & 1 ? 0 : 255;
            quint16 wide;
            // Copying avoids reading a 16-bit value through a pointer that may not be aligned.
            // Only the high byte is kept: 0xABCD becomes 0xAB.
            std::memcpy(&wide, line + 2 * i, 2);
            return wide >> 8;
        };
        for (int x = 0; x < about.pixels_per_line; ++x) {
            switch (about.format) {
                case SANE_FRAME_RGB:
                    to[x] = qRgb(sample(3 * x), sample(3 * x + 1), sample(3 * x + 2));
                    break;
                case SANE_FRAME_RED:
                    // A single-colour frame replaces its own channel and leaves the other two as
                    // earlier frames set them. This is why the rows must survive from frame to
                    // frame.
                    to[x] = (to[x] & 0xff00ffff) | sample(x) << 16;
                    break;
                case SANE_FRAME_GREEN:
                    to[x] = (to[x] & 0xffff00ff) | sample(x) << 8;
                    break;
                case SANE_FRAME_BLUE:
                    to[x] = (to[x] & 0xffffff00) | sample(x);
                    break;
                default:
                    to[x] = qRgb(sample(x), sample(x), sample(x));
            }
        }
    }

    SANE_Handle m_handle;
    int m_taken = 0;  // pictures since the last Finish
};

class SaneSystem : public ScanSystem {
  public:
    SaneSystem() { m_works = sane_init(nullptr, nullptr) == SANE_STATUS_GOOD; }
    ~SaneSystem() override {
        if (m_works) sane_exit();
    }

    std::vector<ScanDevice> Devices() override {
        std::vector<ScanDevice> devices;
        const SANE_Device** list = nullptr;
        // SANE_FALSE asks for devices on the network as well. The list belongs to SANE and ends
        // with a null, so its texts are copied into the result.
        if (!m_works || sane_get_devices(&list, SANE_FALSE) != SANE_STATUS_GOOD || !list) return devices;
        for (; *list; ++list)
            devices.push_back(
                {QString::fromUtf8((*list)->name),
                 u"%1 %2"_s.arg(QString::fromUtf8((*list)->vendor), QString::fromUtf8((*list)->model))});
        return devices;
    }

    Result<std::unique_ptr<Scanner>> Open(const QString& id) override {
        SANE_Handle handle = nullptr;
        const SANE_Status status =
            m_works ? sane_open(id.toUtf8().constData(), &handle) : SANE_STATUS_UNSUPPORTED;
        if (status != SANE_STATUS_GOOD) return Status::Failed(ReasonOf(status));
        return std::unique_ptr<Scanner>(std::make_unique<SaneScanner>(handle));
    }

  private:
    bool m_works = false;
};

}  // namespace

std::unique_ptr<ScanSystem> ScanSystem::Make() {
    return std::make_unique<SaneSystem>();
}
