// Tones, colours, windows and files of a whole picture.

#include <FreeImage.h>

#include <QTemporaryDir>

#include "bench.h"
#include "core/adjust/hue_match.h"
#include "core/adjust/levels.h"
#include "core/adjust/luminance.h"
#include "core/adjust/recolor.h"
#include "core/adjust/shadow_highlight.h"
#include "core/adjust/tone.h"
#include "core/color/channels.h"
#include "core/color/icc_transform.h"
#include "core/color/profiles.h"
#include "core/color/pun_color.h"
#include "core/file/free_image.h"
#include "core/file/load_picture.h"
#include "core/file/save_picture.h"
#include "core/picture/box_mean.h"
#include "core/transform/rescale.h"
#include "core/transform/turn.h"

namespace {

constexpr Most kTable{.times = 4}, kModel{.times = 20};

void AddPasses() {
    Group("Tables and simple passes");
    Change("levels", kTable, [](QImage& p) { ApplyLevels(p, LevelsOptions({.black = 10, .white = 240})); });
    Change("brightness and contrast", kTable,
           [](QImage& p) { ApplyToneAdjustments(p, {.brightness = 120, .contrast = 110}); });
    Change("invert", kTable, Invert);
    Change("desaturate", kTable, Desaturate);
    Change("threshold", kTable, [](QImage& p) { Threshold(p, 128); });
    Change("posterize", kTable, [](QImage& p) { Posterize(p, 8); });
    Change("duotone", kTable, [](QImage& p) { Colorize(p, 0xff0000); });
    Change("tint", kTable, [](QImage& p) { TintImage(p, 0x204060, 10); });
    Change("fill", kTable, [](QImage& p) { FillImageRect(p, 0x204060, -1); });
}

void AddModels() {
    Group("Passes through a colour model");
    Change("hue", kModel, [](QImage& p) { ApplyToneAdjustments(p, {.hue = 30}); });
    Change("saturation", kModel, [](QImage& p) { ApplyToneAdjustments(p, {.saturation = 120}); });
    Change("hue of one channel", kModel, [](QImage& p) { AdjustChannels(p, {.red = {.hue = 30}}); });
    Change("match hues", kModel, [](QImage& p) { MatchHues(p, Photo(2)); });
    Change("auto contrast", kModel, [](QImage& p) { AutoContrast(p); });
    Change("equalize", kModel, [](QImage& p) { Equalize(p); });
    Change("shadow and highlight", kModel,
           [](QImage& p) { ShadowHighlight(p, {.shadowAmount = 10, .highlightAmount = 10}); });
    Change("histogram", kModel, [](QImage& p) { CImageHistogram counts(p); });
}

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

void AddSizes() {
    Group("Other sizes and turns");
    constexpr Most kScaled{.milliseconds = 200};
    Change("half as wide and high", kScaled, [](QImage& p) {
        Rescale(p, {kWidth / 2, kHeight / 2}, Resampling::CatmullRom);
    });
    Change("a thumbnail", kScaled, [](QImage& p) { Rescale(p, {300, 200}, Resampling::CatmullRom); });
    Change("mirror", kTable, FlipHorizontal);
    Change("a quarter turn", kModel, [](QImage& p) { RotatePicture(p, 90); });
    Change("a turn by 30 degrees", {.milliseconds = 1000}, [](QImage& p) { RotatePicture(p, 30); });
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
    AddPasses();
    AddModels();
    AddInks();
    AddWindows();
    AddSizes();
    AddFiles();
}
