/*
 * Finds the colour profiles that can be chosen, reads their colour space and adds new ones to the
 * user's own. Entries and settings refer to a profile by its path, while name and colour space are
 * read from the profile itself. AddUserProfile writes into a folder that ListProfiles scans, so a
 * new profile needs no further registration.
 */
#include "core/color/profiles.h"

#include <QFileInfo>
#include <algorithm>

#include "core/base/file_find.h"
#include "core/base/folders.h"
#include "core/base/safe_file.h"
#include "core/color/icc_transform.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A profile without a name is listed by its file name less the last suffix: "a.b.icc" gives "a.b".
ProfileEntry EntryOf(const IccProfile& profile, const QFileInfo& file) {
    const QString name = profile.Name();
    return {name.isEmpty() ? file.completeBaseName() : name, file.filePath(), profile.ColorSpace()};
}

}  // namespace

ColorSettings DefaultColorSettings() {
    ColorSettings settings;
    settings.m_strRgbProfile = DataPath(u"常用ICC/sRGB.icc"_s);
    settings.m_strCmykProfile = DataPath(u"常用ICC/default_cmyk.icc"_s);
    return settings;
}

QString ReadProfileColorSpace(const QString& path) {
    return IccProfile::FromFile(path).ColorSpace();
}
QString ReadProfileColorSpace(const QByteArray& bytes) {
    return IccProfile::FromMemory(bytes).ColorSpace();
}

QList<ProfileEntry> ListProfiles(const QString& colorSpace) {
    const ColorSettings defaults = DefaultColorSettings();
    QList<ProfileEntry> entries;
    for (const QString& folder :
         {DataPath(u"常用ICC"_s), UserPath(u"常用ICC"_s), UserPath(u"My色彩文件"_s)}) {
        CFileFindExt found;
        for (const QString& extension : {u"icc"_s, u"icm"_s}) found.FindFiles(folder, extension);
        for (const QString& path : found.Files()) {
            const QFileInfo file(folder + u'/' + path);
            const IccProfile profile = IccProfile::FromFile(file.filePath());
            if (profile.ColorSpace() == colorSpace) entries << EntryOf(profile, file);
        }
    }
    // Moves the two default profiles to the front; the rest keep the order of the folders. Paths
    // are compared as text, so both sides must spell them alike.
    std::stable_partition(entries.begin(), entries.end(), [&](const ProfileEntry& entry) {
        return entry.path == defaults.m_strRgbProfile || entry.path == defaults.m_strCmykProfile;
    });
    return entries;
}

Result<ProfileEntry> AddUserProfile(const QString& path) {
    const QFileInfo source(path);
    const Result<QByteArray> bytes = ReadWhole(path, kLargestProfile);
    if (!bytes) return bytes.GetStatus();
    const IccProfile profile = IccProfile::FromMemory(*bytes);
    if (!profile.IsValid()) return Status::Failed(u"这不是颜色配置文件：%1"_s.arg(path));
    if (profile.ColorSpace() != u"RGB"_s && profile.ColorSpace() != u"CMYK"_s)
        return Status::Failed(
            u"只能添加 RGB 或 CMYK 配置文件，该文件的颜色空间是 %1。"_s.arg(profile.ColorSpace()));
    // Another profile of the same name stays; the same one is not kept twice.
    for (int copy = 1;; ++copy) {
        // For "Press" the names tried are "Press", "Press (2)", "Press (3)" and so on.
        const QString name = source.completeBaseName() + (copy > 1 ? u" (%1)"_s.arg(copy) : QString());
        const QString target = UserPath(u"常用ICC/%1.icc"_s.arg(name));
        if (!QFileInfo::exists(target)) {
            if (const Status status = WriteSafely(target, *bytes); !status) return status;
        } else if (const auto there = ReadWhole(target, kLargestProfile); !there || *there != *bytes) {
            // The name is taken by a file that differs or can't be read. Equal bytes get past
            // this, and the existing copy is returned without writing.
            continue;
        }
        return EntryOf(profile, QFileInfo(target));
    }
}
