#include "core/file/jpeg_reader.h"

#include "core/file/jpeg_errors.h"
#include "core/picture/picture.h"

bool ReadPlainJpeg(const QByteArray& file, QImage& picture) {
    const Rows rows = WriteRows(picture);
    JpegErrors errors;
    jpeg_decompress_struct jpeg;
    jpeg.err = &errors.base;
    if (setjmp(errors.back)) {
        jpeg_destroy_decompress(&jpeg);
        return false;
    }
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const uchar*>(file.constData()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    jpeg.out_color_space = JCS_EXT_BGRA;
    jpeg_start_decompress(&jpeg);
    const bool fits = QSize(jpeg.output_width, jpeg.output_height) == picture.size();
    while (fits && errors.base.num_warnings == 0 && jpeg.output_scanline < jpeg.output_height) {
        auto* row = reinterpret_cast<JSAMPROW>(rows[jpeg.output_scanline]);
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_destroy_decompress(&jpeg);
    return fits && errors.base.num_warnings == 0;
}
