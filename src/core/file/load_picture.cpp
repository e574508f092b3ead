/*
 * Loads pictures for the rest of the program, leaving the decoding to DecodeApart. The public
 * functions share Load, which checks the path, takes the picture from memory or has it decoded,
 * and adds the path to the reason of a failure. LoadPictureInColors then deals with the embedded
 * profile: it may keep a copy as a file and convert the pixels to sRGB. Small pictures are
 * remembered for the whole process, behind a mutex that isn't held during decoding.
 */
#include "core/file/load_picture.h"

#include <QCache>
#include <QDir>
#include <QFile>
#include <mutex>

#include "core/base/folders.h"
#include "core/base/safe_file.h"
#include "core/color/icc_transform.h"
#include "core/color/profiles.h"
#include "core/file/decoder_process.h"
#include "core/file/file_types.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Tips and textures are asked for again and again, and starting the helper takes longer than decoding them.
// They are known by their content, so that a changed file is never mistaken.
Result<LoadedPicture> DecodeOrRemember(QFile& file, const DecodeRequest& request) {
    // At four bytes a pixel, 2 MiB are 1024 × 512 pixels.
    constexpr qint64 kSmallFile = 512 << 10, kSmallPicture = 2 << 20, kRememberedBytes = 32 << 20;
    static std::mutex mutex;
    // Lives until the process ends, so no destructor can run while another thread is still
    // loading.
    static auto& remembered = *new QCache<QByteArray, LoadedPicture>(kRememberedBytes);
    if (file.size() > kSmallFile) return DecodeApart(file, request);
    // The request is part of the key, because the same bytes give other pixels when reduced or
    // read under another extension. Afterwards a small file stands at its end when it reaches
    // DecodeApart.
    const QByteArray key = u"%1 %2 %3 %4 "_s.arg(request.extension)
                               .arg(request.how)
                               .arg(request.within.width())
                               .arg(request.within.height())
                               .toUtf8() +
                           file.read(kSmallFile);
    // The copy is made under the lock, since an insert by another thread may delete the remembered
    // picture.
    if (const std::lock_guard lock(mutex); const LoadedPicture* known = remembered.object(key)) return *known;

    // Two threads may decode the same file at once; the later insert then replaces the earlier.
    // Failures aren't remembered.
    Result<LoadedPicture> loaded = DecodeApart(file, request);
    if (loaded && loaded->picture.sizeInBytes() <= kSmallPicture) {
        const std::lock_guard lock(mutex);
        // The cache owns the new picture. The key counts towards the cost, for it holds the whole
        // file.
        remembered.insert(key, new LoadedPicture(*loaded),
                          key.size() + loaded->picture.sizeInBytes() + loaded->iccProfile.size());
    }
    return loaded;
}

Status WithPath(const Status& failure, const QString& path) {
    return Status::Failed(u"%1：%2"_s.arg(failure.Reason(), path));
}

Result<LoadedPicture> Load(const QString& path, DecodeRequest::How how, const QSize& within = {}) {
    if (!IsPictureFile(path)) return Status::Failed(u"不支持的文件类型：%1"_s.arg(path));
    // Opening a pipe would wait for ever.
    const QFileInfo info(path);
    QFile file(path);
    if (!info.isFile() || !file.open(QIODevice::ReadOnly))
        return Status::Failed(u"无法打开文件：%1"_s.arg(path));
    const Result<LoadedPicture> loaded = DecodeOrRemember(file, {info.suffix().toLower(), how, within});
    return loaded ? loaded : WithPath(loaded.GetStatus(), path);
}

// Most pictures of a camera carry the same profile: it is kept once. Another one of the same name stays.
Status KeepProfile(const QByteArray& profile, const QString& name) {
    QString target = UserPath(u"My色彩文件/%1.icc"_s.arg(name));
    const QDir folder = QFileInfo(target).dir();
    // Sizes are compared first, so that only files of the same length are read.
    for (const QFileInfo& file : folder.entryInfoList(QDir::Files | QDir::Hidden)) {
        if (file.size() != profile.size()) continue;
        if (const auto there = ReadWhole(file.filePath()); there && *there == profile) return {};
    }
    // For a picture a.jpg the names tried are "a.jpg.icc", "a.jpg (2).icc", "a.jpg (3).icc" and so
    // on, up to the first free one.
    for (int copy = 2; QFileInfo::exists(target); ++copy)
        target = folder.filePath(name + u" (%1).icc"_s.arg(copy));
    return WriteSafely(target, profile);
}

}  // namespace

Result<LoadedPicture> LoadPicture(const QString& path) {
    const Result<LoadedPicture> loaded = Load(path, DecodeRequest::Whole);
    // The decoder's success with a cut-off picture becomes a failure here; LoadPictureInColors
    // only gives notice of it.
    return loaded && loaded->isCutOff ? WithPath(DamagedFile(), path) : loaded;
}

Result<LoadedPicture> LoadPictureInColors(const QString& path, const ColorSettings& settings,
                                          QString& notice) {
    Result<LoadedPicture> loaded = Load(path, DecodeRequest::Whole);
    if (loaded && loaded->isCutOff) notice = u"文件的末尾已经丢失，图像不完整。"_s;
    if (loaded && loaded->hasMorePages)
        notice += u"这个文件有多页，只打开了第一页。用原来的文件名保存，会丢失其他各页。"_s;
    if (loaded && loaded->hasDamagedProfile) notice += u"图像中的配置文件已损坏，打开时没有使用它。"_s;
    if (!loaded || loaded->iccProfile.isEmpty()) return loaded;
    if (settings.m_bSaveProfileSeparately)
        if (const Status kept = KeepProfile(loaded->iccProfile, QFileInfo(path).fileName()); !kept)
            notice += u"图像中的配置文件未能另存：%1"_s.arg(kept.Reason());

    // Every picture is seen and edited as sRGB; inks have become that already.
    const IccProfile embedded = IccProfile::FromMemory(loaded->iccProfile);
    if (settings.m_nRgbPolicy != kPolicyConvertToWorking || embedded.ColorSpace() != u"RGB"_s) return loaded;
    const auto transform = CIccTransform::Create(embedded, IccProfile::Srgb(), settings.m_nRenderingIntent);
    // Without a transform the picture still opens, with its own colours and its profile.
    if (!transform) return loaded;
    transform->ApplyTo(loaded->picture);
    // The pixels are sRGB now; with the old profile left in, they would be converted a second
    // time.
    loaded->iccProfile.clear();
    return loaded;
}

Result<LoadedPicture> LoadReducedPicture(const QString& path, const QSize& within) {
    return Load(path, DecodeRequest::Reduced, within);
}
