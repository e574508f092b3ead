/*
 * Turns an open file into a LoadedPicture. DecodePicture first unwraps camera files, bitmaps
 * without a file header and faxes into bytes that Decoder can take. Decoder settles the format and
 * picks a reader of its own, FreeImage or the toolkit. The readers fill m_loaded on the way: the
 * size goes through Expect before memory is taken for pixels, and profile and orientation must be
 * known before inks are converted or the picture is turned. Pixels end in Keep, which shrinks and
 * turns them, unless the host has taken the rows itself.
 */
#include "core/file/decode_picture.h"

#include <FreeImage.h>

#include <QBuffer>
#include <QImageReader>
#include <algorithm>

#include "core/color/icc_transform.h"
#include "core/color/profiles.h"
#include "core/file/bmp_file.h"
#include "core/file/fax_file.h"
#include "core/file/file_types.h"
#include "core/file/float_picture.h"
#include "core/file/format_checks.h"
#include "core/file/format_gaps.h"
#include "core/file/free_image.h"
#include "core/file/jpeg2000_reader.h"
#include "core/file/jpeg_reader.h"
#include "core/file/jxr_reader.h"
#include "core/file/raw_preview.h"
#include "core/file/sun_raster.h"
#include "core/file/tiff_reader.h"
#include "core/picture/picture.h"
#include "core/transform/rescale.h"
#include "core/transform/turn.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using enum DecodeRequest::How;

// The Exif number for a picture stored from the bottom up; Upright turns it by 180 degrees and
// mirrors it.
constexpr int kBottomRowFirst = 4;

// How a camera held the picture: the Exif number 1 … 8.
int OrientationOf(FIBITMAP* bitmap) {
    FITAG* tag = nullptr;
    if (!FreeImage_GetMetadata(FIMD_EXIF_MAIN, bitmap, "Orientation", &tag) || !tag) return 1;
    // The cast below holds only for a single 16-bit number; anything else counts as upright. The
    // number itself is not checked, as Upright leaves those outside 1 … 8 alone.
    if (FreeImage_GetTagType(tag) != FIDT_SHORT || FreeImage_GetTagCount(tag) != 1) return 1;
    return *static_cast<const WORD*>(FreeImage_GetTagValue(tag));
}

bool IsTurned(int orientation) {
    // These four contain a quarter turn, so width and height change places.
    return orientation >= 5 && orientation <= 8;
}

QImage Upright(const QImage& picture, int orientation) {
    struct Way {
        int degrees;
        bool mirrored;
    };
    // Indexed by the number less 1, and the turn comes before the mirroring. Number 6 takes {-90,
    // false}; number 4 takes {180, true}, which swaps top and bottom.
    constexpr Way ways[] = {{0, false},  {0, true},    {180, false}, {180, true},
                            {-90, true}, {-90, false}, {90, true},   {90, false}};
    if (orientation < 1 || orientation > 8) return picture;
    const Way& way = ways[orientation - 1];
    QImage upright = RotatePicture(picture, way.degrees);
    if (way.mirrored) FlipHorizontal(upright);
    return upright;
}

// For formats that name none: 72 dots an inch, as the image library gives.
QImage WithUsualResolution(QImage picture) {
    // 72 / 0.0254 is 2834.6, rounded up.
    constexpr int kDotsPerMeter = 2835;
    picture.setDotsPerMeterX(kDotsPerMeter);
    picture.setDotsPerMeterY(kDotsPerMeter);
    return picture;
}

// A bitmap of whole numbers in 24 or 32 bits. Sixteen bits a channel become eight.
FreeBitmap ConvertTo32Bits(FreeBitmap bitmap) {
    // Each conversion makes a new bitmap, and reset frees the old one only after that. Colours of
    // 16 bits a channel skip both branches and are converted by the last line.
    const FREE_IMAGE_TYPE type = FreeImage_GetImageType(bitmap.get());
    if (type == FIT_UINT16)
        bitmap.reset(FreeImage_ConvertTo8Bits(bitmap.get()));
    else if (type != FIT_BITMAP && type != FIT_RGB16 && type != FIT_RGBA16)
        bitmap.reset(FreeImage_ConvertToStandardType(bitmap.get(), TRUE));
    if (!bitmap) return nullptr;
    const int bits = FreeImage_GetBPP(bitmap.get());
    if (FreeImage_GetImageType(bitmap.get()) == FIT_BITMAP && (bits == 32 || bits == 24)) return bitmap;
    return FreeBitmap(FreeImage_ConvertTo32Bits(bitmap.get()));
}

QByteArray ProfileOf(FIBITMAP* bitmap) {
    const FIICCPROFILE* profile = FreeImage_GetICCProfile(bitmap);
    // A copy, because the profile belongs to the bitmap and goes with it.
    return profile && profile->data ? QByteArray(static_cast<const char*>(profile->data), profile->size)
                                    : QByteArray();
}

bool IsMarkedAsInks(FIBITMAP* bitmap) {
    const FIICCPROFILE* profile = FreeImage_GetICCProfile(bitmap);
    return profile && (profile->flags & FIICC_COLOR_IS_CMYK);
}

// Whether the library makes up what a file lacks instead of giving up.
bool FillsGaps(int format) {
    constexpr int formats[] = {FIF_BMP,   FIF_ICO, FIF_JPEG,   FIF_PBM, FIF_PBMRAW,
                               FIF_TARGA, FIF_PGM, FIF_PGMRAW, FIF_PPM, FIF_PPMRAW};
    return std::find(std::begin(formats), std::end(formats), format) != std::end(formats);
}

// A JPEG that breaks off ends in blocks of one colour. One that only lacks its end mark is whole.
bool EndsInOneColor(const QImage& picture) {
    // Looks at the last 8 x 8 pixels, the size of a JPEG block, or fewer in a smaller picture. A
    // plain corner passes as well, so the answer counts only together with missing bytes.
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
    return format == FIF_JPEG ? JPEG_CMYK : format == FIF_PSD ? PSD_CMYK : 0;
}

// The most pixels that a format can pack into the bytes of this file.
qint64 MostPixels(int format, QIODevice& file) {
    const qint64 bytes = file.size();
    switch (format) {
        case FIF_J2K:
        case FIF_JP2:
        case FIF_JXR:
        case FIF_TIFF:
        case FIF_WEBP:
            // The length of the file sets no bound here, only the limit for pictures does.
            return kMaxPictureArea;
        case FIF_EXR:
        case FIF_GIF:
        case FIF_MNG:
            return bytes * 10'000;
        case FIF_PNG:
            // Fewer bits a pixel allow more pixels: 3000 bytes may hold 1,250,000 at 24 bits, but
            // 30,000,000 at 1 bit.
            return bytes * 10'000 / PngBitsPerPixel(file);
        default:
            return bytes * 500;
    }
}

// How many more are believed. Some formats have ways to leave out what is blank, or to say it only once.
qint64 PixelsWithoutBytes(int format) {
    constexpr int formats[] = {FIF_BMP, FIF_EXR, FIF_JNG, FIF_JPEG, FIF_MNG, FIF_SGI};
    return std::ranges::count(formats, format) ? 50'000'000 : 4'000'000;
}

class Decoder {
  public:
    // File, request and host are kept by reference and must outlive the decoder. The orientation
    // is what the caller knows from outside; the file's own may replace it.
    Decoder(QIODevice& file, const DecodeRequest& request, DecodeHost& host, int orientation = 1)
        : m_file(file), m_request(request), m_host(host), m_orientation(orientation) {}

    Result<LoadedPicture> Decode() {
        int format = JxrReader::Knows(m_file) ? FIF_JXR : FreeFormatOf(m_file);
        // The library reads the first picture of most animations.
        if (const QString kind = UnreadKind(m_file, format); !kind.isEmpty() && format != FIF_WEBP)
            return NotReadHere(kind);
        // The contents decide; the extension is asked only when they give no format.
        if (format < 0)
            format = FreeImage_GetFIFFromFilename(("." + m_request.extension.toLatin1()).constData());
        m_format = static_cast<FREE_IMAGE_FORMAT>(format);
        // JPEG-XR has its own reader, so FreeImage needs no support for it.
        if (format < 0 || (m_format != FIF_JXR && !FreeImage_FIFSupportsReading(m_format)))
            return DamagedFile();
        if (m_format == FIF_PFM) m_orientation = kBottomRowFirst;  // the library takes it for the top one
        if (m_format == FIF_PCD) m_orientation = PcdOrientation(m_file);
        if (const Status status = m_format == FIF_TIFF ? ReadTiff() : Read(); !status) return status;
        if (m_format == FIF_JPEG) TakeExifResolution();
        // Swapped last: until here the readers compare and allocate by the size as stored.
        if (IsTurned(m_orientation)) m_loaded.fileSize.transpose();
        return m_loaded;
    }

  private:
    Status Expect(const QSize& size) { return Expect(size, MostPixels(m_format, m_file)); }

    Status Expect(const QSize& size, qint64 mostPixels) {
        m_loaded.fileSize = size;
        if (size.isEmpty()) return DamagedFile();
        if (!IsPictureSize(size.width(), size.height())) return Status::Failed(u"图像太大，无法打开"_s);
        const qint64 pixels = qint64(size.width()) * size.height();
        // Generous on purpose of the format's limits: a GIF of 1000 bytes may claim 2 * 10,000,000
        // + 4,000,000 pixels. Beyond that the size is taken for damage, before memory is asked
        // for.
        if (pixels > 2 * mostPixels + PixelsWithoutBytes(m_format)) return DamagedFile();
        // The host hears the smaller number, so a size that is merely claimed doesn't count in
        // full.
        m_host.Expect({size, std::min(pixels, mostPixels)});
        return {};
    }

    void TakeProfile(const QByteArray& profile) {
        // A profile that the host can't use is dropped but remembered. A missing one is not
        // damage.
        m_loaded.hasDamagedProfile = !profile.isEmpty() && !m_host.IsProfileUsable(profile);
        m_loaded.iccProfile = m_loaded.hasDamagedProfile ? QByteArray() : profile;
    }

    void TakeFacts(const LoadedPicture& facts) {
        // Replaces the whole of m_loaded, so a picture or a flag set earlier would be lost.
        m_loaded = facts;
        TakeProfile(facts.iccProfile);
    }

    QImage EmptyPicture(const QSize& size) const { return TakeImage(size, QImage::Format_ARGB32); }

    // A profile knows the colours of its inks; without one the plain formula has to do.
    bool HasProfileForInks() const {
        return m_loaded.isCmyk && ReadProfileColorSpace(m_loaded.iccProfile) == u"CMYK"_s;
    }

    QImage ColorsOf(const QImage& inks) const {
        // The resolution is carried over by hand from the ink picture.
        QImage colors = ConvertFromCmykImage(inks, IccProfile::FromMemory(m_loaded.iccProfile), 0).picture;
        colors.setDotsPerMeterX(inks.dotsPerMeterX());
        colors.setDotsPerMeterY(inks.dotsPerMeterY());
        return colors;
    }

    Status ReadTiff() {
        TiffReader tiff(m_file);
        if (!tiff.IsOpen()) return DamagedFile();
        if (!tiff.HasKnownPacking()) return NotReadHere(u"以这种方法压缩的TIFF"_s);
        m_orientation = tiff.Orientation();
        m_isAlphaAssociated = tiff.HasAssociatedAlpha();
        TakeFacts(tiff.Facts());
        // The reader brings its own bound, since MostPixels knows none for TIFF beyond the general
        // limit.
        if (const Status status = Expect(m_loaded.fileSize, tiff.MostPixels()); !status) return status;
        // What this reader can't unpack goes on to FreeImage, with orientation, alpha and facts
        // already in place.
        if (!tiff.CanRead()) return ReadPixels();
        // With a profile for inks the four bytes of each pixel hold inks until ColorsOf converts
        // them; without one the reader has to deliver colours itself.
        const bool byProfile = HasProfileForInks();
        QImage picture = EmptyPicture(m_loaded.fileSize);
        if (picture.isNull()) return NoMemoryToOpen();
        if (!tiff.Read(picture, byProfile)) return DamagedFile();
        return Keep(byProfile ? ColorsOf(picture) : picture);
    }

    Status ReadJxr() {
        JxrReader jxr(m_file);
        if (!jxr.IsOpen()) return DamagedFile();
        if (!jxr.CanRead()) return NotReadHere(u"灰度、RGB和CMYK以外的JPEG-XR"_s);
        m_orientation = jxr.Orientation();
        TakeFacts(jxr.Facts());
        if (const Status status = Expect(m_loaded.fileSize); !status) return status;
        const bool byProfile = HasProfileForInks();
        QImage picture = EmptyPicture(m_loaded.fileSize);
        if (picture.isNull()) return NoMemoryToOpen();
        if (!jxr.Read(picture, byProfile)) return DamagedFile();
        return Keep(byProfile ? ColorsOf(picture) : picture);
    }

    Status ReadJpeg2000() {
        Jpeg2000Reader jpeg(m_file);
        if (!jpeg.IsOpen()) return DamagedFile();
        if (const Status status = Expect(jpeg.Facts().fileSize); !status) return status;
        QImage picture = EmptyPicture(m_loaded.fileSize);
        if (picture.isNull()) return NoMemoryToOpen();
        if (!jpeg.Read(picture)) return DamagedFile();
        // The size was needed before the reading, the other facts follow after it. They must come
        // before Keep, whose picture they would overwrite.
        TakeFacts(jpeg.Facts());
        return Keep(WithUsualResolution(std::move(picture)));
    }

    Status ReadSunRaster() {
        SunRaster raster(m_file);
        m_loaded.bitsPerPixel = raster.BitsPerPixel();
        if (const Status status = Expect(raster.Size()); !status) return status;
        QImage picture = EmptyPicture(m_loaded.fileSize);
        if (picture.isNull()) return NoMemoryToOpen();
        return raster.Read(picture) ? Keep(WithUsualResolution(std::move(picture))) : DamagedFile();
    }

    void TakeExifResolution() {
        const QSize stored = ExifDotsPerMeter(m_file);
        if (stored.isEmpty()) return;
        // The picture is already upright here, while the stored values belong to it as it lay in
        // the file. After a quarter turn across and down change places.
        const QSize dots = IsTurned(m_orientation) ? stored.transposed() : stored;
        m_loaded.picture.setDotsPerMeterX(dots.width());
        m_loaded.picture.setDotsPerMeterY(dots.height());
    }

    Status Read() {
        if (m_format == FIF_JXR) return ReadJxr();
        if (m_format == FIF_RAS) return ReadSunRaster();
        if (const Status status = ReadHeader(); !status) return status;
        return ReadPixels();
    }

    Status ReadHeader() {
        if (const QSize named = NamedSize(m_file, m_format); !named.isEmpty()) {
            if (const Status status = Expect(named); !status) return status;
        } else {
            // Without a size the host gets only the bound for an unknown format, 500 pixels a
            // byte.
            m_host.Expect({.pixels = MostPixels(FIF_UNKNOWN, m_file)});
        }
        // Such formats leave bitsPerPixel at 0, by which ReadPixels knows that it must take the
        // facts from the full bitmap.
        if (!FreeImage_FIFSupportsNoPixels(m_format)) return {};
        const int flags = FIF_LOAD_NOPIXELS | InkFlag(m_format);
        // The head of a JPEG is parsed from memory, and the size comes from ReadJpegHead instead
        // of the bitmap. If that gives no bitmap, the whole file is tried below.
        if (JpegHead head = m_format == FIF_JPEG ? ReadJpegHead(m_file) : JpegHead(); !head.bytes.isEmpty()) {
            QBuffer buffer(&head.bytes);
            buffer.open(QIODevice::ReadOnly);
            if (const FreeBitmap header = ReadFreeBitmap(buffer, m_format, flags))
                return ReadFacts(header.get(), head.size);
        }
        m_file.seek(0);
        const FreeBitmap header = ReadFreeBitmap(m_file, m_format, flags);
        if (header) return ReadFacts(header.get());
        // Not given up yet: ReadPixels still tries the masks and the toolkit.
        if (m_format == FIF_BMP) return {};
        const QString kind = UnreadKind(m_file, m_format);
        return kind.isEmpty() ? DamagedFile() : NotReadHere(kind);
    }

    Status ReadFacts(FIBITMAP* bitmap) {
        return ReadFacts(bitmap, QSize(FreeImage_GetWidth(bitmap), FreeImage_GetHeight(bitmap)));
    }

    Status ReadFacts(FIBITMAP* bitmap, const QSize& size) {
        m_loaded.bitsPerPixel = FreeImage_GetBPP(bitmap);
        m_dotsPerMeter = QSize(FreeImage_GetDotsPerMeterX(bitmap), FreeImage_GetDotsPerMeterY(bitmap));
        // Comes before isCmyk is settled: a profile that the host refuses is empty by then and
        // can't mark the picture as inks.
        TakeProfile(m_format == FIF_PNG ? PngProfile(m_file) : ProfileOf(bitmap));
        m_loaded.isCmyk = IsMarkedAsInks(bitmap) ||
                          (m_format != FIF_PNG && ReadProfileColorSpace(m_loaded.iccProfile) == u"CMYK"_s);
        // A 1 doesn't override an orientation that was set before, such as that of a camera file.
        if (const int own = OrientationOf(bitmap); own != 1) m_orientation = own;
        return Expect(size);
    }

    int Flags() const {
        if (m_format != FIF_JPEG) return m_format == FIF_ICO ? ICO_MAKEALPHA : 0;
        // Inks are asked for only when a profile can convert them; otherwise the library makes the
        // colours.
        const int inks = HasProfileForInks() ? JPEG_CMYK : 0;
        if (m_request.how != Reduced) return inks | JPEG_ACCURATE;
        const int side = std::max(m_request.within.width(), m_request.within.height());
        // FreeImage takes the wanted size from the upper 16 bits and decodes a smaller picture;
        // Keep does the rest. The longer side serves turned pictures too, and the clamp keeps the
        // shift out of the sign bit.
        return inks | JPEG_FAST | std::clamp(side, 1, 0x7fff) << 16;
    }

    Status ReadPixels() {
        if (m_format == FIF_XBM || m_format == FIF_XPM) return ReadByToolkit();
        if (m_format == FIF_DDS) return ReadDds();
        if (m_format == FIF_J2K || m_format == FIF_JP2) return ReadJpeg2000();
        if (m_format == FIF_JPEG && m_request.how == Whole && !m_loaded.isCmyk) {
            // The host is asked first. If it takes rows but the reading fails, PlainJpeg is passed
            // over and FreeImage tries below; if it takes none, PlainJpeg fills a picture here.
            const NextRow ofHost = RowsOfHost();
            if (ofHost && ReadPlainJpeg(m_file, m_loaded.fileSize, ofHost, m_loaded.isCutOff)) return {};
            if (const QImage picture = ofHost ? QImage() : PlainJpeg(); !picture.isNull())
                return Keep(picture);
        }
        // These are measured by their own headers before anything is unpacked.
        if ((m_format == FIF_PSD && !IsWholePsd(m_file)) || (m_format == FIF_BMP && !IsWholeBmp(m_file)) ||
            (m_format == FIF_TARGA && !IsWholeTga(m_file)))
            return DamagedFile();
        if (m_format == FIF_BMP)
            if (const QImage picture = ReadBmpWithMasks(m_file); !picture.isNull())
                return KeepWithFacts(picture);
        m_file.seek(0);
        qint64 missing = 0;
        FreeBitmap bitmap = ReadFreeBitmap(m_file, m_format, Flags(), &missing);
        if (!bitmap && m_format == FIF_BMP) return ReadByToolkit();
        // The last row of a picture may come without the bytes that only fill it up.
        const bool isBroken = missing > 3 && FillsGaps(m_format);
        // Of the formats that fill gaps, only a JPEG goes on with more than 3 bytes missing. It is
        // marked as cut off below if it ends in one colour.
        if (!bitmap || (isBroken && m_format != FIF_JPEG)) return DamagedFile();
        // Now come the facts that ReadHeader couldn't get; profile, orientation and size are
        // needed from here on.
        if (m_loaded.bitsPerPixel == 0)
            if (const Status status = ReadFacts(bitmap.get()); !status) return status;
        // The host has the pixels then, and m_loaded goes back with facts but without a picture.
        if (m_format == FIF_PNG && HandsOver(bitmap.get())) return {};
        // Has to be asked before the bitmap is moved away. Only 32 bits hold four inks; any other
        // depth is kept as colours.
        const bool holdsInks =
            m_format == FIF_JPEG && HasProfileForInks() && FreeImage_GetBPP(bitmap.get()) == 32;
        const QImage picture = PictureOf(std::move(bitmap));
        m_loaded.isCutOff =
            isBroken && m_request.how == Whole && !picture.isNull() && EndsInOneColor(picture);
        return Keep(holdsInks ? ColorsOf(picture) : picture);
    }

    QImage PictureOf(FreeBitmap bitmap) {
        if (IsFloatBitmap(bitmap.get())) {
            const QSize size = m_loaded.fileSize;
            m_host.Expect({size, qint64(size.width()) * size.height(), true});
            bool isToneMapped = false;
            const QImage picture =
                FromFloatBitmap(bitmap.get(), {m_format == FIF_HDR, m_isAlphaAssociated}, &isToneMapped);
            // After tone mapping the values are no longer those that the profile describes.
            if (isToneMapped) m_loaded.iccProfile.clear();
            return picture;
        }
        // Works on the bitmap as loaded, so it comes before the conversion; the alpha of a PSD is
        // added to the finished picture.
        if (m_format == FIF_PNG) AddPngClearGrey(m_file, bitmap.get());
        QImage picture = FromFreeBitmap(ConvertTo32Bits(std::move(bitmap)).get());
        if (m_format == FIF_PSD) AddPsdAlpha(m_file, picture);
        return m_format == FIF_BMP ? OpaqueIfAlphaIsUnused(std::move(picture)) : picture;
    }

    // A host that takes the rows gets them as they come; it must know the resolution by then.
    NextRow RowsOfHost() const {
        // The rows of a turned or mirrored picture would reach the host in the wrong order or
        // direction. An empty function means that the picture is built here.
        if (m_orientation != 1) return {};
        const QSize exif = ExifDotsPerMeter(m_file);
        return m_host.TakeRows(m_loaded.fileSize, exif.isEmpty() ? m_dotsPerMeter : exif);
    }

    // Spares the memory of a picture in between.
    bool HandsOver(FIBITMAP* bitmap) const {
        // What is handed over never passes through Keep, so nothing may be left to shrink or turn.
        if (m_request.how != Whole || m_orientation != 1 || !HoldsPlainColors(bitmap)) return false;
        const QSize size(FreeImage_GetWidth(bitmap), FreeImage_GetHeight(bitmap));
        const NextRow nextRow = m_host.TakeRows(size, m_dotsPerMeter);
        for (int y = 0; nextRow && y < size.height(); ++y) CopyFreeRow(bitmap, y, nextRow());
        return nextRow != nullptr;
    }

    QImage PlainJpeg() {
        QImage picture = EmptyPicture(m_loaded.fileSize);
        if (picture.isNull()) return {};
        // Each call gives out the next row and counts on, so there may be no more calls than the
        // picture has rows.
        const auto nextRow = [rows = WriteRows(picture), y = 0]() mutable { return rows[y++]; };
        if (!ReadPlainJpeg(m_file, picture.size(), nextRow, m_loaded.isCutOff)) return {};
        picture.setDotsPerMeterX(m_dotsPerMeter.width());
        picture.setDotsPerMeterY(m_dotsPerMeter.height());
        return picture;
    }

    Status ReadDds() {
        // Packed DDS pictures consist of blocks of 4 x 4 pixels: one of 10 x 6 comes out as 12 x
        // 8, and CopyRect cuts it back to the size that the header names. The buffer reads these
        // bytes in place, so they must stay until the bitmap is loaded.
        QByteArray bytes = DdsInWholeBlocks(m_file);
        QBuffer buffer(&bytes);
        buffer.open(QIODevice::ReadOnly);
        FreeBitmap bitmap = ReadFreeBitmap(buffer, m_format, 0);
        if (!bitmap || m_loaded.fileSize.isEmpty()) return DamagedFile();
        m_loaded.bitsPerPixel = FreeImage_GetBPP(bitmap.get());
        const QImage picture = PictureOf(std::move(bitmap));
        return Keep(picture.isNull() ? picture : CopyRect(picture, QRect(QPoint(), m_loaded.fileSize)));
    }

    // The library refuses bitmaps with newer headers and packed ones whose last row has an end mark. It
    // does not notice where an X11 bitmap breaks off, and fills the clear places of a pixmap.
    Status ReadByToolkit() {
        m_file.seek(0);
        // Lifts the toolkit's own limit for the whole process; Expect checks the size before the
        // reading instead.
        QImageReader::setAllocationLimit(0);
        QImageReader reader(&m_file, m_format == FIF_BMP ? "bmp" : m_format == FIF_XBM ? "xbm" : "xpm");
        // Holds the toolkit to the format that is already settled.
        reader.setAutoDetectImageFormat(false);
        if (const Status status = Expect(reader.size()); !status) return status;
        const QImage picture = reader.read();
        if (picture.isNull()) return DamagedFile();
        return KeepWithFacts(m_format == FIF_BMP ? picture : WithUsualResolution(picture));
    }

    Status KeepWithFacts(const QImage& picture) {
        // Sets fileSize from the picture itself. The depth of the picture fills in only where no
        // header gave one.
        if (const Status status = Expect(picture.size()); !status) return status;
        if (m_loaded.bitsPerPixel == 0) m_loaded.bitsPerPixel = picture.depth();
        return Keep(ToPicture(picture));
    }

    Status Keep(QImage picture) {
        // The frame is meant for the upright picture, but this one still lies as stored.
        const QSize within = IsTurned(m_orientation) ? m_request.within.transposed() : m_request.within;
        if (m_request.how == Reduced &&
            (picture.width() > within.width() || picture.height() > within.height())) {
            // A picture of 5000 x 10 would shrink to 100 x 0 in a frame of 100 x 100; it becomes
            // 100 x 1.
            const QSize size = picture.size().scaled(within, Qt::KeepAspectRatio).expandedTo(QSize(1, 1));
            picture = Rescale(picture, size, Resampling::CatmullRom);
        }
        // Turning comes after shrinking, so that fewer pixels have to be moved.
        m_loaded.picture = Upright(picture, m_orientation);
        return m_loaded.picture.isNull() ? NoMemoryToOpen() : Status();
    }

    QIODevice& m_file;
    const DecodeRequest& m_request;
    DecodeHost& m_host;
    int m_orientation;
    QSize m_dotsPerMeter;
    bool m_isAlphaAssociated = false;
    FREE_IMAGE_FORMAT m_format = FIF_UNKNOWN;
    LoadedPicture m_loaded;
};

}  // namespace

// The extension picks the way: files that need unwrapping are turned into bytes in memory first,
// and when that gives nothing for a bitmap or a fax, the file itself is decoded. A raw file has no
// such second way; its failure is returned.
Result<LoadedPicture> DecodePicture(QIODevice& file, const DecodeRequest& request, DecodeHost& host) {
    const auto decodeBytes = [&](QByteArray& bytes, int orientation) {
        // Reads the bytes in place, so they must last until Decode returns.
        QBuffer buffer(&bytes);
        buffer.open(QIODevice::ReadOnly);
        return Decoder(buffer, request, host, orientation).Decode();
    };
    if (const FileType* type = FileTypeOf(u"a."_s + request.extension); type && type->isRaw) {
        Result<RawPreview> preview = DecodeRawFile(file);
        if (!preview) return preview.GetStatus();
        // The preview may not say how the camera was held, so the orientation of the raw file goes
        // along.
        return decodeBytes(preview->file, preview->orientation);
    }
    if (request.extension == u"dib"_s || request.extension == u"bmp"_s)
        if (QByteArray bitmap = WithBmpFileHeader(file); !bitmap.isEmpty()) return decodeBytes(bitmap, 1);
    if (request.extension == u"g3"_s && file.seek(0))
        if (QByteArray tiff = FaxAsTiff(file.readAll()); !tiff.isEmpty()) return decodeBytes(tiff, 1);
    return Decoder(file, request, host).Decode();
}
