/*
 * Decodes JPEG XR files through jxrlib into 32-bit pixels. The constructor takes the whole file
 * into memory and opens a decoder on it; format, size and orientation are then told from the
 * decoder's fields. Read has the library copy its rows into a buffer, from which Layout works out
 * the pixels, while amounts of light go through a FreeImage bitmap of floats. CanRead, Facts and
 * Read use the decoder without a check, so IsOpen must have said true before.
 */
#include "core/file/jxr_reader.h"

#include <QFloat16>
#include <QtEndian>
#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdlib>

#include "core/file/float_picture.h"
#include "core/file/free_image.h"
#include "core/picture/picture.h"

// Last, because it makes macros of common words.
#include <JXRGlue.h>
#undef min
#undef max

// Behind it: this header makes jxrlib's take the system for another, with other sizes of numbers.
#include <FreeImage.h>

namespace {

// How the bytes of a row make its pixels.
struct Layout {
    // The lookup finds the format by its GUID and fills in the rest of `info`. When it fails, or
    // for a kind of colour not named below, `colors` stays 0 and CanRead refuses the file.
    explicit Layout(const PKImageDecode& decoder) : info{&decoder.guidPixFormat} {
        if (Failed(PixelFormatLookup(&info, LOOKUP_FORWARD))) return;
        const COLORFORMAT kind = info.cfColorFormat;
        colors = kind == Y_ONLY ? 1 : kind == CF_RGB || kind == CF_RGBE ? 3 : kind == CMYK ? 4 : 0;
        hasAlpha = info.grBit & PK_pixfmtHasAlpha;
    }

    // Amounts of light, which may lie beyond white.
    bool IsLight() const {
        const BITDEPTH_BITS depth = info.bdBitDepth;
        return info.cfColorFormat == CF_RGBE || depth == BD_16S || depth == BD_16F || depth == BD_32S ||
               depth == BD_32F;
    }

    // Only for formats that IsLight accepts. Fixed-point samples have 13 or 24 bits behind the
    // point, so that 8192 in 16 bits is 1.0.
    float Light(const uchar* row, int x, int channel) const {
        const uchar* pixel = row + size_t(x) * info.cbitUnit / 8;
        switch (info.bdBitDepth) {
            case BD_16S:
                return qFromUnaligned<qint16>(pixel + 2 * channel) / float(1 << 13);
            case BD_16F:
                return qFromUnaligned<qfloat16>(pixel + 2 * channel);
            case BD_32S:
                return qFromUnaligned<qint32>(pixel + 4 * channel) / float(1 << 24);
            case BD_32F:
                return qFromUnaligned<float>(pixel + 4 * channel);
            default:
                // Three mantissas share the exponent in the fourth byte: 128 with exponent 129 is
                // 128 × 2^-7 = 1.0.
                return std::ldexp(float(pixel[channel]), pixel[3] - 128 - 8);
        }
    }

    int Level(const uchar* row, int x, int channel) const {
        const uchar* pixel = row + size_t(x) * info.cbitUnit / 8;
        // Stretches a field of a few bits to 0 … 255 by its greatest value: of five bits, 31
        // becomes 255 and 16 becomes 131.
        const auto field = [](quint32 packed, int shift, int bits) {
            const quint32 most = (1 << bits) - 1;
            return int((packed >> shift & most) * 255 / most);
        };
        switch (info.bdBitDepth) {
            case BD_8:
                return pixel[info.grBit & PK_pixfmtBGR && channel < 3 ? 2 - channel : channel];
            case BD_16:
                return qFromUnaligned<quint16>(pixel + 2 * channel) >> 8;
            case BD_5:
                return field(qFromUnaligned<quint16>(pixel), 10 - 5 * channel, 5);
            case BD_565:
                return field(qFromUnaligned<quint16>(pixel), channel == 0 ? 11 : 10 - 5 * channel,
                             channel == 1 ? 6 : 5);
            case BD_10:
                return field(qFromUnaligned<quint32>(pixel), 20 - 10 * channel, 10);
            default:
                // One bit per pixel, the leftmost in the highest bit: x = 10 is bit 5 of the
                // second byte.
                return field(*pixel, 7 - x % 8, 1);
        }
    }

    QRgb Color(const uchar* row, int x, bool keepsInks) const {
        const int alpha = hasAlpha ? Level(row, x, colors) : 255;
        const auto level = [&](int channel) {
            const int value = Level(row, x, colors == 1 ? 0 : channel);
            // Takes a premultiplied alpha out again, rounded: 64 at alpha 128 gives (16320 + 64) /
            // 128 = 128. Alpha 0 would divide by zero, and a colour greater than its alpha is held
            // at 255.
            const bool divides = info.grBit & PK_pixfmtPreMul && alpha > 0;
            return divides ? std::min(255, (value * 255 + alpha / 2) / alpha) : value;
        };
        if (colors < 4) return qRgba(level(0), level(1), level(2), alpha);
        // With inks kept, the alpha byte of the pixel holds the fourth ink. Transparency has to be
        // worked into the inks first: at alpha 0 no ink is left, which is bare paper.
        const auto onPaper = [&](int i) { return level(i) * alpha / 255; };
        if (keepsInks) return qRgba(onPaper(2), onPaper(1), onPaper(0), onPaper(3));
        // What the ink lets through, dimmed by black: ink 55 and black 155 give 200 * 100 / 255 =
        // 78.
        const auto light = [&](int i) { return (255 - level(i)) * (255 - level(3)) / 255; };
        return qRgba(light(0), light(1), light(2), alpha);
    }

    PKPixelInfo info;
    int colors = 0;
    bool hasAlpha = false;
};

QImage PictureOfLight(const Layout& layout, const uchar* bytes, size_t step, const QSize& size) {
    const int channels = layout.hasAlpha ? 4 : layout.colors;
    const FREE_IMAGE_TYPE type = channels == 4 ? FIT_RGBAF : channels == 3 ? FIT_RGBF : FIT_FLOAT;
    const FreeBitmap floats(FreeImage_AllocateT(type, size.width(), size.height()));
    if (!floats) return {};
    ForEachRow(size.height(), [&](int y) {
        // FreeImage counts its rows from the bottom, the decoded bytes from the top.
        auto* to = reinterpret_cast<float*>(FreeImage_GetScanLine(floats.get(), size.height() - 1 - y));
        for (int x = 0; x < size.width(); ++x)
            for (int i = 0; i < channels; ++i) *to++ = layout.Light(bytes + y * step, x, i);
    });
    return FromFloatBitmap(
        floats.get(), {.isAlphaAssociated = bool(layout.info.grBit & PK_pixfmtPreMul), .isLinear = true});
}

// The library makes up what a file lacks. Its own writer notes the end of the alpha in place of its length.
bool IsWhole(const WmpDEMisc& parts, qint64 size) {
    // Sums are made in 64 bits, as two 32-bit numbers from the file could wrap. An example of the
    // odd alpha: it starts at 600 in a file of 1000 bytes and its count says 1000, not 400. The
    // end would be 1600, but the count equals the file's size, so the file passes.
    const qint64 alphaEnd = qint64(parts.uAlphaOffset) + parts.uAlphaByteCount;
    return qint64(parts.uImageOffset) + parts.uImageByteCount <= size &&
           (alphaEnd <= size ||
            (parts.uAlphaOffset < parts.uAlphaByteCount && parts.uAlphaByteCount == size));
}

}  // namespace

bool JxrReader::Knows(QIODevice& file) {
    return file.seek(0) && file.peek(3) == "II\xbc";
}

JxrReader::JxrReader(QIODevice& file) {
    if (!file.seek(0)) return;
    m_bytes = file.readAll();
    // The stream reads from `m_bytes` itself, which therefore must stay unchanged as long as the
    // decoder lives. After a failure `m_isOpen` stays false and the destructor clears up what was
    // made.
    if (Failed(CreateWS_Memory(&m_stream, m_bytes.data(), m_bytes.size())) ||
        Failed(PKImageDecode_Create_WMP(&m_decoder)) || Failed(m_decoder->Initialize(m_decoder, m_stream)))
        return;
    m_isOpen = IsWhole(m_decoder->WMP.wmiDEMisc, m_bytes.size());
    // Indexed by jxrlib's number for the turn: its 4, a quarter turn clockwise, is Exif's 6.
    constexpr int kExifNumbers[O_MAX] = {1, 4, 2, 3, 6, 7, 5, 8};
    // With the turn taken out of the decoder, Copy delivers the rows as they are stored, and
    // turning them is left to whoever asks Orientation. A number outside the table leaves 1.
    const unsigned turn = std::exchange(m_decoder->WMP.wmiI.oOrientation, O_NONE);
    if (turn < O_MAX) m_orientation = kExifNumbers[turn];
}

JxrReader::~JxrReader() {
    // The decoder still refers to the stream, so it goes first.
    if (m_decoder) m_decoder->Release(&m_decoder);
    if (m_stream) m_stream->Close(&m_stream);
}

bool JxrReader::CanRead() const {
    return Layout(*m_decoder).colors > 0;
}

LoadedPicture JxrReader::Facts() const {
    const Layout layout(*m_decoder);
    const WmpDEMisc& parts = m_decoder->WMP.wmiDEMisc;
    const auto side = [](quint32 pixels) { return int(std::min<quint32>(pixels, INT_MAX)); };
    // Light becomes the levels of sRGB.
    const quint32 profileBytes = layout.IsLight() ? 0 : parts.uColorProfileByteCount;
    return {.iccProfile = m_bytes.mid(parts.uColorProfileOffset, profileBytes),
            .isCmyk = layout.colors == 4,
            .bitsPerPixel = int(layout.info.cbitUnit),
            .fileSize = {side(m_decoder->uWidth), side(m_decoder->uHeight)}};
}

bool JxrReader::Read(QImage& picture, bool keepsInks) {
    const Layout layout(*m_decoder);
    // The picture handed in sets the rectangle to decode, so it must have the stored size that
    // Facts tells.
    const QSize size = picture.size();
    // The library works in blocks of 16 × 16 pixels.
    const auto inBlocks = [](size_t pixels) { return (pixels + 15) / 16 * 16; };
    // Bytes from one row to the next: 100 pixels of 24 bits take 112 * 24 / 8 = 336. Multiples of
    // 16 also come out in whole bytes at one bit per pixel.
    const size_t step = inBlocks(size.width()) * layout.info.cbitUnit / 8;
    const std::unique_ptr<uchar, decltype(&std::free)> bytes(
        static_cast<uchar*>(std::calloc(inBlocks(size.height()), step)), std::free);
    if (!bytes) {
        // A null picture with true means want of memory; false is kept for damage.
        picture = {};
        return true;
    }
    constexpr int kColorsAndAlpha = 2;
    m_decoder->WMP.wmiSCP.uAlphaMode = layout.hasAlpha ? kColorsAndAlpha : 0;
    const PKRect all{0, 0, size.width(), size.height()};
    if (Failed(m_decoder->Copy(m_decoder, &all, bytes.get(), U32(step)))) return false;

    if (layout.IsLight()) {
        picture = PictureOfLight(layout, bytes.get(), step, size);
    } else {
        const Rows rows = WriteRows(picture);
        ForEachRow(size.height(), [&](int y) {
            for (int x = 0; x < size.width(); ++x)
                rows[y][x] = layout.Color(bytes.get() + y * step, x, keepsInks);
        });
    }
    const auto dotsPerMeter = [](double perInch) {
        // 300 dots per inch become 11811 per metre. Resolutions out of range, NaN among them,
        // count as 72.
        return qRound((perInch >= 1 && perInch < 1e6 ? perInch : 72) / 0.0254);
    };
    // Set only now, because PictureOfLight has put another image in place of the one handed in.
    picture.setDotsPerMeterX(dotsPerMeter(m_decoder->fResX));
    picture.setDotsPerMeterY(dotsPerMeter(m_decoder->fResY));
    return true;
}
