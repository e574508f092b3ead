/*
 * Decodes JPEG 2000 with OpenJPEG in two steps. The constructor joins the file to a stream, picks
 * the codec and reads the header into m_image; Facts and Read need that image, so IsOpen must be
 * asked first. Read then decodes the pixels into the same image and turns the channels of each
 * pixel into one colour of 8 bits each. The stream keeps only the file's address, so the file must
 * outlive the reader.
 */
#include "core/file/jpeg2000_reader.h"

#include <openjpeg.h>

#include <QThread>
#include <algorithm>
#include <climits>
#include <span>

#include "core/picture/picture.h"

namespace {

QIODevice& Device(void* handle) {
    return *static_cast<QIODevice*>(handle);
}

opj_stream_t* StreamOf(QIODevice& file) {
    opj_stream_t* stream = opj_stream_default_create(OPJ_TRUE);
    if (!stream) return nullptr;
    opj_stream_set_user_data(stream, &file, nullptr);
    opj_stream_set_user_data_length(stream, file.size());
    opj_stream_set_read_function(stream, [](void* to, OPJ_SIZE_T bytes, void* handle) {
        const qint64 got = Device(handle).read(static_cast<char*>(to), bytes);
        // OpenJPEG knows the end of the data by -1, not by 0, so an empty or failed read is turned
        // into that.
        return OPJ_SIZE_T(got > 0 ? got : -1);
    });
    opj_stream_set_skip_function(stream, [](OPJ_OFF_T bytes, void* handle) -> OPJ_OFF_T {
        return Device(handle).seek(Device(handle).pos() + bytes) ? bytes : -1;
    });
    opj_stream_set_seek_function(
        stream, [](OPJ_OFF_T place, void* handle) -> OPJ_BOOL { return Device(handle).seek(place); });
    return stream;
}

// LevelAt relies on this: it divides by dx and dy, takes 1 from w and h, which have no sign, and
// shifts by the depth.
bool IsSound(const opj_image_comp_t& channel) {
    return channel.data && channel.w > 0 && channel.h > 0 && channel.dx > 0 && channel.dy > 0 &&
           channel.prec >= 1 && channel.prec <= 31;
}

// 0 … 255, whatever the channel's depth, sign and size.
int LevelAt(const opj_image_comp_t& channel, quint32 x, quint32 y) {
    // A channel stored at half the size has dx 2, so pixels 4 and 5 both use column 2. The limit
    // keeps the last pixels inside when the sizes do not divide evenly.
    const size_t column = std::min(x / channel.dx, channel.w - 1),
                 row = std::min(y / channel.dy, channel.h - 1);
    const qint64 most = (qint64(1) << channel.prec) - 1;
    // Signed values are lifted by half the range, 2048 at 12 bits, so that the lowest becomes 0.
    // The sum has 64 bits and cannot overflow before it is clamped.
    const qint64 value = std::clamp<qint64>(
        channel.data[row * channel.w + column] + (channel.sgnd ? most / 2 + 1 : 0), 0, most);
    // Deep values lose their low bits: 4095 at 12 bits becomes 255. Shallow ones are stretched so
    // that their highest is 255 too: 9 at 4 bits gives 9 * 255 / 15 = 153.
    return int(channel.prec >= 8 ? value >> (channel.prec - 8) : value * 255 / most);
}

}  // namespace

Jpeg2000Reader::Jpeg2000Reader(QIODevice& file)
    : m_stream(StreamOf(file), opj_stream_destroy), m_codec(nullptr, opj_destroy_codec) {
    if (!m_stream || !file.seek(0)) return;
    // A bare stream begins with ff 4f; everything else is tried as a file in boxes. Peeking leaves
    // the position at 0 for the header.
    m_codec.reset(opj_create_decompress(file.peek(2) == "\xff\x4f" ? OPJ_CODEC_J2K : OPJ_CODEC_JP2));
    opj_dparameters_t usual;
    opj_set_default_decoder_parameters(&usual);
    if (!m_codec || !opj_setup_decoder(m_codec.get(), &usual)) return;
    opj_codec_set_threads(m_codec.get(), QThread::idealThreadCount());  // without them it works alone
    // A failed header may leave a half-made image. Setting m_image to null makes IsOpen false and
    // keeps the destructor from freeing it again.
    if (!opj_read_header(m_stream.get(), m_codec.get(), &m_image))
        opj_image_destroy(std::exchange(m_image, nullptr));
}

Jpeg2000Reader::~Jpeg2000Reader() {
    opj_image_destroy(m_image);
}

LoadedPicture Jpeg2000Reader::Facts() const {
    // Sides beyond the range of int are capped, so that they stay positive and too large rather
    // than turn negative.
    const auto side = [](quint32 from, quint32 to) { return int(std::min<quint32>(to - from, INT_MAX)); };
    LoadedPicture facts{.isCmyk = m_image->color_space == OPJ_CLRSPC_CMYK,
                        .fileSize = {side(m_image->x0, m_image->x1), side(m_image->y0, m_image->y1)}};
    for (const opj_image_comp_t& channel : std::span(m_image->comps, m_image->numcomps))
        facts.bitsPerPixel += channel.prec;
    if (m_image->icc_profile_buf)
        facts.iccProfile =
            QByteArray(reinterpret_cast<const char*>(m_image->icc_profile_buf), m_image->icc_profile_len);
    return facts;
}

bool Jpeg2000Reader::Read(QImage& picture) {
    if (!opj_decode(m_codec.get(), m_stream.get(), m_image)) return false;
    const int count = m_image->numcomps;
    // One or two channels are grey with an optional alpha. Four are inks only if the file says so,
    // else three colours and an alpha.
    const int colors = count < 3 ? 1 : count > 3 && m_image->color_space == OPJ_CLRSPC_CMYK ? 4 : 3;
    // One channel behind the colours is taken as alpha, and further ones are ignored.
    const std::span channels(m_image->comps, std::min(count, colors + 1));
    if (channels.empty() || !std::ranges::all_of(channels, IsSound)) return false;
    // A bare stream does not name its colours; only differences to the brightness are ever stored smaller.
    const bool isYcc =
        colors == 3 && (m_image->color_space == OPJ_CLRSPC_SYCC || channels[1].dx > channels[0].dx);

    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        for (int x = 0; x < rows.Width(); ++x) {
            // Channels that the file lacks stay at 255, so a picture without alpha is opaque. The
            // alpha always lies at v[colors].
            int v[5] = {255, 255, 255, 255, 255};
            for (size_t i = 0; i < channels.size(); ++i) v[i] = LevelAt(channels[i], x, y);
            if (colors == 1) {
                rows[y][x] = qRgba(v[0], v[0], v[0], v[1]);
            } else if (colors == 4) {
                // Full ink is 255. Cyan 0 with black 55 leaves 255 * 200 / 255 = 200 of red light.
                const auto light = [&](int i) { return (255 - v[i]) * (255 - v[3]) / 255; };
                rows[y][x] = qRgba(light(0), light(1), light(2), v[4]);
            } else if (isYcc) {
                // The differences are stored around 128; where both are 128 the pixel is a plain
                // grey.
                const double grey = v[0] + 0.5, blue = v[1] - 128, red = v[2] - 128;
                rows[y][x] =
                    qRgba(ClampToByte(grey + 1.402 * red), ClampToByte(grey - 0.344 * blue - 0.714 * red),
                          ClampToByte(grey + 1.772 * blue), v[3]);
            } else {
                rows[y][x] = qRgba(v[0], v[1], v[2], v[3]);
            }
        }
    });
    return true;
}
