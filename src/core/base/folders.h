#pragma once

#include <QString>
#include <memory>

class QLockFile;

// Read-only data: the folder or file `name` ("brush", "helpHTM/帮助首页.html") beside the program or in its
// share folder. The path is returned whether or not it exists.
QString DataPath(const QString& name);

// What the program writes and keeps (settings, presets, copied profiles): a path below a folder that the
// user may write, with its folders made.
QString UserPath(const QString& name);

// The folder of this process for pictures of the history and converted files. It goes with the object; what
// programs left that are no longer running goes when a new one starts.
class TemporaryRoot {
  public:
    explicit TemporaryRoot(const QString& parent = QString());
    ~TemporaryRoot();
    TemporaryRoot(const TemporaryRoot&) = delete;
    TemporaryRoot& operator=(const TemporaryRoot&) = delete;

    const QString& Path() const { return m_path; }

    // The root of the running program, made when it is first asked for.
    static TemporaryRoot& OfThisProcess();

  private:
    QString m_path;
    std::unique_ptr<QLockFile> m_lock;
};
