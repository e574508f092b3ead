#include "core/base/safe_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>
#include <QUuid>
#include <cerrno>
#include <filesystem>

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
