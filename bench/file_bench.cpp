// Opening and saving a photo.

#include <FreeImage.h>

#include <QFile>
#include <QTemporaryDir>

#include "bench.h"
#include "core/file/decode_picture.h"
#include "core/file/free_image.h"
#include "core/file/save_picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Kind {
    QString extension;
    SaveFormat format;
    FREE_IMAGE_FORMAT number;
    int flags;
    double mostToSave, mostToOpen;
};
// Other programs write a PNG in five eighths of the time that the library takes when it is left to itself.
const Kind kKinds[] = {{u"jpeg"_s, SaveFormat::Jpeg, FIF_JPEG, JPEG_QUALITYGOOD, 1.5, 1.3},
                       {u"png"_s, SaveFormat::Png, FIF_PNG, PNG_DEFAULT, 0.625, 1.5},
                       {u"tiff"_s, SaveFormat::Tiff, FIF_TIFF, TIFF_DEFAULT, 1.5, 1.5}};

QString PathOf(const Kind& kind) {
    static const QTemporaryDir folder;
    return folder.filePath(u"photo."_s + kind.extension);
}

// As it comes from a camera. Noise in each pixel by itself packs as no photograph does.
const QImage& CameraPhoto() {
    static const QImage photo = [] {
        Must(SavePicture(Photo(), PathOf(kKinds[0]), {.format = SaveFormat::Jpeg}).Ok());
        return LoadPicture(PathOf(kKinds[0]))->picture.copy();
    }();
    return photo;
}

void Save(const Kind& kind) {
    Must(SavePicture(CameraPhoto(), PathOf(kind), {.format = kind.format}).Ok());
}

void AddSaving() {
    Group("Saving, beside the codec alone");
    for (const Kind& kind : kKinds) {
        const Work alone = [&kind] {
            static const FreeBitmap bitmaps[] = {ToFreeBitmap(CameraPhoto()),
                                                 ToFreeBitmap(CameraPhoto(), false)};
            FreeImage_Save(kind.number, bitmaps[kind.format == SaveFormat::Jpeg].get(),
                           QFile::encodeName(PathOf(kind) + u"-codec"_s).constData(), kind.flags);
        };
        Row("save " + kind.extension.toStdString(), {.times = kind.mostToSave}, [&kind] { Save(kind); }, {},
            {"codec", alone});
    }
}

Measure WithoutHelper(const Kind& kind, DecodeRequest::How how, const QSize& within = {}) {
    return {
        "inside", [&kind, how, within] {
            QFile file(PathOf(kind));
            DecodeHost host;
            Must(file.open(QFile::ReadOnly) && DecodePicture(file, {kind.extension, how, within}, host).Ok());
        }};
}

void AddOpening() {
    Group("Opening through the helper, beside the library inside the program");
    for (const Kind& kind : kKinds) {
        Save(kind);
        const Work inside = [&kind] {
            const FreeBitmap bitmap(FreeImage_Load(kind.number, QFile::encodeName(PathOf(kind)).constData(),
                                                   kind.format == SaveFormat::Jpeg ? JPEG_ACCURATE : 0));
            Must(!FromFreeBitmap(bitmap.get()).isNull());
        };
        Row("open " + kind.extension.toStdString(), {.times = kind.mostToOpen},
            [&kind] { Must(LoadPicture(PathOf(kind)).Ok()); }, {}, {"inside", inside});
    }
    static constexpr QSize kPreview(120, 120);
    const Kind& jpeg = kKinds[0];
    Row(
        "preview jpeg", {}, [&jpeg] { Must(LoadReducedPicture(PathOf(jpeg), kPreview).Ok()); }, {},
        WithoutHelper(jpeg, DecodeRequest::Reduced, kPreview));
    // Reading a header is no work: this is what the helper adds to every preview.
    Row(
        "the helper itself", {.milliseconds = 30}, [&jpeg] { Must(LoadPictureInfo(PathOf(jpeg)).Ok()); }, {},
        WithoutHelper(jpeg, DecodeRequest::InfoOnly));
}

}  // namespace

void AddRows() {
    AddSaving();
    AddOpening();
}
