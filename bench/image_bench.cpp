// Inks, windows, sizes and files of a whole picture.

#include <FreeImage.h>

#include <QTemporaryDir>

#include "bench.h"
#include "core/color/channels.h"
#include "core/color/icc_transform.h"
#include "core/color/profiles.h"
#include "core/color/pun_color.h"
#include "core/file/free_image.h"
#include "core/file/load_picture.h"
#include "core/file/save_picture.h"
#include "core/picture/box_mean.h"

namespace {

void AddInks() {
    static const IccProfile wide =
        IccProfile::Rgb({0.3127, 0.329}, {0.64, 0.33}, {0.21, 0.71}, {0.15, 0.06}, 2.2);
    static const IccProfile print = IccProfile::FromFile(DefaultColorSettings().m_strCmykProfile);
    Group("Channels, inks and profiles");
    Change("show red", {}, [](QImage& p) { ChannelPicture(p, ColorMode::Rgb, 1); });
    Change("show cyan", {}, [](QImage& p) { ChannelPicture(p, ColorMode::Cmyk, 1); });
    Change("merge black", {}, [](QImage& p) {
        static const QImage edited = NewPicture(kWidth, kHeight, qRgb(90, 90, 90));
        MergeChannel(p, ColorMode::Cmyk, 4, edited);
    });
    Change("colours as printed", {}, ApplyPunColorToImage);
    Change("to a wide RGB profile", {}, [](QImage& p) { Must(ApplyProfile(p, wide, 0).Ok()); });
    Change("separate into inks", {}, [](QImage& p) { ConvertToCmykImage(p, IccProfile::Srgb(), print, 0); });
}

// All sizes have the same limit: a mean must not grow with its window.
void AddWindows() {
    Group("Means of n x n pixels");
    for (const int size : {3, 30, 300, 2000})
        Change(std::to_string(size), {}, [=](QImage& p) { BoxMean(p, BoxWindow::Square(size)); });
}

// Beside what the image library takes for the same file.
void AddFiles() {
    struct Kind {
        const char* name;
        SaveFormat format;
        FREE_IMAGE_FORMAT number;
        int flags;
    };
    static QTemporaryDir folder;
    Group("Files, beside the codec alone");
    for (const Kind& kind : {Kind{"JPEG", SaveFormat::Jpeg, FIF_JPEG, JPEG_QUALITYGOOD},
                             Kind{"PNG", SaveFormat::Png, FIF_PNG, PNG_DEFAULT},
                             Kind{"TIFF", SaveFormat::Tiff, FIF_TIFF, TIFF_DEFAULT}}) {
        const QString path =
            folder.filePath(QStringLiteral("photo.") + QString::fromLatin1(kind.name).toLower());
        const std::string other = path.toStdString() + "-codec";
        const bool isJpeg = kind.format == SaveFormat::Jpeg;
        const Work saveAlone = [=] {
            static const FreeBitmap bitmaps[] = {ToFreeBitmap(Photo()), ToFreeBitmap(Photo(), false)};
            FreeImage_Save(kind.number, bitmaps[isJpeg].get(), other.c_str(), kind.flags);
        };
        const Work openAlone = [=] {
            FreeImage_Unload(FreeImage_Load(kind.number, other.c_str(), isJpeg ? JPEG_ACCURATE : 0));
        };
        Row(std::string("save ") + kind.name, {.times = 1.5},
            [=] { Must(SavePicture(Photo(), path, {.format = kind.format}).Ok()); }, {},
            {"codec", saveAlone});
        Row(std::string("open ") + kind.name, {.times = 1.5}, [=] { Must(LoadPicture(path).Ok()); }, {},
            {"codec", openAlone});
    }
}

}  // namespace

void AddRows() {
    AddInks();
    AddWindows();
    AddFiles();
}
