#pragma once

#include <QByteArray>
#include <QImage>

#include "core/base/status.h"
#include "core/color/profiles.h"

// The formats that pictures are saved in, in the order of the save dialog's list.
enum class SaveFormat { Bmp, Jpeg, Tiff, Png, Ico, Exr, Hdr, J2k, Jp2, Pnm, Tga };

struct BmpOptions {
    int bits = 24;     // 4, 8, 16, 24 or 32
    bool rle = false;  // packs 4 and 8 bits
};

struct JpegOptions {
    int level = 8;  // 0 … 12
};

enum class TiffPacking { Default, None, PackBits, Deflate, AdobeDeflate, Lzw, Jpeg };

struct TiffOptions {
    TiffPacking packing = TiffPacking::Default;
};

struct PngOptions {
    bool fast = false;  // quick to write, a little larger
};

struct SaveOptions {
    SaveFormat format = SaveFormat::Png;
    BmpOptions bmp;
    JpegOptions jpeg;
    TiffOptions tiff;
    PngOptions png;
    QByteArray iccProfile;  // embedded where the format has room for one
};

// Whether files of the format have room for an RGB profile.
bool HoldsProfile(SaveFormat format);

// Whether the format can hold a picture of this size; the reason otherwise.
Status CheckSaveSize(const QSize& size, SaveFormat format);

// Whether any pixel is not quite opaque.
bool IsSeenThrough(const QImage& picture);

// The same for a packing of TIFF: JPEG holds neither inks nor transparency.
Status CheckTiffPacking(const QImage& picture, bool isCmyk, TiffPacking packing);

// Writes a picture beside `path` and renames it over it: the old file stays when anything fails. Where a
// format knows no transparency, the picture lies on white.
Status SavePicture(const QImage& picture, const QString& path, const SaveOptions& options);

// How the colours of a document go into its file.
struct SaveColors {
    ColorSettings settings;
    QByteArray embeddedProfile;  // of the file that the document came from; may be empty
    bool isCmyk = false;         // write inks, as TIFF or JPEG
    bool embedProfile = false;   // the user wants one; converted pixels and inks in a TIFF always get theirs
};

// Converts a copy of the picture as the colour settings ask, then saves it. The text is what the user should
// know of a profile that could not be used; mostly it is empty.
Result<QString> SavePictureInColors(const QImage& picture, const QString& path, SaveOptions options,
                                    const SaveColors& colors);
