#include "core/base/safe_file.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QUuid>
#include <cerrno>
#include <ctime>
#include <filesystem>
#include <limits>

using namespace Qt::Literals::StringLiterals;

namespace {

// The file at the end of all links, which need not exist yet. Still a link when they run in a circle.
QFileInfo BehindLinks(const QString& path) {
    constexpr int kMostLinks = 40;
    std::filesystem::path file = QFile::encodeName(path).toStdString();
    for (int i = 0; i < kMostLinks; ++i) {
        std::error_code noLink;
        const std::filesystem::path next = std::filesystem::read_symlink(file, noLink);
        if (noLink) break;
        file = file.parent_path() / next;
    }
    return QFileInfo(QFile::decodeName(file.c_str()));
}

// The new file belongs to those whom the old one belonged to; a group that it can't have gets no more than
// everybody.
void TakeOverRights(int file, const struct stat& old) {
    const bool keepsGroup = fchown(file, old.st_uid, old.st_gid) == 0 || fchown(file, -1, old.st_gid) == 0;
    const mode_t rights = old.st_mode & ACCESSPERMS;
    fchmod(file, keepsGroup ? rights : (rights & ~S_IRWXG) | (rights & S_IRWXO) << 3);
}

// Whoever writes a temporary file holds this lock, which ends with the process. It lies behind all content,
// because some network drives let no second descriptor write what is locked.
struct flock WritersLock() {
    return {.l_type = F_WRLCK,
            .l_whence = SEEK_SET,
            .l_start = std::numeric_limits<off_t>::max() / 2,
            .l_len = 1};
}

bool IsLeftOver(int folder, const char* name) {
    constexpr int kSecondsToLock = 60;
    static const QRegularExpression ours(u"^\\.vemo-[0-9a-f]{12}(\\.[^.]+)?$"_s);
    struct stat facts;
    if (qstrncmp(name, ".vemo-", 6) != 0 || !ours.match(QFile::decodeName(name)).hasMatch() ||
        fstatat(folder, name, &facts, AT_SYMLINK_NOFOLLOW) != 0 || !S_ISREG(facts.st_mode))
        return false;
    // A file is made first, then locked, then written.
    if (facts.st_size == 0 && std::time(nullptr) - facts.st_mtime < kSecondsToLock) return false;
    const int file = openat(folder, name, O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
    if (file < 0) return false;
    struct flock lock = WritersLock();
    const bool isFree = fcntl(file, F_OFD_GETLK, &lock) == 0 && lock.l_type == F_UNLCK;
    close(file);
    return isFree;
}

// The temporary files of saves that were killed.
void RemoveLeftOvers(const QString& path) {
    DIR* folder = opendir(QFile::encodeName(path).constData());
    if (!folder) return;
    const QScopeGuard tidy([folder] { closedir(folder); });
    while (const dirent* entry = readdir(folder))
        if (IsLeftOver(dirfd(folder), entry->d_name)) unlinkat(dirfd(folder), entry->d_name, 0);
}

}  // namespace

Status WriteFailure(int error, const QString& path) {
    const QString why = error == ENOSPC || error == EDQUOT ? u"磁盘已满"_s
                        : error == EFBIG  ? u"磁盘已满，或文件超过了允许的大小"_s
                        : error == ENOENT ? u"文件夹不存在"_s
                                          : qt_error_string(error != 0 ? error : EIO);
    return Status::Failed(u"写入文件失败：%1"_s.arg(path.isEmpty() ? why : u"%1（%2）"_s.arg(why, path)));
}

Status WriteSafely(const QString& path, const std::function<Status(const QString&)>& write) {
    // A link is written through: the file it names is replaced, not the link.
    const QFileInfo info = BehindLinks(path);
    if (info.isSymLink() || (info.exists() && !(info.isFile() && info.isWritable())))
        return Status::Failed(u"文件不可写：%1"_s.arg(path));
    if (const QFileInfo folder(info.path()); folder.exists() && !folder.isWritable())
        return Status::Failed(u"文件夹不可写：%1"_s.arg(folder.filePath()));
    RemoveLeftOvers(info.path());
    const QString temporary = info.path() + u"/.vemo-"_s +
                              QUuid::createUuid().toString(QUuid::Id128).left(12) +
                              (info.suffix().isEmpty() ? QString() : u'.' + info.suffix());
    const QByteArray from = QFile::encodeName(temporary), to = QFile::encodeName(info.filePath());

    struct stat old;
    const bool replaces = stat(to.constData(), &old) == 0;
    const int file = open(from.constData(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC,
                          replaces ? S_IRUSR | S_IWUSR : DEFFILEMODE);
    if (file < 0) return WriteFailure(errno, path);
    const QScopeGuard tidy([&] {
        close(file);
        unlink(from.constData());
    });
    struct flock lock = WritersLock();
    fcntl(file, F_OFD_SETLK, &lock);  // where there are no locks, nothing is taken for left over either
    if (const Status status = write(temporary); !status) return status;
    if (replaces) TakeOverRights(file, old);
    if (fsync(file) != 0 || rename(from.constData(), to.constData()) != 0) return WriteFailure(errno, path);
    return {};
}

Status WriteSafely(const QString& path, const QByteArray& bytes) {
    return WriteSafely(path, [&](const QString& temporary) {
        QFile file(temporary);
        const bool written =
            file.open(QIODevice::WriteOnly | QIODevice::Unbuffered) && file.write(bytes) == bytes.size();
        return written ? Status() : WriteFailure(errno, path);
    });
}

Result<QByteArray> ReadWhole(const QString& path, qint64 most) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return Status::Failed(u"无法打开文件：%1"_s.arg(path));
    if (file.size() > most) return Status::Failed(u"文件过大：%1"_s.arg(path));
    QByteArray bytes = file.readAll();
    if (file.error() != QFile::NoError) return Status::Failed(u"读取文件失败：%1"_s.arg(path));
    return bytes;
}
