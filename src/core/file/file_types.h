#pragma once

#include <QStringList>

// The one table of picture formats: the filters of the open dialog, the test whether a file is a picture, and
// the loader all read it.
struct FileType {
    QStringView name;        // as the open dialog lists it
    QStringView extensions;  // lower case, with one space between them
    bool isRaw = false;      // a camera's raw format, opened as its embedded preview

    QStringList Extensions() const;
};

// The row of a file's extension, in any case of letters; null for other files.
const FileType* FileTypeOf(const QString& path);
inline bool IsPictureFile(const QString& path) {
    return FileTypeOf(path) != nullptr;
}

// The open dialog's list: all pictures, then the raw formats, then row by row.
QStringList OpenFilters();
