#pragma once

#include <QByteArray>
#include <QString>
#include <functional>

#include "core/base/status.h"

// Writes a file beside its target and renames it over it, so that the old file stays until the new one is
// complete. `write` gets the path to write to (same ending as the target): an empty file that nobody may read
// who may not read the target. Such files that killed processes left in the folder are removed.
Status WriteSafely(const QString& path, const std::function<Status(const QString& temporary)>& write);

// The same for bytes that are already there.
Status WriteSafely(const QString& path, const QByteArray& bytes);

// Why writing failed, by the system's number for it; a full disk is named as that.
Status WriteFailure(int error, const QString& path = {});

// A whole file of at most `most` bytes.
Result<QByteArray> ReadWhole(const QString& path, qint64 most = qint64(1) << 31);
