// Opening and saving a photo.

#include <FreeImage.h>
#include <png.h>

#include <QFile>
#include <QTemporaryDir>

#include "bench.h"
#include "core/file/decode_picture.h"
#include "core/file/decoder_process.h"
#include "core/file/free_image.h"
#include "core/file/jpeg_errors.h"
#include "core/file/save_picture.h"
#include "core/transform/rescale.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Of the package plasma-workspace-wallpapers, enlarged. A made-up picture packs as no photograph does.
const QImage& CameraPhoto() {
    // Loaded and enlarged once, at the first call; if the file cannot be loaded, Must ends the
    // program. The sides grow by 6000 / 2560 = 2.34 and 4000 / 1600 = 2.5, so the shape changes
    // slightly.
    static const QImage photo = [] {
        const auto loaded = LoadPicture(u"/usr/share/wallpapers/Path/contents/images/2560x1600.jpg"_s);
        Must(loaded.Ok());
        return Rescale(loaded->picture, {kWidth, kHeight}, Resampling::CatmullRom);
    }();
    return photo;
}

// The codecs alone. JPEG and PNG go straight between file and picture, with nothing copied or checked.

using File = std::unique_ptr<FILE, int (*)(FILE*)>;

File Open(const QString& path, const char* mode) {
    File file(std::fopen(QFile::encodeName(path).constData(), mode), std::fclose);
    Must(file != nullptr);
    return file;
}

void WriteJpeg(const QString& path, int quality) {
    const File file = Open(path, "wb");
    const ConstRows rows = ReadRows(CameraPhoto());
    jpeg_error_mgr errors;
    // With the standard handler, a fatal error prints a message and exits the program, so the
    // calls below go without checks.
    jpeg_compress_struct jpeg{.err = jpeg_std_error(&errors)};
    jpeg_create_compress(&jpeg);
    jpeg_stdio_dest(&jpeg, file.get());
    jpeg.image_width = kWidth;
    jpeg.image_height = kHeight;
    jpeg.input_components = 4;
    // On a little-endian machine a QRgb lies in memory as blue, green, red, alpha; the X tells the
    // encoder to ignore the fourth byte.
    jpeg.in_color_space = JCS_EXT_BGRX;
    // The defaults depend on the input colour space, so that is set first; the quality follows
    // because the defaults would overwrite it.
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    for (int y = 0; y < kHeight; ++y) {
        auto* row = reinterpret_cast<JSAMPROW>(const_cast<QRgb*>(rows[y]));
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
}

void ReadJpeg(const QString& path) {
    const File file = Open(path, "rb");
    QImage picture = TakeImage({kWidth, kHeight}, QImage::Format_ARGB32);
    jpeg_error_mgr errors;
    jpeg_decompress_struct jpeg{.err = jpeg_std_error(&errors)};
    jpeg_create_decompress(&jpeg);
    jpeg_stdio_src(&jpeg, file.get());
    jpeg_read_header(&jpeg, TRUE);
    // Reading the header sets a default for this, so the choice comes after it and before
    // decompression starts. The file must be 6000 x 4000, since the picture was sized without
    // asking the header.
    jpeg.out_color_space = JCS_EXT_BGRA;
    jpeg_start_decompress(&jpeg);
    for (int y = 0; y < kHeight; ++y) {
        JSAMPROW row = picture.scanLine(y);
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_destroy_decompress(&jpeg);
}

void ReadPng(const QString& path) {
    QImage picture = TakeImage({kWidth, kHeight}, QImage::Format_ARGB32);
    png_image png{.version = PNG_IMAGE_VERSION};
    Must(png_image_begin_read_from_file(&png, QFile::encodeName(path).constData()));
    png.format = PNG_FORMAT_BGRA;
    // A row stride of 0 means rows without gaps: 6000 x 4 = 24000 bytes, which is also how QImage
    // lays out 32-bit rows.
    Must(png_image_finish_read(&png, nullptr, picture.bits(), 0, nullptr));
}

void ReadTiff(const QString& path) {
    const FreeBitmap bitmap(FreeImage_Load(FIF_TIFF, QFile::encodeName(path).constData()));
    Must(!FromFreeBitmap(bitmap.get()).isNull());
}

void WriteByLibrary(const QString& path, FREE_IMAGE_FORMAT format) {
    // Converted once and shared by PNG and TIFF, so later runs time the library's saving alone.
    static const FreeBitmap bitmap = ToFreeBitmap(CameraPhoto());
    Must(FreeImage_Save(format, bitmap.get(), QFile::encodeName(path).constData()));
}

struct Kind {
    QString extension;
    SaveFormat format;
    void (*write)(const QString&);
    void (*read)(const QString&);
    double mostToSave, mostToOpen;
};
// Other programs write a PNG in five eighths of the time that the library takes when it is left to itself.
const Kind kKinds[] = {
    {u"jpeg"_s, SaveFormat::Jpeg, [](const QString& path) { WriteJpeg(path, 75); }, ReadJpeg, 1.2, 1.1},
    {u"png"_s, SaveFormat::Png, [](const QString& path) { WriteByLibrary(path, FIF_PNG); }, ReadPng, 0.625,
     1.5},
    {u"tiff"_s, SaveFormat::Tiff, [](const QString& path) { WriteByLibrary(path, FIF_TIFF); }, ReadTiff, 1.5,
     1.5}};

QString PathOf(const Kind& kind, const QString& name = u"photo"_s) {
    // The folder lasts until the program ends and is then deleted with its files. Different names
    // keep the saved file, the codec's file and the file to open apart.
    static const QTemporaryDir folder;
    return folder.filePath(name + u'.' + kind.extension);
}

void Save(const Kind& kind, const QString& path) {
    Must(SavePicture(CameraPhoto(), path, {.format = kind.format}).Ok());
}

void AddSaving() {
    Group("Saving, beside the codec alone");
    for (const Kind& kind : kKinds)
        Row("save " + kind.extension.toStdString(), {.times = kind.mostToSave},
            [&kind] { Save(kind, PathOf(kind, u"saved"_s)); }, {},
            {"codec", [&kind] { kind.write(PathOf(kind, u"codec"_s)); }});
}

// Decodes the same file in this process, so that a row set against it shows what the helper costs.
// The `true` compares by the clock, since a helper's work need not show in this process's own
// time.
Measure WithoutHelper(const Kind& kind, DecodeRequest::How how, const QSize& within = {}) {
    return {
        "inside",
        [&kind, how, within] {
            QFile file(PathOf(kind));
            DecodeHost host;
            Must(file.open(QFile::ReadOnly) && DecodePicture(file, {kind.extension, how, within}, host).Ok());
        },
        true};
}

void AddOpening() {
    constexpr int kCameraQuality = 95;
    // Static, so that it is still there when the rows run after this function has returned.
    static const DecoderInWaiting asInTheProgram;
    Group("Opening through the helper, beside the codec alone");
    // These files are written while rows are added, before anything is timed. This also loads
    // CameraPhoto, so the saving rows find it ready.
    for (const Kind& kind : kKinds) {
        if (kind.format == SaveFormat::Jpeg)
            WriteJpeg(PathOf(kind), kCameraQuality);
        else
            Save(kind, PathOf(kind));
        // Both fill memory that is new, as for the first picture of a day.
        const Work alone = [&kind] {
            kind.read(PathOf(kind));
            DropSpareImages();
        };
        const Work open = [&kind] {
            Must(LoadPicture(PathOf(kind)).Ok());
            DropSpareImages();
        };
        Row("open " + kind.extension.toStdString(), {.times = kind.mostToOpen}, open, {},
            {"codec", alone, true});
    }
    static constexpr QSize kPreview(120, 120);
    // Relies on JPEG being the first entry of kKinds.
    const Kind& jpeg = kKinds[0];
    Row(
        "preview jpeg", {}, [&jpeg] { Must(LoadReducedPicture(PathOf(jpeg), kPreview).Ok()); }, {},
        WithoutHelper(jpeg, DecodeRequest::Reduced, kPreview));
    // A few pixels are no work: this is what the helper adds to a file.
    Must(SavePicture(NewPicture(16, 16, qRgb(90, 120, 60)), PathOf(jpeg, u"tiny"_s), {.format = jpeg.format})
             .Ok());
    // No comparison is given, so Row takes the copy of the photo; the limit of 30 ms is what
    // judges this row.
    Row("the helper itself", {.milliseconds = 30}, [&jpeg] {
        QFile file(PathOf(jpeg, u"tiny"_s));
        Must(file.open(QFile::ReadOnly) && DecodeApart(file, {jpeg.extension}).Ok());
    });
}

}  // namespace

void AddRows() {
    AddSaving();
    AddOpening();
}
