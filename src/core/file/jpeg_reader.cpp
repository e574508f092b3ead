#include "core/file/jpeg_reader.h"

#include "core/file/jpeg_errors.h"

namespace {

// The file, piece by piece. Its end is an error: libjpeg asks for nothing behind the end mark.
struct Source {
    explicit Source(QIODevice& device) : file(&device) {
        base.init_source = base.term_source = [](j_decompress_ptr) {};
        base.resync_to_restart = jpeg_resync_to_restart;
        base.fill_input_buffer = [](j_decompress_ptr jpeg) -> boolean {
            auto* source = reinterpret_cast<Source*>(jpeg->src);
            const qint64 got =
                source->file->read(reinterpret_cast<char*>(source->piece), sizeof source->piece);
            if (got <= 0) jpeg->err->error_exit(reinterpret_cast<j_common_ptr>(jpeg));
            source->base.next_input_byte = source->piece;
            source->base.bytes_in_buffer = got;
            return TRUE;
        };
        base.skip_input_data = [](j_decompress_ptr jpeg, long count) {
            if (count <= 0) return;
            jpeg_source_mgr& source = *jpeg->src;
            while (size_t(count) > source.bytes_in_buffer) {
                count -= source.bytes_in_buffer;
                source.fill_input_buffer(jpeg);
            }
            source.next_input_byte += count;
            source.bytes_in_buffer -= count;
        };
    }

    jpeg_source_mgr base{};
    QIODevice* file;
    JOCTET piece[64 << 10];
};

}  // namespace

bool ReadPlainJpeg(QIODevice& file, const QSize& size, const std::function<QRgb*()>& nextRow) {
    if (!file.seek(0)) return false;
    Source source(file);
    JpegErrors errors;
    jpeg_decompress_struct jpeg;
    jpeg.err = &errors.base;
    if (setjmp(errors.back)) {
        jpeg_destroy_decompress(&jpeg);
        return false;
    }
    jpeg_create_decompress(&jpeg);
    jpeg.src = &source.base;
    jpeg_read_header(&jpeg, TRUE);
    jpeg.out_color_space = JCS_EXT_BGRA;
    const bool fits = QSize(jpeg.image_width, jpeg.image_height) == size;
    if (fits) jpeg_start_decompress(&jpeg);
    while (fits && errors.base.num_warnings == 0 && jpeg.output_scanline < jpeg.output_height) {
        auto* row = reinterpret_cast<JSAMPROW>(nextRow());
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_destroy_decompress(&jpeg);
    return fits && errors.base.num_warnings == 0;
}
