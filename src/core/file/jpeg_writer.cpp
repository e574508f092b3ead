/*
 * Saves a picture as JPEG with libjpeg, in colours or in four inks. Both public functions fill a
 * Way and hand it to Save, which opens the temporary file that WriteSafely names, runs Write and
 * turns failures into a Status. Write passes the rows on one by one, each prepared by Samples. The
 * file, the row buffer and the profile belong to Save, because a failing libjpeg leaves Write by
 * longjmp, which runs no destructors.
 */
#include "core/file/jpeg_writer.h"

#include <QFile>
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <vector>

#include "core/base/safe_file.h"
#include "core/file/jpeg_errors.h"
#include "core/picture/paint.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kPerInch = 1;
// The profile is split over segments that are numbered in one byte, each with room for 65519 bytes
// of it.
constexpr qsizetype kRoomForProfile = 255 * 65519;  // in all the pieces that can be numbered

int DotsPerInch(int dotsPerMeter) {
    // 11811 per metre gives 300. The header's field has 16 bits, and a picture without resolution
    // gets 1 instead of 0.
    return std::clamp(qRound(dotsPerMeter * 0.0254), 1, 0xffff);
}

VEMO_WIDE bool IsOpaque(const QRgb* row, int width) {
    // An alpha of 255 survives only if every pixel has it; a single lower one clears a bit.
    // Without a branch the loop suits vector instructions.
    QRgb all = 0xffffffff;
    for (int x = 0; x < width; ++x) all &= row[x];
    return qAlpha(all) == 255;
}

// A row as libjpeg reads it: the picture's own where that will do, else one that is made in `line`.
JSAMPROW Samples(const QRgb* row, int width, J_COLOR_SPACE space, QRgb* line) {
    // The cast is sound because libjpeg only reads the samples that it compresses.
    if (space == JCS_EXT_BGRX && IsOpaque(row, width))
        return reinterpret_cast<JSAMPROW>(const_cast<QRgb*>(row));
    for (int x = 0; x < width; ++x) {
        const QRgb c = OnWhite(row[x]);
        // Inks are stored inverted, as is usual for JPEG files with an Adobe marker, so cyan is
        // simply the red light. Red goes to the lowest byte, which comes first in memory on
        // little-endian machines, and the fourth byte of 255 means no black. White becomes four
        // times 255, no ink at all.
        line[x] = space == JCS_CMYK ? qRgb(qBlue(c), qGreen(c), qRed(c)) : c;
    }
    return reinterpret_cast<JSAMPROW>(line);
}

struct Way {
    J_COLOR_SPACE space;
    int quality;
    QByteArray profile;
};

bool Write(FILE* file, const QImage& picture, const Way& way, QRgb* line, JpegErrors* errors) {
    const ConstRows rows = ReadRows(picture);
    jpeg_compress_struct jpeg;
    jpeg.err = &errors->base;
    if (setjmp(errors->back)) {
        jpeg_destroy_compress(&jpeg);
        return false;
    }
    jpeg_create_compress(&jpeg);
    jpeg_stdio_dest(&jpeg, file);
    jpeg.image_width = rows.Width();
    jpeg.image_height = rows.Height();
    // Four bytes for either space: in BGRX the last is ignored, in CMYK it is the black.
    jpeg.input_components = 4;
    jpeg.in_color_space = way.space;
    // Needs the colour space set above, and overwrites quality, header and density, so those
    // follow it.
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, way.quality, TRUE);
    // The defaults leave this header out for inks, and the resolution would be lost with it.
    jpeg.write_JFIF_header = TRUE;
    jpeg.density_unit = kPerInch;
    jpeg.X_density = UINT16(DotsPerInch(picture.dotsPerMeterX()));
    jpeg.Y_density = UINT16(DotsPerInch(picture.dotsPerMeterY()));
    jpeg_start_compress(&jpeg, TRUE);
    // libjpeg takes extra segments only between the start and the first row.
    if (!way.profile.isEmpty())
        jpeg_write_icc_profile(&jpeg, reinterpret_cast<const JOCTET*>(way.profile.constData()),
                               way.profile.size());
    while (jpeg.next_scanline < jpeg.image_height) {
        JSAMPROW samples = Samples(rows[jpeg.next_scanline], rows.Width(), way.space, line);
        jpeg_write_scanlines(&jpeg, &samples, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    return true;
}

Status Save(const QImage& picture, const QString& path, const Way& way) {
    if (picture.isNull()) return Status::Failed(u"没有可以保存的图像"_s);
    if (way.profile.size() > kRoomForProfile) return Status::Failed(u"JPEG文件放不下这么大的配置文件"_s);
    // Made once, before the file is opened, and reused for every row that cannot be passed on
    // directly.
    std::vector<QRgb> line(picture.width());
    return WriteSafely(path, [&](const QString& temporary) {
        FILE* const file = std::fopen(QFile::encodeName(temporary).constData(), "wbe");
        if (!file) return WriteFailure(errno);
        JpegErrors errors;
        const bool written = Write(file, picture, way, line.data(), &errors);
        // Read before fclose, which may change errno.
        const int error = std::ferror(file) ? errno : 0;
        // The file is closed whether or not Write succeeded. An error of the file goes before
        // libjpeg's message, since it names the cause.
        if (std::fclose(file) != 0 || error != 0) return WriteFailure(error != 0 ? error : errno);
        return written ? Status()
                       : Status::Failed(u"JPEG文件保存失败：%1"_s.arg(QLatin1StringView(errors.message)));
    });
}

}  // namespace

Status SaveRgbJpeg(const QImage& picture, const QString& path, int quality, const QByteArray& profile) {
    return Save(picture, path, {JCS_EXT_BGRX, quality, profile});
}

// Without a profile, so none is embedded with the inks.
Status SaveJpeg(const QImage& picture, const QString& path, int quality) {
    return Save(picture, path, {JCS_CMYK, quality});
}
