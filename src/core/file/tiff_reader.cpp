#include "core/file/tiff_reader.h"

#include <tiffio.h>

#include <QFloat16>
#include <algorithm>
#include <bit>
#include <climits>
#include <cstdlib>
#include <memory>
#include <span>
#include <vector>

#include "core/file/float_picture.h"
#include "core/file/tiff_pages.h"
#include "core/file/tiff_tree.h"
#include "core/picture/picture.h"

namespace {

constexpr int kMostSamples = 5;  // that are looked at: four inks and alpha

template <class Number = uint16_t>
Number Field(TIFF* tiff, uint32_t tag, Number otherwise = 0) {
    Number value{};
    return TIFFGetFieldDefaulted(tiff, tag, &value) ? value : otherwise;
}

QSize SizeOf(TIFF* tiff) {
    const auto side = [tiff](uint32_t tag) {
        return int(std::min<uint32_t>(Field<uint32_t>(tiff, tag), INT_MAX));
    };
    return {side(TIFFTAG_IMAGEWIDTH), side(TIFFTAG_IMAGELENGTH)};
}

int Photometric(TIFF* tiff) {
    const uint16_t usual =
        Field(tiff, TIFFTAG_SAMPLESPERPIXEL) >= 3 ? PHOTOMETRIC_RGB : PHOTOMETRIC_MINISBLACK;
    return Field(tiff, TIFFTAG_PHOTOMETRIC, usual);
}

// What the first sample behind the colours is.
int ExtraSample(TIFF* tiff) {
    uint16_t count = 0;
    uint16_t* kinds = nullptr;
    return TIFFGetField(tiff, TIFFTAG_EXTRASAMPLES, &count, &kinds) && count > 0 ? kinds[0]
                                                                                 : EXTRASAMPLE_UNSPECIFIED;
}

int DotsPerMeter(TIFF* tiff, uint32_t tag) {
    constexpr double kInchesPerMeter = 1 / 0.0254, kUsualDotsPerInch = 72;
    const bool isMetric = Field(tiff, TIFFTAG_RESOLUTIONUNIT) == RESUNIT_CENTIMETER;
    const double dots = Field<float>(tiff, tag) * (isMetric ? 100 : kInchesPerMeter);
    return qRound(dots >= 1 && dots < 1e9 ? dots : kUsualDotsPerInch * kInchesPerMeter);
}

// Lab counts from the white of printing, unless the file names that of screens.
bool CountsFromScreenWhite(TIFF* tiff) {
    const float* white = nullptr;
    return TIFFGetField(tiff, TIFFTAG_WHITEPOINT, &white) && std::abs(white[0] - 0.3127f) < 0.01f;
}

QRgb ColorOfLab(float l, float a, float b, bool fromScreenWhite, int alpha) {
    // From X, Y and Z in parts of their white to the light of sRGB.
    constexpr float kToRgb[2][3][3] = {
        {{3.02175f, -1.61687f, -0.40488f}, {-0.94376f, 1.91614f, 0.02762f}, {0.06937f, -0.22899f, 1.15962f}},
        {{3.07995f, -1.53714f, -0.54281f}, {-0.92126f, 1.87601f, 0.04525f}, {0.05289f, -0.20403f, 1.15114f}}};
    const auto part = [](float root) {
        return root > 6 / 29.0f ? root * root * root : (116 * root - 16) * 27 / 24389;
    };
    const float root = (l + 16) / 116;
    const float x = part(root + a / 500), y = part(root), z = part(root - b / 200);
    const auto level = [&](int i) {
        const float* row = kToRgb[fromScreenWhite][i];
        return LevelOfLight(row[0] * x + row[1] * y + row[2] * z);
    };
    return qRgba(level(0), level(1), level(2), alpha);
}

// How the samples of a pixel make its colour.
struct Samples {
    int photometric = 0;
    int bits = 0;
    int count = 0;
    int format = SAMPLEFORMAT_UINT;
    bool isFromScreenWhite = false;  // for Lab
    bool hasAlpha = false;
    bool isAssociated = false;
    bool keepsInks = false;
    std::vector<QRgb> palette;

    // 0 for kinds of colour that only the library can work out.
    int Colors() const {
        switch (photometric) {
            case PHOTOMETRIC_MINISWHITE:
            case PHOTOMETRIC_MINISBLACK:
            case PHOTOMETRIC_PALETTE:
                return 1;
            case PHOTOMETRIC_RGB:
            case PHOTOMETRIC_CIELAB:
            case PHOTOMETRIC_ICCLAB:
                return 3;
            case PHOTOMETRIC_SEPARATED:
                return 4;
            default:
                return 0;
        }
    }

    // The bits of sample number `index` of a row; 64 become those of a float.
    unsigned At(const uchar* row, size_t index) const {
        if (bits == 8) return row[index];
        if (bits == 16) return reinterpret_cast<const uint16_t*>(row)[index];
        if (bits == 32) return reinterpret_cast<const uint32_t*>(row)[index];
        if (bits == 64) return std::bit_cast<uint32_t>(float(reinterpret_cast<const double*>(row)[index]));
        unsigned value = 0;
        for (size_t bit = index * bits; bit < (index + 1) * bits; ++bit)
            value = value << 1 | (row[bit / 8] >> (7 - bit % 8) & 1);
        return value;
    }

    float Float(unsigned sample) const {
        return bits == 16 ? float(std::bit_cast<qfloat16>(uint16_t(sample))) : std::bit_cast<float>(sample);
    }

    // Of the same sample as a whole number from 0, with no more than 16 bits. Black is the lowest number that
    // there is, but clear is 0.
    unsigned Whole(unsigned sample, bool isAlpha) const {
        if (format == SAMPLEFORMAT_IEEEFP) {
            const float value = Float(sample);
            return value > 0 ? unsigned(std::min(value, 1.0f) * 0xffff + 0.5f) : 0;
        }
        if (format == SAMPLEFORMAT_INT) {
            const unsigned sign = 1u << (bits - 1);
            // Some writers call their numbers signed and still mean all bits for opaque.
            sample = !isAlpha ? sample ^ sign : sample & sign ? sample : sample << 1 | (sample >= sign / 2);
        }
        return bits > 16 ? sample >> 16 : sample;
    }

    QRgb LabColor(const unsigned* samples) const {
        const int alpha = hasAlpha ? Whole(samples[3], true) * 255 / ((1 << std::min(bits, 16)) - 1) : 255;
        if (format == SAMPLEFORMAT_IEEEFP)
            return ColorOfLab(Float(samples[0]), Float(samples[1]), Float(samples[2]), isFromScreenWhite,
                              alpha);
        const unsigned sign = 1u << (bits - 1);
        const float white =
            2.0f * sign - 1;  // the lightness has no sign, whatever the file says of its samples
        const auto side = [&](int i) {
            return (photometric == PHOTOMETRIC_CIELAB ? samples[i] ^ sign : samples[i]) * 128.0f / sign - 128;
        };
        return ColorOfLab(100.0f * samples[0] / white, side(1), side(2), isFromScreenWhite, alpha);
    }

    QRgb Color(const unsigned* samples) const {
        if (photometric == PHOTOMETRIC_CIELAB || photometric == PHOTOMETRIC_ICCLAB) return LabColor(samples);
        if (bits <= 16 && format != SAMPLEFORMAT_INT && format != SAMPLEFORMAT_IEEEFP)
            return Mixed(samples, bits);
        unsigned whole[kMostSamples];
        for (int i = 0; i < kMostSamples; ++i) whole[i] = Whole(samples[i], i == Colors());
        return Mixed(whole, std::min(bits, 16));
    }

    QRgb Mixed(const unsigned* samples, int depth) const {
        const unsigned most = (1u << depth) - 1;
        const auto byte = [&](unsigned value) {
            return int(depth >= 8 ? value >> (depth - 8) : value * 255 / most);
        };
        const unsigned alpha = hasAlpha ? samples[Colors()] : most;
        const auto level = [&](int i) {
            const bool divides = isAssociated && alpha != 0 && alpha != most;
            return byte(divides ? std::min(most, (samples[i] * most + alpha / 2) / alpha) : samples[i]);
        };
        if (photometric == PHOTOMETRIC_RGB) return qRgba(level(0), level(1), level(2), byte(alpha));
        if (photometric == PHOTOMETRIC_PALETTE) return palette[samples[0]] | unsigned(byte(alpha)) << 24;
        if (photometric == PHOTOMETRIC_SEPARATED) {
            const auto onPaper = [&](int i) { return level(i) * byte(alpha) / 255; };
            if (keepsInks) return qRgba(onPaper(2), onPaper(1), onPaper(0), onPaper(3));
            const auto light = [&](int i) { return (255 - level(i)) * (255 - level(3)) / 255; };
            return qRgba(light(0), light(1), light(2), byte(alpha));
        }
        const int grey = photometric == PHOTOMETRIC_MINISWHITE ? 255 - level(0) : level(0);
        return qRgba(grey, grey, grey, byte(alpha));
    }
};

// Without alpha. Empty when the file has none.
std::vector<QRgb> PaletteOf(TIFF* tiff, int bits) {
    uint16_t *red, *green, *blue;
    if (!TIFFGetField(tiff, TIFFTAG_COLORMAP, &red, &green, &blue)) return {};
    std::vector<QRgb> palette(size_t(1) << bits);
    // Some writers put bytes where sixteen bits belong.
    int shift = 0;
    for (size_t i = 0; i < palette.size(); ++i)
        if ((red[i] | green[i] | blue[i]) > 255) shift = 8;
    for (size_t i = 0; i < palette.size(); ++i)
        palette[i] = qRgba(red[i] >> shift, green[i] >> shift, blue[i] >> shift, 0);
    return palette;
}

// A block is a tile or a strip; it comes in one piece, or in one for each sample.
bool ReadBlocks(TIFF* tiff, const Samples& samples, const Rows& rows) {
    const bool isTiled = TIFFIsTiled(tiff);
    const bool isPlanar = Field(tiff, TIFFTAG_PLANARCONFIG) == PLANARCONFIG_SEPARATE;
    const qint64 blockWidth = isTiled ? Field<uint32_t>(tiff, TIFFTAG_TILEWIDTH) : rows.Width();
    const qint64 blockHeight = Field<uint32_t>(tiff, isTiled ? TIFFTAG_TILELENGTH : TIFFTAG_ROWSPERSTRIP);
    const tmsize_t blockBytes = isTiled ? TIFFTileSize(tiff) : TIFFStripSize(tiff);
    const tmsize_t rowBytes = isTiled ? TIFFTileRowSize(tiff) : TIFFScanlineSize(tiff);
    const int used = samples.Colors() + samples.hasAlpha;
    const int step = isPlanar ? 1 : samples.count;
    if (blockWidth < 1 || blockHeight < 1 || blockBytes < 1 ||
        rowBytes * 8 < blockWidth * step * samples.bits)
        return false;
    // Memory that comes cleared from the system is touched only as far as the file really fills it.
    std::vector<std::unique_ptr<uchar, void (*)(void*)>> planes;
    for (int plane = 0; plane < (isPlanar ? used : 1); ++plane)
        if (!planes.emplace_back(static_cast<uchar*>(std::calloc(blockBytes, 1)), std::free)) return false;

    for (qint64 top = 0; top < rows.Height(); top += blockHeight) {
        for (qint64 left = 0; left < rows.Width(); left += blockWidth) {
            const int width = int(std::min(blockWidth, rows.Width() - left));
            const int height = int(std::min(blockHeight, rows.Height() - top));
            for (uint16_t plane = 0; plane < planes.size(); ++plane) {
                uchar* const to = planes[plane].get();
                const tmsize_t got =
                    isTiled ? TIFFReadTile(tiff, to, left, top, 0, plane)
                            : TIFFReadEncodedStrip(tiff, TIFFComputeStrip(tiff, top, plane), to, blockBytes);
                if (got < height * rowBytes) return false;
            }
            ForEachRow(
                height,
                [&](int y) {
                    const uchar* from[kMostSamples];
                    for (int i = 0; i < used; ++i) from[i] = planes[isPlanar ? i : 0].get() + y * rowBytes;
                    QRgb* const to = rows[top + y] + left;
                    // Nearly all large files are of this kind.
                    if (samples.photometric == PHOTOMETRIC_RGB && samples.bits == 8 && !isPlanar &&
                        !samples.isAssociated && samples.format != SAMPLEFORMAT_INT) {
                        for (const uchar* p = from[0]; QRgb & pixel : std::span(to, width)) {
                            pixel = qRgba(p[0], p[1], p[2], used == 4 ? p[3] : 255);
                            p += step;
                        }
                        return;
                    }
                    unsigned pixel[kMostSamples] = {};
                    for (int x = 0; x < width; ++x) {
                        for (int i = 0; i < used; ++i)
                            pixel[i] = samples.At(from[i], size_t(x) * step + (isPlanar ? 0 : i));
                        to[x] = samples.Color(pixel);
                    }
                },
                128);
        }
    }
    return true;
}

// YCbCr. Asked for the file's own orientation, the library turns nothing.
bool ReadConverted(TIFF* tiff, const Rows& rows, int orientation) {
    if (!TIFFReadRGBAImageOriented(tiff, rows.Width(), rows.Height(), rows[0], orientation, 1)) return false;
    ForEachRow(rows.Height(), [&](int y) {
        for (QRgb& pixel : std::span(rows[y], rows.Width()))
            pixel = qRgb(TIFFGetR(pixel), TIFFGetG(pixel), TIFFGetB(pixel));
    });
    return true;
}

QIODevice& Device(thandle_t handle) {
    return *static_cast<QIODevice*>(handle);
}

}  // namespace

TiffReader::TiffReader(QIODevice& file) : m_file(file) {
    const auto read = [](thandle_t handle, void* to, tmsize_t bytes) -> tmsize_t {
        return Device(handle).read(static_cast<char*>(to), bytes);
    };
    const auto write = [](thandle_t, void*, tmsize_t) -> tmsize_t { return -1; };
    const auto seek = [](thandle_t handle, toff_t offset, int origin) -> toff_t {
        QIODevice& device = Device(handle);
        const toff_t place = offset + (origin == SEEK_CUR   ? device.pos()
                                       : origin == SEEK_END ? device.size()
                                                            : 0);
        return qint64(place) >= 0 && device.seek(qint64(place)) ? place : toff_t(-1);
    };
    const auto close = [](thandle_t) { return 0; };
    const auto size = [](thandle_t handle) -> toff_t { return Device(handle).size(); };
    if (file.seek(0))
        m_tiff = TIFFClientOpen("", "rm", &file, read, write, seek, close, size, nullptr, nullptr);
}

TiffReader::~TiffReader() {
    if (m_tiff) TIFFClose(m_tiff);
}

bool TiffReader::CanRead() const {
    const int format = Field(m_tiff, TIFFTAG_SAMPLEFORMAT);
    const int photometric = Photometric(m_tiff);
    const int bits = Field(m_tiff, TIFFTAG_BITSPERSAMPLE), count = Field(m_tiff, TIFFTAG_SAMPLESPERPIXEL);
    if (photometric == PHOTOMETRIC_LOGL || photometric == PHOTOMETRIC_LOGLUV || format > SAMPLEFORMAT_VOID)
        return false;
    if (format != SAMPLEFORMAT_IEEEFP)
        return count == 1 ? bits <= (format == SAMPLEFORMAT_INT ? 15 : 16) : bits <= 16 || bits == 32;
    // Of these the image library reads only some; in the others, what is brighter than white is cut off.
    const bool isRgb = photometric == PHOTOMETRIC_RGB;
    if (photometric == PHOTOMETRIC_PALETTE) return false;
    if (bits == 32) return count != 1 && !(isRgb && count <= 4);
    return bits == 16 ? !(isRgb && count == 3) : bits == 64 && count != 1;
}

bool TiffReader::HasKnownPacking() const {
    return TIFFIsCODECConfigured(Field(m_tiff, TIFFTAG_COMPRESSION));
}

LoadedPicture TiffReader::Facts() const {
    LoadedPicture facts{
        .isCmyk = Photometric(m_tiff) == PHOTOMETRIC_SEPARATED,
        .bitsPerPixel = Field(m_tiff, TIFFTAG_BITSPERSAMPLE) * Field(m_tiff, TIFFTAG_SAMPLESPERPIXEL),
        .fileSize = SizeOf(m_tiff),
        .hasMorePages = HasMorePages(m_file)};
    uint32_t bytes = 0;
    const char* profile = nullptr;
    if (TIFFGetField(m_tiff, TIFFTAG_ICCPROFILE, &bytes, &profile))
        facts.iccProfile = QByteArray(profile, bytes);
    return facts;
}

int TiffReader::Orientation() const {
    return Field(m_tiff, TIFFTAG_ORIENTATION);
}

qint64 TiffReader::MostPixels() const {
    const double bits =
        std::max(1.0, double(Field(m_tiff, TIFFTAG_BITSPERSAMPLE)) * Field(m_tiff, TIFFTAG_SAMPLESPERPIXEL));
    double pixelsInByte = 0;
    switch (Field(m_tiff, TIFFTAG_COMPRESSION)) {
        case COMPRESSION_NONE:
        case COMPRESSION_PACKBITS:
            pixelsInByte = 256 * 8 / bits;
            break;
        case COMPRESSION_LZW:
        case COMPRESSION_DEFLATE:
        case COMPRESSION_ADOBE_DEFLATE:
        case COMPRESSION_JPEG:
            pixelsInByte = 4096 * 8 / bits;
            break;
        case COMPRESSION_CCITTRLE:
        case COMPRESSION_CCITTFAX3:
        case COMPRESSION_CCITTFAX4:
            pixelsInByte = 8.0 * SizeOf(m_tiff).width();  // a row takes a bit at least
            break;
        default:
            return kMaxPictureArea;
    }
    const uint32_t blocks = TIFFIsTiled(m_tiff) ? TIFFNumberOfTiles(m_tiff) : TIFFNumberOfStrips(m_tiff);
    const uint64_t end = m_file.size();
    double bytes = 0;
    for (uint32_t i = 0; i < blocks; ++i)
        bytes +=
            std::min(TIFFGetStrileByteCount(m_tiff, i), end - std::min(end, TIFFGetStrileOffset(m_tiff, i)));
    return qint64(std::min<double>(bytes * pixelsInByte, kMaxPictureArea));
}

bool TiffReader::HasAssociatedAlpha() const {
    return ExtraSample(m_tiff) == EXTRASAMPLE_ASSOCALPHA;
}

bool TiffReader::Read(QImage& picture, bool keepsInks) {
    Samples samples{.photometric = Photometric(m_tiff),
                    .bits = Field(m_tiff, TIFFTAG_BITSPERSAMPLE),
                    .count = Field(m_tiff, TIFFTAG_SAMPLESPERPIXEL),
                    .format = Field(m_tiff, TIFFTAG_SAMPLEFORMAT),
                    .isFromScreenWhite = CountsFromScreenWhite(m_tiff),
                    .keepsInks = keepsInks};
    if (samples.bits < 1 || samples.count < samples.Colors()) return false;
    if (samples.photometric == PHOTOMETRIC_PALETTE) {
        if (samples.bits > 16) return false;
        samples.palette = PaletteOf(m_tiff, samples.bits);
        if (samples.palette.empty()) return false;
    }
    if (samples.count > samples.Colors()) {
        // A sample that the file calls neither kind of alpha is a stored mask. One that it does not mention
        // at all is meant as alpha; the library makes both look the same.
        const TiffTree tree(m_file);
        const bool isMentioned = !tree.Directories().isEmpty() &&
                                 tree.Directories().first().numbers.contains(TiffTree::ExtraSamples);
        samples.hasAlpha = !isMentioned || ExtraSample(m_tiff) != EXTRASAMPLE_UNSPECIFIED;
        samples.isAssociated = HasAssociatedAlpha();
    }

    const Rows rows = WriteRows(picture);
    if (!(samples.Colors() > 0 ? ReadBlocks(m_tiff, samples, rows)
                               : ReadConverted(m_tiff, rows, Orientation())))
        return false;
    picture.setDotsPerMeterX(DotsPerMeter(m_tiff, TIFFTAG_XRESOLUTION));
    picture.setDotsPerMeterY(DotsPerMeter(m_tiff, TIFFTAG_YRESOLUTION));
    return true;
}
