#pragma once

#include <QString>
#include <QStringList>

class CMainFrame;

// The pictures that were last opened or saved, the latest first. The list lives in a settings file; it is
// read before every change, because several programs may be running.
class CMruFile {
  public:
    static constexpr int kMost = 10;
#ifdef Q_OS_WIN
    static constexpr Qt::CaseSensitivity kPaths = Qt::CaseInsensitive;
#else
    static constexpr Qt::CaseSensitivity kPaths = Qt::CaseSensitive;
#endif

    explicit CMruFile(const QString& iniFile, Qt::CaseSensitivity paths = kPaths)
        : m_strIniFile(iniFile), m_paths(paths) {}

    QStringList Files() const;
    void AddFile(const QString& path) const;
    void DropVanished() const;
    void Clear() const {
        Save({});
    }

  private:
    void Save(const QStringList& files) const;

    QString m_strIniFile;
    Qt::CaseSensitivity m_paths;
};

// The menu of recent files and what its items do.
void AddRecentFiles(CMainFrame& frame);
