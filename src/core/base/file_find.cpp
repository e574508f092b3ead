/*
 * Walks a folder tree breadth first and gathers matching files as relative paths. Each round sorts
 * the entries of every folder in `level`, adds files to m_files and puts sub-folders into `next`,
 * so files nearer the root come first.
 */
#include "core/base/file_find.h"

#include <QCollator>
#include <QDir>
#include <QSet>
#include <algorithm>

using namespace Qt::Literals::StringLiterals;

void CFileFindExt::FindFiles(const QString& folder, const QString& extension) {
    const QDir root(folder);
    if (folder.isEmpty() || !root.exists()) return;
    const bool all = extension == u"*.*"_s;
    // Both "icc" and "*.icc" come down to "icc".
    const QString ending = extension.right(3);
    QCollator order(QLocale(QLocale::Chinese));  // the same everywhere, with "tip 2" before "tip 10"
    order.setNumericMode(true);

    // The empty path stands for the root itself, whose entries get no folder in front.
    QStringList level{QString()};
    QSet<QString> seen{root.canonicalPath()};  // links may lead back up
    while (!level.isEmpty()) {
        QStringList next;
        for (const QString& below : level) {
            QFileInfoList entries =
                QDir(root.filePath(below))
                    .entryInfoList(QDir::AllDirs | QDir::Files | QDir::NoDotAndDotDot, QDir::NoSort);
            std::sort(entries.begin(), entries.end(), [&order](const QFileInfo& a, const QFileInfo& b) {
                return order.compare(a.fileName(), b.fileName()) < 0;
            });
            for (const QFileInfo& entry : entries) {
                const QString path = below.isEmpty() ? entry.fileName() : below + u'/' + entry.fileName();
                if (entry.isDir()) {
                    // The canonical path resolves links, so a folder that can be reached in two
                    // ways is searched only the first time, and a loop of links comes to an end.
                    const QString place = entry.canonicalFilePath();
                    if (seen.contains(place)) continue;
                    seen.insert(place);
                    next += path;
                } else if (all || path.right(3).compare(ending, Qt::CaseInsensitive) == 0) {
                    m_files += path;
                }
            }
        }
        level = next;
    }
}
