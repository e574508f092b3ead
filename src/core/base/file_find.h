#pragma once

#include <QString>
#include <QStringList>

// Collects the files of a folder and all its sub-folders, level by level, as paths relative to the folder.
class CFileFindExt {
  public:
    // Adds to what was found before. Files belong to an `extension` ("icc" or "*.icc") by their last three
    // letters, in any case; "*.*" means every file. A folder that does not exist has no files.
    void FindFiles(const QString& folder, const QString& extension);

    const QStringList& Files() const { return m_files; }

  private:
    QStringList m_files;
};
