#include "core/file/save_picture.h"

#include <FreeImage.h>

#include "core/base/safe_file.h"
#include "core/color/icc_transform.h"
#include "core/file/bmp_file.h"
#include "core/file/free_image.h"
#include "core/file/jpeg_writer.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr FREE_IMAGE_FORMAT kFormats[] = {FIF_BMP, FIF_JPEG, FIF_TIFF, FIF_PNG, FIF_ICO,  FIF_EXR,
                                          FIF_HDR, FIF_J2K,  FIF_JP2,  FIF_PBM, FIF_TARGA};

// Of 1 to 9. The library's own 6 takes far longer for a file that is a few hundredths smaller.
constexpr int kPngEffort = 4;

// A palette of as many colours as the depth allows: exactly the picture's own when they are few enough.
FIBITMAP* WithPalette(FIBITMAP* bitmap, int colors) {
    FIBITMAP* reduced = FreeImage_ColorQuantizeEx(bitmap, FIQ_LFPQUANT, colors);
    return reduced ? reduced : FreeImage_ColorQuantizeEx(bitmap, FIQ_WUQUANT, colors);
}

FIBITMAP* ConvertTo8Bits(FIBITMAP* bitmap) {
    return WithPalette(bitmap, 256);
}

// The library's own conversion to four bits makes everything grey.
FIBITMAP* ConvertTo4Bits(FIBITMAP* bitmap) {
    const FreeBitmap eight(WithPalette(bitmap, 16));
    if (!eight) return nullptr;
    const int width = FreeImage_GetWidth(eight.get());
    const int height = FreeImage_GetHeight(eight.get());
    FIBITMAP* four = FreeImage_Allocate(width, height, 4);
    if (!four) return nullptr;
    std::copy_n(FreeImage_GetPalette(eight.get()), 16, FreeImage_GetPalette(four));
    for (int y = 0; y < height; ++y) {
        const uchar* from = FreeImage_GetScanLine(eight.get(), y);
        uchar* to = FreeImage_GetScanLine(four, y);
        for (int x = 0; x < width; ++x) to[x / 2] |= x % 2 == 0 ? from[x] << 4 : from[x];
    }
    return four;
}

int JpegQuality(int level) {
    return level <= 2 ? 10 : level <= 4 ? 25 : level <= 6 ? 50 : level <= 8 ? 75 : 100;
}

int CmykJpegQuality(int level) {
    return level < 5 ? 15 : level <= 7 ? 40 : level <= 9 ? 75 : 100;
}

int TiffFlags(TiffPacking packing) {
    constexpr int flags[] = {TIFF_DEFAULT,       TIFF_NONE, TIFF_PACKBITS, TIFF_DEFLATE,
                             TIFF_ADOBE_DEFLATE, TIFF_LZW,  TIFF_JPEG};
    return flags[static_cast<int>(packing)];
}

// How a format takes a picture: with its transparency or as 24 bits on white, which may be converted further.
struct Way {
    int flags = 0;
    FourthByte fourth = FourthByte::Alpha;
    FIBITMAP* (*convert)(FIBITMAP*) = nullptr;
};

Way WayOf(const SaveOptions& options) {
    using enum FourthByte;
    switch (options.format) {
        case SaveFormat::Bmp: {
            const int rle = options.bmp.rle ? BMP_SAVE_RLE : BMP_DEFAULT;
            switch (options.bmp.bits) {
                case 4:
                    return {rle, Dropped, ConvertTo4Bits};
                case 8:
                    return {rle, Dropped, ConvertTo8Bits};
                case 16:
                    return {rle, Dropped, FreeImage_ConvertTo16Bits555};
                case 32:
                    return {rle};
                default:
                    return {rle, Dropped};
            }
        }
        case SaveFormat::Tiff:
            return {TiffFlags(options.tiff.packing),
                    options.tiff.packing == TiffPacking::Jpeg ? Dropped : Alpha};
        case SaveFormat::Png:
            return {options.png.fast ? PNG_Z_BEST_SPEED : kPngEffort};
        case SaveFormat::Ico:
            return {};
        case SaveFormat::Exr:
        case SaveFormat::Hdr:
            return {0, Dropped, FreeImage_ConvertToRGBF};
        case SaveFormat::Jpeg:
        case SaveFormat::J2k:
        case SaveFormat::Jp2:
        case SaveFormat::Pnm:
            return {0, Dropped};
        case SaveFormat::Tga:
            return {TARGA_SAVE_RLE};
    }
    return {};
}

// Empty when the file is missing: saving goes on without it.
QByteArray ProfileBytes(const QString& path) {
    const Result<QByteArray> bytes = ReadWhole(path, kLargestProfile);
    return bytes ? *bytes : QByteArray();
}

Status NoMemory() {
    return Status::Failed(u"内存不足，无法保存图像"_s);
}

Status Write(const QImage& picture, const QString& path, SaveFormat format, const Way& way,
             const QByteArray& profile) {
    FreeBitmap bitmap = ToFreeBitmap(picture, way.fourth);
    if (bitmap && way.convert) {
        bitmap.reset(way.convert(FreeBitmap(std::move(bitmap)).get()));
        if (bitmap) FreeImage_SetDotsPerMeterX(bitmap.get(), picture.dotsPerMeterX());
        if (bitmap) FreeImage_SetDotsPerMeterY(bitmap.get(), picture.dotsPerMeterY());
    }
    if (!bitmap) return NoMemory();
    const FREE_IMAGE_FORMAT number = kFormats[static_cast<int>(format)];
    if (!profile.isEmpty() && HoldsProfile(format))
        FreeImage_CreateICCProfile(bitmap.get(), const_cast<char*>(profile.constData()), profile.size());
    return WriteSafely(path, [&](const QString& temporary) {
        const Status status = WriteFreeBitmap(bitmap.get(), temporary, number, way.flags);
        return status && format == SaveFormat::Bmp ? MendBmpLengths(temporary) : status;
    });
}

}  // namespace

bool HoldsProfile(SaveFormat format) {
    return format == SaveFormat::Jpeg || format == SaveFormat::Tiff || format == SaveFormat::Png;
}

Status CheckSaveSize(const QSize& size, SaveFormat format) {
    const int least = std::min(size.width(), size.height());
    const int most = std::max(size.width(), size.height());
    if (format == SaveFormat::Ico) {
        if (least < 16 || most > 128)
            return Status::Failed(u"ICO的长宽任意一项不能小于16像素，也不能高于128像素"_s);
        if (least != most) return Status::Failed(u"ICO的长和宽必须相等"_s);
    }
    if ((format == SaveFormat::J2k || format == SaveFormat::Jp2) && least < 32)
        return Status::Failed(u"JPEG2000的长宽任意一项不能小于32像素"_s);
    return {};
}

bool IsSeenThrough(const QImage& picture) {
    const ConstRows rows = ReadRows(picture);
    for (int y = 0; y < rows.Height(); ++y)
        if (std::any_of(rows[y], rows[y] + rows.Width(), [](QRgb pixel) { return qAlpha(pixel) < 255; }))
            return true;
    return false;
}

Status CheckTiffPacking(const QImage& picture, bool isCmyk, TiffPacking packing) {
    if (packing != TiffPacking::Jpeg) return {};
    if (isCmyk) return Status::Failed(u"CMYK的TIFF文件不能用JPEG压缩"_s);
    return IsSeenThrough(picture) ? Status::Failed(u"图像有透明的部分，JPEG压缩不能保留透明"_s) : Status();
}

Status SavePicture(const QImage& picture, const QString& path, const SaveOptions& options) {
    if (picture.isNull()) return Status::Failed(u"没有可以保存的图像"_s);
    if (const Status status = CheckSaveSize(picture.size(), options.format); !status) return status;
    if (options.format == SaveFormat::Jpeg)
        return SaveRgbJpeg(picture, path, JpegQuality(options.jpeg.level), options.iccProfile);
    if (options.format == SaveFormat::Tiff)
        if (const Status status = CheckTiffPacking(picture, false, options.tiff.packing); !status)
            return status;
    return Write(picture, path, options.format, WayOf(options), options.iccProfile);
}

Result<QString> SavePictureInColors(const QImage& picture, const QString& path, SaveOptions options,
                                    const SaveColors& colors) {
    const ColorSettings& settings = colors.settings;
    const QByteArray working = ProfileBytes(settings.m_strRgbProfile);
    const QString embeddedSpace = ReadProfileColorSpace(colors.embeddedProfile);
    const auto done = [](const Status& status, const QString& notice = {}) {
        return status ? Result<QString>(notice) : Result<QString>(status);
    };

    if (!colors.isCmyk) {
        QImage converted = picture;
        Status conversion;
        // Converted pixels mean nothing without the profile that they were converted to.
        if (settings.m_nRgbPolicy == kPolicyConvertToWorking && HoldsProfile(options.format)) {
            conversion =
                ApplyProfile(converted, IccProfile::FromMemory(working), settings.m_nRenderingIntent);
            options.iccProfile = conversion ? working : QByteArray();
        } else if (colors.embedProfile) {
            options.iccProfile = embeddedSpace == u"RGB"_s ? colors.embeddedProfile : working;
        }
        const Status saved = SavePicture(converted, path, options);
        if (saved || options.iccProfile.isEmpty()) return done(saved, conversion.Reason());
        // PNG refuses profiles with small faults, such as another white point.
        options.iccProfile.clear();
        return done(SavePicture(picture, path, options),
                    u"图像已经保存，但颜色配置文件无法写入，文件里没有带上它。"_s);
    }

    if (options.format == SaveFormat::Jpeg)
        return done(SaveJpeg(picture, path, CmykJpegQuality(options.jpeg.level)));
    if (options.format != SaveFormat::Tiff) return Status::Failed(u"CMYK图像只能保存为TIFF或JPEG文件"_s);
    if (const Status status = CheckTiffPacking(picture, true, options.tiff.packing); !status) return status;

    // The profile that goes into the file is the one that its inks were made for.
    const bool keep = settings.m_nCmykPolicy == kPolicyKeepEmbedded;
    const QByteArray& input = keep && embeddedSpace == u"RGB"_s ? colors.embeddedProfile : working;
    const QByteArray output =
        keep && embeddedSpace == u"CMYK"_s ? colors.embeddedProfile : ProfileBytes(settings.m_strCmykProfile);
    ConvertedPicture inks = ConvertToCmykImage(picture, IccProfile::FromMemory(input),
                                               IccProfile::FromMemory(output), settings.m_nRenderingIntent);
    if (inks.picture.isNull()) return NoMemory();
    inks.picture.setDotsPerMeterX(picture.dotsPerMeterX());
    inks.picture.setDotsPerMeterY(picture.dotsPerMeterY());
    const bool isForInks = ReadProfileColorSpace(output) == u"CMYK"_s;
    return done(Write(inks.picture, path, SaveFormat::Tiff,
                      {TiffFlags(options.tiff.packing) | TIFF_CMYK, FourthByte::Ink},
                      isForInks ? output : QByteArray()),
                inks.notice);
}
