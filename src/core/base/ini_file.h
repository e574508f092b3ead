#pragma once

#include <QList>
#include <QString>

#include "core/base/status.h"

// A small settings file of the program: section headers in square brackets, and lines of a key, "=" and its
// value. Its text is GBK; a file that is in UTF-8 is read and stays so. The file is read anew for every
// question, and before every change, so that whoever else writes to it loses nothing.
class CIniFile {
  public:
    explicit CIniFile(const QString& path = QString()) : m_strFilePath(path) {}

    // The default when the file, the section or the key is missing. An empty value is a value.
    QString GetString(const QString& section, const QString& key,
                      const QString& defaultValue = QString()) const;
    // The number that the value begins with, 0 when it begins with none.
    int GetInt(const QString& section, const QString& key, int defaultValue = 0) const;

    Status WriteString(const QString& section, const QString& key, const QString& value) const;
    Status WriteInt(const QString& section, const QString& key, int value) const;

    // Several values at once: the file gets all of them or stays as it was.
    struct Entry {
        QString section;
        QString key;
        QString value;
    };
    Status Write(const QList<Entry>& entries) const;

  private:
    QString m_strFilePath;
};
