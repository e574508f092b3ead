#include "core/file/load_picture.h"

#include <FreeImage.h>

#include <QBuffer>
#include <QDir>
#include <QFile>
#include <QImageReader>
#include <algorithm>

#include "core/base/folders.h"
#include "core/base/safe_file.h"
#include "core/color/icc_transform.h"
#include "core/color/profiles.h"
#include "core/file/file_types.h"
#include "core/file/format_checks.h"
#include "core/file/free_image.h"
#include "core/file/raw_preview.h"
#include "core/picture/picture.h"
#include "core/transform/rescale.h"
#include "core/transform/turn.h"

using namespace Qt::Literals::StringLiterals;

namespace {

enum class How { Whole, Reduced, InfoOnly };

// How a camera held the picture: the Exif number 1 … 8.
int OrientationOf(FIBITMAP* bitmap) {
    FITAG* tag = nullptr;
    if (!FreeImage_GetMetadata(FIMD_EXIF_MAIN, bitmap, "Orientation", &tag) || !tag) return 1;
    if (FreeImage_GetTagType(tag) != FIDT_SHORT || FreeImage_GetTagCount(tag) != 1) return 1;
    return *static_cast<const WORD*>(FreeImage_GetTagValue(tag));
}

bool IsTurned(int orientation) {
    return orientation >= 5 && orientation <= 8;
}

QImage Upright(const QImage& picture, int orientation) {
    struct Way {
        int degrees;
        bool mirrored;
    };
    constexpr Way ways[] = {{0, false},  {0, true},    {180, false}, {180, true},
                            {-90, true}, {-90, false}, {90, true},   {90, false}};
    if (orientation < 1 || orientation > 8) return picture;
    const Way& way = ways[orientation - 1];
    QImage upright = RotatePicture(picture, way.degrees);
    if (way.mirrored) FlipHorizontal(upright);
    return upright;
}

// Any bitmap of the library in 32 bits. Sixteen bits a channel become eight; only floating-point pictures,
// whose range has no end, are tone-mapped.
FreeBitmap ConvertTo32Bits(FreeBitmap bitmap) {
    FreeBitmap standard;
    switch (FreeImage_GetImageType(bitmap.get())) {
        case FIT_FLOAT:
        case FIT_RGBF:
        case FIT_RGBAF:
            standard.reset(FreeImage_ToneMapping(bitmap.get(), FITMO_DRAGO03, 0, 0));
            break;
        case FIT_UINT16:
            standard.reset(FreeImage_ConvertTo8Bits(bitmap.get()));
            break;
        case FIT_BITMAP:
        case FIT_RGB16:
        case FIT_RGBA16:
            standard = std::move(bitmap);
            break;
        default:
            standard.reset(FreeImage_ConvertToStandardType(bitmap.get(), TRUE));
    }
    bitmap.reset();
    if (!standard) return nullptr;
    const int bits = FreeImage_GetBPP(standard.get());
    if (FreeImage_GetImageType(standard.get()) == FIT_BITMAP && (bits == 32 || bits == 24)) return standard;
    return FreeBitmap(FreeImage_ConvertTo32Bits(standard.get()));
}

void ReadProfile(FIBITMAP* bitmap, LoadedPicture& loaded) {
    const FIICCPROFILE* profile = FreeImage_GetICCProfile(bitmap);
    if (!profile) return;
    if (profile->data && profile->size > 0)
        loaded.iccProfile = QByteArray(static_cast<const char*>(profile->data), profile->size);
    loaded.isCmyk =
        (profile->flags & FIICC_COLOR_IS_CMYK) || ReadProfileColorSpace(loaded.iccProfile) == u"CMYK"_s;
}

// Whether the library makes up what a file lacks instead of giving up.
bool FillsGaps(int format) {
    constexpr int formats[] = {FIF_BMP, FIF_ICO,    FIF_JPEG, FIF_PBM,    FIF_PBMRAW, FIF_TARGA,
                               FIF_PGM, FIF_PGMRAW, FIF_PPM,  FIF_PPMRAW, FIF_RAS};
    return std::find(std::begin(formats), std::end(formats), format) != std::end(formats);
}

// A JPEG that breaks off ends in blocks of one colour. One that only lacks its end mark is whole.
bool EndsInOneColor(const QImage& picture) {
    const int width = std::min(8, picture.width());
    const int height = std::min(8, picture.height());
    const QRgb last = picture.pixel(picture.width() - 1, picture.height() - 1);
    for (int y = 1; y <= height; ++y)
        for (int x = 1; x <= width; ++x)
            if (picture.pixel(picture.width() - x, picture.height() - y) != last) return false;
    return true;
}

// The flag that leaves a format's inks as they are.
int InkFlag(int format) {
    return format == FIF_JPEG ? JPEG_CMYK : format == FIF_TIFF ? TIFF_CMYK : format == FIF_PSD ? PSD_CMYK : 0;
}

class Loader {
  public:
    Loader(QIODevice& file, const QString& path) : m_file(file), m_path(path) {}

    Result<LoadedPicture> Load(How how, const QSize& within, int orientation) {
        m_orientation = orientation;
        if (const Status status = ReadHeader(); !status) return status;
        // Without a header to read alone, depth and size come with the pixels.
        if (how != How::InfoOnly || m_loaded.bitsPerPixel == 0)
            if (const Status status = ReadPixels(how, within); !status) return status;
        if (how == How::InfoOnly) m_loaded.picture = {};
        if (IsTurned(m_orientation)) m_loaded.fileSize.transpose();
        return m_loaded;
    }

  private:
    Status Damaged() const { return Status::Failed(u"文件已损坏，或不是可以识别的图像：%1"_s.arg(m_path)); }

    Status CheckSize() const {
        if (IsPictureSize(m_loaded.fileSize.width(), m_loaded.fileSize.height())) return {};
        return Status::Failed(u"图像太大，无法打开：%1"_s.arg(m_path));
    }

    Status ReadHeader() {
        int format = FreeFormatOf(m_file);
        if (format < 0) format = FreeImage_GetFIFFromFilename(QFile::encodeName(m_path).constData());
        m_format = static_cast<FREE_IMAGE_FORMAT>(format);
        if (format < 0 || !FreeImage_FIFSupportsReading(m_format)) return Damaged();
        m_loaded.fileSize = NamedSize(m_file, m_format);
        if (!m_loaded.fileSize.isEmpty())
            if (const Status status = CheckSize(); !status) return status;
        m_file.seek(0);
        if (!FreeImage_FIFSupportsNoPixels(m_format)) return {};
        const FreeBitmap header = ReadFreeBitmap(m_file, m_format, FIF_LOAD_NOPIXELS | InkFlag(m_format));
        if (!header) return m_format == FIF_BMP ? Status() : Damaged();
        ReadFacts(header.get());
        if (m_format == FIF_PNG) m_loaded.iccProfile = PngProfile(m_file);
        m_file.seek(0);
        return CheckSize();
    }

    void ReadFacts(FIBITMAP* bitmap) {
        m_loaded.fileSize = QSize(FreeImage_GetWidth(bitmap), FreeImage_GetHeight(bitmap));
        m_loaded.bitsPerPixel = FreeImage_GetBPP(bitmap);
        ReadProfile(bitmap, m_loaded);
        if (const int own = OrientationOf(bitmap); own != 1) m_orientation = own;
    }

    Status ReadPixels(How how, const QSize& within) {
        if (m_format == FIF_XBM) return ReadByToolkit(how, within);
        int flags = m_format == FIF_JPEG ? JPEG_ACCURATE : m_format == FIF_ICO ? ICO_MAKEALPHA : 0;
        if (how == How::Reduced && m_format == FIF_JPEG)
            flags = JPEG_FAST | std::clamp(std::max(within.width(), within.height()), 1, 0x7fff) << 16;
        // A profile knows the colours of its inks; without one the library's plain formula has to do.
        const bool byProfile = (m_format == FIF_JPEG || m_format == FIF_TIFF) &&
                               m_loaded.bitsPerPixel == 32 &&
                               ReadProfileColorSpace(m_loaded.iccProfile) == u"CMYK"_s;
        if (byProfile) flags |= InkFlag(m_format);
        if ((m_format == FIF_PSD && !IsWholePsd(m_file)) || (m_format == FIF_BMP && !IsWholeBmp(m_file)))
            return Damaged();
        m_file.seek(0);
        qint64 missing = 0;
        FreeBitmap bitmap = ReadFreeBitmap(m_file, m_format, flags, &missing);
        if (!bitmap && m_format == FIF_BMP) return ReadByToolkit(how, within);
        // The last row of a picture may come without the bytes that only fill it up.
        const bool isBroken = missing > 3 && FillsGaps(m_format);
        if (!bitmap || (isBroken && m_format != FIF_JPEG)) return Damaged();
        if (m_format == FIF_TARGA && !IsWholeTga(m_file)) return Damaged();
        if (m_loaded.bitsPerPixel == 0) {
            ReadFacts(bitmap.get());
            if (const Status status = CheckSize(); !status) return status;
        }
        if (how == How::InfoOnly) return {};
        bitmap = ConvertTo32Bits(std::move(bitmap));
        QImage picture = FromFreeBitmap(bitmap.get());
        bitmap.reset();
        if (isBroken && how == How::Whole && !picture.isNull() && EndsInOneColor(picture)) return Damaged();
        if (byProfile)
            picture = ConvertFromCmykImage(picture, IccProfile::FromMemory(m_loaded.iccProfile), 0).picture;
        return Keep(picture, how, within);
    }

    // The library refuses bitmaps with newer headers and packed ones whose last row has an end mark, and it
    // never ends reading a broken X11 bitmap.
    Status ReadByToolkit(How how, const QSize& within) {
        m_file.seek(0);
        QImageReader reader(&m_file);
        if (!reader.canRead()) return Damaged();
        m_loaded.fileSize = reader.size();
        if (const Status status = CheckSize(); !status) return status;
        const QImage picture = reader.read();
        if (picture.isNull()) return Damaged();
        if (m_loaded.bitsPerPixel == 0) m_loaded.bitsPerPixel = picture.depth();
        return Keep(ToPicture(picture), how, within);
    }

    Status Keep(QImage picture, How how, const QSize& within) {
        if (how == How::Reduced && (picture.width() > within.width() || picture.height() > within.height())) {
            const QSize size = picture.size().scaled(within, Qt::KeepAspectRatio).expandedTo(QSize(1, 1));
            picture = Rescale(picture, size, Resampling::CatmullRom);
        }
        m_loaded.picture = Upright(picture, m_orientation);
        return m_loaded.picture.isNull() ? Status::Failed(u"内存不足，无法打开图像：%1"_s.arg(m_path))
                                         : Status();
    }

    QIODevice& m_file;
    QString m_path;
    FREE_IMAGE_FORMAT m_format = FIF_UNKNOWN;
    int m_orientation = 1;
    LoadedPicture m_loaded;
};

Result<LoadedPicture> Load(const QString& path, How how, const QSize& within = {}) {
    const FileType* type = FileTypeOf(path);
    if (!type) return Status::Failed(u"不支持的文件类型：%1"_s.arg(path));
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return Status::Failed(u"无法打开文件：%1"_s.arg(path));
    if (!type->isRaw) return Loader(file, path).Load(how, within, 1);
    Result<RawPreview> preview = DecodeRawFile(file);
    if (!preview) return Status::Failed(u"%1：%2"_s.arg(preview.Reason(), path));
    QBuffer buffer(&preview->file);
    buffer.open(QIODevice::ReadOnly);
    return Loader(buffer, path).Load(how, within, preview->orientation);
}

// Most pictures of a camera carry the same profile: it is kept once.
Status KeepProfile(const QByteArray& profile, const QString& name) {
    const QString target = UserPath(u"My色彩文件/%1.icc"_s.arg(name));
    for (const QFileInfo& file : QFileInfo(target).dir().entryInfoList(QDir::Files)) {
        if (file.size() != profile.size()) continue;
        if (const auto there = ReadWhole(file.filePath()); there && *there == profile) return {};
    }
    return WriteSafely(target, profile);
}

}  // namespace

Result<LoadedPicture> LoadPicture(const QString& path) {
    return Load(path, How::Whole);
}

Result<LoadedPicture> LoadPictureInColors(const QString& path, const ColorSettings& settings,
                                          QString& notice) {
    Result<LoadedPicture> loaded = Load(path, How::Whole);
    if (!loaded || loaded->iccProfile.isEmpty()) return loaded;
    if (settings.m_bSaveProfileSeparately)
        if (const Status kept = KeepProfile(loaded->iccProfile, QFileInfo(path).fileName()); !kept)
            notice = u"图像中的配置文件未能另存：%1"_s.arg(kept.Reason());

    // Every picture is seen and edited as sRGB; inks have become that already.
    const IccProfile embedded = IccProfile::FromMemory(loaded->iccProfile);
    if (settings.m_nRgbPolicy != kPolicyConvertToWorking || embedded.ColorSpace() != u"RGB"_s) return loaded;
    const auto transform = CIccTransform::Create(embedded, IccProfile::Srgb(), settings.m_nRenderingIntent);
    if (!transform) return loaded;
    transform->ApplyTo(loaded->picture);
    loaded->iccProfile.clear();
    return loaded;
}

Result<LoadedPicture> LoadReducedPicture(const QString& path, const QSize& within) {
    return Load(path, How::Reduced, within);
}

Result<LoadedPicture> LoadPictureInfo(const QString& path) {
    return Load(path, How::InfoOnly);
}
