/*
 * Saves a picture as a JPEG of four channels through libjpeg. SaveJpeg opens the temporary path
 * that WriteSafely gives it, owns the file, the line buffer and the error record, and turns the
 * outcome into a Status; Write compresses row by row. The split matters because an error jumps
 * back inside Write, and a jump runs no destructors.
 */
#include "core/file/cmyk_jpeg.h"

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

int DotsPerInch(int dotsPerMeter) {
    // 2835 dots a metre give 72. The field in the file has 16 bits, and a picture without a
    // resolution gets 1.
    return std::clamp(qRound(dotsPerMeter * 0.0254), 1, 0xffff);
}

bool Write(FILE* file, const ConstRows& rows, const QSize& dotsPerInch, int quality, JSAMPLE* line,
           JpegErrors* errors) {
    jpeg_compress_struct jpeg;
    jpeg.err = &errors->base;
    // Errors of libjpeg arrive here as a second return. Objects with destructors must not be made
    // below this line in Write.
    if (setjmp(errors->back)) {
        jpeg_destroy_compress(&jpeg);
        return false;
    }
    jpeg_create_compress(&jpeg);
    jpeg_stdio_dest(&jpeg, file);
    jpeg.image_width = rows.Width();
    jpeg.image_height = rows.Height();
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_CMYK;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    // These must follow jpeg_set_defaults, which resets the density and leaves the JFIF header off
    // for CMYK.
    jpeg.write_JFIF_header = TRUE;
    jpeg.density_unit = kPerInch;
    jpeg.X_density = UINT16(dotsPerInch.width());
    jpeg.Y_density = UINT16(dotsPerInch.height());
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        const QRgb* const from = rows[jpeg.next_scanline];
        for (int x = 0; x < rows.Width(); ++x) {
            const QRgb c = OnWhite(from[x]);
            line[4 * x] = qRed(c);
            line[4 * x + 1] = qGreen(c);
            line[4 * x + 2] = qBlue(c);
            // Full light in the fourth channel means no black.
            line[4 * x + 3] = 255;
        }
        jpeg_write_scanlines(&jpeg, &line, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    return true;
}

}  // namespace

Status SaveJpeg(const QImage& picture, const QString& path, int quality) {
    if (picture.isNull()) return Status::Failed(u"没有可以保存的图像"_s);
    return WriteSafely(path, [&](const QString& temporary) {
        FILE* const file = std::fopen(QFile::encodeName(temporary).constData(), "wbe");
        if (!file) return WriteFailure(errno);
        std::vector<JSAMPLE> line(4 * size_t(picture.width()));
        JpegErrors errors;
        const QSize dots(DotsPerInch(picture.dotsPerMeterX()), DotsPerInch(picture.dotsPerMeterY()));
        const bool written = Write(file, ReadRows(picture), dots, quality, line.data(), &errors);
        // Noted before fclose, which may change errno. Closing can fail too, as it writes what is
        // still buffered; trouble with the file is reported ahead of libjpeg's message.
        const int error = std::ferror(file) ? errno : 0;
        if (std::fclose(file) != 0 || error != 0) return WriteFailure(error != 0 ? error : errno);
        return written ? Status()
                       : Status::Failed(u"JPEG文件保存失败：%1"_s.arg(QLatin1StringView(errors.message)));
    });
}
