#include "core/base/safe_file.h"

#include <unistd.h>

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>
#include <QUuid>

using namespace Qt::Literals::StringLiterals;

Status WriteSafely(const QString& path, const std::function<Status(const QString&)>& write) {
    // A link is written through: the file it names is replaced, not the link.
    const QFileInfo asked(path);
    const QString target = asked.isSymLink() ? asked.symLinkTarget() : asked.absoluteFilePath();
    const QFileInfo info(target);
    if (info.exists() && !info.isWritable()) return Status::Failed(u"文件不可写：%1"_s.arg(path));
    if (const QFileInfo folder(info.path()); folder.exists() && !folder.isWritable())
        return Status::Failed(u"文件夹不可写：%1"_s.arg(folder.filePath()));
    const QString temporary = info.path() + u"/.vemo-"_s +
                              QUuid::createUuid().toString(QUuid::Id128).left(12) +
                              (info.suffix().isEmpty() ? QString() : u'.' + info.suffix());
    Status status = write(temporary);
    if (status) {
        QFile file(temporary);
        if (!file.open(QIODevice::ReadWrite) || fsync(file.handle()) != 0)
            status = Status::Failed(u"写入文件失败：%1"_s.arg(path));
        file.close();
        if (info.exists()) file.setPermissions(info.permissions());
    }
    if (status &&
        rename(QFile::encodeName(temporary).constData(), QFile::encodeName(target).constData()) != 0)
        status = Status::Failed(u"写入文件失败：%1"_s.arg(path));
    if (!status) QFile::remove(temporary);
    return status;
}

Status WriteSafely(const QString& path, const QByteArray& bytes) {
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size() || !file.commit())
        return Status::Failed(u"写入文件失败：%1"_s.arg(path));
    return {};
}

Result<QByteArray> ReadWhole(const QString& path, qint64 most) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return Status::Failed(u"无法打开文件：%1"_s.arg(path));
    if (file.size() > most) return Status::Failed(u"文件过大：%1"_s.arg(path));
    QByteArray bytes = file.readAll();
    if (file.error() != QFile::NoError) return Status::Failed(u"读取文件失败：%1"_s.arg(path));
    return bytes;
}
