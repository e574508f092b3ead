/*
 * Decodes a JPEG with libjpeg into rows that the caller hands out one at a time. Source feeds the
 * file in pieces and supplies an end mark when it runs out, while failures jump back to the setjmp
 * in ReadPlainJpeg. Warnings are only counted: before the file's end they make the picture
 * unsound, after it they are a sign that something is missing. `hasEnded` is what tells the two
 * apart.
 */
#include "core/file/jpeg_reader.h"

#include <algorithm>

#include "core/file/jpeg_errors.h"

namespace {

// The file, piece by piece. libjpeg asks for nothing behind the end mark: a file that ends before has lost
// it, and gets another one.
struct Source {
    explicit Source(QIODevice& device) : file(&device) {
        // Nothing to prepare: the buffer starts with 0 bytes, so libjpeg asks for the first piece
        // by itself.
        base.init_source = base.term_source = [](j_decompress_ptr) {};
        base.resync_to_restart = jpeg_resync_to_restart;
        base.fill_input_buffer = [](j_decompress_ptr jpeg) -> boolean {
            auto* source = reinterpret_cast<Source*>(jpeg->src);
            const qint64 got =
                source->file->read(reinterpret_cast<char*>(source->piece), sizeof source->piece);
            if (got > 0) {
                source->base.next_input_byte = source->piece;
                source->base.bytes_in_buffer = got;
                return TRUE;
            }
            // Warnings from before the end mean damage and not just a cut, so decoding is given up
            // here; error_exit does not return.
            if (!source->hasEnded && jpeg->err->num_warnings > 0)
                jpeg->err->error_exit(reinterpret_cast<j_common_ptr>(jpeg));
            static constexpr JOCTET kEndMark[] = {0xff, JPEG_EOI};
            source->hasEnded = true;
            source->base.next_input_byte = kEndMark;
            source->base.bytes_in_buffer = sizeof kEndMark;
            return TRUE;
        };
        base.skip_input_data = [](j_decompress_ptr jpeg, long count) {
            if (count <= 0) return;
            jpeg_source_mgr& source = *jpeg->src;
            // The skip may reach over several pieces. Behind the file's end each refill brings the
            // two bytes of the mark, so the loop still comes to an end.
            while (size_t(count) > source.bytes_in_buffer) {
                count -= source.bytes_in_buffer;
                source.fill_input_buffer(jpeg);
            }
            source.next_input_byte += count;
            source.bytes_in_buffer -= count;
        };
    }

    // Must stay the first member, as the callbacks cast jpeg->src back to Source.
    jpeg_source_mgr base{};
    QIODevice* file;
    bool hasEnded = false;  // without its end mark
    JOCTET piece[64 << 10];
};

// Whether the file ended before its picture did. libjpeg says nothing when whole scans are missing, nor of
// arithmetic codes, which never run out.
bool LacksData(const jpeg_decompress_struct& jpeg) {
    if (jpeg.err->num_warnings > 0 || jpeg.arith_code) return true;
    for (int i = 0; i < jpeg.num_components; ++i) {
        // libjpeg sets this table when a component's first scan begins; null means that no scan of
        // it came.
        if (!jpeg.comp_info[i].quant_table) return true;
        // Only progressive files have these numbers. 0 means that a coefficient is known to its
        // last bit, so all 64 of each component must be 0.
        if (jpeg.coef_bits && std::ranges::count(jpeg.coef_bits[i], 0) != DCTSIZE2) return true;
    }
    return false;
}

}  // namespace

bool ReadPlainJpeg(QIODevice& file, const QSize& size, const std::function<QRgb*()>& nextRow,
                   bool& isCutOff) {
    if (!file.seek(0)) return false;
    Source source(file);
    JpegErrors errors;
    jpeg_decompress_struct jpeg;
    jpeg.err = &errors.base;
    // Reached again by longjmp from any later libjpeg call. `isCutOff` is then left as it was.
    if (setjmp(errors.back)) {
        jpeg_destroy_decompress(&jpeg);
        return false;
    }
    jpeg_create_decompress(&jpeg);
    jpeg.src = &source.base;
    jpeg_read_header(&jpeg, TRUE);
    // The byte order of a QRgb in memory on little-endian machines, with the alpha filled in as
    // opaque. libjpeg cannot turn inks into it and fails, which gives false.
    jpeg.out_color_space = JCS_EXT_BGRA;
    const bool fits = QSize(jpeg.image_width, jpeg.image_height) == size;
    if (fits) jpeg_start_decompress(&jpeg);
    // Asked before each row, so that damage stops the decoding at once. It uses nothing of `jpeg`
    // and so still holds after that is destroyed.
    const auto isSound = [&] { return fits && (source.hasEnded || errors.base.num_warnings == 0); };
    while (isSound() && jpeg.output_scanline < jpeg.output_height) {
        auto* row = reinterpret_cast<JSAMPROW>(nextRow());
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    // Must come before the destroy, which frees the tables that LacksData looks at.
    isCutOff = isSound() && source.hasEnded && LacksData(jpeg);
    jpeg_destroy_decompress(&jpeg);
    return isSound();
}
