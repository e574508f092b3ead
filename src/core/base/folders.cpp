/*
 * Finds the folders the program reads from, keeps its files in, and uses for temporary work.
 * DataPath searches several places, while UserPath has one fixed root. TemporaryRoot gives each
 * process its own folder with a lock file beside it, and the lock tells later processes whether
 * the folder is still in use.
 */
#include "core/base/folders.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QLockFile>
#include <QStandardPaths>
#include <QUuid>

using namespace Qt::Literals::StringLiterals;

QString DataPath(const QString& name) {
    // VEMO_DATA is set by the build and the tests, which run before anything is installed.
    const QString program = QCoreApplication::applicationDirPath();
    QStringList places;
    if (const QString set = qEnvironmentVariable("VEMO_DATA"); !set.isEmpty()) places << set;
    // The first place that has the file wins, so a folder set in the environment goes before those
    // around the program.
    places << program + u"/share"_s << program + u"/../share/vemo"_s << program;
    for (const QString& place : places) {
        const QString path = QDir::cleanPath(place + u'/' + name);
        if (QFileInfo::exists(path)) return path;
    }
    return QDir::cleanPath(places.first() + u'/' + name);
}

QString UserPath(const QString& name) {
    const QString root = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + u"/vemo"_s;
    const QString path = QDir::cleanPath(root + u'/' + name);
    // Only the folders above `path` are made; the last part of the name may be a file and is left
    // to the caller.
    QDir().mkpath(QFileInfo(path).path());
    return path;
}

TemporaryRoot::TemporaryRoot(const QString& parent) {
    const QString base =
        (parent.isEmpty()
             ? QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation) + u"/vemo"_s
             : parent) +
        u"/VEMO临时保存文件夹"_s;
    QDir().mkpath(base);
    QFile::setPermissions(base, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    // A folder whose lock can be had belongs to nobody who is still running.
    const QDir folder(base);
    for (const QString& name : folder.entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        QLockFile lock(folder.filePath(name + u".lock"_s));
        // With 0 a lock doesn't grow stale by age, only when its process is gone. Otherwise a
        // program that runs for long could lose its folder to a new one.
        lock.setStaleLockTime(0);
        if (!lock.tryLock()) continue;
        QDir(folder.filePath(name)).removeRecursively();
    }
    const QString own = QUuid::createUuid().toString(QUuid::WithoutBraces);
    // The lock comes before the folder, so that another process starting now doesn't find the
    // folder unlocked and remove it.
    m_lock = std::make_unique<QLockFile>(folder.filePath(own + u".lock"_s));
    m_lock->setStaleLockTime(0);
    m_lock->tryLock();
    m_path = folder.filePath(own);
    QDir().mkpath(m_path);
}

TemporaryRoot::~TemporaryRoot() {
    // The lock is still held here; it is released with m_lock, after the folder has been removed.
    QDir(m_path).removeRecursively();
}

TemporaryRoot& TemporaryRoot::OfThisProcess() {
    static TemporaryRoot root;
    return root;
}
