#pragma once

#include <QFile>
#include <QTemporaryDir>

// Gives a test program an empty folder for all that it would write into the user's folders or leave among the
// temporary files. Called before the application is made, which looks at them.
inline void UseOwnFolders() {
    static const QTemporaryDir folder;  // to the very end: other statics still tidy up in it
    for (const char* name : {"HOME", "XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "TMPDIR"})
        qputenv(name, QFile::encodeName(folder.path()));
}
